#pragma once

#include <cstdint>

#include "records/Replies.h"
#include "rules/Farm.h"
#include "rules/Refusal.h"

// The calendar: a present for each day on which the player plays, and extra rewards at milestones. Players who miss a day lose
// nothing, because the calendar goes on only after the current present has been taken.
namespace DailyBonusUtils {

using Reward = Net::AuthResponse::DailyBonusReward;

bool IsEnabled(const Farm& farm);  // by the configuration and the player's level
// Call it on each new day: moves on to the next present, or starts a new calendar.
void StartDay(OwnFarm& farm);
void StartFirstCalendar(OwnFarm& farm);  // starts the first calendar, unless the player has one

// The current present; null when there is none.
const Reward* GetDailyBonusReward(const Farm& farm);
bool IsPresentDue(const Farm& farm);  // whether the current present hasn't been taken yet

}  // namespace DailyBonusUtils
