#include "records/requests/Sea.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

constexpr Handler kHandlers[] = {
    Does<Requests::BoatRentalFreeDelivery>,
    Does<Requests::BoatRentalHireDelivery>,
    Does<Requests::BoatRentalRewardDelivery>,
    Does<Requests::BoatRentalStartDelivery>,
};

}  // namespace

std::span<const Handler> DeliveryHandlers() { return kHandlers; }

}  // namespace Server
