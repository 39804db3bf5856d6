#include "rules/Sales.h"

#include <algorithm>

#include "base/Dice.h"
#include "base/Lookup.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "records/static/Farm.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
#include "rules/Days.h"
#include "rules/Inventory.h"
#include "rules/Purchases.h"
#include "rules/Regions.h"
#include "rules/Timers.h"

using namespace ProjectUtils;
using Net::AuthResponse::Sale;
using Net::Static::SaleData;

namespace {

bool HasBuilding(const Farm& farm, const std::string& kind) {
    return !kind.empty() && (Buildings::Count(farm.player, kind) > 0 || Inventory::Owned(farm.player, kind) > 0);
}

// An offer with nothing but goods for buying land is only useful while the player still has to pay for a region with them.
bool SuitsLand(const Farm& farm, const SaleData& sale) {
    bool isForLand = false;
    for (const auto& region : farm.config.RegionDatas) {
        const auto pays = [&](const Net::AuthResponse::Consum& item) {
            return std::ranges::count(region.PriceProduct, item.Type, &Net::AuthResponse::Consum::Type) > 0;
        };
        if (sale.Items.empty() || !std::ranges::all_of(sale.Items, pays)) continue;
        isForLand = true;
        if (!RegionUtils::IsOwned(farm.player, region.Id) && !RegionUtils::GetPrepaid(farm.player, region.Id).PriceProductPaid)
            return true;
    }
    return !isForLand;
}

bool IsUseful(const Farm& farm, const SaleData& sale) { return !HasBuilding(farm, sale.CheckBuild) && SuitsLand(farm, sale); }

bool MayCome(const Farm& farm, const SaleData& sale) {
    const double payment = Purchases::UsualPayment(farm);
    return sale.IsEnabled && sale.Prob > 0 && farm.player.Level >= sale.Level &&
           (sale.CheckLevel <= 0 || farm.player.Level < sale.CheckLevel) && IsUseful(farm, sale) &&
           (sale.Type != "launching" || (sale.StartTime <= farm.now && farm.now < sale.EndTime)) && payment >= sale.MinPayment &&
           payment <= sale.MaxPayment && !SaleUtils::GetStoreId(sale).empty() &&
           !(sale.Oneoff && Contains(farm.player.Oneoff, "sale;" + sale.Id)) && !farm.player.Sales->OnCooldown.contains(sale.Id);
}

Net::AuthResponse::Timer TimerOf(const Sale& offer, const SaleData& sale) {
    const bool dated = sale.Type == "launching";
    return {offer.StartTime, dated ? std::max<std::int64_t>(0, sale.EndTime - offer.StartTime) : sale.Duration};
}

// `id` is that of an offer or of a type of offers.
void Pause(OwnFarm& farm, const std::string& id, std::int64_t until) {
    auto& paused = farm.player.Sales->OnCooldown;
    if (until > farm.now) paused[id] = std::max(paused[id], until);
}

// Pauses the offer and the other offers that it lists.
void Pause(OwnFarm& farm, const SaleData& sale, bool bought) {
    const std::int64_t until = farm.now + (bought ? sale.BoughtDelay : sale.SkipDelay);
    Pause(farm, sale.Id, until);
    for (const std::string& id : bought ? sale.BoughtIds : sale.SkipIds) Pause(farm, id, until);
}

// Pauses the ended offer. Its type has been paused since the purchase or the end, which may have been long ago. Makes it the last
// chance if the player saw it and didn't buy.
void End(OwnFarm& farm, const Sale& ended, const SaleData& sale) {
    Pause(farm, sale, ended.Bought);
    const auto timer = TimerOf(ended, sale);
    const std::int64_t end = IsExpired(timer, farm.now) ? timer.StartTime + timer.Duration : farm.now;
    if (!ended.Bought) Pause(farm, sale.Type, end + sale.Interval);
    const bool regretted = !ended.Bought && !ended.IsNew && IsUseful(farm, sale);
    if (regretted) farm.player.Sales->LastChance = Sale{.Id = sale.Id, .StartTime = farm.now, .IsNew = true};
}

// An offer with dates can come again every year. Then the player may still have the one from an earlier year.
bool IsFromEarlierYear(const Sale& offer, const SaleData& sale) {
    return sale.Type == "launching" && offer.StartTime < sale.StartTime;
}

const SaleData* Draw(const Farm& farm, Dice& dice, std::string_view type) {
    double all = 0;
    for (const SaleData& sale : farm.config.SaleDatas) all += sale.Type == type && MayCome(farm, sale) ? sale.Prob : 0;
    double at = dice.Share() * all;
    for (const SaleData& sale : farm.config.SaleDatas)
        if (sale.Type == type && MayCome(farm, sale) && (at -= sale.Prob) < 0) return &sale;
    return nullptr;
}

}  // namespace

namespace SaleUtils {

std::optional<Net::AuthResponse::Timer> GetTimer(const Farm& farm, const SaleData& sale) {
    for (const auto& [type, slot] : farm.player.Sales->Slots)
        if (slot.Id == sale.Id) return TimerOf(slot, sale);
    return {};
}

bool IsAvailable(const Farm& farm, const SaleData& sale) {
    const auto timer = GetTimer(farm, sale);
    return timer && sale.Prob > 0 && !HasBuilding(farm, sale.CheckBuild) && !IsExpired(*timer, farm.now);
}

Dictionary<Sale> GetAvailableSaleSlots(const Farm& farm) {
    Dictionary<Sale> available;
    for (const auto& [type, slot] : farm.player.Sales->Slots) {
        const SaleData* sale = farm.config.FindSale(slot.Id);
        if (!slot.Bought && sale && IsAvailable(farm, *sale)) available.emplace(type, slot);
    }
    return available;
}

const SaleData* GetLastChance(const Farm& farm) {
    const auto& last = farm.player.Sales->LastChance;
    const SaleData* sale = last && last->IsNew ? farm.config.FindSale(last->Id) : nullptr;
    return sale && sale->Prob > 0 && !GetTimer(farm, *sale) && IsUseful(farm, *sale) ? sale : nullptr;
}

void MarkAsBought(OwnFarm& farm, const SaleData& sale) {
    auto& sales = *farm.player.Sales;
    bool ended = true;
    for (auto& [type, slot] : sales.Slots)
        if (slot.Id == sale.Id) slot.Bought = true, ended = false;
    ended ? Pause(farm, sale, true) : Pause(farm, sale.Type, farm.now + sale.Interval);
    if (sales.LastChance && sales.LastChance->Id == sale.Id) sales.LastChance.reset();
}

void Renew(OwnFarm& farm, Dice& dice) {
    auto& sales = *farm.player.Sales;
    std::erase_if(sales.OnCooldown, [&](const auto& rest) { return rest.second <= farm.now; });
    const auto available = GetAvailableSaleSlots(farm);
    std::erase_if(sales.Slots, [&](const auto& slot) {
        const SaleData* sale = farm.config.FindSale(slot.second.Id);
        if (sale && IsFromEarlierYear(slot.second, *sale)) return true;  // without a pause, so that this year's can come at once
        if (available.contains(slot.first)) return false;
        if (sale) End(farm, slot.second, *sale);
        return true;
    });
    constexpr const char* kFromLevel[] = {"salesConstantMinLevel", "salesSituationalMinLevel", "salesLaunchingMinLevel"};
    for (std::size_t i = 0; i < std::size(kTypes); ++i) {
        const std::string type(kTypes[i]);
        if (farm.player.Level < GetConstLong(farm, kFromLevel[i]) || sales.Slots.contains(type) ||
            sales.OnCooldown.contains(type))
            continue;
        if (const SaleData* sale = Draw(farm, dice, type))
            sales.Slots[type] = {.Id = sale->Id, .StartTime = farm.now, .StartDay = farm.now / kDay, .IsNew = true};
    }
}

}  // namespace SaleUtils
