#include "game/shop/BuildingPlacer.h"

#include "base/Lookup.h"
#include "engine/draw/Collider.h"
#include "engine/draw/Screen.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/core/TutorialBase.h"
#include "game/core/events/MapEvents.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/CursorBuild.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "game/map/SelectorBuild.h"
#include "game/map/Windows.h"
#include "game/shop/DialogBuyItem.h"
#include "game/shop/PanelBuildingMove.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "rules/Kinds.h"
#include "rules/Placing.h"

namespace {

BuildingView* ViewUnder(Vec2 map) {
    const auto hit = Collider::NearestAt(map);
    return hit.empty() ? nullptr : hit.front()->GetInParents<BuildingView>();  // for an animal this is its yard
}

// The direction in which the map scrolls while a finger is near the edge of the screen. Each axis grows from 0 at the margin to
// 1 (or -1) at the edge.
Vec2 GetMarginVector(Vec2 screen, float margin) {
    const auto along = [margin](float at, float length) {
        if (at <= margin) return -(margin - at) / margin;
        return at >= length - margin ? (at - (length - margin)) / margin : 0;
    };
    return {along(screen.x, float(Screen::Width())), along(screen.y, float(Screen::Height()))};
}

}  // namespace

BuildingPlacer& BuildingPlacer::Make(Game& game) {
    game.CursorBuild = CursorBuild::Make(game.MapContent.Get());
    BuildingPlacer& placer = game.Host().Add<BuildingPlacer>();
    game.Mover = placer;
    return placer;
}

Game& BuildingPlacer::TheGame() const { return *Get<Game>(); }
MapGrid& BuildingPlacer::Map() const { return *TheGame().Map; }
CursorBuild& BuildingPlacer::Cursor() const { return *TheGame().CursorBuild; }

// ---- new buildings -------------------------------------------------------------------------------------

bool BuildingPlacer::TryBuyBuilding(const Net::Static::BuildData& kind, bool repeatTry) {
    using State = PanelBuildingMoveState;
    if (Session::OnFriendFarm() || Contains(_buying, kind.Id)) return false;
    Placing::Offer offer;
    const bool refused = bool(Placing::MayBuy(MyFarm(), kind, offer));
    if (refused || (_buildingMoveState == State::Storage && !offer.Stored)) {
        if (Kinds::Of(kind).Joins) EventManager::TriggerEvent(E_GridGenerated{false});
        return false;
    }
    if (!ProjectUtils::CheckIsCanBuy(offer.Price)) {
        if (repeatTry) return false;
        DialogBuyItem::Ask(ProjectUtils::NeededConsumsArray({offer.Price}),
                           Alive(this, [this, id = kind.Id](DialogBuyItem::ConfirmResult result, std::int64_t) {
                               const auto* kind = BuildingUtils::GetBuildData(id);
                               if (result == DialogBuyItem::ConfirmResult::OK && kind) TryBuyBuilding(*kind, false);
                           }));
        return false;
    }
    BuildingView* view = BuildingView::Make(kind.Id, &Map().Host());
    if (!view) return false;
    Game& game = TheGame();
    // A paid building may arrive while the player uses a tool or moves another building: that ends now.
    if (game.GameMode == GameMode::UseTool || IsBeingPlaced(game.MovedBuilding.Get())) game.SetGMNormal();
    if (!repeatTry) Windows::CloseAll();
    game.SelectorBuild->Hide();
    if (_buildingMoveState == State::Empty) _buildingMoveState = offer.Stored ? State::Storage : State::Shop;

    constexpr std::int64_t kNowhere = -200;
    auto record = std::make_shared<Net::AuthResponse::Build>();
    record->X = record->Y = kNowhere, record->Type = kind.Id, record->Id = Building::kOnCursor;
    Building& building = view->Init(std::move(record), {});
    game.GameMode = GameMode::ConstructionBuilding;
    PutOnCursor(building);
    if (auto* panel = PanelSystem::Get<PanelBuildingMove>()) panel->Activate();
    SuggestPlace(kind, *view);
    return true;
}

void BuildingPlacer::RememberPlace(const std::string& kind, const CellCoordinates& at) {
    const auto before = _prevBuild.BuildId == kind ? Map().GetCellCoordinates(_prevBuild.Position) : std::nullopt;
    const Cell step = before ? Cell{at.Iso.x - before->Iso.x, at.Iso.y - before->Iso.y} : Cell{};
    if (std::abs(step.x) + std::abs(step.y) == 1)
        _row = step;
    else if (step == Cell{} || step.x * _row.y != step.y * _row.x)  // a longer step in the row leads to its other end
        _row = {};
    _prevBuild = {kind, at.Map};
}

// The next place in the row that the last two buildings of this kind have begun (fences, hedges, trees), or the row's other end
// if something is in the way. Without a row it is the nearest free place.
std::optional<CellCoordinates> BuildingPlacer::BesideTheLast(const BuildingView& view) const {
    const auto last = Map().GetCellCoordinates(_prevBuild.Position);
    const auto belongs = [&](Cell cell) {
        const BuildingView* other = Map().ViewAt(cell);
        return other && other->Owned() && other->Owned()->Type() == _prevBuild.BuildId;
    };
    if (last && _row != Cell{})
        for (const Cell way : {_row, Cell{-_row.x, -_row.y}}) {
            Cell next = last->Iso + way;
            while (belongs(next)) next = next + way;
            if (Map().CanBuildHere(next)) return Map().GetCellCoordinates(next);
        }
    return Map().GetAroundFreeMapCell(_prevBuild.Position, view.CellWidth, view.CellHeight);
}

// Puts the cursor where the tutorial wants the building, else near the last one of its kind, else near the middle of the
// screen.
void BuildingPlacer::SuggestPlace(const Net::Static::BuildData& kind, const BuildingView& view) {
    Cell guided;
    const Ref<TutorialBase> guide = Global::Instance()->Tutorial;
    if (guide && guide->CheckBuyBuilding(kind, guided)) return MoveCursor(Map().GetCellCoordinates(guided));
    MainCameraController& camera = *TheGame().CamController;
    const Vec2 middle = view.CenterObject.xy();
    const bool again = _prevBuild.BuildId == kind.Id, isBuilding = Kinds::Of(kind).ShopTab == Kinds::ShopTab::Buildings;
    const auto usual =
        again ? BesideTheLast(view)
              : Map().GetFirstNearestFreeMapCell(camera.View().Center.xy() - middle, view.CellWidth, view.CellHeight);
    const auto cell = again && !isBuilding ? usual : Map().ProposePlace(kind, usual);
    MoveCursor(cell);
    if (cell) camera.GoToZoomByStep(cell->Map + middle, 1, false);
}

void BuildingPlacer::SuggestAgain() {
    const Building* building = TheGame().MovedBuilding.Get();
    if (building && TheGame().GameMode == GameMode::ConstructionBuilding && IsBeingPlaced(TheGame().MovedBuilding.Get()))
        SuggestPlace(*building->StaticData, building->View);
}

void BuildingPlacer::AddBuildingToBuildList(const Consums& rewards) {
    for (const auto& reward : rewards)
        if (BuildingUtils::GetBuildData(reward.Type)) _buildList.push_back(reward.Type);
    StartRoutine(*this, BuildWhenPlayerIsFree());
}

// Waits for each building until no window is open and nothing is being built or moved, so that a paid building doesn't interrupt
// the player.
Routine BuildingPlacer::BuildWhenPlayerIsFree() {
    do {
        co_await Until([this] { return !Windows::IsDialogOpen() && TheGame().GameMode == GameMode::Normal; });
    } while (BuildBuildingFromBuildList());
}

bool BuildingPlacer::BuildBuildingFromBuildList() {
    if (_buildList.empty()) return false;
    const auto* kind = BuildingUtils::GetBuildData(_buildList.front());
    _buildList.erase(_buildList.begin());
    if (kind) TryBuyBuilding(*kind, false);
    return true;
}

// ---- the cursor ------------------------------------------------------------------------------------------

void BuildingPlacer::PutOnCursor(Building& building) {
    PutDownUnconfirmed();
    TheGame().MovedBuilding = building;
    Cursor().Init(*building.StaticData, building.View);
    building.View.SetDragged();
}

void BuildingPlacer::MoveCursor(const std::optional<CellCoordinates>& cell) {
    if (cell) Cursor().MoveTo(*cell);
}

void BuildingPlacer::StartMoveBuilding() {
    const Building* building = TheGame().MovedBuilding.Get();
    if (!building) return;
    _deltaBuildingMove = TheGame().MapPointPosition - Cursor().Host().WorldPosition().xy();
    _takenAt = TheGame().ScreenPointPosition;
    _buildingMove = true;
}

bool BuildingPlacer::IsBeingPlaced(const Building* building) const {
    return building && TheGame().MovedBuilding == building && _unconfirmed != building;
}

void BuildingPlacer::TakeOffCursor(const Building* building) {
    Game& game = TheGame();
    if (_unconfirmed == building) _unconfirmed = nullptr;
    if (game.MovedBuilding.Get() != building) return;
    game.MovedBuilding = nullptr;
    _buildingMove = false;
    Cursor().Hide();
}

void BuildingPlacer::PutDownUnconfirmed() {
    if (!_unconfirmed || _unconfirmed != TheGame().MovedBuilding) return;
    Map().Put(_unconfirmed->View.Host(), _unconfirmedCell);
    TakeOffCursor(_unconfirmed.Get());
}

void BuildingPlacer::MapChanged() {
    if (TheGame().MovedBuilding && !_unconfirmed) Cursor().UpdatePosition();
}

// ---- the end ---------------------------------------------------------------------------------------------

void BuildingPlacer::ApplyMoveBuilding(Callback<bool> after) {
    Building* building = TheGame().MovedBuilding.Get();
    if (!IsBeingPlaced(building)) return after(false);
    if (TheGame().GameMode == GameMode::ConstructionBuilding)
        CheckBuyBuilding(*building, std::move(after));
    else
        CheckDropBuilding(*building, std::move(after));
}

void BuildingPlacer::PutBack(Building& building) {
    Map().Put(building.View.Host(), CoordUtils::DataToGrid(building.DynamicData->X, building.DynamicData->Y));
    building.View.UnsetDragged();
    building.View.SetCanBuild();
}

void BuildingPlacer::CancelMoveBuilding() {
    Game& game = TheGame();
    const Ref<Building> building = game.MovedBuilding;
    const bool construction = game.GameMode == GameMode::ConstructionBuilding;
    _buildingMove = false;
    PutDownUnconfirmed();
    if (IsBeingPlaced(building.Get())) {
        const bool fence = Kinds::Of(*building->StaticData).Joins;
        TakeOffCursor(building.Get());
        if (construction)
            building->View.Host().Destroy();
        else
            PutBack(*building);
        if (fence) EventManager::TriggerEvent(E_GridGenerated{false});
    }
    if (construction) game.SetGameModeNormal();
    game.CamController->ResetZoom();
    BuildingMoveStateClear();  // the panel's OnHide does this too, but not if the panel was hidden silently
    PanelSystem::Close("PanelBuildingMove");
}

// ---- touches -----------------------------------------------------------------------------------------------

void BuildingPlacer::HoldBegins(Building& building) {
    PanelSystem::CloseAll();
    if (auto* ring = PanelSystem::Get<PanelDragProcess>()) ring->Activate(building);
}
void BuildingPlacer::HoldEnds() { PanelSystem::Close("PanelDragProcess"); }

void BuildingPlacer::Grab(Building& building) {
    HoldEnds();
    Game& game = TheGame();
    game.SelectorBuild->Hide();
    game.GameMode = GameMode::FastBuildingMove;
    PickUp(building, true);
}

void BuildingPlacer::PickUp(Building& building, bool follows) {
    const auto cell = Map().GetCellCoordinates(CoordUtils::DataToGrid(building.DynamicData->X, building.DynamicData->Y));
    PutOnCursor(building);
    MoveCursor(cell);
    if (Kinds::Of(*building.StaticData).Joins) EventManager::TriggerEvent(E_GridGenerated{false});
    if (follows) StartMoveBuilding();
}

bool BuildingPlacer::MayTake(const Building* building) const {
    const auto& builds = MyFarm().player.Builds;
    return building && building->Moveable() && Contains(builds, building->DynamicData);
}

// Whether the point is on the picture or on the tiles of the building on the cursor. The picture alone may be narrower than a
// finger, such as a fence post.
bool BuildingPlacer::IsOnMoved(Vec2 map) const {
    const Building* moved = TheGame().MovedBuilding.Get();
    const auto cell = Map().GetCellCoordinates(map);
    return IsBeingPlaced(moved) &&
           (ViewUnder(map) == &moved->View ||
            (cell && Contains(Map().GetCellsForBuilding(Cursor().CurrentCell(), moved->Type()), cell->Iso)));
}

bool BuildingPlacer::Down(Vec2, Vec2 map) {
    Game& game = TheGame();
    BuildingView* hit = ViewUnder(map);
    if (game.MovedBuilding) {
        _buildingMove = false;
        if (IsOnMoved(map)) StartMoveBuilding();
        return _buildingMove;
    }
    Building* building = hit && game.GameMode == GameMode::BuildingMove ? BuildingUtils::GetBuildingById(hit->Id()) : nullptr;
    if (!MayTake(building) || game.DropBuildingNetworkWait) return false;  // the server answers one move at a time
    Windows::CloseAll();
    game.SelectorBuild->Hide();
    if (auto* panel = PanelSystem::Get<PanelBuildingMove>()) panel->Activate();
    PickUp(*building, true);
    return true;
}

bool BuildingPlacer::Move(Vec2 screen, Vec2 map) {
    constexpr float kMargin = 70, kStill = 10;
    if (!_buildingMove) return false;
    if (_takenAt && (screen - *_takenAt).Length() < kStill) return true;
    _takenAt.reset();
    TheGame().CamController->SetDirection(GetMarginVector(screen, kMargin), true);
    const auto cell = Map().GetCellCoordinates(map - _deltaBuildingMove);
    if (cell && cell->Iso != Cursor().CurrentCell()) MoveCursor(cell);
    return true;
}

void BuildingPlacer::Click(Vec2, Vec2 map) {
    Game& game = TheGame();
    Building* moved = game.MovedBuilding.Get();
    if (_buildingMove || !IsBeingPlaced(moved)) return;
    const BuildingView* hit = ViewUnder(map);
    if (!hit || hit == &moved->View) return MoveCursor(Map().GetCellCoordinates(map - Cursor().MapDeltaCursor()));
    const Ref<Building> next = BuildingUtils::GetBuildingById(hit->Id());
    if (game.GameMode != GameMode::BuildingMove || !MayTake(next.Get())) return;
    CheckDropBuilding(*moved, Alive(this, [this, next] {
        if (TheGame().GameMode != GameMode::BuildingMove || TheGame().MovedBuilding || !MayTake(next.Get())) return;
        if (auto* panel = PanelSystem::Get<PanelBuildingMove>()) panel->Activate();
        PickUp(*next, false);
    }));
}

void BuildingPlacer::Up() {
    _buildingMove = false;
    Game& game = TheGame();
    if (game.GameMode != GameMode::FastBuildingMove || !IsBeingPlaced(game.MovedBuilding.Get())) return;
    CheckDropBuilding(*game.MovedBuilding, {});
    game.SetGameModeNormal();  // before the answer: the player can go on
    game.CamController->ResetZoom();
}
