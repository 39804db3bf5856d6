#include "records/Player.h"
#include "records/requests/Buildings.h"
#include "records/requests/Production.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Action.h"
#include "rules/Growth.h"
#include "rules/Regions.h"

// Buying regions, and the growth of grass and nectar.
namespace Requests {

// ---- paying one or both prices of a region (rules/Regions.h)

Refusal RegionUnlock::May(const Farm& farm) const {
    return RegionUtils::MayPay(farm, farm.config.FindRegion(Rid), {Money, Goods});
}
Consums RegionUnlock::Price(const Farm& farm) const {
    return RegionUtils::GetPrice(*farm.config.FindRegion(Rid), {Money, Goods});
}
Outcome RegionUnlock::Do(OwnFarm& farm) const {
    const auto& region = *farm.config.FindRegion(Rid);
    if (RegionUtils::Pay(farm, region, {Money, Goods})) RegionUtils::Open(farm, region);
    return {};
}

// ---- grass and nectar: the game chooses the places, the server checks them

Refusal BuildCreateGrass::May(const Farm& farm) const { return GrowthUtils::MayGrow(farm, Type, Tiles); }
Outcome BuildCreateGrass::Do(OwnFarm& farm) const { return {.Built = GrowthUtils::Grow(farm, Type, Tiles)}; }

Refusal SlotsCollectNectar::May(const Farm& farm) const { return GrowthUtils::MayCarryNectar(farm, Transactions); }
Outcome SlotsCollectNectar::Do(OwnFarm& farm) const {
    GrowthUtils::CarryNectar(farm, Transactions);
    return {};
}

}  // namespace Requests
