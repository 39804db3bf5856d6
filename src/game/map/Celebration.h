#pragma once

#include <string_view>
#include <vector>

#include "base/Vector.h"
#include "engine/draw/Particles.h"

class BuildingView;

// Moments that are worth a pause.
namespace Celebration {

// A building leaps up among stars, whole again or larger than before; `words` stand above it for a while.
void OfBuilding(BuildingView& view, std::string_view words);
// The same, after `before` has been worked at for a moment: the kind that stood there broken. Powder makes short work of it.
void OfRepair(BuildingView& view, std::string_view before, std::string_view words, bool blasts);
// A parcel trembles so many seconds, ever wilder: what is in it wants to get out.
void BeforeOpening(const BuildingView& view, float seconds);
// Light, sparks and stars out of whatever has sprung open.
void OfOpening(const BuildingView& view);
// Large letters over a place in the world, with stars around them.
void Caption(Vec2 place, std::string_view words);
// Its name stands over the new land, and stars rise all over its cells.
void OfLand(const std::vector<Vec2>& places, std::string_view name);
// Grass and leaves fly up in a wave that begins at `from`; `places` are the cells that it runs over. Returns its seconds.
float Mowing(Vec2 from, const std::vector<Vec2>& places);

// So many pieces fly up from a place in the world, all at once.
void Burst(Vec2 place, int count, ParticleStyle style);

}  // namespace Celebration
