#pragma once

#include "rules/Farm.h"
#include "rules/Refusal.h"

// Obstacles on the farm: grass, bushes, trees, stones and old fences. Removing them costs a tool, or nothing for grass.
namespace ObstacleUtils {

bool IsWildPlant(const Net::Static::BuildData& kind);  // removing it costs a tool and may leave something in its place
bool IsGrass(const Net::Static::BuildData& kind);

// Doesn't check whether the player can pay.
Refusal MayClear(const Farm& farm, const Net::AuthResponse::Build& build);

}  // namespace ObstacleUtils
