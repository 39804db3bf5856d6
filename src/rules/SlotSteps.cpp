#include <algorithm>

#include "base/Lookup.h"
#include "records/Errors.h"
#include "rules/Constants.h"
#include "rules/Inventory.h"
#include "rules/Slots.h"

namespace SlotUtils {

using namespace ProjectUtils;
using Net::Static::BuildData;
using Net::Static::ProductData;

namespace {

const BuildData kNoKind;
const BuildData& KindOf(const Net::Static::Static& config, const Build& build) {
    const BuildData* kind = config.FindBuild(build.Type);
    return kind ? *kind : kNoKind;
}

// The work that waits behind a slot begins earlier.
void MoveEarlier(Farm& farm, const Slot& slot, std::int64_t seconds, std::int64_t from) {
    for (const auto& other : farm.player.Slots)
        if (other->Bid == slot.Bid && other->Id != slot.Id && InProgress(*other, farm.now) && other->StartTime >= from)
            other->StartTime -= seconds;
}

// By group, the names of the constants and of the player's values that limit adverts.
struct AdvLimit {
    std::string_view group, name;
};
constexpr AdvLimit kAdvLimits[] = {{"chest", "OpenChest"}, {"produce", "Produce"}, {"site", "Build"}};

std::string AdvName(const Farm& farm, const Build& build) {
    for (const AdvLimit& limit : kAdvLimits)
        if (limit.group == KindOf(farm.config, build).Group) return std::string(limit.name);
    return {};
}
std::int64_t AdvConst(const Farm& farm, const std::string& name) {
    return GetConstLong(farm, (farm.player.Paying ? "advVip" : "adv") + name);
}

}  // namespace

// ---- produce

Refusal MayProduce(const Farm& farm, const Slot& slot, const Build& build, const ProductData& product) {
    if (!IsEmpty(slot)) return ErrorConsts::Slots::SLOT_IN_PROCESS;
    const BuildData& kind = KindOf(farm.config, build);
    const bool makes = Contains(kind.Produce, product.Id);
    const bool asked = kind.Group == "produce" || kind.Group == "yard";  // the others begin by themselves
    if (!makes || !asked || farm.player.Level < product.NeedLevel) return ErrorConsts::Slots::PRODUCTION_IS_UNAVAILABLE;
    return {};
}

void Produce(Farm& farm, Slot& slot, const Build& build, const ProductData& product) {
    const std::int64_t start = GetQueueStart(farm, build, slot);
    ProduceBegin(farm, slot, product.Id, build);
    slot.StartTime = start;
    Take(farm, product.Prices);
}

// ---- collect

Refusal MayCollect(const Farm& farm, const Slot& slot, const Build& build) {
    if (IsEmpty(slot)) return ErrorConsts::Slots::SLOT_IS_EMPTY;
    if (!MakesProducts(KindOf(farm.config, build))) return ErrorConsts::Slots::INCORRECT_SLOT_PRODUCT;
    const bool ready = slot.Pid == "honey" ? slot.Count >= GetNectarNeeded(farm.config) : IsComplete(slot, farm.now);
    return ready || !farm.config.FindProduct(slot.Pid) ? Refusal() : ErrorConsts::Slots::SLOT_STILL_PRODUCING;
}

std::int64_t GetFertilizedBonus(const Farm& farm, const Slot& slot, const Build& build) {
    const std::string_view fertilizer = slot.Fertilized ? GetFertilizer(farm.config, build) : "";
    if (fertilizer.empty()) return 0;
    return std::max(0, GetConstInt(farm, fertilizer == "fertilizer_crop" ? "cropFertCount" : "treeFertCount"));
}

void Collect(Farm& farm, Slot& slot, const Build& build) {
    const ProductData* product = farm.config.FindProduct(slot.Pid);
    if (slot.Pid == "honey") {
        slot.Count = 0;
    } else {
        slot.Duration = slot.StartTime = 0;
        ++slot.Count;
        slot.Pid.clear();
    }
    slot.Fertilized = slot.Accelerate = false;
    slot.CanCancelTime = slot.AdvCounter = 0;
    if (product && slot.Count < product->CollectLimit) ProduceBegin(farm, slot, product->Id, build);
}

// ---- cancel

Refusal MayCancel(const Farm& farm, const Slot& slot, const Build& build) {
    if (IsEmpty(slot)) return ErrorConsts::Slots::SLOT_IS_EMPTY;
    if (farm.player.Level < GetConstInt(farm, "produceCancelLevel"))
        return ErrorConsts::Slots::INSUFFICIENT_PLAYER_LEVEL_TO_CANCEL;
    const bool queued =
        KindOf(farm.config, build).Group == "produce" && InProgress(slot, farm.now) && !IsFirstProduceSlot(farm, slot);
    return queued && CanProduceCancel(farm, slot) ? Refusal() : ErrorConsts::Slots::SLOT_CANT_BE_CANCELLED;
}

void Cancel(Farm& farm, Slot& slot) {
    const std::int64_t start = slot.StartTime, duration = slot.Duration;
    Reset(slot);
    MoveEarlier(farm, slot, duration, start);
}

// ---- make it quicker

Skip GetSkip(const Farm& farm, const Build& build, const Slot& slot, bool useTicket) {
    const std::int64_t left = GetTimeLeft(farm, slot);
    if (useTicket) return {std::min(left, GetConstLong(farm, "advSpeedupTimer")), {"produce_speedup_ticket", 1}};
    return {left, {"ruby", GetSkipPrice(farm, build, slot)}};
}

void Accelerate(Farm& farm, Slot& slot, const Build& build, std::int64_t seconds) {
    if (slot.Pid == "honey")
        slot.Count = std::max(slot.Count, GetNectarNeeded(farm.config));
    else
        slot.Duration = std::max<std::int64_t>(0, slot.Duration - seconds);
    if (KindOf(farm.config, build).Group == "produce") MoveEarlier(farm, slot, seconds, 0);
}

Refusal MayAdvAccelerate(const Farm& farm, const Slot& slot, const Build& build) {
    const std::string name = AdvName(farm, build);
    if (IsEmpty(slot)) return ErrorConsts::Slots::SLOT_IS_EMPTY;
    if (name.empty() || slot.Duration < 0) return ErrorConsts::Slots::UNABLE_TO_ACCELERATE_SLOT;
    if (farm.player.Level < GetConstInt(farm, "advMinLevel")) return ErrorConsts::Adv::INSUFFICIENT_LEVEL_FOR_ADV;
    if (name == "Produce" && slot.AdvCounter >= AdvConst(farm, "OneProduceCount"))
        return ErrorConsts::Adv::ADV_ACCELERATIONS_EXCEEDED_FOR_SLOT;
    if (GetPlayerCustomLong(farm.player, "adv" + name + "Counter") >= AdvConst(farm, name + "Count"))
        return ErrorConsts::Adv::DAILY_ADV_ACCELERATIONS_EXCEEDED;
    if (farm.now < GetPlayerCustomLong(farm.player, "adv" + name + "Timer"))
        return ErrorConsts::Adv::INCORRECT_ADV_ACCELERATION_INTERVAL;
    return {};
}

AdvCounters CountAdvAcceleration(Farm& farm, const Build& build) {
    const std::string name = AdvName(farm, build);
    const auto value = [&](const std::string& key) { return GetPlayerCustomLong(farm.player, key); };
    const AdvCounters before{value("adv" + name + "Counter"), value("adv" + name + "Timer"), value("advCounter")};
    SetAdvCounters(farm, build, {before.Kind + 1, farm.now + AdvConst(farm, name + "Interval"), before.All + 1});
    return before;
}

void SetAdvCounters(Farm& farm, const Build& build, const AdvCounters& counters) {
    const std::string name = AdvName(farm, build);
    SetPlayerCustomLong(farm, "adv" + name + "Counter", counters.Kind);
    SetPlayerCustomLong(farm, "adv" + name + "Timer", counters.KindTimer);
    SetPlayerCustomLong(farm, "advCounter", counters.All);
}

void AdvAccelerate(Farm& farm, Slot& slot, const Build& build) {
    const std::int64_t left = std::max<std::int64_t>(0, GetEndTime(slot) - farm.now);
    Accelerate(farm, slot, build, std::min(left, GetConstLong(farm, "advSpeedupTimer")));
    ++slot.AdvCounter;
}

// ---- fertilize

std::string_view GetFertilizer(const Net::Static::Static& config, const Build& build) {
    const BuildData& kind = KindOf(config, build);
    return kind.Id == "field" ? "fertilizer_crop" : kind.Group == "fruit_tree" ? "fertilizer_tree" : "";
}

Refusal MayFertilize(const Farm& farm, const Slot& slot, const Build& build) {
    if (IsEmpty(slot)) return ErrorConsts::Slots::SLOT_IS_EMPTY;
    if (GetFertilizer(farm.config, build).empty() || !InProgress(slot, farm.now))
        return ErrorConsts::Slots::INCORRECT_SLOT_TO_FERTILIZE;
    return slot.Fertilized ? Refusal(ErrorConsts::Slots::SLOT_IS_ALREADY_FERTILIZED) : Refusal();
}

// ---- buy

const Net::AuthResponse::Consum* GetSlotPrice(const Net::Static::Static& config, const Build& build, std::int64_t slots) {
    const BuildData& kind = KindOf(config, build);
    const std::int64_t next = std::max<std::int64_t>(0, slots - kind.StartSlots);
    return next < std::int64_t(kind.SlotPrices.size()) ? &kind.SlotPrices[std::size_t(next)] : nullptr;
}

}  // namespace SlotUtils
