#include "rules/Deliveries.h"

#include "base/Json.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/requests/Sea.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Action.h"
#include "rules/Constants.h"
#include "rules/Timers.h"

namespace Requests {

using namespace BoatRentalUtils;
using namespace ProjectUtils;
using Net::AuthResponse::Timer;

namespace {

void SetFlag(OwnFarm& farm, Custom key, bool value) { SetPlayerCustomObject(farm, key, RawJson{ToJson(value)}); }
void SetCargo(OwnFarm& farm, const std::string& product) {
    SetPlayerCustomObject(farm, Custom::DeliveryId, RawJson{ToJson(product)});
}

void Hire(OwnFarm& farm, std::int64_t seconds) {
    SetPlayerCustomLong(farm, Custom::HireDuration, seconds);
    SetPlayerCustomLong(farm, Custom::HireTimer, farm.now);
}

std::int64_t ChoiceOf(const std::string& countId) {
    return countId.size() == 1 && countId[0] >= '1' && countId[0] < '1' + kChoices ? countId[0] - '0' : 0;
}

}  // namespace

// ---- the first hire is free

Refusal BoatRentalFreeDelivery::May(const Farm& farm) const {
    if (!MayUse(farm)) return ErrorConsts::BoatRental::HIRE_NOT_AVAILABLE;
    return GetPlayerCustomBool(farm.player, Custom::FreeDelivery) ? Refusal(ErrorConsts::BoatRental::FREE_DELIVERY_ENDED)
                                                                  : Refusal();
}

Outcome BoatRentalFreeDelivery::Do(OwnFarm& farm) const {
    Hire(farm, GetConstLong(farm, "freeDeliveryTime"));
    SetFlag(farm, Custom::FreeDelivery, true);
    return {};
}

// ---- hire

Refusal BoatRentalHireDelivery::May(const Farm& farm) const {
    using namespace ErrorConsts::BoatRental;
    if (!MayUse(farm) || !GetOffer(farm, OfferId) || UseTicket != (OfferId == kTicketOffer)) return HIRE_NOT_AVAILABLE;
    return HasTicket(farm) || IsInProgress(GetHire(farm), farm.now) ? Refusal(ALREADY_HIRE) : Refusal();
}

Consums BoatRentalHireDelivery::Price(const Farm& farm) const { return {GetOffer(farm, OfferId)->Price}; }

Outcome BoatRentalHireDelivery::Do(OwnFarm& farm) const {
    if (UseTicket)
        SetFlag(farm, Custom::HasTicketFreeDelivery, true);
    else
        Hire(farm, GetOffer(farm, OfferId)->Seconds);
    SetPlayerCustomLong(farm, Custom::DeliveryTimer, -1);  // it may leave at once
    return {};
}

// ---- a trip

Refusal BoatRentalStartDelivery::May(const Farm& farm) const {
    return MayUse(farm) ? MayFetch(farm, farm.config.FindProduct(Type)) : Refusal(ErrorConsts::BoatRental::HIRE_NOT_AVAILABLE);
}

Outcome BoatRentalStartDelivery::Do(OwnFarm& farm) const {
    if (HasTicket(farm)) SetFlag(farm, Custom::HasTicketFreeDelivery, false);
    SetCargo(farm, Type);
    SetPlayerCustomLong(farm, Custom::DeliveryTimer, farm.now);
    return {};
}

// ---- buying what it has brought

Refusal BoatRentalRewardDelivery::May(const Farm& farm) const {
    if (!GetCargo(farm)) return ErrorConsts::BoatRental::ORDERED_PRODUCT_NOT_AVAILABLE;
    if (IsInProgress(Timer{GetPause(farm).StartTime, kShortestTrip}, farm.now)) return ErrorConsts::BoatRental::NOT_READY;
    return ChoiceOf(CountId) ? Refusal() : Refusal(ErrorConsts::BoatRental::DELIVERY_QUANTITY_UNKNOWN);
}

Consums BoatRentalRewardDelivery::Price(const Farm& farm) const {
    const auto& product = *GetCargo(farm);
    return {{"coins", GetCount(farm, int(ChoiceOf(CountId)), product) * product.CoinsPrice}};
}

Outcome BoatRentalRewardDelivery::Do(OwnFarm& farm) const {
    const auto& product = *GetCargo(farm);
    const Consum bought{product.Id, GetCount(farm, int(ChoiceOf(CountId)), product)};
    SetCargo(farm, "");
    return {.Gained = {bought}};
}

}  // namespace Requests
