#pragma once

#include "rules/Farm.h"
#include "server/World.h"

namespace Server {

// The billboard's contest runs from midnight to midnight and is about another task each day (rules/Contest.h).
namespace Contests {

// Brings the player's places up to date. When a new contest has begun, his result of the old one is put to them.
void Refresh(World& world, OwnFarm& farm);
// He has scored: others see it.
void Scored(World& world, const Farm& farm);
void ForgetOld(World& world);  // contests of which nobody will ask any more

}  // namespace Contests

}  // namespace Server
