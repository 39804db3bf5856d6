#include "records/requests/Buildings.h"
#include "records/requests/Production.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

constexpr Handler kHandlers[] = {
    Does<Requests::SlotsOpenChest>,
    Does<Requests::BuildsRemoveChest>,
    Does<Requests::BuildsRemoveSubmarineBox>,
};

}  // namespace

std::span<const Handler> ChestHandlers() { return kHandlers; }

}  // namespace Server
