#include "game/shop/PanelBuildingMove.h"

#include "engine/Tween.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Label.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/events/MapEvents.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingMover.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/CursorBuild.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "game/shop/InfoShortcut.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "rules/Placing.h"

namespace {
Game& TheGame() { return *Game::Here(); }

// The hint that says why the building doesn't fit. It is part of the main screen, where it covers no tile.
Object& NoRoom() { return GameUI::Here()->Host().Need("NoRoom"); }
}  // namespace

// ---- OK and cancel ----------------------------------------------------------------------------------------

void PanelBuildingMove::Awake() {
    _animationTime = 0.1f;
    OnClick("ButtonOK", [this] { ButtonOK_Click(); });
    OnClick("ButtonCancel", [this] { ButtonCancel_Click(); });
    OnHide.Listen(*this, [] {
        if (const Ref<Game> game = Game::Here(); game && game->Mover) game->Mover->BuildingMoveStateClear();
    });
}

void PanelBuildingMove::Activate() {
    _waitResponse = false;
    const Game& game = TheGame();
    const bool construction = game.GameMode == GameMode::ConstructionBuilding;
    const bool stored = construction && game.MovedBuilding && ProjectUtils::IsEnough(game.MovedBuilding->Type(), 1);
    SetKey("ButtonOK", !construction ? "confirm.ok" : stored ? "shop.stay" : "shop.buy");
    Placing::Offer offer;
    const bool priced =
        construction && !stored && game.MovedBuilding && !Placing::MayBuy(MyFarm(), *game.MovedBuilding->StaticData, offer);
    SetActive("Price", priced);
    if (priced) UIUtils::ShowPrice(Need("Price"), offer.Price);
    Open();
}

void PanelBuildingMove::Update() {
    const Ref<Game> game = Game::Here();
    if (!game || (game->GameMode != GameMode::ConstructionBuilding && game->GameMode != GameMode::BuildingMove)) return;
    const bool fits = game->CursorBuild->CanBuildHere();
    Need<UIEffect>("ButtonOK").Factor = fits ? 0 : 1;
    NoRoom().SetActive(!fits);
    if (fits || !game->MovedBuilding) return;
    const Building& building = *game->MovedBuilding;
    const DataCell at = CoordUtils::GridToData(game->CursorBuild->CurrentCell());
    const auto why = Placing::MayStand(MyFarm(), *building.StaticData, at.x, at.y, building.Id()).Code;
    const Cells tiles = game->Map->GetCellsForBuilding(game->CursorBuild->CurrentCell(), building.Type());
    const std::string wild = game->Map->ToClear(tiles);
    NoRoom().Need<Label>("Why").SetKey(why == ErrorConsts::Regions::REGION_IS_UNAVAILABLE ? "build.notYours"
                                       : game->Map->HasRoomFor(*building.StaticData)      ? "build.noRoom"
                                       : !wild.empty()                                    ? "build.clearFirst"
                                                                                          : "build.landFull",
                                       {{"build", wild.empty() ? "" : LocalizeManager::Get("builds." + wild)}});
}

void PanelBuildingMove::OnDisable() {
    if (GameUI::Here()) NoRoom().SetActive(false);
    _waitResponse = false;
    _lastBuilding.clear();
}

void PanelBuildingMove::ButtonOK_Click() {
    Game& game = TheGame();
    if (_waitResponse || !game.Mover || !game.MovedBuilding) return;
    // Checks the tiles again, as the server may just be asked to let grass grow there.
    game.CursorBuild->UpdatePosition();
    if (!game.CursorBuild->CanBuildHere()) return void(ScaleTo(NoRoom(), 1.12f, 0.12f).From({1, 1}).SetLoops(2, LoopType::Yoyo));
    _waitResponse = true;
    if (game.GameMode == GameMode::ConstructionBuilding) {
        const Callback<> next = StillOpen(this, [this, kind = game.MovedBuilding->Type()] { Bought(kind); });
        return game.Mover->ApplyMoveBuilding([next] {
            UpdateInfoShortcut();
            next();
        });
    }
    game.Mover->ApplyMoveBuilding();
    if (!game.Mover->BuildBuildingFromBuildList()) game.CamController->ResetZoom();
    if (game.GameMode != GameMode::ConstructionBuilding) Close();  // otherwise it stays open for the next building
}

// After a purchase: offers the next building of the same kind at once, if the kind is repeatable.
void PanelBuildingMove::Bought(const std::string& id) {
    Game& game = TheGame();
    const auto* kind = BuildingUtils::GetBuildData(id);
    if (kind && kind->Group == "fruit_tree") _lastBuilding = id;
    if (kind && kind->Repeatable) {
        if (!game.Mover->TryBuyBuilding(*kind, true)) SelectLastFruitTree();
        if (game.MovedBuilding) return;
    }
    game.CamController->ResetZoom();
    Close();
}

void PanelBuildingMove::ButtonCancel_Click() {
    if (_waitResponse) return;
    _waitResponse = true;
    const std::string last = _lastBuilding;
    TheGame().Mover->CancelMoveBuilding();  // closes this panel, too
    _lastBuilding = last;
    SelectLastFruitTree();
    _waitResponse = false;
}

// Selects the fruit tree that was just planted if the player has fertilizer for it.
void PanelBuildingMove::SelectLastFruitTree() {
    const std::string kind = std::exchange(_lastBuilding, {});
    if (kind.empty() || !ProjectUtils::IsEnough("fertilizer_tree", 1)) return;
    const auto& builds = MyFarm().player.Builds;
    const auto last = std::find_if(builds.rbegin(), builds.rend(), [&](const auto& build) { return build->Type == kind; });
    Building* tree = last == builds.rend() ? nullptr : BuildingUtils::GetBuildingById((*last)->Id);
    if (tree && tree->Behavior) tree->Behavior->Activate();
}

// ---- the ring -----------------------------------------------------------------------------------------------

void PanelDragProcess::Awake() {
    _animationTime = 0.01f;
    EventManager::AddListener<&PanelDragProcess::DragProgressUpdate>(this);
}

void PanelDragProcess::Activate(Building& building) {
    _activeBuilding = building;
    Need<Image>("Progress").Fill.amount = 0;
    Open();
    Update();
}

void PanelDragProcess::Update() {
    const Camera* camera = Camera::Main();
    if (!_activeBuilding || !camera) return;
    const BuildingView& view = _activeBuilding->View;
    Host().SetWorldPosition(camera->ToScreen(view.Host().WorldPosition().xy() + view.CenterTopObject.xy()));
}

void PanelDragProcess::DragProgressUpdate(const E_DragProgressUpdate& event) {
    Need<Image>("Progress").Fill.amount = event.Progress;
}

template Component& AddNamed<PanelBuildingMove>(Object&);
template Component& AddNamed<PanelDragProcess>(Object&);
