#include "records/requests/Sea.h"
#include "records/requests/Shop.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

constexpr Handler kHandlers[] = {
    Does<Requests::MineAdd>,
    Does<Requests::MineComplete>,
    Does<Requests::MineOpen>,
    Does<Requests::PaymentsBuyCaveSoft>,
    Does<Requests::PaymentsGetCaveReward>,
};

}  // namespace

std::span<const Handler> MineHandlers() { return kHandlers; }

}  // namespace Server
