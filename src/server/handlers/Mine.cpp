#include "records/requests/Shop.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

constexpr Handler kHandlers[] = {
    Does<Requests::PaymentsBuyCaveSoft>,
    Does<Requests::PaymentsGetCaveReward>,
};

}  // namespace

std::span<const Handler> MineHandlers() { return kHandlers; }

}  // namespace Server
