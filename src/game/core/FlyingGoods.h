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

// What the player gains flies from where it was earned to its counters. It counts in totals at once and is owned when it lands;
// without a main screen it is owned at once. `isUI`: the position is one of the screen, in pixels, not of the map. The answer is
// how many seconds it takes until all of it has left.
float AnimateReward(const Consums& goods, Vec3 position, bool isUI = false, bool canDropLuckyCoin = false);
float AnimateProductReward(std::string_view product, std::int64_t amount, Vec3 position, bool isUI = false,
                           bool canDropLuckyCoin = false);
// The product's rewards, as far as the player's level allows them; returns what they are.
Consums AnimateRewardsOf(const Net::Static::ProductData& product, Vec3 position, bool canDropLuckyCoin);
template <std::same_as<Net::Static::ProductData> Product>  // so that amounts in braces are never taken for a product
Consums AnimateReward(const Product& product, Vec3 position, bool canDropLuckyCoin = true) {
    return AnimateRewardsOf(product, position, canDropLuckyCoin);
}

// Goods fall into a building and are gone. The end comes with the last one; never, when there are none.
void LoadProducts(const Consums& goods, Object& into, Callback<> end = {});

// Hooks of the main screen.
struct FlyingGoods {
    static inline std::function<float(Consums goods, Vec3 position, bool isUI, bool canDropLuckyCoin)> Reward;
    static inline std::function<void(const Consums& goods, Object& into, Callback<> end)> Load;
    // Whether a lucky coin lies among the goods; set by LuckyCoin.cpp.
    static inline std::function<bool()> LuckyCoinFalls;
};
