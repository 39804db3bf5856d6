#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "records/Consum.h"
#include "rules/AdvertLimits.h"
#include "rules/Farm.h"
#include "rules/Refusal.h"

// The places where buildings work: when they start, how long they take, what skipping costs, and what each step does to them.
namespace SlotUtils {

using Slot = Net::AuthResponse::PlayerSlot;
using Build = Net::AuthResponse::Build;

std::shared_ptr<const Slot> Find(const Net::AuthResponse::Player& player, std::int64_t id);
std::shared_ptr<Slot> Find(Net::AuthResponse::Player& player, std::int64_t id);
std::vector<std::shared_ptr<const Slot>> SlotsOf(const Net::AuthResponse::Player& player, std::int64_t buildId);
std::vector<std::shared_ptr<Slot>> SlotsOf(Net::AuthResponse::Player& player, std::int64_t buildId);

// ---- states
bool IsEmpty(const Slot& slot);
bool IsStarted(const Slot& slot);
bool InProgress(const Slot& slot, std::int64_t now);  // also while it waits in the queue
bool IsComplete(const Slot& slot, std::int64_t now);
inline constexpr std::int64_t kDry = 3;  // harvests that a tree's empty slot has seen at least when it bears no more
bool IsDry(const Slot& slot);
bool InProgressNotDry(const Slot& slot, const Net::Static::Static& config);
bool CanProduceCancel(const Farm& farm, const Slot& slot);
// It is the work that its building does now; what waits behind it is not.
bool IsFirstProduceSlot(const Farm& farm, const Slot& slot);

// ---- times
std::int64_t GetEndTime(const Slot& slot);
// Seconds to show and to pay for: the full length while the slot waits in the queue.
std::int64_t GetTimeLeft(const Farm& farm, const Slot& slot);
// The share that is still to do: 1 while it waits, 0 when it is done. Of honey the share of nectar that is missing.
float GetProgress(const Farm& farm, const Slot& slot);
inline float GetProgressInverted(const Farm& farm, const Slot& slot) { return 1 - GetProgress(farm, slot); }
// When the building's last work ends, 0 when it has none; one slot may be left out.
std::int64_t GetSlotsMaxEndTime(const Farm& farm, std::int64_t buildId, std::int64_t withoutSlot = 0);
// When work started now would begin: at once on fields and in yards, else behind the building's other work.
std::int64_t GetQueueStart(const Farm& farm, const Build& build, const Slot& slot);

// Rubies for finishing the slot now.
std::int64_t GetSkipPrice(const Farm& farm, const Build& build, const Slot& slot);
// What a hive's slot and a honey bush's always hold; both count nectar.
inline constexpr std::string_view kHoney = "honey", kNectar = "nectar";
std::int64_t GetNectarNeeded(const Net::Static::Static& config);  // for one honey
std::int64_t GetNectarLimit(const Net::Static::Static& config);   // of a bush, which is dry then

bool DoesHoneyBushBear(const Farm& farm);  // some bush still has nectar

bool IsProductAccelerate(const Farm& farm, std::string_view product);
struct WorkTime {
    std::int64_t Seconds;
    bool Accelerated;  // by the catalyst
};
// With the catalyst and the buffs that run now. `kind` is the building's, or empty.
WorkTime ProductDuration(const Farm& farm, const Net::Static::ProductData& product, std::string_view kind);
// The player's buffs that make it quicker.
std::vector<const Net::Static::BuffData*> GetProduceBuffs(const Farm& farm, const Net::Static::ProductData& product,
                                                          std::string_view kind);

// ---- the steps of the work. May… is what greys a button in the game and what the server refuses; the step itself then changes
// the slot and those that wait behind it. Prices and goods are the caller's.
// What the work takes. A crop is sown from itself; when none is left in the silo, the seed costs coins if the tables say how
// many.
std::vector<Net::AuthResponse::Consum> GetProducePrice(const Farm& farm, const Net::Static::ProductData& product);
Refusal MayProduce(const Farm& farm, const Slot& slot, const Build& build, const Net::Static::ProductData& product);
void Produce(OwnFarm& farm, Slot& slot, const Build& build, const Net::Static::ProductData& product);

Refusal MayCollect(const Farm& farm, const Slot& slot, const Build& build);
std::int64_t GetFertilizedBonus(const Farm& farm, const Slot& slot, const Build& build);  // units beyond the product's rewards
void Collect(OwnFarm& farm, Slot& slot, const Build& build);                              // trees and hives begin anew

Refusal MayCancel(const Farm& farm, const Slot& slot, const Build& build);
void Cancel(OwnFarm& farm, Slot& slot);

struct Skip {
    std::int64_t Seconds;
    Net::AuthResponse::Consum Price;
};
Skip GetSkip(const Farm& farm, const Build& build, const Slot& slot, bool useTicket);
void Accelerate(OwnFarm& farm, Slot& slot, const Build& build, std::int64_t seconds);

// After an advert. Chests, building sites and workshops each have a count for the day and a pause between two adverts.
Refusal MayAdvAccelerate(const Farm& farm, const Slot& slot, const Build& build);
AdvertLimits::Counters CountAdvAcceleration(OwnFarm& farm, const Build& build);  // returns what they were before
void AdvAccelerate(OwnFarm& farm, Slot& slot, const Build& build);

std::string_view GetFertilizer(const Net::Static::Static& config, const Build& build);  // "" where nothing is fertilized
Refusal MayFertilize(const Farm& farm, const Slot& slot, const Build& build);

// Of the next slot for a building that has so many; null when there is no more to buy.
const Net::AuthResponse::Consum* GetSlotPrice(const Net::Static::Static& config, const Build& build, std::int64_t slots);

// ---- their life
std::shared_ptr<Slot> Create(OwnFarm& farm, std::int64_t buildId);
// Starts at once a product, or on a building site the construction of a kind.
void ProduceBegin(OwnFarm& farm, Slot& slot, std::string_view id, const Build& build);
// What a building just placed begins with. `underConstruction` is the kind that a building site becomes.
void InitAdd(OwnFarm& farm, const Build& build, std::string_view underConstruction = {});
void Reset(Slot& slot);

// What a new level finishes at once, when the configuration says so.
void FinishAllProduction(OwnFarm& farm);

std::vector<const Net::Static::ProductData*> GetCanBeAcceleratedProducts(const Farm& farm);

}  // namespace SlotUtils
