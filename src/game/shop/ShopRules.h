#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace Net::Static {
struct BuildData;
}

enum class ShopSection : int { BUILDINGS = 0, PLANTS, FLAGS, DECORS, SEASON_DECORS };

// What the shop shows, and what of it is new.
namespace ShopRules {

using Kinds = std::vector<const Net::Static::BuildData*>;

Kinds Content(ShopSection section);         // by the level from which they are sold; flags as the configuration has them
int CountNew(ShopSection section);          // what may be built now, or what the player has not seen yet
std::int64_t Owned(std::string_view kind);  // standing or under construction
// Those that bear no more and only take a place.
std::vector<const Net::AuthResponse::Build*> Withered(std::string_view kind);
bool IsDecoration(const Net::Static::BuildData& kind);  // flags too: new until it was seen

}  // namespace ShopRules
