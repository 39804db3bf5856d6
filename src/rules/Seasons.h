#pragma once

#include "rules/Farm.h"

namespace SeasonUtils {

// The running season for the player's level: the earliest to begin; null between seasons.
inline const Net::Static::SeasonData* GetActiveSeasonData(const Farm& farm) {
    const Net::Static::SeasonData* active = nullptr;
    for (const auto& season : farm.config.SeasonDatas)
        if (season.StartTime <= farm.now && farm.now <= season.EndTime && Net::Static::AppliesAt(season, farm.player.Level))
            if (!active || season.StartTime < active->StartTime) active = &season;
    return active;
}

// The season that the player takes part in is the running one.
inline bool IsPlayerSeasonActive(const Farm& farm) {
    const auto* active = GetActiveSeasonData(farm);
    return active && farm.player.Season && farm.player.Season->Id == active->Id;
}

}  // namespace SeasonUtils
