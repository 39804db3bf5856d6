#include "records/requests/Buildings.h"
#include "records/FarmReplies.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

constexpr Handler kHandlers[] = {
    Does<Requests::BuildBuy>,
    Does<Requests::BuildsMove>,
    Does<Requests::BuildsPickupDecor>,
    Does<Requests::BuildsRepairBuilding>,
    Does<Requests::BuildsReplaceBuildingSite>,
};

}  // namespace

std::span<const Handler> BuildingHandlers() { return kHandlers; }

}  // namespace Server
