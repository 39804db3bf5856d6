#pragma once

#include <string_view>
#include <vector>

#include "base/Vector.h"
#include "engine/draw/Particles.h"

class BuildingView;

// Effects for special moments on the farm.
namespace Celebration {

// A building that was repaired or enlarged bounces among stars, with `words` above it for a while.
void OfBuilding(BuildingView& view, std::string_view words);
// The same after a repair: first the broken building, whose kind is `before`, shakes under some blows. With `blasts` it
// explodes.
void OfRepair(BuildingView& view, std::string_view before, std::string_view words, bool blasts);
// Shakes a finished building site or something else that is about to open, for that many seconds and more and more strongly.
void BeforeOpening(const BuildingView& view, float seconds);
// Light, sparks and stars come out of something that has just opened.
void OfOpening(const BuildingView& view);
// Shows large letters over a place in the world, with stars around them.
void Caption(Vec2 place, std::string_view words);
// Shows the name of new land and lets stars rise from its cells.
void OfLand(const std::vector<Vec2>& places, std::string_view name);
// Grass and leaves fly up in a wave that begins at `from`; `places` are the cells that it runs over. Returns its duration in
// seconds.
float Mowing(Vec2 from, const std::vector<Vec2>& places);

// Throws up `count` particles at once from a place in the world.
void Burst(Vec2 place, int count, ParticleStyle style);

}  // namespace Celebration
