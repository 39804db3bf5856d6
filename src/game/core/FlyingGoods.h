#pragma once

#include <concepts>
#include <functional>
#include <string_view>

#include "base/Vector.h"
#include "engine/Names.h"
#include "game/core/Callback.h"
#include "records/Consum.h"

namespace Net::Static {
struct ProductData;
}  // namespace Net::Static

// Gives the player goods, which fly from `position` to their counters. They count in totals at once, and the player owns them
// when they land; without a main screen they own them at once. `isUI`: the position is in pixels on the screen, not on the map.
// Returns the seconds until all goods have left `position`.
float AnimateReward(const Consums& goods, Vec3 position, bool isUI = false, bool canDropLuckyCoin = false);
float AnimateProductReward(std::string_view product, std::int64_t amount, Vec3 position, bool isUI = false,
                           bool canDropLuckyCoin = false);
// Animates the product's rewards that the player's level allows, and returns them.
Consums AnimateRewardsOf(const Net::Static::ProductData& product, Vec3 position, bool canDropLuckyCoin);
// A template, so that amounts in braces are never taken for a product.
template <std::same_as<Net::Static::ProductData> Product>
Consums AnimateReward(const Product& product, Vec3 position, bool canDropLuckyCoin = true) {
    return AnimateRewardsOf(product, position, canDropLuckyCoin);
}

// Lets goods fall into a building, where they disappear. Calls `end` after the last one, but never when there are no goods.
void LoadProducts(const Consums& goods, Object& into, Callback<> end = {});

// Hooks that the main screen sets.
struct FlyingGoods {
    static inline std::function<float(Consums goods, Vec3 position, bool isUI, bool canDropLuckyCoin)> Reward;
    static inline std::function<void(const Consums& goods, Object& into, Callback<> end)> Load;
    // Whether a lucky coin lies among the goods; set by LuckyCoin.cpp.
    static inline std::function<bool()> LuckyCoinFalls;
};
