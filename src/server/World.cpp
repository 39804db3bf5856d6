#include "server/World.h"

#include <algorithm>
#include <utility>

#include "base/Lookup.h"
#include "rules/Days.h"
#include "rules/PlayerIds.h"
#include "rules/Slots.h"

namespace Server {

namespace {

constexpr std::int64_t kFirstSeq = 1000;

}  // namespace

World::World(const Content& content, Storage& storage, StandInStore& store, Clock& clock, std::uint64_t seed)
    : content(content), storage(storage), store(store), clock(clock), dice(seed) {}

Account* World::Load(std::int64_t seq) {
    if (const auto changed = _changed.find(seq); changed != _changed.end() && !changed->second) return nullptr;  // deleted
    const auto found = _accounts.find(seq);
    if (found != _accounts.end()) return found->second.get();
    const std::string text = storage.Read("player", std::to_string(seq));
    if (text.empty()) return nullptr;
    auto account = std::make_unique<Account>();
    std::string error;
    if (!FromJson(text, *account, &error)) throw std::runtime_error("player " + std::to_string(seq) + ": " + error);
    return (_accounts[seq] = std::move(account)).get();
}

const Account* World::Find(std::int64_t seq) { return Load(seq); }

Account* World::Change(std::int64_t seq, bool keep) {
    Account* account = Load(seq);
    if (account && keep) _changed[seq] = true;
    return account;
}

const Account* World::FindByLogin(std::string_view loginId) {
    const auto changed = _logins.find(std::string(loginId));
    const std::string seq = changed != _logins.end() ? changed->second : storage.Read("login", loginId);
    return seq.empty() ? nullptr : Load(std::stoll(seq));
}

std::vector<std::int64_t> World::AllPlayers() {
    std::vector<std::int64_t> all;
    for (const std::string& key : storage.Keys("player")) all.push_back(std::stoll(key));
    for (const auto& [seq, account] : _accounts)
        if (!Contains(all, seq)) all.push_back(seq);
    std::erase_if(all, [this](std::int64_t seq) { return _changed.contains(seq) && !_changed[seq]; });
    std::sort(all.begin(), all.end());
    return all;
}

Account& World::Create(const std::string& loginId, const NewPlayer& beginner) {
    std::int64_t& last = Shared<std::int64_t>("lastSeq");
    last = std::max(last + 1, kFirstSeq);
    auto& account = *(_accounts[last] = std::make_unique<Account>());
    _changed[last] = true;
    _logins[loginId] = std::to_string(last);
    account.LoginId = loginId;

    const std::int64_t now = clock.Now();
    auto& player = account.Player;
    player.ShortUid = last;
    player.Id = player.Uid = "p" + std::to_string(last);
    player.Group = content.GroupOf(last - kFirstSeq);
    player.Name = beginner.Name;
    player.Level = beginner.Level;
    player.Consums = beginner.Consums;
    player.Custom = beginner.Custom;
    for (const std::string& key : beginner.CustomNow) player.Custom[key] = RawJson::Of(now);
    player.Regions = beginner.Regions;
    player.Oneoff = beginner.Oneoff;
    player.Service.InstallTime = now;
    player.Service.Seed = dice.Between(1, 1'000'000'000);

    Effects books;
    Farm farm{player, ConfigOf(account), now, dice, books};
    for (const NewBuild& start : beginner.Builds) {
        auto build = std::make_shared<Net::AuthResponse::Build>();
        build->X = start.X;
        build->Y = start.Y;
        build->Type = start.Type;
        build->RemoveRewards = start.Holds;
        build->Id = ProjectUtils::NextId(player);
        player.Builds.push_back(build);
        SlotUtils::InitAdd(farm, *build);
        for (auto slots = std::int64_t(SlotUtils::SlotsOf(player, build->Id).size()); slots < start.Slots; ++slots)
            SlotUtils::Create(farm, build->Id);
        if (start.Produce.empty()) continue;
        for (const auto& slot : SlotUtils::SlotsOf(player, build->Id)) {
            SlotUtils::ProduceBegin(farm, *slot, start.Produce, *build);
            slot->StartTime = now - std::max<std::int64_t>(0, slot->Duration - start.SecondsLeft);
            slot->CanCancelTime = 0;
        }
    }
    for (const NewOffer& offer : beginner.Market) {
        auto slot = std::make_shared<Net::AuthResponse::Market>();
        slot->Id = ProjectUtils::NextId(player);
        slot->Consum = {offer.Type, offer.Amount};
        slot->Price = {"coins", offer.Price};
        slot->StartTime = now;
        slot->Duration = ProjectUtils::kDay;
        slot->ForGlobal = true;
        player.Market.push_back(slot);
    }
    return account;
}

void World::Settle() {
    if (std::exchange(Shared<bool>("settled"), true)) return;
    for (const NewPlayer& neighbour : content.ReadNeighbours()) {
        Account& account = Create("neighbour " + SecureDigits(20), neighbour);  // that nobody can log in by
        account.Neighbour = true;
        account.Player.Service.TimeVisits = clock.Now();
    }
    Save();
    _accounts.clear();  // whoever visits them reads them
}

void World::ChangeLogin(Account& account, const std::string& loginId) {
    ForgetFormerLogin(account);
    account.FormerLoginId = std::exchange(account.LoginId, loginId);
    _logins[loginId] = std::to_string(account.Player.ShortUid);
    _changed[account.Player.ShortUid] = true;
}

void World::ForgetFormerLogin(Account& account) {
    if (!account.FormerLoginId.empty()) _logins[std::exchange(account.FormerLoginId, "")] = "";
}

void World::Delete(Account& account) {
    ForgetFormerLogin(account);
    _logins[account.LoginId] = "";
    _changed[account.Player.ShortUid] = false;
}

void World::Push(std::int64_t seq, std::string event, const std::string& data) {
    if (Account* account = Change(seq); account && !account->Neighbour) account->Events.push_back({std::move(event), {data}});
}

void World::Save(std::vector<Storage::Entry> alongWith) {
    for (const auto& [seq, kept] : _changed)
        alongWith.push_back({"player", std::to_string(seq), kept ? ToJson(*_accounts.at(seq)) : ""});
    for (const auto& [login, seq] : _logins) alongWith.push_back({"login", login, seq});
    for (auto& [name, thing] : _shared) {
        if (!std::exchange(thing.used, false)) continue;
        std::string text;
        Json::Write(text, *thing.shape, thing.value.get());
        alongWith.push_back({"shared", name, std::move(text)});
    }
    if (!alongWith.empty()) alongWith.push_back({"setting", "clock", std::to_string(clock.Now())});
    storage.Write(alongWith);
    for (const auto& [seq, kept] : _changed)
        if (!kept) _accounts.erase(seq);
    _changed.clear();
    _logins.clear();
}

void World::Forget() {
    for (const auto& [seq, kept] : _changed) _accounts.erase(seq);
    _changed.clear();
    _logins.clear();
    _shared.clear();
}

}  // namespace Server
