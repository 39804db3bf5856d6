#pragma once

#include <algorithm>
#include <cstddef>
#include <utility>
#include <vector>

#include "base/Dice.h"

namespace EnumerableEx {

// The random numbers for callers that don't need a seed of their own. Not thread-safe.
Dice& SharedDice();

// `count` different elements in random order, or all if there are fewer.
template <class T>
std::vector<T> PickRandoms(std::vector<T> all, std::size_t count, Dice& dice = SharedDice()) {
    count = std::min(count, all.size());
    for (std::size_t i = 0; i < count; ++i)
        std::swap(all[i], all[std::size_t(dice.Below(std::int64_t(i), std::int64_t(all.size())))]);
    all.resize(count);
    return all;
}

template <class T>
std::vector<T> Shuffle(std::vector<T> all, Dice& dice = SharedDice()) {
    const std::size_t count = all.size();
    return PickRandoms(std::move(all), count, dice);
}

// A random element, or a default value if the list is empty.
template <class T>
T PickRandom(const std::vector<T>& all, Dice& dice = SharedDice()) {
    return all.empty() ? T{} : all[std::size_t(dice.Below(0, std::int64_t(all.size())))];
}

// Adds all pairs whose keys the target doesn't have yet.
template <class Map>
void AddRange(Map& target, const Map& source) {
    target.insert(source.begin(), source.end());
}

}  // namespace EnumerableEx
