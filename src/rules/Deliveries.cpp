#include "rules/Deliveries.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "records/Errors.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
#include "rules/Tickets.h"
#include "rules/Timers.h"

namespace BoatRentalUtils {

using namespace ProjectUtils;
using Net::AuthResponse::Timer;

std::optional<Offer> GetOffer(const Farm& farm, std::int64_t offer) {
    if (offer == kTicketOffer) return Offer{{std::string(TicketUtils::TicketBoatRental), 1}};
    if (offer < 1 || offer > 3) return {};
    const std::string number = std::to_string(offer);
    return Offer{{"ruby", GetConstLong(farm, "deliveryPrice" + number)}, GetConstLong(farm, "deliveryTime" + number)};
}

Timer GetHire(const Farm& farm) {
    return {GetPlayerCustomLong(farm.player, Custom::HireTimer), GetPlayerCustomLong(farm.player, Custom::HireDuration)};
}
Timer GetPause(const Farm& farm) {
    return {GetPlayerCustomLong(farm.player, Custom::DeliveryTimer), GetConstLong(farm, "deliveryInterval")};
}
bool HasTicket(const Farm& farm) { return GetPlayerCustomBool(farm.player, Custom::HasTicketFreeDelivery); }

bool MayUse(const Farm& farm) {
    const auto* boat = farm.config.FindBuild("delivery");
    return boat && farm.player.Level >= Buildings::NeededLevel(*boat);
}

const Net::Static::ProductData* GetCargo(const Farm& farm) {
    return farm.config.FindProduct(GetPlayerCustomString(farm.player, Custom::DeliveryId));
}

Refusal MayFetch(const Farm& farm, const Net::Static::ProductData* product) {
    using namespace ErrorConsts::BoatRental;
    if (!product || !product->Delivery || farm.player.Level < product->NeedLevel) return ORDERED_PRODUCT_NOT_AVAILABLE;
    if (IsInProgress(GetPause(farm), farm.now) || GetCargo(farm)) return NOT_READY;
    return HasTicket(farm) || IsInProgress(GetHire(farm), farm.now) ? Refusal() : NOT_HIRED_YET;
}

std::int64_t GetCount(const Farm& farm, int choice, const Net::Static::ProductData& product) {
    constexpr std::int64_t kOldHires = 1530704786;  // boats hired until then deliver fixed amounts
    if (GetPlayerCustomLong(farm.player, Custom::HireTimer) <= kOldHires)
        return GetConstLong(farm, "deliveryCount" + std::to_string(choice));
    const float worth = float(product.XpPrice) * (choice == 2 ? 2 : 1);
    if (choice == 1 || worth <= 0) return 1;
    return std::max<std::int64_t>(1, std::int64_t(std::ceil(float(GetConstLong(farm, "maxDeliveryPrice")) / worth)));
}

}  // namespace BoatRentalUtils
