#include "rules/Lighthouse.h"

#include "records/Errors.h"
#include "records/Player.h"
#include "records/requests/Sea.h"
#include "rules/Action.h"
#include "rules/Tickets.h"
#include "rules/Timers.h"

namespace Requests {

using namespace LighthouseUtils;
namespace Codes = ErrorConsts::Lighthouse;

namespace {

Refusal Only(const Farm& farm, Phase wanted) {
    const Phase phase = PhaseOf(*farm.player.Lighthouse, farm.now);
    if (phase == wanted) return {};
    return phase == Phase::None ? Codes::NO_ORDER : phase == Phase::InTheWay ? Codes::IN_THE_WAY : Codes::NOT_IN_THE_WAY;
}

}  // namespace

// ---- filling the boxes

Refusal LighthouseFill::May(const Farm& farm) const {
    if (Refusal refusal = Only(farm, Phase::Filling)) return refusal;
    const Lighthouse& truck = *farm.player.Lighthouse;
    if (IsTimeUp(truck, farm.now)) return Codes::IN_THE_WAY;
    if (truck.Filled >= std::ssize(truck.Boxes)) return Codes::ALL_FILLED;
    if (Order < 0 || Order >= std::ssize(truck.Boxes) || Order / kBoxesInCarriage != CarriageFilledCount(truck))
        return Codes::OTHER_CARRIAGE;
    return truck.Boxes[std::size_t(Order)].Filled ? Codes::BOX_FILLED : Refusal();
}
Consums LighthouseFill::Price(const Farm& farm) const {
    if (UseTicket) return {{std::string(TicketUtils::TicketLighthouse), 1}};
    const LighthouseBox& box = farm.player.Lighthouse->Boxes[std::size_t(Order)];
    return {{box.Type, box.Amount}};
}
Outcome LighthouseFill::Do(OwnFarm& farm) const {
    Lighthouse& truck = *farm.player.Lighthouse;
    truck.Boxes[std::size_t(Order)].Filled = true;
    if (++truck.Filled % kBoxesInCarriage) return {};
    return {.Steps = {{TaskType::LIGHTHOUSE_FILL}}};
}

// ---- the trip

Refusal LighthouseStart::May(const Farm& farm) const { return Only(farm, Phase::Filling); }
Lighthouse LighthouseStart::Draw(const Farm& farm, Dice& dice) const {
    Lighthouse trip = *farm.player.Lighthouse;  // keeps the boxes, which tell how many trailers leave
    // If the time was up before this request, the truck left at that time.
    trip.Arrival = {IsTimeUp(trip, farm.now) ? trip.Expire.StartTime + trip.Expire.Duration : farm.now, trip.SkipTime};
    trip.Expire = {};
    trip.Rewards = DrawRewards(farm, dice);
    return trip;
}
Outcome LighthouseStart::Do(OwnFarm& farm, const Lighthouse& trip) const {
    *farm.player.Lighthouse = trip;
    return {.Steps = {{TaskType::LIGHTHOUSE_START}}};
}

Refusal LighthouseAxelerate::May(const Farm& farm) const { return Only(farm, Phase::InTheWay); }
Consums LighthouseAxelerate::Price(const Farm& farm) const { return {GetSkipPrice(farm)}; }
Outcome LighthouseAxelerate::Do(OwnFarm& farm) const {
    auto& arrival = farm.player.Lighthouse->Arrival;
    arrival.Duration -= ProjectUtils::GetTimeLeft(arrival, farm.now);
    return {};
}

// ---- unloading

Refusal LighthouseComplete::May(const Farm& farm) const { return Only(farm, Phase::Back); }
Lighthouse LighthouseComplete::Draw(const Farm& farm, Dice& dice) const { return DrawOrder(farm, dice); }
Outcome LighthouseComplete::Do(OwnFarm& farm, const Lighthouse& next) const {
    Outcome outcome{.Gained = farm.player.Lighthouse->Rewards};
    *farm.player.Lighthouse = next;
    return outcome;
}

}  // namespace Requests
