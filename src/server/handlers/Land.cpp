#include "records/Buildings.h"
#include "records/requests/Buildings.h"
#include "records/requests/Production.h"
#include "records/static/Farm.h"
#include "rules/Buildings.h"
#include "rules/Growth.h"
#include "rules/Inventory.h"
#include "rules/Obstacles.h"
#include "rules/Regions.h"
#include "rules/Replacement.h"
#include "rules/Tasks.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

using namespace ProjectUtils;

Refusal Unlock(Call& call, const Requests::RegionUnlock& request) {
    OwnFarm& farm = call.farm;
    const auto* region = farm.config.FindRegion(request.Rid);
    const RegionUtils::Parts parts{request.Price, request.PriceProduct};
    if (Refusal refusal = RegionUtils::MayPay(farm, region, parts)) return refusal;
    const auto price = RegionUtils::GetPrice(*region, parts);
    if (!Take(farm, price)) return ErrorConsts::NOT_ENOUGH;
    TaskUtils::RemoveConsum(farm, price);
    if (RegionUtils::Pay(farm, *region, parts)) RegionUtils::Open(farm, *region);
    return {};
}

Refusal CreateGrass(Call& call, const Requests::BuildCreateGrass& request) {
    std::vector<GrowthUtils::Tile> tiles;
    for (const auto& tile : request.Tiles) tiles.push_back({tile.X, tile.Y});
    if (Refusal refusal = GrowthUtils::MayGrow(call.farm, request.Type, tiles)) return refusal;
    GrowthUtils::Grow(call.farm, request.Type, tiles);
    return {};
}

Refusal CollectNectar(Call& call, const Requests::SlotsCollectNectar& request) {
    if (Refusal refusal = GrowthUtils::MayCarryNectar(call.farm, request.Transactions)) return refusal;
    GrowthUtils::CountNectar(call.farm, request.Transactions);
    return {};
}

constexpr Handler kHandlers[] = {
    On<Unlock>,
    Does<Requests::BuildsRemoveEnvironmentObject>,
    On<CreateGrass>,
    On<CollectNectar>,
};

}  // namespace

std::span<const Handler> LandHandlers() { return kHandlers; }

}  // namespace Server
