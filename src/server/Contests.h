#pragma once

#include "rules/Farm.h"
#include "server/World.h"

namespace Server {

// The contest on the billboard. It runs from midnight to midnight, with another task each day (rules/Contest.h).
namespace Contests {

// Updates the ranking that the player sees. If a new contest has begun, the player's reward for the last one becomes ready to
// be collected.
void Refresh(World& world, OwnFarm& farm);
// Saves the player's score, so that others see it.
void SaveScore(World& world, const Farm& farm);
void DeleteOld(World& world);  // deletes the scores of contests that ended long ago

}  // namespace Contests

}  // namespace Server
