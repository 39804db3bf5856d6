#pragma once

#include "rules/Farm.h"
#include "rules/Refusal.h"

// Grass, bushes, trees, stones and old fences: they stand in the way and go for a tool, or for nothing.
namespace ObstacleUtils {

bool IsWildPlant(const Net::Static::BuildData& kind);  // it needs a tool and may leave something in its place
bool IsGrass(const Net::Static::BuildData& kind);

// Whether the player can pay is another question.
Refusal MayClear(const Farm& farm, const Net::AuthResponse::Build& build);

}  // namespace ObstacleUtils
