#include "game/land/RegionUtils.h"

#include <algorithm>
#include <numeric>

#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TaskUtils.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Celebration.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "game/net/Operation.h"
#include "game/services/Resources.h"
#include "game/shop/DialogBuyItem.h"
#include "game/ui/UIUtils.h"
#include "records/Errors.h"
#include "records/requests/Buildings.h"
#include "records/static/Farm.h"

namespace RegionUtils {

namespace {

bool _waitResponsePrices = false, _waitResponseProductPrices = false;  // a payment of the part is with the server

struct Waiting {
    Waiting(Parts parts, const ProjectUtils::Consums& price)
        : _parts(parts), _promised(ProjectUtils::AddWaitableOutgoingConsumPack(price)) {
        Set(true);
    }
    void End() const {
        ProjectUtils::RemoveWaitableConsumPack(_promised);
        Set(false);
    }

 private:
    void Set(bool waits) const {
        if (_parts.Price) _waitResponsePrices = waits;
        if (_parts.PriceProduct) _waitResponseProductPrices = waits;
    }
    Parts _parts;
    std::shared_ptr<Global::ConsumPack> _promised;  // the price: nobody else may spend it
};

Refusal MayAsk(const Region& region, Parts parts) {
    if ((parts.Price && _waitResponsePrices) || (parts.PriceProduct && _waitResponseProductPrices))
        return ErrorConsts::ALREADY_WAITING;
    if (Global::Instance()->IsNeedReset) return ErrorConsts::RESET_PENDING;
    return MayPay(MyFarm(), &region, parts);
}

void ReportPapers(const Region& region, Parts parts, std::int64_t rubies) {
    if (!parts.PriceProduct) return;
    ReportGained(ActionGroup::area_unlock, ActionName::add_res, region.PriceProduct, {.Region = &region});
    ReportSpent(ActionGroup::area_unlock, ActionName::add_res, {{"ruby", rubies}}, {.Region = &region});
}

// The player sees his new land: the grass goes in a wave from its sign, and then the land's name stands over it.
void ShowLand(const Region& region, bool opened) {
    const Ref<Game> game = Global::Instance()->Game;
    if (!game || !game->Map) return;
    const std::vector<Vec2> cells = game->Map->CellsOf(region);
    if (cells.empty()) return;
    const Vec2 middle = std::accumulate(cells.begin(), cells.end(), Vec2{}) / float(cells.size());
    Vec2 sign = middle;
    for (const Ref<Building>& building : game->NotOpenedBuildings)
        if (building && building->View.RegionId == region.Id && building->Type() == "sell_plate")
            sign = building->View.Host().WorldPosition().xy();
    if (game->CamController) game->CamController->GoToZoomByStep(middle, -1, false);
    game->Map->MowWildGrass(region, sign);
    if (opened)
        game->Invoke("land", 1, [middle, id = region.Id] {
            Celebration::Caption(middle, LocalizeManager::Get("region.name." + id));
            UIUtils::PlayOneShot("levelup");
        });
}

}  // namespace

void Unlock(const Region& region, Parts parts, Vec3 from, Callback<bool> paid, Callback<> failed) {
    const Refusal refusal = MayAsk(region, parts);
    if (ProjectUtils::CallbackCheck(bool(refusal), std::to_string(refusal.Code), [failed] { failed(); })) return;
    const ProjectUtils::Consums price = GetPrice(region, parts);
    const std::shared_ptr<const Region> land(Global::Instance()->Static, &region);  // also when the configuration is another one
    if (!ProjectUtils::CheckIsCanBuy(price))
        return DialogBuyItem::Ask(ProjectUtils::NeededConsumsArray(price),
                                  [=](DialogBuyItem::ConfirmResult result, std::int64_t rubies) {
                                      if (result != DialogBuyItem::ConfirmResult::OK) return failed();
                                      ReportPapers(*land, parts, rubies);
                                      Unlock(*land, parts, from, paid, failed);
                                  });

    const Waiting waiting(parts, price);
    SendOperation(
        Requests::RegionUnlock{region.Id, parts.Price, parts.PriceProduct},
        [=] {
            waiting.End();
            bool opened = false;
            Guarded("BuildUnlockOperation", [&] {
                OwnFarm farm = MyFarm();
                ProjectUtils::RemoveConsum(price);
                opened = Pay(farm, *land, parts);
                if (opened || parts.PriceProduct) ShowLand(*land, opened);
                if (opened) UnlockRegion(*land);
                UIUtils::PlayOneShot(opened ? "reward" : parts.PriceProduct ? "remove_grass" : "spend");
                TaskUtils::RemoveConsum(price, from, true);
                ReportSpent(ActionGroup::area_unlock, ActionName::area_expansion, price, {.Region = land.get()});
            });
            paid(opened);
        },
        [=] {
            waiting.End();
            failed();
        });
}

void UnlockRegion(const Region& region) {
    const Ref<Game> game = Global::Instance()->Game;
    std::vector<Ref<Building>> here;
    if (game)
        std::erase_if(game->NotOpenedBuildings, [&](const Ref<Building>& building) {
            if (building && building->View.RegionId == region.Id) here.push_back(building);
            return !building || building->View.RegionId == region.Id;
        });

    OwnFarm farm = MyFarm();
    Open(farm, region, [&](const Net::AuthResponse::Build& preset) -> BuildPtr {
        const auto found = std::find_if(here.begin(), here.end(), [&](const Ref<Building>& building) {
            return building->DynamicData->X == preset.X && building->DynamicData->Y == preset.Y;
        });
        return found == here.end() ? nullptr : (*found)->DynamicData;
    });
    if (!game || !game->Map) return;

    for (const Ref<Building>& building : here)
        Guarded("Error on opening " + building->Type(), [&] {
            BuildingView& view = building->View;
            view.RegionId.clear();
            if (!GoesWithTheSale(building->Type())) {
                BuildingUtils::AddBuilding(*building);
                building->CollectSlots();
                return;
            }
            game->Map->RemoveViewAt(CoordUtils::DataToGrid(building->DynamicData->X, building->DynamicData->Y), view);
            view.Host().SetActive(false);
            view.Host().Destroy();
        });
    game->Map->RebuildAvailability();
}

}  // namespace RegionUtils
