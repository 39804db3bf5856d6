#include "rules/Regions.h"

#include <algorithm>

#include "records/Errors.h"
#include "rules/Inventory.h"
#include "rules/Replacement.h"

namespace RegionUtils {

using Net::AuthResponse::Player;

std::vector<Net::AuthResponse::Consum> GetPrice(const Region& region, Parts parts) {
    std::vector<Net::AuthResponse::Consum> price;
    if (parts.PriceProduct) price = region.PriceProduct;
    if (parts.Price) price.push_back(region.Price);
    return ProjectUtils::Uniquelize(price);
}

Net::AuthResponse::RegionPrepaid GetPrepaid(const Player& player, std::string_view region) {
    const auto found = player.RegionsPrepaid.find(region);
    return found == player.RegionsPrepaid.end() ? Net::AuthResponse::RegionPrepaid() : found->second;
}

Refusal MayPay(const Farm& farm, const Region* region, Parts parts) {
    using namespace ErrorConsts::Regions;
    const Player& player = farm.player;
    const auto owned = [&](const std::string& id) {
        return std::find(player.Regions.begin(), player.Regions.end(), id) != player.Regions.end();
    };
    if (!region) return REGION_NOT_EXISTS;
    if (owned(region->Id)) return REGION_IS_ALREADY_OPEN;
    if (player.Level < region->NeedLevel) return INSUFFICIENT_PLAYER_LEVEL;
    if (!region->NeedRid.empty() && !owned(region->NeedRid)) return NO_REQUIRED_REGION;
    if (!region->NeedBid.empty() && std::none_of(player.Builds.begin(), player.Builds.end(),
                                                 [&](const auto& build) { return build->Type == region->NeedBid; }))
        return NO_REQUIRED_BUILDING;
    if (!parts.Price && !parts.PriceProduct) return ErrorConsts::REFUSED;
    const auto paid = GetPrepaid(player, region->Id);
    return (parts.Price && paid.PricePaid) || (parts.PriceProduct && paid.PriceProductPaid) ? Refusal(ALREADY_PAID) : Refusal();
}

bool Pay(Farm& farm, const Region& region, Parts parts) {
    auto& paid = farm.player.RegionsPrepaid[region.Id];
    paid.PricePaid |= parts.Price;
    paid.PriceProductPaid |= parts.PriceProduct;
    return paid.PricePaid && paid.PriceProductPaid;
}

bool GoesWithTheSale(std::string_view kind) {
    static constexpr std::string_view kKinds[] = {"lock", "sell_plate", "steel_enclosure", "ribbon_enclosure"};
    return std::find(std::begin(kKinds), std::end(kKinds), kind) != std::end(kKinds);
}

void Open(Farm& farm, const Region& region, const std::function<BuildPtr(const Net::AuthResponse::Build&)>& recordOf) {
    farm.player.Regions.push_back(region.Id);
    farm.player.RegionsPrepaid.erase(region.Id);
    for (const auto& preset : region.Builds) {
        if (GoesWithTheSale(preset.Type)) continue;
        BuildPtr record = recordOf ? recordOf(preset) : nullptr;
        if (!record) record = std::make_shared<Net::AuthResponse::Build>(preset);
        ProjectUtils::AddBuild(farm, record);
    }
}

}  // namespace RegionUtils
