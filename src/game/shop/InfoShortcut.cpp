#include "game/shop/InfoShortcut.h"

#include "base/Lookup.h"
#include "engine/ui/Label.h"
#include "game/core/DataStoreManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/map/BehaviourTable.h"
#include "game/map/BuildingUtils.h"
#include "game/map/GameUI.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"

void UpdateInfoShortcut() {
    const GameUI* screen = GameUI::Here();
    if (!screen) return;
    constexpr int kTellsOfDecor = 5;  // the level
    Global& global = *Global::Instance();
    const Farm farm = MyFarm();
    const auto* data = DataStoreManager::Instance().Data();
    const auto unseen = [&](const std::string& id) { return data && !Contains(data->NewItemViewed, id); };
    int buildable = 0;  // as many as the tabs of buildings and plants tell
    bool isNew = false;
    const auto count = [&](const std::vector<std::string>& ids, bool flags, bool decor) {
        for (const std::string& id : ids) {
            const auto* kind = farm.config.FindBuild(id);
            if (!kind || IsUpcoming(*kind) || (flags && (isNew || !unseen(id)))) continue;
            const auto* price = flags ? nullptr : ProjectUtils::GetNewBuildingPrice(*kind);
            if (flags)
                isNew = true;
            else if (!price || price->Level > farm.player.Level)
                continue;
            else if (decor && kind->Salable)
                isNew = isNew || unseen(id);
            else
                buildable += Buildings::Count(farm.player, id) < price->Limit;
        }
    };
    count(global.AllBuildingBuildIDs(), false, false);
    count(global.AllPlantsBuildIDs(), false, false);
    count(global.AllFlagsBuildIDs(), true, false);
    count(global.AllDecorBuildIDs(), false, true);
    count(global.CurrentDecorBuildIDs(), false, true);

    const bool news = buildable == 0 && isNew && farm.player.Level >= kTellsOfDecor;
    Object& badge = screen->Host().Need("InfoShortcut");
    badge.SetActive((buildable > 0 || news) && !global.IsFriendFarm);  // a friend's shop has presents
    badge.Need<Label>("BadgeText").SetText(news ? "!" : std::to_string(buildable));
}
