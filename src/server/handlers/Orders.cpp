#include "records/requests/Progress.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

constexpr Handler kHandlers[] = {
    Does<Requests::OrdersAxelerate>, Does<Requests::OrdersComplete>, Does<Requests::OrdersCompleteAdv>,
    Does<Requests::OrdersRecreate>,  Does<Requests::OrdersSkip>,
};

}  // namespace

std::span<const Handler> OrderHandlers() { return kHandlers; }

}  // namespace Server
