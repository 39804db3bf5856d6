// What the guide shows: his words, hints, the camera's way and both arrows.
#include "engine/Time.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Stage.h"
#include "game/guide/Places.h"
#include "game/guide/Presses.h"
#include "game/guide/Supply.h"
#include "game/guide/TutorialAlfred.h"
#include "game/guide/TutorialPlowmere.h"
#include "game/map/ArrowAlert.h"
#include "game/map/BuildingMover.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/CursorBuild.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "game/map/Windows.h"
#include "game/production/PanelActions.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "records/static/Farm.h"
#include "rules/LevelUp.h"

using namespace GuidePresses;

namespace {

Game* TheGame() { return Game::Here(); }

// Or for another one like it: the same word stands for the feed that a mill makes and for what hens are given.
bool IsPanelFor(const Building& building) {
    const auto* panel = PanelSystem::IsOpen("PanelActions") ? PanelSystem::Get<PanelActions>() : nullptr;
    const Building* shown = panel ? panel->ActiveBuilding() : nullptr;
    return !shown || shown->Type() == building.Type() || (shown->Group() == building.Group() && shown->Group() != "produce");
}

bool IsPlacing(std::string_view kind) {
    const Game& game = *TheGame();
    return game.GameMode == GameMode::ConstructionBuilding && game.MovedBuilding && game.MovedBuilding->Type() == kind;
}

bool IsArranging() {
    const GameMode mode = TheGame()->GameMode;
    return mode == GameMode::BuildingMove || mode == GameMode::ConstructionBuilding;
}
// A building that has been moved stays; what was to be bought is not.
Object* EndOfArranging() {
    const Game& game = *TheGame();
    const bool stays = game.GameMode == GameMode::BuildingMove && game.MovedBuilding && game.CursorBuild->CanBuildHere();
    Object* button = FindShown(stays ? "PanelBuildingMove/ButtonOK" : "PanelBuildingMove/ButtonCancel");
    return button ? button : FindShown("ButtonStopMoveBuildings");
}

Vec2 MiddleOf(const BuildingView& view) {
    const float low = view.CenterBottomObject.y, high = view.CenterTopObject.y;
    return view.Host().WorldPosition().xy() + Vec2{view.CenterObject.x, low + (high - low) / 2};
}

// At leisure where that doesn't take long; what he speaks of far away is in sight before he has said it.
void Fly(Vec2 to, float zoomStep) {
    constexpr float kFar = 14, kOtherZoom = 1.5f;
    MainCameraController& camera = *TheGame()->CamController;
    const bool near = (to - camera.View().Center.xy()).Length() < kFar;
    camera.GoToZoomByStep(to, zoomStep, near && std::abs(camera.SizeOfStep(zoomStep) - camera.Eye().Size) < kOtherZoom);
}

bool IsWellInView(const Building& building) {
    constexpr float kWell = 0.7f;  // of the screen, without the buttons around
    const Box& view = TheGame()->CamController->View();
    const Vec2 away = MiddleOf(building.View) - view.Center.xy(), half = view.Extents.xy() * kWell;
    return std::abs(away.x) <= half.x && std::abs(away.y) <= half.y;
}

}  // namespace

// Whoever is led to planks before he knows what for is lost.
bool TutorialPlowmere::IsToSeePrice(const GuidePart& part) const {
    return part.Id != _priced && !part.Presses.empty() && part.Presses.front().Widget.starts_with(kRepair);
}

Building* TutorialPlowmere::PlaceOf(const GuidePart& part) const {
    if (part.Needs && !ProjectUtils::CheckIsCanBuy(part.Needs()) && !IsToSeePrice(part)) return NextSupply(part.Needs()).At;
    return part.Find ? part.Find() : GuidePlaces::First(part.At);
}

void TutorialPlowmere::LookAt(const GuidePart& part) {
    const Building* building = part.HasPlace() && part.Zoom > 0 ? PlaceOf(part) : nullptr;
    MainCameraController& camera = *TheGame()->CamController;
    constexpr float kAbove = 0.17f;  // of the screen's height
    const float aside = part.Says.empty() ? 0 : 2 * kAbove * camera.SizeOfStep(part.Zoom);
    if (building) Fly(MiddleOf(building->View) - Vec2{0, aside}, part.Zoom);
}

// ---- words and hints -------------------------------------------------------------------------------------------

// Its window opens once the stars that still fly have reached their counter, and would cut him short.
bool TutorialPlowmere::IsLevelComing() {
    constexpr double kSoon = 6;
    const std::int64_t needed = PlayerUtils::GetXpForUp(MyFarm());
    const bool due = needed >= 1 && ProjectUtils::GetTotalConsumAmount("xp") >= needed;
    if (!due) _levelDueSince = -1;
    if (due && _levelDueSince < 0) _levelDueSince = Time::Now();
    return due && Time::Now() - _levelDueSince < kSoon;
}

void TutorialPlowmere::Show(const GuidePart& part) {
    if (IsLevelComing() && !part.IsTask()) return;
    if (!Stage::IsFree() && !DialogSystem::IsOpen("TutorialAlfred")) return;
    // What he was asked to do in a panel is done.
    if (TheGame()->GameMode == GameMode::Normal && std::exchange(_hadTask, part.IsTask() && !part.IsPassive()) && !part.IsTask())
        Windows::ClosePanels();
    if (!part.Says.empty()) return Say(part);
    if (!part.Hint.empty() && _hinted != part.Id) return ShowHint(part);
    if (!part.IsTask()) return CompleteTutorialStepPart(part.Id, false);
    // Whoever still sows or feeds keeps his view until he is done; the arrow's sign at the edge tells him.
    const bool busy = Windows::IsDialogOpen() || PanelSystem::OpenedCount() > 0;
    if (_begun == part.Id || TheGame()->GameMode != GameMode::Normal || busy) return;
    _begun = part.Id;
    if (part.IsPassive()) return LeadBack(part);
    // What he sees already stays under his finger.
    if (const Building* place = PlaceOf(part); !place || part.IsSmall || !IsWellInView(*place)) LookAt(part);
}

// His last words may have led the view to a far corner. Where they end and a longer wait begins, it goes on to something to do.
void TutorialPlowmere::LeadBack(const GuidePart& wait) {
    constexpr double kSince = 6;
    if (wait.ComesSoon || Time::Now() - _toldAt > kSince || _touchedAt > _toldAt + 0.5) return;
    const GuidePart* wish = EasiestWish();
    _helps = wish;  // and says what it is
    const Building* building = wish ? PlaceOf(*wish) : GuidePlaces::FrontField();
    if (building && !IsWellInView(*building)) Fly(MiddleOf(building->View), -1);
}

void TutorialPlowmere::Say(const GuidePart& part) {
    auto* window = DialogSystem::Get<TutorialAlfred>();
    if (!window || window->IsTelling(part.Id)) return;
    const GuidePart* next = &part == &CurrentTutorMapStep()->Parts.back() ? nullptr : &part + 1;
    const bool last = !next || next->Says.empty(), goesOn = next && next->ComesSoon;
    const auto say = [this, &part, last, goesOn](TutorialAlfred& window) {
        if (_queued == part.Id) _queued = -1;
        if (IsCompleteTutorialStepPart(part.Id) || window.IsTelling(part.Id)) return;
        _said = part.Id;
        LookAt(part);
        window.Activate(part, last, goesOn);
    };
    if (!part.Over.empty() && IsWindowOpen(part.Over)) {
        constexpr double kLook = 2;  // seconds in which the player sees the window before it is spoken about
        const BaseWindow* shown = DialogSystem::Here()->FindMade(part.Over);
        if (!shown || Time::RealNow() - shown->ShowTime >= kLook) say(*window);
        return;
    }
    if (_queued == part.Id) return;
    _queued = part.Id;
    DialogSystem::ToQueue<TutorialAlfred>(Alive(this, say));
}

void TutorialPlowmere::ShowHint(const GuidePart& part) {
    if (_queued == part.Id) return;
    _queued = part.Id;
    DialogSystem::ToQueue<TutorialAnimations>(Alive(this, [this, &part](TutorialAnimations& window) {
        _queued = -1;
        _hinted = part.Id;
        if (!IsCompleteTutorialStepPart(part.Id)) window.Activate(part.Hint);
    }));
}

// ---- arrows ----------------------------------------------------------------------------------------------------

// What to press next, and on which side of it the arrow stands. Whatever is bought, the way through the shop is the same.
Object* TutorialPlowmere::NextPress(const GuidePart& part, ArrowSide& side) const {
    const auto press = [&side](std::string_view path, ArrowSide at) {
        side = at;
        return FindShown(path);
    };
    if (const Building* building = PlaceOf(part); building && !IsPanelFor(*building)) return nullptr;
    if (const std::string choice = part.Choice ? part.Choice() : ""; !choice.empty())
        if (Object* widget = press(choice, ArrowSide::BOTTOM)) return widget;
    if (part.Needs && !ProjectUtils::CheckIsCanBuy(part.Needs())) {
        side = ArrowSide::BOTTOM;
        if (const BaseWindow* window = TopWindow()) return LackingCell(window->Host());
        if (IsToSeePrice(part)) return nullptr;
        const SupplyStep next = NextSupply(part.Needs());
        return next.Press.empty() ? nullptr : press(next.Press, ArrowSide::BOTTOM);
    }
    for (const GuidePart::Press& one : part.Presses)
        if (Object* widget = press(one.Widget, one.Side))
            return widget->Name == "ButtonClose" ? WayOutOf(TopWindow()->Host()) : widget;
    if (part.Buys.empty()) return nullptr;
    const Game& game = *TheGame();
    if (game.GameMode == GameMode::ConstructionBuilding)
        return IsPlacing(part.Buys) && game.CursorBuild->CanBuildHere() ? press("PanelBuildingMove/ButtonOK", ArrowSide::TOP)
                                                                        : nullptr;
    const std::string card = "DialogShop/" + std::string(part.Buys);
    if (FindShown(card)) return press(card + "/BuyButton", ArrowSide::TOP);
    Object* tab = press("DialogShop/TabBuildings", ArrowSide::BOTTOM);
    return tab || game.GameMode != GameMode::Normal ? tab : press("ButtonShop", ArrowSide::TOP);
}

// Whoever has opened something else, or moves his buildings about, and does not go on is shown the way out. What came by itself
// is for him to look at.
Object* TutorialPlowmere::WayOut() {
    constexpr double kPatience = 6;
    const BaseWindow* window = TopWindow();
    if (window && window->Row().IsNews) return nullptr;
    Object* wrong = window ? &window->Host() : IsArranging() ? &GameUI::Here()->Host() : nullptr;
    if (!wrong || _wrongWindow != wrong) _wrongSince = Time::Now();
    _wrongWindow = wrong;
    if (!wrong || Time::Now() - std::max(_wrongSince, _touchedAt) < kPatience) return nullptr;
    return window ? WayOutOf(*wrong) : EndOfArranging();
}

// What he was to buy and has pulled onto something else goes back to a free place once his hand rests.
void TutorialPlowmere::MakeRoom(const GuidePart& part) {
    constexpr double kRests = 5;
    const Game& game = *TheGame();
    if (!IsPlacing(part.Buys) || game.CursorBuild->CanBuildHere() || !game.Mover || Time::Now() - _touchedAt < kRests) return;
    _touchedAt = Time::Now();
    game.Mover->SuggestAgain();
}

void TutorialPlowmere::PointAt(const GuidePart* part) {
    if (part) MakeRoom(*part);
    if (part && IsWindowOpen(kRepair)) _priced = part->Id;
    if (!_screenArrow) _screenArrow = ArrowUIAlert::Make();
    const auto* words = DialogSystem::Get<TutorialAlfred>();
    const bool talks = part && words && words->IsTelling(part->Id);  // and shows what he speaks of
    const bool acts = part && part->IsTask() && _queued < 0 && !DialogSystem::IsOpen("TutorialAnimations");
    const bool carries = TheGame()->GameMode == GameMode::UseTool;  // and looks for the place to use it
    ArrowSide side = ArrowSide::TOP;
    Object* widget = talks || (acts && !carries) ? NextPress(*part, side) : nullptr;
    const bool waits = part || _queued >= 0;  // for the player, or to speak
    if (Object* out = WayOut(); out && waits && !widget && !talks) widget = out, side = ArrowSide::LEFT;
    if (!widget || widget != _screenArrow->Target()) _screenArrow->Init(widget, side, talks);
    PointOnMap(acts && !widget && part->HasPlace() ? part : nullptr);
}

void TutorialPlowmere::PointOnMap(const GuidePart* part) {
    const GameMode mode = TheGame()->GameMode;
    const bool free = part && !Windows::IsDialogOpen() && !IsArranging() && mode != GameMode::FastBuildingMove;
    Building* building = free ? PlaceOf(*part) : nullptr;
    ArrowToBuilding(building);
    if (building) Follow(*building);

    // A panel that lies over the only place to go steps aside: at once when it is left from the last step, else when the player
    // is done with it.
    const bool open = PanelSystem::OpenedCount() > 0;
    _panelIsOld = _panelIsOld && open;
    const bool covered = building && mode == GameMode::Normal && open && GuidePlaces::IsUnderInterface(*building);
    if (!covered) _coveredSince = Time::Now();
    const double since = _panelIsOld ? _coveredSince : std::max(_coveredSince, _touchedAt);
    if (covered && Time::Now() - since > (_panelIsOld ? 1 : kPatience)) Windows::ClosePanels();
}

void TutorialPlowmere::ArrowToBuilding(Building* building) {
    if (building == _pointedAt.Get() && _mapArrow) return;
    if (_mapArrow) _mapArrow->Host().Destroy();
    _pointedAt = building;
    _mapArrow = nullptr;
    _panelIsOld = PanelSystem::OpenedCount() > 0;
    if (!building) return;
    _mapArrow = ArrowAlert::Make(&building->GetAlertArea(), building->View);
    _mapArrow->PointFromEdge(*building);
    _mapArrow->Lead();
}

// To a place that the player has not seen yet. Otherwise the view is his: the arrow's sign at the edge of the screen leads there.
void TutorialPlowmere::Follow(Building& building) {
    if (_helps || _ledTo == &building || PanelSystem::OpenedCount() > 0 || !Stage::IsFree()) return;
    _ledTo = &building;
    if (!IsWellInView(building)) Fly(MiddleOf(building.View), 2);
}

// ---- where a new building belongs --------------------------------------------------------------------------------

bool TutorialPlowmere::CheckBuyBuilding(const Net::Static::BuildData& kind, Cell& at) {
    static constexpr struct {
        std::string_view step, kind;
        DataCell place, older;
    } kPlaces[] = {
        {"build_chicken", "hen_house", {53, -15}, {56, -17}},  // behind the fields, with room beside it for the bakery
        {"mill", "mill", {51, -22}, {58, -22}},                // by the river; a cowshed still has its meadow
        {"market_buy", "market", {48, -9}, {51, -22}},
    };
    const Game* game = TheGame();
    const Building* building = game ? game->MovedBuilding.Get() : nullptr;
    if (!building) return false;
    const Vec2 middle = building->View.CenterObject.xy();
    std::optional<CellCoordinates> free;
    const auto near = [&](Vec2 point) {
        free = game->Map->ProposePlace(kind, game->Map->GetFirstNearestFreeMapCell(point, int(kind.Width), int(kind.Height)));
    };
    for (const auto& row : kPlaces) {
        if (kind.Id != row.kind || !IsAt(row.step)) continue;
        const DataCell place = ProjectUtils::GetConstBool("tutorNewArrangementEnable") ? row.place : row.older;
        const auto wanted = game->Map->GetCellCoordinates(CoordUtils::DataToGrid(place));
        if (game->Map->CanBuildHere(game->Map->GetCellsForBuilding(wanted->Iso, kind.Id), building))
            free = wanted;
        else
            near(wanted->Map);
    }
    const Building* field = kind.Id == "field" && IsAt("fields") ? GuidePlaces::FrontField() : nullptr;
    if (field) near(field->View.Host().WorldPosition().xy() + Vec2{1, -1});  // where no crop hides it
    if (!free) return false;
    at = free->Iso;
    Fly(free->Map + middle, 1);
    return true;
}
