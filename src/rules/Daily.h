#pragma once

#include <cstdint>

#include "records/Replies.h"
#include "rules/Farm.h"
#include "rules/Refusal.h"

// The calendar: a present for each day on which the player comes, and more at its milestones. Who stays away misses nothing, for
// the next page turns only after its present was taken.
namespace DailyBonusUtils {

using Reward = Net::AuthResponse::DailyBonusReward;

bool IsEnabled(const Farm& farm);  // for the player's level
// A new day, or the level at which the calendar is hung up.
void StartDay(OwnFarm& farm);
void Begin(OwnFarm& farm);  // unless he has one

// Of today; null when there is none.
const Reward* GetDailyBonusReward(const Farm& farm);
bool IsPresentDue(const Farm& farm);  // today's is still in the calendar

}  // namespace DailyBonusUtils
