// What the guide shows: phrases, hints, camera moves and both arrows.
#include "engine/Input.h"
#include "engine/Time.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Stage.h"
#include "game/guide/Places.h"
#include "game/guide/Presses.h"
#include "game/guide/TutorialAlfred.h"
#include "game/guide/TutorialPlowmere.h"
#include "game/map/ArrowAlert.h"
#include "game/map/BuildingMover.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/CursorBuild.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "game/map/Windows.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "records/static/Farm.h"

using namespace GuidePresses;

namespace {

Vec2 MiddleOf(const BuildingView& view) {
    const float low = view.CenterBottomObject.y, high = view.CenterTopObject.y;
    return view.Host().WorldPosition().xy() + Vec2{view.CenterObject.x, low + (high - low) / 2};
}

// Flies slowly over short distances only: a place far away has to be in view before the player has read about it.
void Fly(Vec2 to, float zoomStep) {
    constexpr float kFar = 14, kOtherZoom = 1.5f;
    MainCameraController& camera = *Game::Here()->CamController;
    const bool near = (to - camera.View().Center.xy()).Length() < kFar;
    camera.GoToZoomByStep(to, zoomStep, near && std::abs(camera.SizeOfStep(zoomStep) - camera.Eye().Size) < kOtherZoom);
}

bool IsWellInView(const Building& building) {
    constexpr float kWell = 0.7f;  // of the screen: the rest is covered by buttons
    const Box& view = Game::Here()->CamController->View();
    const Vec2 away = MiddleOf(building.View) - view.Center.xy(), half = view.Extents.xy() * kWell;
    return std::abs(away.x) <= half.x && std::abs(away.y) <= half.y;
}

}  // namespace

// Shows what the part needs now; nothing for null. Changes only what differs from what is on the screen.
void TutorialPlowmere::Show(const GuidePart* part) {
    GuideView view;
    Building* place = part ? part->Place() : nullptr;
    // The camera goes to a place again after the part has led to another kind of place. It doesn't follow from one tuft of
    // grass to the next: the player may be looking at something else.
    if (place && _memory.CameraAt && place->Type() != _memory.CameraAt->Type()) _memory.CameraAt = nullptr;
    Press press, out;
    if (part) {
        const Game& game = *Game::Here();
        const BaseWindow* window = TopWindow();
        // True if a conversation begins as soon as the player closes the open window.
        const bool talksNext = Windows::IsDialogOpen() && !IsWindowOpen(part->Over) && IsConversationDue();
        press = NextPress(*part, place);
        out = {WayOut(), ArrowSide::LEFT};
        view = Decide(*part, {.Top = window ? window->Name() == "TutorialAlfred" ? GuideScene::Phrase : GuideScene::Window
                                     : PanelSystem::OpenedCount() > 0 ? GuideScene::Panel
                                                                      : GuideScene::Farm,
                              .Mode = game.GameMode,
                              .Rested = std::min(Input::IdleSeconds(), window ? Time::RealNow() - window->ShowTime : 1e9),
                              .IsFree = Stage::IsFree() && !talksNext,
                              .LevelWaits = game.NewLevelWaits,
                              .IsPhraseShown = TutorialAlfred::IsShowing(part->Id),
                              .HasPress = press.Widget != nullptr,
                              .HasWayOut = out.Widget != nullptr,
                              .HasPlace = place != nullptr,
                              .IsNewPlace = !_memory.CameraAt,
                              .IsCovered = place && GuidePlaces::IsUnderInterface(*place),
                              .IsInPanel = IsInPanel(place),
                              .IsOwnView = game.CamController->IsOwnView(),
                              .Collides = Collides(part->Buys)});
    }
    if (view.Speaks) Speak(*part);
    if (view.MovesCamera) MoveCameraTo(*place, *part);
    if (view.ClosesPanels) Windows::ClosePanels();
    if (view.MakesRoom && Game::Here()->Mover) Game::Here()->Mover->SuggestAgain();

    if (!_screenArrow) _screenArrow = ArrowUIAlert::Make();
    const Press at = view.Arrow == GuideView::Press ? press : view.Arrow == GuideView::WayOut ? out : Press();
    if (at.Widget != _screenArrow->Target()) _screenArrow->Init(at.Widget, at.Side, part && !part->IsTask());
    PointAt(view.Arrow == GuideView::Place ? place : nullptr);
}

void TutorialPlowmere::PointAt(Building* building) {
    if (_mapArrow ? building && _mapArrow->Host().Parent() == &building->GetAlertArea() : !building) return;
    if (_mapArrow) _mapArrow->Host().Destroy();
    _mapArrow = nullptr;
    if (!building) return;
    _mapArrow = ArrowAlert::Make(&building->GetAlertArea(), building->View);
    _mapArrow->PointFromEdge(*building);
    _mapArrow->Lead();
}

// ---- phrases and hints -----------------------------------------------------------------------------------------

// Queues the phrase or hint. A phrase about an open window (GuidePart::Over) or the open friends' list is said at once, unless
// another window covers it.
void TutorialPlowmere::Speak(const GuidePart& part) {
    if (!part.Over.empty() && IsWindowOpen(part.Over)) {
        const std::string_view top = TopWindow()->Name();
        if (top == part.Over || top == "TutorialAlfred") Say(part);
        return;
    }
    if (part.OverFriends && !Windows::IsDialogOpen()) return Say(part);
    const std::string_view window = part.Says.empty() ? "TutorialAnimations" : "TutorialAlfred";
    if (DialogSystem::IsQueued(window)) return;
    Windows::ClosePanels();
    DialogSystem::ToQueue(window, Alive(this, [this, &part](Dialog&) {
                              if (OpenPart() == &part && !IsConversationDue()) Say(part);
                          }));
}

void TutorialPlowmere::Say(const GuidePart& part) {
    if (part.Says.empty()) {
        DialogSystem::Get<TutorialAnimations>()->Activate(part.Hint);
        return CompleteTutorialStepPart(part.Id, false);
    }
    if (Building* place = part.Place()) MoveCameraTo(*place, part);
    const GuidePart* next = &part == &CurrentTutorMapStep()->Parts.back() ? nullptr : &part + 1;
    DialogSystem::Get<TutorialAlfred>()->Activate(part, !next || next->Says.empty(), next && next->ComesSoon);
}

// ---- the camera ------------------------------------------------------------------------------------------------

// Moves the camera to the building. For a phrase the building is placed above the text. For a task the camera stays where it is
// if the building is well in view.
void TutorialPlowmere::MoveCameraTo(Building& building, const GuidePart& part) {
    constexpr float kAbove = 0.17f;  // of the screen's height
    // The pier is shown from far away, but not the field where its goods are grown.
    const float zoom = part.LacksGoods() ? 1 : part.Zoom;
    _memory.CameraAt = part.IsTask() ? &building : nullptr;
    if (!part.IsTask())
        Fly(MiddleOf(building.View) - Vec2{0, 2 * kAbove * Game::Here()->CamController->SizeOfStep(zoom)}, zoom);
    else if (part.IsSmall || !IsWellInView(building))
        Fly(MiddleOf(building.View), zoom);
    else
        return;
    Game::Here()->CamController->KeepZoom();  // otherwise the player's first action there would reset the zoom
}

// ---- where to place a new building -------------------------------------------------------------------------------

bool TutorialPlowmere::CheckBuyBuilding(const Net::Static::BuildData& kind, Cell& at) {
    static constexpr struct {
        std::string_view step, kind;
        DataCell place, older;
    } kPlaces[] = {
        {"build_chicken", "hen_house", {53, -15}, {56, -17}},  // behind the fields, with room for the bakery beside it
        {"mill", "mill", {51, -22}, {58, -22}},                // by the river, leaving the meadow free for the cowshed
        {"market_buy", "market", {48, -9}, {51, -22}},
    };
    const Game* game = Game::Here();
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
    if (field) near(field->View.Host().WorldPosition().xy() + Vec2{1, -1});  // in front, where no crop hides it
    if (!free) return false;
    at = free->Iso;
    Fly(free->Map + middle, 1);
    return true;
}
