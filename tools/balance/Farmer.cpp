#include "Farmer.h"

#include <algorithm>
#include <ctime>
#include <stdexcept>

#include "base/Clock.h"
#include "base/Lookup.h"
#include "records/Buildings.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/Sea.h"
#include "records/Slots.h"
#include "records/requests/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
#include "rules/Orders.h"
#include "rules/Storage.h"
#include "server/Days.h"
#include "server/Schema.h"
#include "server/Shared.h"
#include "server/handlers/Handlers.h"

using namespace ProjectUtils;

namespace {

Server::Sql& WithTables(Server::Sql& sql) {
    if (!IsClockStepped()) StepClock(true);
    Server::MakeTables(sql);
    return sql;
}

Server::Account& FarmOf(Server::World& world, const std::string& login) {
    if (!login.empty()) {
        const auto* account = world.FindByLogin(login);
        if (!account) throw std::runtime_error("this folder has no farm: its player has played only on another server");
        return *world.Change(account->Player.ShortUid);
    }
    world.CreateNeighbours();
    return world.Create("gen_farmer", world.content.Beginner());
}

}  // namespace

Farmer::Farmer(Server::Content& content, std::uint64_t seed, const std::string& folder, const std::string& login)
    : _content(content),
      _file(folder),
      _clock(1, login.empty() ? kBegin : Server::World::SavedTime(WithTables(_file.Tables()), std::time(nullptr))),
      _begin(_clock.Now()),
      _store(content, WithTables(_file.Tables()), _clock),
      _world(content, _file.Tables(), _store, _clock, seed),
      _account(FarmOf(_world, login)) {}

void Farmer::Keep() {
    Server::SqlTransaction transaction(_file.Tables());
    _world.Change(_account.Player.ShortUid);  // marks the farm to be saved: it has changed since the chores saved it
    _world.Save();
    transaction.Commit();
}

// ---- time ----------------------------------------------------------------------------------------------------

void Farmer::Spend(double seconds) {
    AdvanceClock(seconds);
    const std::int64_t before = _played;
    _playing += seconds;
    _played = std::int64_t(_playing);
    log.Played += _played - before;
    for (const std::string& type : _lacking) log.Lacking[type] += _played - before;
    for (auto& [type, wait] : waiting)
        if (!_waited.contains(type)) wait.Last = 0;
    for (const std::string& type : _waited) {
        Wait& wait = waiting[type];
        wait.All += _played - before;
        wait.Last += _played - before;
        wait.Longest = std::max(wait.Longest, wait.Last);
    }
}

void Farmer::SleepUntil(std::int64_t second) { AdvanceClock(double(std::max<std::int64_t>(0, second - Now()))); }

void Farmer::Play(std::int64_t seconds, const std::function<bool()>& enough) {
    constexpr std::int64_t kLook = 5;  // seconds to wait when there is nothing to do
    Arrive();
    const std::int64_t end = _played + seconds;
    while (_played < end && !enough()) {
        if (Round()) continue;
        log.Idle += kLook;
        log.BarnFull += kLook * (FillOf(StorageType::Barn) >= 1);
        log.SiloFull += kLook * (FillOf(StorageType::Silo) >= 1);
        Spend(kLook);
    }
    Leave();
}

// ---- requests ------------------------------------------------------------------------------------------------

bool Farmer::Ask(std::string_view method, const std::string& request, double seconds, std::string_view what) {
    books.Use = method;
    if (!what.empty()) books.Use.append(" ").append(what);
    OwnFarm farm = TheFarm();
    Server::Call call{_world, _account, farm, {}};
    std::string reply;  // not needed: the request has already changed the farm
    if (Server::FindHandler(method)->run(call, request, reply)) return false;
    Spend(seconds);
    return true;
}

bool Farmer::HasAll(const Consums& price) {
    bool has = true;
    for (const auto& one : price)
        if (!IsEnough(TheFarm(), one)) _lacking.insert(one.Type), has = false;
    return has;
}

bool Farmer::Round() {
    static constexpr bool (Farmer::* kHabits[])() = {
        &Farmer::Harvest, &Farmer::TakeRewards, &Farmer::Serve, &Farmer::LevelUp,    &Farmer::Extend,    &Farmer::Build,
        &Farmer::Make,    &Farmer::Sow,         &Farmer::Clear, &Farmer::OpenChests, &Farmer::Fertilize, &Farmer::LoadBoxes,
        &Farmer::Dig,     &Farmer::Tend,        &Farmer::Sell,  &Farmer::Shop,       &Farmer::Hurry,     &Farmer::Decorate,
    };
    LetGrow();
    Plan();
    _lacking.clear();
    bool busy = false;
    for (const auto habit : kHabits) busy |= (this->*habit)();
    return busy;
}

// ---- what is wanted ------------------------------------------------------------------------------------------

double Farmer::FillOf(StorageType storage) {
    const Farm farm = TheFarm();
    return double(GetPlayerCustomLong(farm.player, Inventory::FilledKey(storage))) /
           double(Inventory::Capacity(farm.player, storage, Inventory::CapacityFactor(farm, storage)));
}

void Farmer::Plan() {
    constexpr int kDeep = 4;  // levels of ingredients: a cake needs flour, and flour needs wheat
    const Farm farm = TheFarm();
    _wanted.clear();
    for (const auto& order : farm.player.Orders)
        if (OrderUtils::IsOpen(*order))
            for (const auto& product : order->Products) _wanted[product.Type] += double(product.Amount);
    for (const auto& box : farm.player.Lighthouse->Boxes)
        if (!box.Filled) _wanted[box.Type] += double(box.Amount);
    for (const auto& box : farm.player.Expedition->Boxes)
        if (!box.Filled) _wanted[box.Price.Type] += double(box.Price.Amount);
    for (const StorageType storage : {StorageType::Barn, StorageType::Silo})  // materials for the next extension
        if (const auto upgrade = Storage::NextUpgrade(farm, storage))
            for (const auto& price : upgrade->Price) _wanted[price.Type] += double(price.Amount);
    for (const auto& slot : farm.player.Slots) {  // feed for each animal
        const auto build = Buildings::Find(farm.player, slot->Bid);
        const auto* kind = build ? farm.config.FindBuild(build->Type) : nullptr;
        if (!kind || kind->Id == "field" || kind->Produce.size() != 1) continue;
        if (const auto* product = farm.config.FindProduct(kind->Produce[0]))
            for (const auto& price : product->Prices) _wanted[price.Type] += 2 * double(price.Amount);
    }
    auto level = _wanted;
    for (int i = 0; i < kDeep; ++i) {
        std::map<std::string, double, std::less<>> deeper;
        for (const auto& [type, amount] : level) {
            const auto* product = farm.config.FindProduct(type);
            if (!product || product->Group == "crops") continue;
            const double missing = std::min(amount, std::max(0., _wanted[type] - double(Owned(type))));
            for (const auto& price : product->Prices) deeper[price.Type] += missing * double(price.Amount);
        }
        for (const auto& [type, amount] : deeper) _wanted[type] += amount;
        level = std::move(deeper);
    }
    _waited.clear();
    for (const auto& [type, amount] : _wanted)
        if (double(Owned(type)) < amount) _waited.insert(type);
}

// Whether the farm has these goods, and of each crop enough to sow it again.
bool Farmer::CanSpare(const std::vector<Net::AuthResponse::Consum>& goods) {
    constexpr std::int64_t kSeeds = 8;
    return std::all_of(goods.begin(), goods.end(), [&](const auto& good) {
        const auto* product = Config().FindProduct(good.Type);
        return Owned(good.Type) >= good.Amount + (product && product->Group == "crops" ? kSeeds : 0);
    });
}

double Farmer::Missing(const std::string& product) {
    double coming = 0;
    for (const auto& slot : _account.Player.Slots)
        if (slot->Pid == product)
            if (const auto* data = Config().FindProduct(product))
                for (const auto& reward : data->Rewards)
                    if (reward.Type == product) coming += double(reward.Min);
    const auto wanted = _wanted.find(product);
    return (wanted == _wanted.end() ? 0 : wanted->second) - double(Owned(product)) - coming;
}
