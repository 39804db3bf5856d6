#include <algorithm>

#include <optional>

#include "base/Lookup.h"
#include "records/Buildings.h"
#include "records/Consum.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/AdvertLimits.h"
#include "rules/Constants.h"
#include "rules/Inventory.h"
#include "rules/Kinds.h"
#include "rules/Slots.h"
#include "rules/Tickets.h"

namespace SlotUtils {

using namespace ProjectUtils;
using Net::Static::BuildData;
using Net::Static::ProductData;

namespace {

// Lets the work that is queued behind the slot, from the time `from` on, begin `seconds` earlier.
void MoveEarlier(OwnFarm& farm, const Slot& slot, std::int64_t seconds, std::int64_t from) {
    for (const auto& other : farm.player.Slots)
        if (other->Bid == slot.Bid && other->Id != slot.Id && InProgress(*other, farm.now) && other->StartTime >= from)
            other->StartTime -= seconds;
}

std::optional<Advert> AdvertFor(const Farm& farm, const Build& build) { return Kinds::Of(farm.config, build.Type).SpeedUpAdvert; }
bool Queues(const Farm& farm, const Build& build) { return Kinds::Of(farm.config, build.Type).Work == Kinds::Work::Queue; }

}  // namespace

// ---- produce

std::vector<Net::AuthResponse::Consum> GetProducePrice(const Farm& farm, const ProductData& product) {
    auto prices = product.Prices;
    const std::int64_t coins = product.CoinsPrice * GetConstLong(farm, "seedPriceFactor");
    const bool isLeft = farm.effects.Spendable(farm, product.Id) > 0 || farm.effects.IsComing(product.Id);
    for (auto& price : prices)
        if (price.Type == product.Id && !isLeft && coins > 0) price = {"coins", coins * price.Amount};
    return prices;
}

Refusal MayProduce(const Farm& farm, const Slot& slot, const Build& build, const ProductData& product) {
    if (!IsEmpty(slot)) return ErrorConsts::Slots::SLOT_IN_PROCESS;
    const BuildData& kind = Kinds::Named(farm.config, build.Type);
    const bool makes = Contains(kind.Produce, product.Id);
    const Kinds::Work work = Kinds::Of(kind).Work;
    const bool asked = work == Kinds::Work::Queue || work == Kinds::Work::Each;
    if (!makes || !asked || farm.player.Level < product.NeedLevel) return ErrorConsts::Slots::PRODUCTION_IS_UNAVAILABLE;
    return {};
}

void Produce(OwnFarm& farm, Slot& slot, const Build& build, const ProductData& product) {
    const std::int64_t start = GetQueueStart(farm, build, slot);
    ProduceBegin(farm, slot, product.Id, build);
    slot.StartTime = start;
}

// ---- collect

Refusal MayCollect(const Farm& farm, const Slot& slot, const Build& build) {
    if (IsEmpty(slot)) return ErrorConsts::Slots::SLOT_IS_EMPTY;
    if (!Kinds::Of(farm.config, build.Type).IsCollected) return ErrorConsts::Slots::INCORRECT_SLOT_PRODUCT;
    const bool ready = slot.Pid == kHoney ? slot.Count >= GetNectarNeeded(farm.config) : IsComplete(slot, farm.now);
    return ready || !farm.config.FindProduct(slot.Pid) ? Refusal() : ErrorConsts::Slots::SLOT_STILL_PRODUCING;
}

std::int64_t GetFertilizedBonus(const Farm& farm, const Slot& slot, const Build& build) {
    const std::string_view bonus = Kinds::Of(farm.config, build.Type).FertilizedBonus;
    return slot.Fertilized && !bonus.empty() ? std::max(0, GetConstInt(farm, bonus)) : 0;
}

void Collect(OwnFarm& farm, Slot& slot, const Build& build) {
    const ProductData* product = farm.config.FindProduct(slot.Pid);
    Slot next{.Id = slot.Id, .Bid = slot.Bid, .Pid = {}, .NetworkWait = slot.NetworkWait};
    if (slot.Pid == kHoney)
        next.StartTime = slot.StartTime, next.Duration = slot.Duration, next.Pid = slot.Pid;
    else
        next.Count = slot.Count + 1;
    slot = std::move(next);
    if (product && slot.Count < product->CollectLimit)
        ProduceBegin(farm, slot, product->Id, build);
    else if (Kinds::Of(farm.config, build.Type).DriesUp)  // IsDry needs kDry, but CollectLimit may be lower
        slot.Count = std::max(slot.Count, kDry);
}

// ---- cancel

Refusal MayCancel(const Farm& farm, const Slot& slot, const Build& build) {
    if (IsEmpty(slot)) return ErrorConsts::Slots::SLOT_IS_EMPTY;
    if (farm.player.Level < GetConstInt(farm, "produceCancelLevel"))
        return ErrorConsts::Slots::INSUFFICIENT_PLAYER_LEVEL_TO_CANCEL;
    const bool queued = Queues(farm, build) && InProgress(slot, farm.now) && !IsFirstProduceSlot(farm, slot);
    return queued && CanProduceCancel(farm, slot) ? Refusal() : ErrorConsts::Slots::SLOT_CANT_BE_CANCELLED;
}

void Cancel(OwnFarm& farm, Slot& slot) {
    const std::int64_t start = slot.StartTime, duration = slot.Duration;
    Reset(slot);
    MoveEarlier(farm, slot, duration, start);
}

// ---- accelerate

Skip GetSkip(const Farm& farm, const Build& build, const Slot& slot, bool useTicket) {
    const std::int64_t left = GetTimeLeft(farm, slot);
    if (useTicket)
        return {std::min(left, GetConstLong(farm, "advSpeedupTimer")), {std::string(TicketUtils::TicketProduceAccelerate), 1}};
    return {left, {"ruby", GetSkipPrice(farm, build, slot)}};
}

void Accelerate(OwnFarm& farm, Slot& slot, const Build& build, std::int64_t seconds) {
    if (slot.Pid == kHoney)
        slot.Count = std::max(slot.Count, GetNectarNeeded(farm.config));
    else
        slot.Duration = std::max<std::int64_t>(0, slot.Duration - seconds);
    if (Queues(farm, build)) MoveEarlier(farm, slot, seconds, slot.StartTime);
}

Refusal MayAdvAccelerate(const Farm& farm, const Slot& slot, const Build& build) {
    const auto advert = AdvertFor(farm, build);
    if (IsEmpty(slot)) return ErrorConsts::Slots::SLOT_IS_EMPTY;
    if (!advert || slot.Duration < 0) return ErrorConsts::Slots::UNABLE_TO_ACCELERATE_SLOT;
    if (*advert == Advert::Produce &&
        slot.AdvCounter >= GetConstLong(farm, farm.player.Paying ? "advVipOneProduceCount" : "advOneProduceCount"))
        return ErrorConsts::Adv::ADV_ACCELERATIONS_EXCEEDED_FOR_SLOT;
    return AdvertLimits::MayWatch(farm, *advert);
}

AdvertLimits::Counters CountAdvAcceleration(OwnFarm& farm, const Build& build) {
    return AdvertLimits::CountWatched(farm, AdvertFor(farm, build).value_or(Advert::Produce));
}

void AdvAccelerate(OwnFarm& farm, Slot& slot, const Build& build) {
    Accelerate(farm, slot, build, std::min(GetTimeLeft(farm, slot), GetConstLong(farm, "advSpeedupTimer")));
    ++slot.AdvCounter;
}

// ---- fertilize

std::string_view GetFertilizer(const Net::Static::Static& config, const Build& build) {
    return Kinds::Of(config, build.Type).Fertilizer;
}

Refusal MayFertilize(const Farm& farm, const Slot& slot, const Build& build) {
    if (IsEmpty(slot)) return ErrorConsts::Slots::SLOT_IS_EMPTY;
    if (GetFertilizer(farm.config, build).empty() || !InProgress(slot, farm.now))
        return ErrorConsts::Slots::INCORRECT_SLOT_TO_FERTILIZE;
    return slot.Fertilized ? Refusal(ErrorConsts::Slots::SLOT_IS_ALREADY_FERTILIZED) : Refusal();
}

// ---- more slots

const Net::AuthResponse::Consum* GetSlotPrice(const Net::Static::Static& config, const Build& build, std::int64_t slots) {
    const BuildData& kind = Kinds::Named(config, build.Type);
    const std::int64_t next = std::max<std::int64_t>(0, slots - kind.StartSlots);
    return next < std::int64_t(kind.SlotPrices.size()) ? &kind.SlotPrices[std::size_t(next)] : nullptr;
}

}  // namespace SlotUtils
