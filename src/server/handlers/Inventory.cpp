#include "records/requests/Production.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

constexpr Handler kHandlers[] = {
    Does<Requests::ConsumsBuy>,
    Does<Requests::ConsumsUpgradeStorage>,
};

}  // namespace

std::span<const Handler> InventoryHandlers() { return kHandlers; }

}  // namespace Server
