#include "server/FarmRows.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

#include "base/Fault.h"
#include "base/Values.h"
#include "records/Buildings.h"
#include "records/Progress.h"
#include "records/Slots.h"
#include "records/Social.h"
#include "rules/PlayerIds.h"

namespace Server {

namespace {

using Net::AuthResponse::Player;

constexpr std::int64_t kIdsInARow = 16;
constexpr std::int64_t kSeenEvery = 60;
constexpr std::size_t kLong = 1000;  // bytes; a longer member has a row of its own

const FieldList& Members() { return Fields::Of<Player>(); }

struct Part {
    std::size_t list = 0;
    std::int64_t number = 0;
    std::uint64_t hash = 0;
    std::string text;
};

// Cuts a list into parts, each a row of `piece`: kIdsInARow neighbouring ids share a part. Only the hash is made here; RowOf
// makes the text of parts that have to be written.
template <class T>
void CutUp(const SharedList<T>& objects, std::size_t list, std::vector<Part>& parts) {
    std::int64_t last = std::numeric_limits<std::int64_t>::min();
    for (const auto& object : objects) {
        Assert(object && object->Id > last, "the objects of a farm are in ascending order of their ids");
        last = object->Id;
        const std::int64_t number = last / kIdsInARow;
        if (parts.empty() || parts.back().list != list || parts.back().number != number) parts.push_back({list, number, 0, {}});
        parts.back().hash = Json::Hash(kShape<T>, object.get(), parts.back().hash);
    }
}

template <class T>
std::string RowOf(const SharedList<T>& objects, std::int64_t number) {
    std::string text;
    const auto first = std::partition_point(objects.begin(), objects.end(),
                                            [number](const auto& object) { return object->Id / kIdsInARow < number; });
    for (auto one = first; one != objects.end() && (*one)->Id / kIdsInARow == number; ++one) {
        text += text.empty() ? '[' : ',';
        Json::Write(text, kShape<T>, one->get());
    }
    return text + ']';
}

void AddMember(std::string& text, std::string_view key, std::string_view value) {
    text += text.empty() ? '{' : ',';
    text.append("\"").append(key).append("\":").append(value);
}

// Returns the parts for the table `piece`. `data` becomes the rest, for the column `data` of `player`.
std::vector<Part> CutUp(const Account& account, std::string& data) {
    std::vector<Part> parts;
    std::string rest;
    for (std::size_t i = 0; i < Members().size(); ++i) {
        const Field& field = Members()[i];
        const void* member = Values::Member(&account.Player, field);
        if (member == &account.Player.Builds) {
            CutUp(account.Player.Builds, i, parts);
        } else if (member == &account.Player.Slots) {
            CutUp(account.Player.Slots, i, parts);
        } else {
            std::string text;
            Json::Write(text, *field.Type, member);
            if (text.size() > kLong)
                parts.push_back({i, 0, std::hash<std::string>()(text), std::move(text)});
            else
                AddMember(rest, field.Key, text);
        }
    }
    data.clear();
    for (const Field& field : Fields::Of<Account>()) {
        std::string text;
        const void* member = Values::Member(&account, field);
        if (member == &account.Player)
            text = rest + '}';
        else if (member == &account.Pieces)
            text = std::to_string(parts.size());
        else
            Json::Write(text, *field.Type, member);
        AddMember(data, field.Key, text);
    }
    data += '}';
    return parts;
}

template <class T>
bool Append(const std::string& text, SharedList<T>& objects, std::string& error) {
    SharedList<T> more;
    if (!FromJson(text, more, &error)) return false;
    objects.insert(objects.end(), more.begin(), more.end());
    return true;
}

std::uint64_t IdsOf(const Account& account) {
    return HashOf(std::vector<std::string>{account.LoginId, account.FormerLoginId, account.SessionId, account.EndedSession});
}

SqlValue OrNull(const std::string& text) { return text.empty() ? SqlValue(nullptr) : SqlValue(text); }

}  // namespace

std::string PlayerForLog(std::int64_t seq) {
    return "player " + ProjectUtils::GetShortStringID(seq) + " (seq " + std::to_string(seq) + ")";
}

void FarmRows::Add(Sql& sql, const Account& account, std::int64_t since) {
    const auto& player = account.Player;
    sql.Do(
        "INSERT INTO player (seq, version, login, former, session, ended, seen, name, level, data, since) "
        "VALUES ($1, 0, $2, NULL, NULL, NULL, 0, $3, $4, '{}', $5)",
        {player.ShortUid, account.LoginId, player.Name, player.Level, since});
    *this = {};
}

bool FarmRows::Load(Sql& sql, std::int64_t seq, Account& account) {
    try {
        return Read(sql, seq, account);
    } catch (const SqlDamaged& damage) {
        throw BadFarm(seq, damage.what());
    } catch (const Fault& fault) {  // thrown by CutUp, e.g. if a bit has flipped in an id
        throw BadFarm(seq, fault.what());
    }
}

bool FarmRows::Read(Sql& sql, std::int64_t seq, Account& account) {
    // CAST: `seen` is written again soon, so a flipped bit in it needn't make the farm unreadable.
    const auto rows =
        sql.Query("SELECT version, login, former, session, ended, CAST(seen AS BIGINT), data FROM player WHERE seq = $1", {seq});
    if (rows.empty()) return false;
    const SqlRow& row = rows[0];
    _version = row.Number(0);
    std::string error;
    _seen = row.Number(5);
    if (!FromJson(row.Text(6), account, &error)) throw BadFarm(seq, error);
    account.Player.ShortUid = seq;  // with a damaged number there, Save would write to another player's farm
    account.LoginId = row.Text(1);
    account.FormerLoginId = row.Text(2);
    account.SessionId = row.Text(3);
    account.EndedSession = row.Text(4);
    _ids = IdsOf(account);

    _pieces.clear();
    const auto pieces = sql.Query("SELECT list, piece, data FROM piece WHERE seq = $1 ORDER BY list, piece", {seq});
    if (std::ssize(pieces) < std::exchange(account.Pieces, 0)) {
        if (sql.IsShared()) throw SqlConflict("a farm was written while it was read");
        throw BadFarm(seq, "some of its rows are missing");
    }
    for (const SqlRow& piece : pieces) {
        const auto field =
            std::find_if(Members().begin(), Members().end(), [&](const Field& one) { return one.Key == piece.Text(0); });
        if (field == Members().end()) continue;  // from a newer version
        void* member = Values::Member(&account.Player, *field);
        const bool good = member == &account.Player.Builds  ? Append(piece.Text(2), account.Player.Builds, error)
                          : member == &account.Player.Slots ? Append(piece.Text(2), account.Player.Slots, error)
                                                            : Json::Read(piece.Text(2), *field->Type, member, &error);
        if (!good) throw BadFarm(seq, piece.Text(0) + " " + piece.Text(1) + ": " + error);
        _pieces.push_back({std::size_t(field - Members().begin()), piece.Number(1), 0});
    }
    std::sort(_pieces.begin(), _pieces.end(),
              [](const Piece& a, const Piece& b) { return std::tie(a.list, a.number) < std::tie(b.list, b.number); });
    std::string data;
    auto known = _pieces.begin();
    for (const Part& part : CutUp(account, data)) {
        while (known != _pieces.end() && std::tie(known->list, known->number) < std::tie(part.list, part.number)) ++known;
        if (known != _pieces.end() && known->list == part.list && known->number == part.number) known->hash = part.hash;
    }
    // If a bit has flipped in the last id that was given out, the next ids may be taken, and nothing could be built. So it
    // becomes at least the highest id in use.
    const auto areTaken = [&last = account.Player.Service.IndexId](const auto& objects) {
        for (const auto& object : objects) last = std::max(last, object->Id);
    };
    areTaken(account.Player.Builds);
    areTaken(account.Player.Slots);
    areTaken(account.Player.Orders);
    areTaken(account.Player.Market);
    areTaken(account.Player.FriendsMarket);
    return true;
}

void FarmRows::SaveSeen(Sql& sql, std::int64_t seq, std::int64_t seen) {
    if (std::abs(seen - _seen) < kSeenEvery) return;
    // The system clock was ahead: it is no longer known how long the player has played, so DeleteVisitors must not delete
    // them.
    if (seen < _seen) sql.Later("UPDATE player SET since = 0 WHERE seq = $1", {seq});
    _seen = seen;
    sql.Later("UPDATE player SET seen = $2 WHERE seq = $1", {seq, seen});
}

void FarmRows::Replace(Sql& sql, const Account& account) {
    const std::int64_t seq = account.Player.ShortUid, seen = _seen;
    const auto row = sql.Query("SELECT version FROM player WHERE seq = $1", {seq});
    if (row.empty()) Add(sql, account);
    sql.Do("DELETE FROM piece WHERE seq = $1", {seq});
    *this = {};
    if (!row.empty()) {
        _version = row[0].Number(0);
        _ids = IdsOf(account);
        sql.Do("UPDATE player SET session = $2, ended = $3 WHERE seq = $1",
               {seq, OrNull(account.SessionId), OrNull(account.EndedSession)});
    }
    Save(sql, account);
    SaveSeen(sql, seq, seen);
}

void FarmRows::Save(Sql& sql, const Account& account) {
    const auto& player = account.Player;
    const std::int64_t seq = player.ShortUid;
    std::string data;
    std::vector<Part> parts = CutUp(account, data);
    const std::string pass = player.Season && player.Season->SeasonPass ? player.Season->Id : "";
    sql.Later(
        "UPDATE player SET version = version + 1, name = $3, level = $4, pass = $5, data = $6, "
        "neighbour = $7 WHERE seq = $1 AND version = $2",
        {seq, _version++, player.Name, player.Level, pass, data, std::int64_t(account.Neighbour)}, 1);
    if (const auto ids = IdsOf(account); ids != std::exchange(_ids, ids))
        sql.Later("UPDATE player SET login = $2, former = $3, session = $4, ended = $5 WHERE seq = $1",
                  {seq, account.LoginId, OrNull(account.FormerLoginId), OrNull(account.SessionId), OrNull(account.EndedSession)},
                  1);

    std::vector<Piece> now;
    auto old = _pieces.begin();
    const auto forget = [&](const Piece& piece) {
        sql.Later("DELETE FROM piece WHERE seq = $1 AND list = $2 AND piece = $3", {seq, Members()[piece.list].Key, piece.number},
                  1);
    };
    for (Part& part : parts) {
        while (old != _pieces.end() && std::tie(old->list, old->number) < std::tie(part.list, part.number)) forget(*old++);
        const bool isThere = old != _pieces.end() && old->list == part.list && old->number == part.number;
        now.push_back({part.list, part.number, part.hash});
        if (isThere && old++->hash == part.hash) continue;
        const Field& field = Members()[part.list];
        if (part.text.empty())
            part.text = Values::Member(&player, field) == &player.Builds ? RowOf(player.Builds, part.number)
                                                                         : RowOf(player.Slots, part.number);
        sql.Later(isThere ? "UPDATE piece SET data = $4 WHERE seq = $1 AND list = $2 AND piece = $3"
                          : "INSERT INTO piece (seq, list, piece, data) VALUES ($1, $2, $3, $4)",
                  {seq, field.Key, part.number, part.text}, 1);
    }
    while (old != _pieces.end()) forget(*old++);
    _pieces = std::move(now);
}

}  // namespace Server
