#include "records/requests/Buildings.h"

#include "records/Replies.h"
#include "records/static/Farm.h"
#include "rules/Buildings.h"
#include "rules/Inventory.h"
#include "rules/Placing.h"
#include "rules/Replacement.h"
#include "rules/TaskType.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

using namespace ProjectUtils;

Refusal Buy(Call& call, const Requests::BuildBuy& request) {
    OwnFarm& farm = call.farm;
    const BuildData* kind = farm.config.FindBuild(request.Type);
    if (!kind) return ErrorConsts::Builds::NO_BUILDING_INFO;
    BuildingOffer offer;
    if (Refusal refusal = MayBuyBuilding(farm, *kind, offer)) return refusal;
    if (Refusal refusal = MayStand(farm, *kind, request.X, request.Y)) return refusal;
    if (!IsEnough(farm, offer.Price)) return ErrorConsts::NOT_ENOUGH;
    const auto build = BuyBuilding(farm, *kind, offer, request.X, request.Y);
    if (build->Type == kind->Id && kind->Group == "greenhouse")
        call.Reply(Net::AuthResponse::ReciveDataBuildBuy{*farm.player.Vegetables});
    return {};
}

constexpr Handler kHandlers[] = {
    On<Buy>,
    Does<Requests::BuildsMove>,
    Does<Requests::BuildsPickupDecor>,
    Does<Requests::BuildsRepairBuilding>,
    Does<Requests::BuildsReplaceBuildingSite>,
};

}  // namespace

std::span<const Handler> BuildingHandlers() { return kHandlers; }

}  // namespace Server
