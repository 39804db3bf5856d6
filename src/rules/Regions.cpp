#include "rules/Regions.h"

#include "base/Lookup.h"
#include "records/Buildings.h"
#include "records/Consum.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "rules/Buildings.h"
#include "rules/Inventory.h"
#include "rules/Replacement.h"

namespace RegionUtils {

using Net::AuthResponse::Player;

bool IsOwned(const Player& player, std::string_view region) { return region.empty() || Contains(player.Regions, region); }

std::vector<Net::AuthResponse::Consum> GetPrice(const Region& region, Parts parts) {
    std::vector<Net::AuthResponse::Consum> price;
    if (parts.PriceProduct) price = region.PriceProduct;
    if (parts.Price) price.push_back(region.Price);
    return ProjectUtils::Uniquelize(price);
}

Net::AuthResponse::RegionPrepaid GetPrepaid(const Player& player, std::string_view region) {
    return ValueOf(player.RegionsPrepaid, region);
}

Refusal MayPay(const Farm& farm, const Region* region, Parts parts) {
    using namespace ErrorConsts::Regions;
    const Player& player = farm.player;
    if (!region) return REGION_NOT_EXISTS;
    if (IsOwned(player, region->Id)) return REGION_IS_ALREADY_OPEN;
    if (player.Level < region->NeedLevel) return INSUFFICIENT_PLAYER_LEVEL;
    if (!IsOwned(player, region->NeedRid)) return NO_REQUIRED_REGION;
    if (!region->NeedBid.empty() && Buildings::CountStanding(player, region->NeedBid) == 0) return NO_REQUIRED_BUILDING;
    if (!parts.Price && !parts.PriceProduct) return ErrorConsts::REFUSED;
    const auto paid = GetPrepaid(player, region->Id);
    return (parts.Price && paid.PricePaid) || (parts.PriceProduct && paid.PriceProductPaid) ? Refusal(ALREADY_PAID) : Refusal();
}

bool Pay(OwnFarm& farm, const Region& region, Parts parts) {
    auto& paid = farm.player.RegionsPrepaid[region.Id];
    paid.PricePaid |= parts.Price;
    paid.PriceProductPaid |= parts.PriceProduct;
    return paid.PricePaid && paid.PriceProductPaid;
}

bool DisappearsWhenBought(std::string_view kind) {
    static constexpr std::string_view LockBuildList[] = {"lock", "sell_plate", "steel_enclosure", "ribbon_enclosure"};
    return Contains(LockBuildList, kind);
}

void Open(OwnFarm& farm, const Region& region) {
    farm.player.Regions.push_back(region.Id);
    farm.player.RegionsPrepaid.erase(region.Id);
    for (const auto& preset : region.Builds)
        if (!DisappearsWhenBought(preset.Type)) Replacement::Add(farm, std::make_shared<Net::AuthResponse::Build>(preset));
}

}  // namespace RegionUtils
