#include "rules/Achievements.h"

#include <algorithm>

#include "base/Lookup.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"

namespace AchievementUtils {

const Net::AuthResponse::Achiev* Find(const Farm& farm, std::string_view id) {
    return FindBy(farm.player.Achievs, &Net::AuthResponse::Achiev::Id, id);
}

const Net::AuthResponse::Level* LevelOf(const Net::Static::AchievData& data, const Net::AuthResponse::Achiev* achiev) {
    if (data.Levels.empty()) return nullptr;
    return &data.Levels[std::min(std::size_t(achiev ? achiev->Level : 0), data.Levels.size() - 1)];
}

bool IsRewardAvailable(const Farm& farm, std::string_view id) {
    const auto* achiev = Find(farm, id);
    const auto* data = farm.config.FindAchiev(id);
    const auto* level = data ? LevelOf(*data, achiev) : nullptr;
    return achiev && level && achiev->Level < std::ssize(data->Levels) && achiev->Count >= level->Need;
}

}  // namespace AchievementUtils
