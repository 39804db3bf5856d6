#include "server/World.h"

#include <malloc.h>

#include <algorithm>
#include <ctime>
#include <sstream>
#include <utility>

#include "base/Log.h"
#include "records/Buildings.h"
#include "records/Slots.h"
#include "records/Social.h"
#include "rules/Days.h"
#include "rules/PlayerIds.h"
#include "rules/Slots.h"
#include "rules/Tasks.h"
#include "server/Schema.h"

namespace Server {

namespace {

constexpr std::int64_t kFirstSeq = 1000;
constexpr std::int64_t kSeqsAtOnce = 100;
constexpr std::int64_t kAhead = 5;        // seconds between the clock and the system time from which it counts as ahead
constexpr std::int64_t kClockEvery = 60;  // seconds after which its time is saved even if it is not ahead
constexpr std::int64_t kStays = 300;      // seconds that a farm stays in memory after its player's last request
constexpr std::int64_t kLookedAt = 5;     // the same after somebody else has looked at it: one player may look at very many

// Deletes players from all tables but `player`. A new table with players has to be added here. The rows of presents that
// others took from them stay, because they still count for those players (Friendships::TakePresent).
constexpr std::string_view kDeletePlayer[] = {
    "DELETE FROM broken WHERE seq IN LIST $1",
    "DELETE FROM friend WHERE other IN LIST $1 AND seq IN (SELECT f.other FROM friend f WHERE f.seq IN LIST $1)",
    "DELETE FROM friend WHERE seq IN LIST $1",
    "DELETE FROM letter WHERE seq IN LIST $1",
    "DELETE FROM message WHERE seq IN LIST $1",
    "DELETE FROM news WHERE seq IN LIST $1",
    "DELETE FROM offer WHERE seller IN LIST $1",
    "DELETE FROM piece WHERE seq IN LIST $1",
    "DELETE FROM rating WHERE seq IN LIST $1",
    "DELETE FROM request WHERE seq IN LIST $1",
    "DELETE FROM request WHERE sender IN LIST $1",
    "DELETE FROM present WHERE seq IN LIST $1",
};

// Puts a building on a new farm, and starts its production.
void Place(OwnFarm& farm, const NewBuild& start) {
    auto build = std::make_shared<Net::AuthResponse::Build>();
    build->X = start.X;
    build->Y = start.Y;
    build->Type = start.Type;
    build->RemoveRewards = start.Holds;
    build->Id = ProjectUtils::NextId(farm.player);
    farm.player.Builds.push_back(build);
    SlotUtils::InitAdd(farm, *build);
    for (auto slots = std::int64_t(SlotUtils::SlotsOf(farm.player, build->Id).size()); slots < start.Slots; ++slots)
        SlotUtils::Create(farm, build->Id);
    if (start.Produce.empty()) return;
    for (const auto& slot : SlotUtils::SlotsOf(farm.player, build->Id)) {
        SlotUtils::ProduceBegin(farm, *slot, start.Produce, *build);
        slot->StartTime = farm.now - std::max<std::int64_t>(0, slot->Duration - start.SecondsLeft);
        slot->CanCancelTime = 0;
    }
}

void PutUpForSale(OwnFarm& farm, const NewOffer& offer) {
    auto slot = std::make_shared<Net::AuthResponse::Market>();
    slot->Id = ProjectUtils::NextId(farm.player);
    slot->Consum = {offer.Type, offer.Amount};
    slot->Price = {"coins", offer.Price};
    slot->StartTime = farm.now;
    slot->Duration = kDay;
    slot->ForGlobal = true;
    farm.player.Market.push_back(slot);
}

}  // namespace

World::World(const Content& content, Sql& sql, StandInStore& store, Clock& clock, std::uint64_t seed)
    : content(content), sql(sql), store(store), clock(clock), dice(seed) {}

World::Resident& World::Enter(std::int64_t seq, std::unique_ptr<Resident> resident) {
    if (const std::string& session = resident->account.SessionId; !session.empty()) _sessions[session] = seq;
    return *(_residents[seq] = std::move(resident));
}

void World::Leave(std::int64_t seq) {
    const auto found = _residents.find(seq);
    if (found == _residents.end()) return;
    if (const auto session = _sessions.find(found->second->account.SessionId);
        session != _sessions.end() && session->second == seq)
        _sessions.erase(session);
    _residents.erase(found);
}

World::Resident* World::Load(std::int64_t seq) {
    const auto found = _residents.find(seq);
    Resident* resident = found == _residents.end() ? nullptr : found->second.get();
    if (!resident) {
        auto loaded = std::make_unique<Resident>();
        if (!loaded->rows.Load(sql, seq, loaded->account)) return nullptr;
        loaded->seen = loaded->rows.Seen();
        resident = &Enter(seq, std::move(loaded));
    }
    if (!std::exchange(resident->inUse, true)) _inUse.push_back(seq);
    resident->touched = std::time(nullptr);
    return resident->deleted ? nullptr : resident;
}

const Account* World::Find(std::int64_t seq) {
    const Resident* resident = Load(seq);
    return resident ? &resident->account : nullptr;
}

Account* World::Change(std::int64_t seq) {
    Resident* resident = Load(seq);
    if (!resident) return nullptr;
    resident->changed = true;
    return &resident->account;
}

const Account* World::FindByLogin(std::string_view loginId) {
    const auto found = sql.Query("SELECT seq FROM player WHERE login = $1 OR former = $1", {loginId});
    return found.empty() ? nullptr : Find(found[0].Number(0));
}

const Account* World::FindBySession(std::string_view session, bool everywhere) {
    if (session.empty()) return nullptr;
    if (const auto known = _sessions.find(std::string(session)); known != _sessions.end())
        if (const Account* account = Find(known->second); account && account->SessionId == session) return account;
    if (!everywhere) return nullptr;
    const auto found = sql.Query("SELECT seq FROM player WHERE session = $1", {session});
    const Account* account = found.empty() ? nullptr : Find(found[0].Number(0));
    return account && account->SessionId == session ? account : nullptr;  // the account may have a newer one in memory
}

bool World::HasEnded(std::string_view session) {
    if (!sql.Query("SELECT 1 FROM player WHERE ended = $1", {session}).empty()) return true;
    // Or it has ended in this transaction, and the table doesn't have it yet.
    return std::any_of(_inUse.begin(), _inUse.end(), [&](std::int64_t seq) {
        const auto found = _residents.find(seq);
        return found != _residents.end() && found->second->account.EndedSession == session;
    });
}

Account& World::Create(const std::string& loginId, const NewPlayer& beginner, std::int64_t since) {
    while (_nextSeq == _lastSeq) {
        _nextSeq = kFirstSeq - 1 + sql.Next("player", kSeqsAtOnce);
        _lastSeq = _nextSeq + kSeqsAtOnce;
        // The ids may be taken if the counter was lost with a damaged file.
        const auto taken = sql.Query(
            "SELECT seq FROM player WHERE seq >= $1 AND seq < $2 UNION ALL "
            "SELECT seq FROM piece WHERE seq >= $1 AND seq < $2 LIMIT 1",
            {_nextSeq, _lastSeq});
        if (!taken.empty()) _nextSeq = _lastSeq;
    }
    const std::int64_t seq = _nextSeq++, now = clock.Now();
    auto resident = std::make_unique<Resident>();
    Account& account = resident->account;
    account.LoginId = loginId;
    auto& player = account.Player;
    player.ShortUid = seq;
    player.Id = player.Uid = PlayerIds::UidOf(seq);
    player.Group = content.GroupOf(seq - kFirstSeq);
    player.Name = beginner.Name;
    player.Level = beginner.Level;
    player.Consums = beginner.Consums;
    for (const auto& [key, value] : beginner.Custom) player.Custom[key] = RawJson::Of(value);
    for (const std::string& key : beginner.CustomNow) player.Custom[key] = RawJson::Of(now);
    player.Regions = beginner.Regions;
    player.Oneoff = beginner.Oneoff;
    player.Service.InstallTime = now;
    player.Service.Seed = dice.Between(1, 1'000'000'000);

    Effects effects;
    OwnFarm farm{player, ConfigOf(account), now, effects};
    for (const NewBuild& build : beginner.Builds) Place(farm, build);
    for (const NewBuild& build : beginner.Builds) TaskUtils::ProcessBuildsMaxTask(farm, build.Type);
    for (const NewOffer& offer : beginner.Market) PutUpForSale(farm, offer);
    resident->rows.Add(sql, account, since);
    Enter(seq, std::move(resident));
    return *Change(seq);
}

void World::CreateNeighbours() {
    SqlTransaction transaction(sql);
    if (!sql.Do("INSERT INTO entry (kind, key, value) VALUES ('setting', 'settled', '1') ON CONFLICT (kind, key) DO NOTHING"))
        return;
    for (const NewPlayer& neighbour : content.ReadNeighbours()) {
        Account& account = Create("neighbour " + SecureDigits(20), neighbour);  // nobody can log in with such an id
        account.Neighbour = true;
        account.Player.Service.TimeVisits = clock.Now();
    }
    Save();
    transaction.Commit();
    Forget();  // out of memory: a farm is loaded when somebody visits it
}

void World::BeginSession(Account& account, const std::string& session) {
    Of(account).login = std::time(nullptr);
    if (account.SessionId == session) return;
    _sessions.erase(account.SessionId);
    account.EndedSession = std::exchange(account.SessionId, session);
    _sessions[session] = account.Player.ShortUid;
}

// Writes to the table at once, because FindByLogin looks there.
void World::ChangeLogin(Account& account, const std::string& loginId) {
    account.FormerLoginId = std::exchange(account.LoginId, loginId);
    Of(account).changed = true;
    sql.Do("UPDATE player SET login = $2, former = $3 WHERE seq = $1",
           {account.Player.ShortUid, account.LoginId, account.FormerLoginId});
}

void World::ForgetFormerLogin(Account& account) { account.FormerLoginId.clear(); }

void World::Delete(Account& account) {
    Resident& resident = Of(account);
    resident.deleted = true;
    sql.Later("DELETE FROM player WHERE seq = $1 AND version = $2", {account.Player.ShortUid, resident.rows.Version()}, 1);
    const SqlNumbers players{account.Player.ShortUid};
    for (const std::string_view statement : kDeletePlayer) sql.Later(statement, {players});
}

void World::DeleteVisitors() {
    constexpr std::int64_t kAway = 7 * kDay, kAtOnce = 200;
    SqlNumbers visitors;
    for (const SqlRow& row :
         sql.Query("SELECT seq FROM player WHERE seen < since + 600 AND seen >= since AND seen > 0 AND seen < "
                   "$1 ORDER BY seen LIMIT $2",
                   {std::time(nullptr) - kAway, kAtOnce}))
        visitors.push_back(row.Number(0));
    if (visitors.empty()) return;
    for (const std::int64_t seq : visitors) Leave(seq);
    sql.Later("DELETE FROM player WHERE seq IN LIST $1", {visitors});
    for (const std::string_view statement : kDeletePlayer) sql.Later(statement, {visitors});
}

// An event without data is not stored while the same one is waiting, because each reply delivers only one event.
void World::Push(std::int64_t seq, std::string_view event, std::string_view data) {
    sql.Later(
        "INSERT INTO news (seq, event, data) SELECT seq, $2, $3 FROM player WHERE seq = $1 AND neighbour = 0 AND "
        "($3 <> '' OR NOT EXISTS (SELECT 1 FROM news n WHERE n.seq = $1 AND n.event = $2))",
        {seq, event, data});
}

void World::PushToAll(std::string_view event, std::string_view data) {
    sql.Do("INSERT INTO news (seq, event, data) SELECT seq, $2, $3 FROM player WHERE seen > $1",
           {std::time(nullptr) - kStays, event, data});
}

Account& World::HeardFrom(const Account& account) {
    Resident& resident = Of(account);
    resident.seen = std::time(nullptr);
    return resident.account;
}

std::int64_t World::SecondsSilent(const Account& account) const { return std::time(nullptr) - Of(account).seen; }

std::int64_t World::SecondsSinceLogin(const Account& account) const { return std::time(nullptr) - Of(account).login; }

std::int64_t World::Players() const {
    return std::ranges::count_if(_residents, [](const auto& entry) { return !entry.second->account.Neighbour; });
}

bool World::IsChanged(const Account& account) const { return Of(account).changed; }

// In the order of their ids, so that two servers cannot wait for each other (deadlock).
void World::Save() {
    std::sort(_inUse.begin(), _inUse.end());
    SqlNumbers lookedAt;
    bool isChanged = false;
    for (const std::int64_t seq : _inUse) {
        Resident& resident = *_residents.at(seq);
        if (resident.deleted) continue;
        isChanged |= resident.changed;
        if (resident.changed)
            resident.rows.Save(sql, resident.account);
        else
            lookedAt.push_back(seq);
        if (!resident.account.SessionId.empty()) resident.rows.SaveSeen(sql, seq, resident.seen);
    }
    // Saves the clock's time, so that it doesn't go back at the next start, even if it is ahead of the system time or that
    // has been set back.
    const std::int64_t now = clock.Now(), systemTime = std::time(nullptr);
    if (isChanged && (now > systemTime + kAhead || now >= _written + kClockEvery))
        WriteEntry(sql, "setting", "clock", std::to_string(_written = now) + " " + std::to_string(systemTime));
    if (!sql.IsShared() || lookedAt.empty()) return;
    const auto versions = sql.Query("SELECT seq, version FROM player WHERE seq IN LIST $1", {lookedAt});
    const bool same = std::all_of(versions.begin(), versions.end(), [this](const SqlRow& row) {
        return _residents.at(row.Number(0))->rows.Version() == row.Number(1);
    });
    if (!same || versions.size() != lookedAt.size()) throw SqlConflict("a farm that was only read has changed meanwhile");
}

std::int64_t World::SavedTime(Sql& sql, std::int64_t systemTime) {
    std::istringstream kept(ReadEntry(sql, "setting", "clock"));
    std::int64_t last = 0, then = 0;
    if (!(kept >> last >> then)) then = systemTime;  // older versions did not save it
    // Adds a day at most, because the system time may have been wrong when it was saved. After a longer stop the clock is
    // closer to the system time again.
    return last > systemTime ? last + std::clamp<std::int64_t>(systemTime - then, 0, kDay) : last;
}

void World::Saved() {
    for (const std::int64_t seq : _inUse) {
        Resident& resident = *_residents.at(seq);
        resident.inUse = resident.changed = false;
        if (resident.deleted) Leave(seq);
    }
    _inUse.clear();
}

void World::Forget() {
    for (const std::int64_t seq : _inUse) Leave(seq);
    _inUse.clear();
    _nextSeq = _lastSeq = 0;  // the counter was rolled back, so another server may get these ids
}

bool World::Rewrite(std::int64_t seq) {
    const auto found = _residents.find(seq);
    if (found == _residents.end()) return false;
    const bool isSaved = Guarded("saving a farm again", [&] {
        SqlTransaction transaction(sql);
        found->second->rows.Replace(sql, found->second->account);
        transaction.Commit();
    });
    Leave(seq);
    return isSaved;
}

// Saves them together, because each commit waits for the disk; one by one if that fails.
void World::RewriteAll() {
    std::vector<std::int64_t> players;
    for (const auto& [seq, resident] : _residents) players.push_back(seq);
    const bool areSaved = Guarded("saving all farms again", [&] {
        SqlTransaction transaction(sql);
        for (const auto& [seq, resident] : _residents) resident->rows.Replace(sql, resident->account);
        transaction.Commit();
    });
    for (const std::int64_t seq : players) areSaved ? Leave(seq) : void(Rewrite(seq));
}

void World::UnloadSilent() {
    constexpr int kAtOnce = 100;
    const std::int64_t now = std::time(nullptr);
    auto next = _residents.upper_bound(_looked);
    for (int i = 0; i < kAtOnce && next != _residents.end(); ++i) {
        const auto& [seq, resident] = *next++;
        _looked = seq;
        if (std::max(resident->seen + kStays, resident->touched + kLookedAt) < now && !resident->inUse) Leave(seq), ++_left;
    }
    if (next == _residents.end()) _looked = 0;
    // Returns their memory to the system. That takes a while, so it is done rarely.
    constexpr std::int64_t kMany = 500, kPause = 60;
    if (_left < kMany || now < _tidied + kPause) return;
    malloc_trim(0);
    _left = 0, _tidied = now;
}

}  // namespace Server
