#include "Player.h"

#include <algorithm>

#include "base/Lookup.h"
#include "records/requests/Buildings.h"
#include "records/requests/Player.h"
#include "records/requests/Production.h"
#include "records/requests/Progress.h"
#include "rules/Buildings.h"
#include "rules/Chests.h"
#include "rules/Constants.h"
#include "rules/Inventory.h"
#include "rules/LevelUp.h"
#include "rules/Obstacles.h"
#include "rules/Orders.h"
#include "rules/Placing.h"
#include "rules/Regions.h"
#include "rules/Repairs.h"
#include "rules/Rewards.h"
#include "rules/Slots.h"
#include "rules/Storage.h"
#include "server/Days.h"
#include "server/Schema.h"
#include "server/handlers/Handlers.h"

using namespace ProjectUtils;
using Net::Static::BuildData;
using Net::Static::ProductData;

namespace {

Server::Sqlite& WithTables(Server::Sqlite& sql) {
    Server::MakeTables(sql);
    return sql;
}

}  // namespace

PatientPlayer::PatientPlayer(const Server::Content& content, std::uint64_t seed)
    : _sql(""),
      _clock(1, 0),
      _store(content, WithTables(_sql), _clock),
      _world(content, _sql, _store, _clock, seed),
      _account(_world.Create("gen_patient_player", content.Beginner())),
      _start(_clock.Now()),
      _now(_start) {
    Server::Days::LogIn(_world, _account, _now);
}

double PatientPlayer::FillOf(StorageType storage) {
    const Farm farm = TheFarm();
    const std::string filled = std::string(StorageName(storage)) + "Filled";
    return double(GetPlayerCustomLong(farm.player, filled)) /
           double(StorageCapacity(farm.player, storage, StorageFactor(farm, storage)));
}

bool PatientPlayer::Ask(std::string_view method, const std::string& request, double seconds) {
    OwnFarm farm = TheFarm();
    Server::Call call{_world, _account, farm, {}};
    if (Server::FindHandler(method)->run(call, request)) return false;
    _part += seconds;
    _now += std::int64_t(_part);
    _part -= double(std::int64_t(_part));
    return true;
}

void PatientPlayer::PlayUntil(std::int64_t second) {
    constexpr std::int64_t kLook = 5;  // seconds until he looks again
    while (Now() < second) {
        if (Round()) continue;
        log.Idle += kLook;
        log.BarnFull += kLook * (FillOf(StorageType::Barn) >= 1);
        log.SiloFull += kLook * (FillOf(StorageType::Silo) >= 1);
        _now += kLook;
    }
}

bool PatientPlayer::Round() {
    CarryNectar();
    bool busy = Harvest();
    Plan();
    busy |= Serve();
    busy |= Grow();
    busy |= Make();
    busy |= Sow();
    busy |= Clear();
    busy |= Fertilize();
    busy |= Trade();
    return busy;
}

// ---- what is wanted ------------------------------------------------------------------------------------------

std::int64_t PatientPlayer::Owned(const std::string& product) const { return OwnedAmount(_account.Player, product); }

void PatientPlayer::Plan() {
    constexpr int kDeep = 4;  // a cake from flour from wheat
    const Farm farm = TheFarm();
    _wanted.clear();
    for (const auto& order : farm.player.Orders)
        if (OrderUtils::IsOpen(*order))
            for (const auto& product : order->Products) _wanted[product.Type] += double(product.Amount);
    for (const auto& slot : farm.player.Slots) {  // the animals are always hungry
        const auto build = FindBuild(farm.player, slot->Bid);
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
}

// He never gives the last seed away.
bool PatientPlayer::CanSpare(const std::vector<Net::AuthResponse::Consum>& goods) {
    constexpr std::int64_t kSeeds = 8;
    return std::all_of(goods.begin(), goods.end(), [&](const auto& good) {
        const auto* product = Config().FindProduct(good.Type);
        return Owned(good.Type) >= good.Amount + (product && product->Group == "crops" ? kSeeds : 0);
    });
}

double PatientPlayer::Missing(const std::string& product) {
    double coming = 0;
    for (const auto& slot : _account.Player.Slots)
        if (slot->Pid == product)
            if (const auto* data = Config().FindProduct(product))
                for (const auto& reward : data->Rewards)
                    if (reward.Type == product) coming += double(reward.Min);
    const auto wanted = _wanted.find(product);
    return (wanted == _wanted.end() ? 0 : wanted->second) - double(Owned(product)) - coming;
}

// The bees do it, and need nobody.
void PatientPlayer::CarryNectar() {
    const Farm farm = TheFarm();
    if (_now < _nextNectar) return;
    _nextNectar = _now + GetConstLong(farm, "nectarInterval");
    Requests::SlotsCollectNectar carried;
    std::vector<std::string> bushes;
    for (const auto& slot : farm.player.Slots)
        if (slot->Pid == "nectar" && !SlotUtils::IsDry(*slot)) bushes.push_back(std::to_string(slot->Id));
    for (const auto& slot : farm.player.Slots)
        if (slot->Pid == "honey" && !bushes.empty() && slot->Count < SlotUtils::GetNectarNeeded(farm.config))
            carried.Transactions[bushes[std::size_t(slot->Count) % bushes.size()] + "_" + std::to_string(slot->Id)] = 1;
    if (!carried.Transactions.empty()) Do(carried, 0);
}

// ---- reaping, sowing, feeding, baking ------------------------------------------------------------------------

bool PatientPlayer::Harvest() {
    bool busy = false;
    const auto slots = _account.Player.Slots;
    for (const auto& slot : slots) {
        const Farm farm = TheFarm();
        const auto build = FindBuild(farm.player, slot->Bid);
        if (!build || SlotUtils::MayCollect(farm, *slot, *build)) continue;
        const auto* product = farm.config.FindProduct(slot->Pid);
        const auto storage = StorageOf(farm.config, product->Rewards.empty() ? slot->Pid : product->Rewards[0].Type);
        if (storage && FillOf(*storage) >= 1) continue;
        busy |= Do(Requests::SlotsCollect{slot->Id}, build->Type == "field" ? kStroke : kTap);
    }
    return busy;
}

bool PatientPlayer::Sow() {
    bool busy = false;
    const auto slots = _account.Player.Slots;
    for (const auto& slot : slots) {
        const Farm farm = TheFarm();
        const auto build = FindBuild(farm.player, slot->Bid);
        if (!build || build->Type != "field" || !SlotUtils::IsEmpty(*slot)) continue;
        const ProductData* best = nullptr;
        double most = 0;
        for (const std::string& id : farm.config.FindBuild("field")->Produce) {
            const auto* crop = farm.config.FindProduct(id);
            if (!crop || crop->NeedLevel > farm.player.Level || !CheckIsCanBuy(farm, crop->Prices)) continue;
            constexpr double kStock = 12;  // of each, so that there is always seed
            const double value = (Missing(id) + kStock) * double(crop->CoinsPrice);
            if (value > most) best = crop, most = value;
        }
        if (best) busy |= Do(Requests::SlotsProduce{slot->Id, best->Id}, kStroke);
    }
    return busy;
}

bool PatientPlayer::Make() {
    bool busy = false;
    const auto slots = _account.Player.Slots;
    for (const auto& slot : slots) {
        const Farm farm = TheFarm();
        const auto build = FindBuild(farm.player, slot->Bid);
        const auto* kind = build ? farm.config.FindBuild(build->Type) : nullptr;
        if (!kind || kind->Id == "field" || !SlotUtils::IsEmpty(*slot)) continue;
        const ProductData* best = nullptr;
        double most = 0;
        for (const std::string& id : kind->Produce) {
            const auto* product = farm.config.FindProduct(id);
            if (!product || SlotUtils::MayProduce(farm, *slot, *build, *product) || !CanSpare(product->Prices)) continue;
            const double stock = product->Group == "feed" ? 6 : 3;  // he keeps some of each
            const double value = (Missing(id) + stock) * double(product->CoinsPrice);
            if (value > most) best = product, most = value;
        }
        if (best) busy |= Do(Requests::SlotsProduce{slot->Id, best->Id}, kTap);
    }
    return busy;
}

// ---- customers -----------------------------------------------------------------------------------------------

bool PatientPlayer::Serve() {
    bool busy = false;
    const auto orders = _account.Player.Orders;
    const auto unmade = GetNonProducedProducts(TheFarm());
    for (const auto& order : orders) {
        const Farm farm = TheFarm();
        if (OrderUtils::IsOver(*order, farm.now)) {
            if (Do(Requests::OrdersRecreate{order->Id}, kTap)) busy = true;
            continue;
        }
        if (!OrderUtils::IsOpen(*order)) continue;
        const auto rewards = order->Rewards;
        if (CanSpare(order->Products) && Do(Requests::OrdersComplete{order->Id}, kWindow)) {
            busy = true;
            ++log.Orders;
            for (const auto& reward : rewards) (reward.Type == "coins" ? log.CoinsFromOrders : log.XpFromOrders) += reward.Amount;
            continue;
        }
        constexpr std::int64_t kPatience = 1800;
        const bool old = farm.now - _seen.try_emplace(order->Id, farm.now).first->second > kPatience;
        const bool hopeless = old || std::any_of(order->Products.begin(), order->Products.end(),
                                                 [&](const auto& product) { return Contains(unmade, product.Type); });
        if (hopeless && farm.player.Level >= 4 && Do(Requests::OrdersSkip{order->Id}, kWindow)) busy = true, ++log.Skipped;
    }
    return busy;
}

// ---- what makes the farm larger ------------------------------------------------------------------------------

bool PatientPlayer::Grow() {
    bool busy = false;
    if (!PlayerUtils::MayLevelUp(TheFarm()) && Do(Requests::PlayerLevelUp{}, kWindow)) {
        busy = true;
        log.News += "  LEVEL " + std::to_string(_account.Player.Level);
    }
    if (!MayGetMyGift(TheFarm())) busy |= Do(Requests::PlayerGetMyGift{}, kTap);
    for (const StorageType storage : {StorageType::Barn, StorageType::Silo}) {
        const Farm farm = TheFarm();
        const auto upgrade = GetStorageUpgrade(farm, storage);
        const std::string name(StorageName(storage));
        constexpr double kTight = 0.7;
        if (upgrade && FillOf(storage) > kTight && CountStanding(farm.player, name) && CheckIsCanBuy(farm, upgrade->Price) &&
            Do(Requests::ConsumsUpgradeStorage{name}, kWindow))
            busy = true, log.News += "  +" + name;
    }
    for (const auto& region : Config().RegionDatas)
        for (const bool goods : {false, true})
            if (const RegionUtils::Parts parts{!goods, goods}; !RegionUtils::MayPay(TheFarm(), &region, parts) &&
                                                               CheckIsCanBuy(TheFarm(), RegionUtils::GetPrice(region, parts)) &&
                                                               Do(Requests::RegionUnlock{region.Id, !goods, goods}, kWindow))
                busy = true, log.News += "  land" + region.Id + (goods ? " papers" : " paid");
    const auto builds = _account.Player.Builds;
    for (const auto& build : builds) {
        const Farm farm = TheFarm();
        const auto* kind = farm.config.FindBuild(build->Type);
        if (!kind) continue;
        if (kind->Group == "site" && !MayFinishSite(farm, *build)) {
            const std::string made = ReplacerOf(farm, *build);
            if (Do(Requests::BuildsReplaceBuildingSite{build->Id, 0, build->Type}, kWindow)) busy = true, log.News += "  " + made;
        } else if (kind->Group == "repair" && !MayRepair(farm, *build) && CheckIsCanBuy(farm, kind->RemovePrices)) {
            if (Do(Requests::BuildsRepairBuilding{build->Id, 0, build->Type}, kWindow))
                busy = true, log.News += "  " + kind->RemoveReplacer;
        } else if ((kind->Group == "yard" || kind->Group == "produce") && kind->Id != "field") {
            const auto* price =
                SlotUtils::GetSlotPrice(farm.config, *build, std::ssize(SlotUtils::SlotsOf(farm.player, build->Id)));
            if (price && IsEnough(farm, *price) && Do(Requests::SlotsBuy{build->Id}, kTap))
                busy = true, log.News += "  +" + build->Type;
        }
    }
    return Build() || busy;
}

bool PatientPlayer::Build() {
    constexpr std::string_view kGroups[] = {"produce", "yard", "hive", "flower", "fruit_tree", "market"};
    for (const BuildData& kind : Config().BuildDatas) {
        const Farm farm = TheFarm();
        BuildingOffer offer;
        if (!Contains(kGroups, kind.Group) || MayBuyBuilding(farm, kind, offer) || !IsEnough(farm, offer.Price)) continue;
        for (const auto& region : farm.config.RegionDatas)
            for (const auto& area : region.Areas)
                for (std::int64_t x = area.X; x < area.X + area.Width; ++x)
                    for (std::int64_t y = area.Y; y < area.Y + area.Height; ++y)
                        if (!MayStand(farm, kind, x, y) && Do(Requests::BuildBuy{x, y, kind.Id}, kWindow)) {
                            log.News += "  (" + kind.Id + ")";
                            return true;
                        }
        log.News += "  NO ROOM for " + kind.Id;
    }
    return false;
}

bool PatientPlayer::Clear() {
    const auto builds = _account.Player.Builds;
    for (const auto& build : builds) {
        const Farm farm = TheFarm();
        const auto* kind = farm.config.FindBuild(build->Type);
        if (!kind) continue;
        if (ChestUtils::HasLock(*kind)) {
            if (!ChestUtils::MayOpen(farm, *build)) return Do(Requests::BuildsRemoveChest{build->Id, 0, build->Type}, kTap);
            if (!ChestUtils::MayUnlock(farm, *build, false)) return Do(Requests::SlotsOpenChest{build->Id, false}, kTap);
            if (!ChestUtils::MayUnlock(farm, *build, true) && Owned("golden_key") > 0)
                return Do(Requests::SlotsOpenChest{build->Id, true}, kTap);
        } else if (ObstacleUtils::IsWildPlant(*kind) || ObstacleUtils::IsGrass(*kind)) {
            const bool saw = kind->Group == "decor_tree";  // fruit trees want them, too
            if (!ObstacleUtils::MayClear(farm, *build) && CheckIsCanBuy(farm, kind->RemovePrices) &&
                (!saw || Owned("saw") >= 5 || farm.player.Level < 6) &&
                Do(Requests::BuildsRemoveEnvironmentObject{build->Id, 0, build->Type}, kTap))
                return true;
        } else if (kind->Group == "fruit_tree" && !MayRemoveFruitTree(farm, *build) && CheckIsCanBuy(farm, kind->RemovePrices)) {
            if (Do(Requests::BuildsRemoveFruitTree{build->Id, 0, build->Type}, kTap)) return true;
        }
    }
    return false;
}
