#include "rules/Seasons.h"

#include "records/Player.h"
#include "records/Progress.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"

namespace SeasonUtils {

const Net::Static::SeasonData* GetActiveSeasonData(const Farm& farm) {
    const Net::Static::SeasonData* active = nullptr;
    for (const auto& season : farm.config.SeasonDatas)
        if (season.StartTime <= farm.now && farm.now <= season.EndTime && Net::Static::AppliesAt(season, farm.player.Level))
            if (!active || season.StartTime < active->StartTime) active = &season;
    return active;
}

bool IsPlayerSeasonActive(const Farm& farm) {
    const auto* active = GetActiveSeasonData(farm);
    return active && farm.player.Season && farm.player.Season->Id == active->Id;
}

}  // namespace SeasonUtils
