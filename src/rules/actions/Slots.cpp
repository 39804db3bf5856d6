#include <algorithm>

#include "records/Buildings.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "records/requests/Production.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Action.h"
#include "rules/Buildings.h"
#include "rules/Chests.h"
#include "rules/Inventory.h"
#include "rules/Kinds.h"
#include "rules/Slots.h"
#include "rules/Timers.h"

// The player's actions on slots: producing, collecting, accelerating, fertilizing.
namespace Requests {

using namespace ProjectUtils;

namespace {

// A slot and its building. They are const unless the farm is an OwnFarm.
template <class AnyFarm>
struct Place {
    decltype(SlotUtils::Find(std::declval<AnyFarm&>().player, 0)) slot;
    decltype(Buildings::Find(std::declval<AnyFarm&>().player, 0)) build;

    Place(AnyFarm& farm, std::int64_t sid) : slot(SlotUtils::Find(farm.player, sid)) {
        if (slot) build = Buildings::Find(farm.player, slot->Bid);
    }
    explicit operator bool() const { return slot && build; }
};

}  // namespace

// ---- work

Refusal SlotsProduce::May(const Farm& farm) const {
    const Place place(farm, Sid);
    if (!place) return ErrorConsts::Slots::SLOT_NOT_EXISTS;
    const auto* product = farm.config.FindProduct(Pid);
    return product ? SlotUtils::MayProduce(farm, *place.slot, *place.build, *product)
                   : Refusal(ErrorConsts::Slots::INCORRECT_SLOT_PRODUCT);
}
Consums SlotsProduce::Price(const Farm& farm) const { return SlotUtils::GetProducePrice(farm, *farm.config.FindProduct(Pid)); }
Outcome SlotsProduce::Do(OwnFarm& farm) const {
    const Place place(farm, Sid);
    SlotUtils::Produce(farm, *place.slot, *place.build, *farm.config.FindProduct(Pid));
    return {};
}

Refusal SlotsCollect::May(const Farm& farm) const {
    const Place place(farm, Sid);
    if (!place) return ErrorConsts::Slots::SLOT_NOT_EXISTS;
    // The game may not know yet that the storage is full. With this code it only restores the slot and shows no error.
    if (Inventory::IsFarOverfull(farm, place.slot->Pid)) return ErrorConsts::NOT_EXECUTED;
    return SlotUtils::MayCollect(farm, *place.slot, *place.build);
}
Outcome SlotsCollect::Do(OwnFarm& farm) const {
    const Place place(farm, Sid);
    const std::string pid = place.slot->Pid;
    Outcome outcome{.Steps = {{TaskType::SLOTS_COLLECT, 1, pid}}};
    if (const auto* product = farm.config.FindProduct(pid)) outcome.Gained = GetRewards(farm, product->Rewards);
    if (const std::int64_t bonus = SlotUtils::GetFertilizedBonus(farm, *place.slot, *place.build))
        outcome.Uncounted = {{pid, bonus}};
    SlotUtils::Collect(farm, *place.slot, *place.build);
    return outcome;
}

Refusal SlotsCancel::May(const Farm& farm) const {
    const Place place(farm, Sid);
    return place ? SlotUtils::MayCancel(farm, *place.slot, *place.build) : Refusal(ErrorConsts::Slots::SLOT_NOT_EXISTS);
}
Outcome SlotsCancel::Do(OwnFarm& farm) const {
    const Place place(farm, Sid);
    Outcome outcome;
    if (const auto* product = farm.config.FindProduct(place.slot->Pid)) outcome.Gained = product->Prices;
    SlotUtils::Cancel(farm, *place.slot);
    return outcome;
}

// ---- accelerate

Refusal SlotsAccelerate::May(const Farm& farm) const {
    const Place place(farm, Sid);
    if (!place) return ErrorConsts::Slots::SLOT_NOT_EXISTS;
    if (SlotUtils::IsEmpty(*place.slot)) return ErrorConsts::Slots::SLOT_IS_EMPTY;
    // Finished work can't be accelerated: it would be free and still count for tasks. The game may not know yet that bees have
    // filled the hive. With this code it shows no error.
    return SlotUtils::GetTimeLeft(farm, *place.slot) > 0 ? Refusal() : ErrorConsts::NOT_EXECUTED;
}
Consums SlotsAccelerate::Price(const Farm& farm) const {
    const Place place(farm, Sid);
    return {SlotUtils::GetSkip(farm, *place.build, *place.slot, UseTicket).Price};
}
Outcome SlotsAccelerate::Do(OwnFarm& farm) const {
    const Place place(farm, Sid);
    const bool site = Kinds::Of(farm.config, place.build->Type).Work == Kinds::Work::Site;
    const std::int64_t left = SlotUtils::GetSkip(farm, *place.build, *place.slot, UseTicket).Seconds;
    const std::int64_t seconds =
        std::clamp(Delta, std::max<std::int64_t>(1, left - Timers::kClockGrace), left + Timers::kClockGrace);
    SlotUtils::Accelerate(farm, *place.slot, *place.build, seconds);
    return {.Steps = {{site ? TaskType::BUILDS_AXELERATE : TaskType::SLOTS_AXELERATE}}};
}

Refusal SlotsAdvAccelerate::May(const Farm& farm) const {
    const Place place(farm, Sid);
    return place ? SlotUtils::MayAdvAccelerate(farm, *place.slot, *place.build) : Refusal(ErrorConsts::Slots::SLOT_NOT_EXISTS);
}
Outcome SlotsAdvAccelerate::Do(OwnFarm& farm) const {
    const Place place(farm, Sid);
    SlotUtils::CountAdvAcceleration(farm, *place.build);
    SlotUtils::AdvAccelerate(farm, *place.slot, *place.build);
    return {};
}

// ---- unlocking a chest

Refusal SlotsOpenChest::May(const Farm& farm) const {
    const auto build = Buildings::Find(farm.player, Bid);
    return build ? ChestUtils::MayUnlock(farm, *build, Momentum) : Refusal(ErrorConsts::Builds::NO_SUCH_BUILDING);
}
Consums SlotsOpenChest::Price(const Farm&) const { return Momentum ? Consums{ChestUtils::kKey} : Consums(); }
Outcome SlotsOpenChest::Do(OwnFarm& farm) const {
    ChestUtils::Unlock(farm, *SlotUtils::SlotsOf(farm.player, Bid).front(), *Buildings::Find(farm.player, Bid), Momentum);
    return Momentum ? Outcome() : Outcome{.Steps = {{TaskType::SLOTS_OPEN_CHEST}}};
}

// ---- fertilizer

Refusal SlotsFertilize::May(const Farm& farm) const {
    const Place place(farm, Sid);
    return place ? SlotUtils::MayFertilize(farm, *place.slot, *place.build) : Refusal(ErrorConsts::Slots::SLOT_NOT_EXISTS);
}
Consums SlotsFertilize::Price(const Farm& farm) const {
    return {{std::string(SlotUtils::GetFertilizer(farm.config, *Place(farm, Sid).build)), 1}};
}
Outcome SlotsFertilize::Do(OwnFarm& farm) const {
    SlotUtils::Find(farm.player, Sid)->Fertilized = true;
    return {.Steps = {{TaskType::SLOTS_FERTILIZE}}};
}

// ---- buying another slot

namespace {
const Net::AuthResponse::Consum* NextPrice(const Farm& farm, const Net::AuthResponse::Build& build,
                                           std::optional<std::int64_t> slots) {
    return SlotUtils::GetSlotPrice(farm.config, build, slots.value_or(std::ssize(SlotUtils::SlotsOf(farm.player, build.Id))));
}
}  // namespace

Refusal SlotsBuy::May(const Farm& farm) const {
    const auto build = Buildings::Find(farm.player, Bid);
    if (!build) return ErrorConsts::Builds::NO_SUCH_BUILDING;
    return NextPrice(farm, *build, Before) ? Refusal() : ErrorConsts::Slots::BUILDING_HAS_MAXIMUM_SLOTS;
}
Consums SlotsBuy::Price(const Farm& farm) const { return {*NextPrice(farm, *Buildings::Find(farm.player, Bid), Before)}; }
Outcome SlotsBuy::Do(OwnFarm& farm) const {
    const auto build = Buildings::Find(farm.player, Bid);
    SlotUtils::Create(farm, Bid);
    if (Kinds::Of(farm.config, build->Type).Work != Kinds::Work::Queue) return {};
    return {.Steps = {{TaskType::SLOTS_PURCHASE, 1, build->Type}}};
}

}  // namespace Requests
