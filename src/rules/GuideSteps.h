#pragma once

#include <algorithm>
#include <iterator>
#include <string_view>

// The steps of the guide, in order. The player's record contains those that are done.
inline constexpr std::string_view kGuideSteps[] = {
    "harvest",
    "seed",
    "barn",
    "silo",
    "build_chicken",
    "buy_chicken",
    "eat_chicken",
    "fields",
    "wheat",
    "mill",
    "sugar_start",
    "lucas",
    "autoCompleteProduction",
    "pier_repair",
    "pier_start",
    "pier_complete",
    "irma",
    "level_4",
    "bush",
    "grass",
    "gifts",
    "level_5",
    "stone",
    "chest",
    "tree",
    "chest_unlock",
    "move",
    "move_end",
    "friend_invitation",
    "level_6",
    "market_buy",
    "level_7",
    "radio_repair",
    "level_8",
    "lighthouse_repair",
    "level_10",
    "wooden_bridge_repair",
    "level_15",
    "rating",
    "level_34",
    "catalyst",
};

inline bool IsGuideStep(std::string_view id) {
    return std::find(std::begin(kGuideSteps), std::end(kGuideSteps), id) != std::end(kGuideSteps);
}
