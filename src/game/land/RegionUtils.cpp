#include "game/land/RegionUtils.h"

#include <algorithm>
#include <numeric>

#include "base/Log.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/events/MapEvents.h"
#include "game/map/Act.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Celebration.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "game/ui/UIUtils.h"
#include "records/Player.h"
#include "records/requests/Buildings.h"
#include "records/static/Farm.h"

namespace RegionUtils {

namespace {

// Moves the view to the land and clears its grass in a wave that starts at the sign. If the land was `opened`, its name
// follows.
void ShowLand(const Region& region, bool opened) {
    const Ref<Game> game = Game::Here();
    if (!game || !game->Map) return;
    const std::vector<Vec2> cells = game->Map->CellsOf(region);
    if (cells.empty()) return;
    const Vec2 middle = std::accumulate(cells.begin(), cells.end(), Vec2{}) / float(cells.size());
    Vec2 sign = middle;
    for (const Ref<Building>& building : game->NotOpenedBuildings)
        if (building && building->View.RegionId == region.Id && building->Type() == "sell_plate")
            sign = building->View.Host().WorldPosition().xy();
    if (game->CamController && !game->HasGoneOn()) game->CamController->GoToZoomByStep(middle, -1, false);
    game->Map->MowWildGrass(region, sign);
    if (opened)
        game->Invoke("land", 1.3f, [cells, id = region.Id] {
            Celebration::OfLand(cells, LocalizeManager::Get("region.name." + id));
            UIUtils::PlayOneShot("levelup");
        });
}

}  // namespace

void Unlock(const Region& region, Parts parts, Vec3 from, Callback<> answered) {
    // Keeps the configuration alive, because a new one may replace it before the answer.
    const std::shared_ptr<const Region> land(Session::Config(), &region);
    const auto ended = [=](const Outcome* outcome) {
        if (!outcome) return answered();
        const bool opened = IsOwned(MyFarm().player, land->Id);
        if (opened || parts.PriceProduct) ShowLand(*land, opened);
        if (opened) {
            UnlockRegion(*land);
            EventManager::TriggerEvent(E_RegionBuy{});
        }
        UIUtils::PlayOneShot(opened ? "reward" : parts.PriceProduct ? "remove_grass" : "spend");
        answered();
    };
    if (!Act(Requests::RegionUnlock{region.Id, parts.Price, parts.PriceProduct}, {.From = from, .IsUI = true, .PayLater = true},
             ended))
        answered();
}

void UnlockRegion(const Region& region) {
    const Ref<Game> game = Game::Here();
    if (!game || !game->Map) return;
    std::vector<Ref<Building>> here;
    std::erase_if(game->NotOpenedBuildings, [&](const Ref<Building>& building) {
        if (building && building->View.RegionId == region.Id) here.push_back(building);
        return !building || building->View.RegionId == region.Id;
    });
    auto& builds = MyFarm().player.Builds;
    for (const Ref<Building>& building : here)
        Guarded("Error on opening " + building->Type(), [&] {
            BuildingView& view = building->View;
            view.RegionId.clear();
            const auto& own = building->DynamicData;
            if (!DisappearsWhenBought(building->Type())) {
                // The building can't change to another record object. So this copies the player's new record into the building's
                // own, and puts that one into the player's list.
                const auto bought = std::find_if(builds.begin(), builds.end(), [&](const auto& build) {
                    return build->X == own->X && build->Y == own->Y && build->Type == own->Type;
                });
                if (bought != builds.end()) *own = **bought, *bought = own;
                BuildingUtils::AddBuilding(*building);
                building->CollectSlots();
                return;
            }
            game->Map->RemoveViewAt(CoordUtils::DataToGrid(own->X, own->Y), view);
            view.Host().SetActive(false);
            view.Host().Destroy();
        });
    game->Map->RebuildAvailability();
}

}  // namespace RegionUtils
