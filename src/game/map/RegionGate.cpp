#include "game/map/RegionGate.h"

#include <algorithm>

#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/ui/UIUtils.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Regions.h"

bool RegionGate::IsOwned(std::string_view region) { return RegionUtils::IsOwned(FarmOnScreen().player, region); }

bool RegionGate::Passes(BuildingView& view) const {
    const auto say = [&](const std::string& words) {
        UIUtils::PlayOneShot("error");
        InfoText::Say(view, words);
        return false;
    };
    const auto text = [&](std::string_view key, const LocalizeManager::Values& values = {}) {
        return say(LocalizeManager::Get(key, values));
    };
    const auto needsLevel = [&](std::string_view key, std::int64_t level) {
        return text(key, {{"build", LocalizeManager::Get("builds." + view.Kind())}, {"level", std::to_string(level)}});
    };
    const Farm farm = FarmOnScreen();
    if (IsOwned(Region)) return farm.player.Level >= Level || needsLevel(LevelText, Level);

    const auto& regions = farm.config.RegionDatas;
    const auto land = std::find_if(regions.begin(), regions.end(), [&](const auto& region) { return region.Id == Region; });
    if (land == regions.end()) return text("content.disable");
    const std::int64_t level = LevelForLand ? std::max(Level, land->NeedLevel) : land->NeedLevel;
    if (farm.player.Level < level) {
        if (LevelForLand) return needsLevel(LevelText, level);
        return say(LocalizeManager::Get("region.name." + land->Id) + '\n' +
                   LocalizeManager::Get("region.needLevel", {{"level", std::to_string(level)}}));
    }
    if (!IsOwned(land->NeedRid)) return text("region.needRigion");
    if (!land->NeedBid.empty() && BuildingUtils::GetBuildingCountOnMap(land->NeedBid) == 0)
        return text("region.needBuild", {{"build", LocalizeManager::Get("builds." + land->NeedBid)}});
    if (OfferRegion) OfferRegion(*land);
    return false;
}
