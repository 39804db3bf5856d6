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

Kinds Content(ShopSection section);  // sorted by the level from which they are sold; flags in the order of the configuration
// Buildings and plants: how many kinds can be built now. Other sections: how many kinds the player hasn't seen yet.
int CountNew(ShopSection section);
std::int64_t Owned(std::string_view kind);  // standing or under construction
// Fruit trees of this kind that bear no more fruit and can be removed.
std::vector<const Net::AuthResponse::Build*> Withered(std::string_view kind);
bool IsDecoration(const Net::Static::BuildData& kind);  // also true for flags; both count as new until the player has seen them

}  // namespace ShopRules
