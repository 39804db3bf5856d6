#pragma once

#include <functional>
#include <string_view>

#include "base/Vector.h"
#include "game/core/Inventory.h"

class Object;
namespace Net::Static {
struct ProductData;
}

// What the player gains flies from where it was earned to its counters and is owned when it lands. The main screen hangs itself
// in here; without one it is owned at once. `isUI`: the position is one of the screen, not of the map. All answer the seconds
// that it takes.
struct FlyingGoods {
    static inline std::function<float(const ProjectUtils::Consums& goods, Vec3 position, bool isUI, bool canDropLuckyCoin)>
        Reward;
    // Goods that fly into a building and are gone.
    static inline std::function<void(const ProjectUtils::Consums& goods, Object& into)> Load;
};

float AnimateReward(const ProjectUtils::Consums& goods, Vec3 position, bool isUI = false, bool canDropLuckyCoin = false);
// The product's rewards, as far as the player's level allows them; answers what they are.
ProjectUtils::Consums AnimateReward(const Net::Static::ProductData& product, Vec3 position, bool canDropLuckyCoin = true);
void LoadProducts(const ProjectUtils::Consums& goods, Object& into);
