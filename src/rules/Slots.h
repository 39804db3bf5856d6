#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "rules/Farm.h"

// The places where buildings work: when they start, how long they take, what skipping costs.
namespace SlotUtils {

using Slot = Net::AuthResponse::PlayerSlot;
using Build = Net::AuthResponse::Build;

std::shared_ptr<Slot> Find(const Net::AuthResponse::Player& player, std::int64_t id);
std::vector<std::shared_ptr<Slot>> SlotsOf(const Net::AuthResponse::Player& player, std::int64_t buildId);

bool IsEmpty(const Slot& slot);
bool IsStarted(const Slot& slot);
bool InProgress(const Slot& slot, std::int64_t now);  // also while it waits in the queue
bool IsComplete(const Slot& slot, std::int64_t now);
bool IsDry(const Slot& slot);  // of a tree that bears no more
bool InProgressNotDry(const Slot& slot, const Net::Static::Static& config);
bool CanProduceCancel(const Farm& farm, const Slot& slot);

std::int64_t GetEndTime(const Slot& slot);
// Seconds to show and to pay for: the full length while the slot waits in the queue.
std::int64_t GetTimeLeft(const Farm& farm, const Slot& slot);
// When the building's last work ends, 0 when it has none; one slot may be left out.
std::int64_t GetSlotsMaxEndTime(const Farm& farm, std::int64_t buildId, std::int64_t withoutSlot = 0);
// When work started now would begin: at once on fields and in yards, else behind the building's other work.
std::int64_t GetQueueStart(const Farm& farm, const Build& build, const Slot& slot);

// Rubies for finishing the slot now.
std::int64_t GetSkipPrice(const Farm& farm, const Build& build, const Slot& slot);

bool IsProductAccelerate(const Farm& farm, std::string_view product);
struct WorkTime {
    std::int64_t Seconds;
    bool Accelerated;  // by the catalyst
};
// With the catalyst and the buffs that run now. `kind` is the building's, or empty.
WorkTime ProductDuration(const Farm& farm, const Net::Static::ProductData& product, std::string_view kind);

std::shared_ptr<Slot> Create(Farm& farm, std::int64_t buildId);
// Starts at once a product, or on a building site the construction of a kind.
void ProduceBegin(Farm& farm, Slot& slot, std::string_view id, const Build& build);
// What a building just placed begins with. `underConstruction` is the kind that a building site becomes.
void InitAdd(Farm& farm, const Build& build, std::string_view underConstruction = {});
void Reset(Slot& slot);

// What a new level finishes at once, when the configuration says so.
void FinishAllProduction(Farm& farm);

std::vector<const Net::Static::ProductData*> GetCanBeAcceleratedProducts(const Farm& farm);

}  // namespace SlotUtils
