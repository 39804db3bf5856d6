#include "records/requests/Buildings.h"
#include "records/requests/Production.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

constexpr Handler kHandlers[] = {
    Does<Requests::RegionUnlock>,
    Does<Requests::BuildsRemoveEnvironmentObject>,
    Does<Requests::BuildCreateGrass>,
    Does<Requests::SlotsCollectNectar>,
};

}  // namespace

std::span<const Handler> LandHandlers() { return kHandlers; }

}  // namespace Server
