#include "base/Log.h"
#include "engine/Tween.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Stage.h"
#include "game/core/events/GreenhouseEvents.h"
#include "game/core/events/MapEvents.h"
#include "game/map/Act.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/CursorBuild.h"
#include "game/map/Game.h"
#include "game/map/GoToRules.h"
#include "game/map/MapGrid.h"
#include "game/map/MapKind.h"
#include "game/net/RequestManager.h"
#include "game/shop/BuildingPlacer.h"
#include "records/FarmReplies.h"
#include "records/Player.h"
#include "records/requests/Buildings.h"
#include "records/static/Farm.h"
#include "rules/Kinds.h"
#include "rules/Placing.h"

// The part of BuildingPlacer that asks the server to buy or move a building.

using Net::Static::BuildData;

namespace {

void Squash(Object& content) {
    content.SetScale(1);
    Sequence& squash = Tweens::NewSequence(content);
    squash.Append(ScaleTo(content, {1.05f, 0.9f}, 0.07f).SetEase(Ease::OutQuad));
    squash.Append(ScaleTo(content, {1, 1}, 0.2f).SetEase(Ease::OutBack));
}

constexpr float kLook = 0.8f, kEnjoy = 2.5f;  // seconds in which nothing opens by itself: after a move, after a purchase

// Puts the building down on the ground, with dust and a bounce.
void Land(BuildingView& view, float look) {
    Stage::Hold(look);
    view.UnsetDragged();
    view.SetCanBuild();
    Squash(view.Content());
}

}  // namespace

Callback<bool> BuildingPlacer::HoldUntilAnswered(Building& building, Cell cell, const Cells& tiles, Callback<bool> end) {
    Map().AddReservedTiles(tiles);
    _unconfirmed = building;
    _unconfirmedCell = cell;
    Cursor().PutDown();
    Cursor().StartWaitResponseTimer();
    return Alive(this, [this, tiles, end](bool ok) {
        Map().RemoveReservedTiles(tiles);
        end(ok);
    });
}

void BuildingPlacer::CheckBuyBuilding(Building& building, Callback<bool> after) {
    const BuildData& kind = *building.StaticData;
    const Cell cell = Cursor().CurrentCell();
    const Cells tiles = Map().GetCellsForBuilding(cell, kind.Id);
    Placing::Offer offer;
    const bool refused = Placing::MayBuy(MyFarm(), kind, offer) || !ProjectUtils::CheckIsCanBuy(offer.Price) ||
                         (_buildingMoveState == PanelBuildingMoveState::Storage && !offer.Stored);
    // The building on the cursor is only a preview and is always destroyed. A bought building is created from its own record.
    const auto end = [this, preview = Ref(building), at = *Map().GetCellCoordinates(cell), id = kind.Id, after](bool ok) {
        std::erase(_buying, id);
        const bool here = preview && TheGame().MovedBuilding == preview;
        if (here) {
            RememberPlace(id, at);
            TakeOffCursor(preview.Get());
        }
        if (preview) preview->View.Host().Destroy();
        if (here) TheGame().SetGameModeNormal();
        after(ok);
    };
    if (refused || !Map().CanBuildHere(tiles, &building)) return end(false);

    _buying.push_back(kind.Id);
    const Callback<bool> answered = HoldUntilAnswered(building, cell, tiles, end);
    const DataCell at = CoordUtils::GridToData(cell);
    const auto buy = [=, from = Map().GetCellCoordinates(cell)->Map, &kind, keepsKind = Session::Config()] {
        const auto bought = [=, &kind](const Outcome* outcome) {
            if (outcome) Guarded("Error", [&] { Bought(kind, offer, *outcome->Built.front()); });
            answered(outcome != nullptr);
        };
        Placing::Offer now;
        const bool hasChanged = Placing::MayBuy(MyFarm(), kind, now) || !Equal(now.Price, offer.Price);
        if (hasChanged ||
            !Act(Requests::BuildBuy{at.x, at.y, kind.Id, offer.Price, offer.Duration}, {.From = from, .PayLater = true}, bought))
            return answered(false);
        RequestManager::Instance()->SendPack();  // at once: the player is waiting for it
    };
    if (IsAsked(Requests::RegionUnlock::kMethod.Alone))
        StartRoutine(*this, WhenLandIsOpen(buy));
    else
        buy();
}

// Waits while the server is asked to unlock land. Buildings on that land become the player's and may use up the limit of this
// kind.
Routine BuildingPlacer::WhenLandIsOpen(std::function<void()> then) {
    co_await Until([] { return !IsAsked(Requests::RegionUnlock::kMethod.Alone); });
    then();
}

void BuildingPlacer::Bought(const BuildData& kind, const Placing::Offer& offer, const Net::AuthResponse::Build& record) {
    EventManager::TriggerEvent(E_VegetablesUpdate{});  // it may be a greenhouse
    const Ref<Game> game = Game::Here();
    if (!game || !game->Map || Session::OnFriendFarm()) return;
    game->ForcePing();
    const Ref<Building> building = BuildingUtils::GetBuildingById(record.Id);
    game->Map->RebuildAvailability();
    if (building) Land(building->View, kEnjoy);
    if (Kinds::Of(kind).Joins) EventManager::TriggerEvent(E_GridGenerated{false});
    EventManager::TriggerEvent(E_BuildingBuy{&kind});
}

void BuildingPlacer::CheckDropBuilding(Building& building, Callback<bool> after) {
    Game& game = TheGame();
    if (game.DropBuildingNetworkWait) return;
    const Cell cell = Cursor().CurrentCell();
    const Cells tiles = Map().GetCellsForBuilding(cell, building.Type());
    const bool fence = Kinds::Of(*building.StaticData).Joins;
    const auto end = [this, moved = Ref(building), at = *Map().GetCellCoordinates(cell), fence, after](bool ok) {
        TheGame().DropBuildingNetworkWait = false;
        if (moved) {
            RememberPlace(moved->Type(), at);
            TakeOffCursor(moved.Get());
            Map().Put(moved->View.Host(), CoordUtils::DataToGrid(moved->DynamicData->X, moved->DynamicData->Y));
            Land(moved->View, kLook);
        }
        if (fence) EventManager::TriggerEvent(E_GridGenerated{false});
        if (ok) EventManager::TriggerEvent(E_BuildingMove{moved});
        after(ok);
    };
    if (!Map().CanBuildHere(tiles, &building)) {
        const DataCell at = CoordUtils::GridToData(cell);
        const bool stays = at == DataCell{building.DynamicData->X, building.DynamicData->Y};
        if (!stays && game.GameMode == GameMode::FastBuildingMove) GoToRules::TellAtFinger("build.goesBack");
        return end(false);
    }

    game.DropBuildingNetworkWait = true;
    const Callback<bool> answered = HoldUntilAnswered(building, cell, tiles, end);
    const DataCell at = CoordUtils::GridToData(cell);
    const Cell before = CoordUtils::DataToGrid(building.DynamicData->X, building.DynamicData->Y);
    const auto moved = [answered, map = game.Map, view = Ref(building.View), before, cell](const Outcome* outcome) {
        if (outcome && map && view) {
            map->RemoveViewAt(before, *view);
            map->SetViewAt(cell, view.Get());
            map->RebuildAvailability();
        }
        answered(outcome != nullptr);
    };
    if (!Act(Requests::BuildsMove{at.x, at.y, building.Id()}, {.From = Map().GetCellCoordinates(cell)->Map}, moved))
        return answered(false);
    RequestManager::Instance()->SendPack();
}
