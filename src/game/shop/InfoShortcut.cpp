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

using Net::Static::BuildData;

void UpdateInfoShortcut() {
    const GameUI* screen = GameUI::Here();
    if (!screen) return;
    constexpr int kTellsOfDecor = 5;  // the level from which "!" is shown
    Global& global = *Global::Instance();
    const Farm farm = MyFarm();
    const auto* data = DataStoreManager::Instance().Data();
    const auto unseen = [&](const std::string& id) { return data && !Contains(data->NewItemViewed, id); };
    const auto priceNow = [&](const BuildData& kind) {
        const auto* price = ProjectUtils::GetNewBuildingPrice(kind);
        return price && price->Level <= farm.player.Level ? price : nullptr;
    };
    int buildable = 0;  // kinds that can be built now, as on the badges of the shop's tabs of buildings and plants
    bool isNewDecor = false;
    const auto building = [&](const BuildData& kind) {
        const auto* price = priceNow(kind);
        buildable += price && Buildings::Count(farm.player, kind.Id) < price->Limit;
    };
    const auto flag = [&](const BuildData& kind) { isNewDecor = isNewDecor || unseen(kind.Id); };
    const auto decor = [&](const BuildData& kind) {
        if (!kind.Salable) return building(kind);
        if (priceNow(kind)) flag(kind);
    };
    const auto look = [&](const std::vector<std::string>& ids, const auto& at) {
        for (const std::string& id : ids)
            if (const auto* kind = farm.config.FindBuild(id); kind && !IsUpcoming(*kind)) at(*kind);
    };
    look(global.AllBuildingBuildIDs(), building);
    look(global.AllPlantsBuildIDs(), building);
    look(global.AllFlagsBuildIDs(), flag);
    look(global.AllDecorBuildIDs(), decor);
    look(global.CurrentDecorBuildIDs(), decor);

    const bool news = buildable == 0 && isNewDecor && farm.player.Level >= kTellsOfDecor;
    Object& badge = screen->Host().Need("InfoShortcut");
    badge.SetActive((buildable > 0 || news) && !global.IsFriendFarm);  // on a friend's farm the shop sells presents
    badge.Need<Label>("BadgeText").SetText(news ? "!" : std::to_string(buildable));
}
