#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "records/Consum.h"
#include "rules/AdvertLimits.h"
#include "rules/Farm.h"
#include "rules/Refusal.h"

// Slots: the places in buildings where products are made, buildings are constructed and chests are unlocked. Their states,
// times and prices, and the steps of their work.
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
bool InProgress(const Slot& slot, std::int64_t now);  // also while it is queued
bool IsComplete(const Slot& slot, std::int64_t now);
// A tree whose slot is empty after at least this many harvests has withered.
inline constexpr std::int64_t kDry = 3;
bool IsDry(const Slot& slot);
bool InProgressNotDry(const Slot& slot, const Net::Static::Static& config);
bool CanProduceCancel(const Farm& farm, const Slot& slot);
// Whether the building works on this slot now, not on one that was started earlier.
bool IsFirstProduceSlot(const Farm& farm, const Slot& slot);

// ---- times
std::int64_t GetEndTime(const Slot& slot);
// Seconds until the work is done, for display and for the price of skipping. For a queued slot it is the work's full duration.
std::int64_t GetTimeLeft(const Farm& farm, const Slot& slot);
// The share of the work that is still to be done: 1 while the slot is queued, 0 when it is done. For honey, the share of nectar
// that is still missing.
float GetProgress(const Farm& farm, const Slot& slot);
inline float GetProgressInverted(const Farm& farm, const Slot& slot) { return 1 - GetProgress(farm, slot); }
// When the last work in the building ends, or 0 when there is none. The slot `withoutSlot` is left out.
std::int64_t GetSlotsMaxEndTime(const Farm& farm, std::int64_t buildId, std::int64_t withoutSlot = 0);
// When work that is ordered now would begin: immediately on fields and in yards, elsewhere after the building's other work.
std::int64_t GetQueueStart(const Farm& farm, const Build& build, const Slot& slot);

// The price in rubies for finishing the slot now.
std::int64_t GetSkipPrice(const Farm& farm, const Build& build, const Slot& slot);
// The products in the slots of hives and of honey bushes. In both, PlayerSlot::Count counts units of nectar.
inline constexpr std::string_view kHoney = "honey", kNectar = "nectar";
std::int64_t GetNectarNeeded(const Net::Static::Static& config);  // units for one honey
std::int64_t GetNectarLimit(const Net::Static::Static& config);   // units that a bush gives before it withers

bool DoesHoneyBushBear(const Farm& farm);  // whether any bush still has nectar

bool IsProductAccelerate(const Farm& farm, std::string_view product);
struct WorkTime {
    std::int64_t Seconds;
    bool Accelerated;  // by the catalyst
};
// The production time with the current catalyst and buffs. `kind` is the kind of building, or empty.
WorkTime ProductDuration(const Farm& farm, const Net::Static::ProductData& product, std::string_view kind);
// The player's active buffs that shorten the production time.
std::vector<const Net::Static::BuffData*> GetProduceBuffs(const Farm& farm, const Net::Static::ProductData& product,
                                                          std::string_view kind);

// ---- the steps of the work. May… tells whether a step is allowed, on both sides. The step itself changes the slot and those
// that are queued behind it; the caller takes the price and gives the goods.

// The price of making the product. A crop is sown from the crop itself. If the player has none left, the seed costs coins
// instead, provided that the constant "seedPriceFactor" is set.
std::vector<Net::AuthResponse::Consum> GetProducePrice(const Farm& farm, const Net::Static::ProductData& product);
Refusal MayProduce(const Farm& farm, const Slot& slot, const Build& build, const Net::Static::ProductData& product);
void Produce(OwnFarm& farm, Slot& slot, const Build& build, const Net::Static::ProductData& product);

Refusal MayCollect(const Farm& farm, const Slot& slot, const Build& build);
std::int64_t GetFertilizedBonus(const Farm& farm, const Slot& slot, const Build& build);  // additional units of the product
void Collect(OwnFarm& farm, Slot& slot, const Build& build);                              // trees and hives start the next one

Refusal MayCancel(const Farm& farm, const Slot& slot, const Build& build);
void Cancel(OwnFarm& farm, Slot& slot);

struct Skip {
    std::int64_t Seconds;
    Net::AuthResponse::Consum Price;
};
Skip GetSkip(const Farm& farm, const Build& build, const Slot& slot, bool useTicket);
void Accelerate(OwnFarm& farm, Slot& slot, const Build& build, std::int64_t seconds);

// Shortens the work after an advert. Chests, building sites and workshops have separate daily limits and pauses between
// adverts.
Refusal MayAdvAccelerate(const Farm& farm, const Slot& slot, const Build& build);
AdvertLimits::Counters CountAdvAcceleration(OwnFarm& farm, const Build& build);  // returns the counters before the change
void AdvAccelerate(OwnFarm& farm, Slot& slot, const Build& build);

std::string_view GetFertilizer(const Net::Static::Static& config, const Build& build);  // "": there is none for this building
Refusal MayFertilize(const Farm& farm, const Slot& slot, const Build& build);

// The price of another slot when the building has `slots` of them; null when there is none to buy.
const Net::AuthResponse::Consum* GetSlotPrice(const Net::Static::Static& config, const Build& build, std::int64_t slots);

// ---- creation and reset
std::shared_ptr<Slot> Create(OwnFarm& farm, std::int64_t buildId);
// Starts work in the slot immediately. `id` is a product or, on a building site, a kind of building.
void ProduceBegin(OwnFarm& farm, Slot& slot, std::string_view id, const Build& build);
// Creates the first slots of a new building. `underConstruction` is the kind that a building site will become.
void InitAdd(OwnFarm& farm, const Build& build, std::string_view underConstruction = {});
void Reset(Slot& slot);

// Finishes all current production at a new level, if the configuration enables that.
void FinishAllProduction(OwnFarm& farm);

std::vector<const Net::Static::ProductData*> GetCanBeAcceleratedProducts(const Farm& farm);

}  // namespace SlotUtils
