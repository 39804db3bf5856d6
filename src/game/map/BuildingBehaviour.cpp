#include "game/map/BuildingBehaviour.h"

#include <algorithm>

#include "base/Lookup.h"
#include "engine/draw/Screen.h"
#include "game/core/Global.h"
#include "game/core/Stage.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "game/map/RegionGate.h"
#include "game/map/SelectorBuild.h"
#include "game/map/Windows.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/Placement.h"
#include "records/static/Farm.h"

BuildingView& BuildingBehaviour::View() const { return Building.View; }
const Net::Static::BuildData* BuildingBehaviour::StaticData() const { return Building.StaticData; }

void BuildingBehaviour::OnMouseUp() {
    if (IsNotUP()) return;
    if (RegionGate::IsOwned(View().RegionId)) return Activate();
    if (!Global::Instance()->IsFriendFarm) ActivateOnLandForSale();
}

void BuildingBehaviour::ActivateOnLandForSale() {
    Windows::CloseAll();
    Deselect();
    RegionGate{.Region = View().RegionId}.Passes(View());
}

bool BuildingBehaviour::IsNotUP() const {
    const Global& global = *Global::Instance();
    if (!global.Game || !global.Game->Map || !global.Game->Map->Press.IsTap()) return true;
    return global.IsFriendFarm && !WorksOnFriendFarm();
}

bool BuildingBehaviour::IsDragged() const {
    const Ref<Game> game = Game::Here();
    return game && game->GameMode == GameMode::FastBuildingMove && game->MovedBuilding == &Building;
}

bool BuildingBehaviour::CanDropLuckyCoin() const {
    static constexpr std::string_view kGroups[] = {"decor_tree", "decor_bush", "stone", "fruit_tree", "grass"};
    return Contains(kGroups, Building.Group());
}

void BuildingBehaviour::Select() const {
    const Ref<Game> game = Game::Here();
    if (!game || !game->SelectorBuild) return;
    InfoText::Hush();
    if (!Building.Moveable()) return game->SelectorBuild->Hide();
    game->SelectorBuild->Init(std::max(1, int(Building.StaticData->Width)), std::max(1, int(Building.StaticData->Height)));
    game->SelectorBuild->Host().SetWorldPosition(View().Host().WorldPosition());
}

void BuildingBehaviour::Deselect() {
    if (const Ref<Game> game = Game::Here(); game && game->SelectorBuild) game->SelectorBuild->Hide();
}

bool BuildingBehaviour::IsSelected() const {
    const Ref<Game> game = Game::Here();
    return game && game->SelectorBuild && game->SelectorBuild->LiesAround(View()) && !Windows::IsDialogOpen();
}

void BuildingBehaviour::SeeOff(float seconds) const {
    const Ref<Game> game = Game::Here();
    if (!game || game->HasGoneOn() || Windows::IsDialogOpen()) return;
    CenterCamOnMe(Zoom::Own);
    Stage::Hold(seconds);
}

void BuildingBehaviour::ComeToMe(Zoom zoom) const {
    if (const Ref<Game> game = Game::Here(); game && game->GameMode == GameMode::Normal) {
        Windows::ClosePanels();
        Deselect();
    }
    CenterCamOnMe(zoom);
}

void BuildingBehaviour::ShowText(std::string_view text) const { InfoText::Say(View(), text); }

// True when a building of the kind is large enough on the screen to be tapped.
static bool IsTouchable(const Net::Static::BuildData& kind, const Camera& camera) {
    constexpr float kMostAcross = 26;  // a single cell is large enough while no more than this fit side by side on the screen
    const float cellsAcross = 2 * camera.Size * camera.Aspect() / kCellWidth;
    return cellsAcross <= kMostAcross * float(std::max({kind.Width, kind.Height, std::int64_t(1)}));
}

void BuildingBehaviour::CenterCamOnMe(Zoom zoom) const {
    const Ref<Game> game = Game::Here();
    if (!game || !game->CamController) return;
    const BuildingView& view = View();
    const float high = view.CenterTopObject.y, low = view.CenterBottomObject.y;
    const Vec2 target = view.Host().WorldPosition().xy() + Vec2{view.CenterObject.x, low + (high - low) * 0.5f};
    MainCameraController& camera = *game->CamController;
    if (zoom == Zoom::Own) return camera.GoToZoomByStep(target, -1, false);
    const bool stays = zoom == Zoom::Kept || (StaticData() && IsTouchable(*StaticData(), camera.Eye()));
    camera.GoToZoomBySize(target, stays ? camera.Zoom() : (high - low) * 0.5f * 1.7f);
}

static Rect Union(const Rect& a, const Rect& b) {
    const Vec2 low{std::min(a.x, b.x), std::min(a.y, b.y)}, high{std::max(a.Right(), b.Right()), std::max(a.Top(), b.Top())};
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void BuildingBehaviour::StayInView(Zoom zoom) const {
    const Ref<Game> game = Game::Here();
    if (!game || !game->CamController) return;
    MainCameraController& camera = *game->CamController;
    const BuildingView& view = View();
    const float width = float(Screen::Width()), height = float(Screen::Height());
    const Vec2 at = view.Host().WorldPosition().xy(), middle = at + view.CenterObject.xy();
    const bool closeEnough = zoom == Zoom::Kept || (StaticData() && IsTouchable(*StaticData(), camera.Eye()));
    if (!closeEnough || !Rect{0, 0, width, height}.Contains(camera.Eye().ToScreen(middle))) return CenterCamOnMe(zoom);

    const float half = float(view.CellWidth + view.CellHeight) * kCellWidth / 4, buttons = height * 0.15f;
    const float low = view.CenterBottomObject.y, high = view.CenterTopObject.y;
    const Rect house = camera.Eye().OnScreen({middle.x - half, at.y + low, 2 * half, high - low});
    const float margin = width * 0.01f, counters = height * 0.13f, corner = width * 0.22f;
    Rect all = house;
    float floor = 0;  // panels may reach down to the screen's edge, but not over the buttons in the lower corners
    const PanelSystem* panels = PanelSystem::Here();
    for (const auto& window : panels ? panels->Showed() : std::vector<Ref<BaseWindow>>()) {
        const auto* panel = dynamic_cast<const Panel*>(window.Get());
        if (!panel || !panel->Host().Active() || panel->UnclampedArea().w <= 0) continue;
        const Rect& area = panel->UnclampedArea();
        all = Union(all, area);
        if (area.y < buttons && (area.x < corner || area.Right() > width - corner)) floor = buttons;
    }
    const Rect sign = KeptClear();
    const bool below = sign.w > 0 && all.x < sign.Right() && all.Right() > sign.x;
    const float ceiling = below ? std::min(height - counters, sign.y) : height - counters;
    if (all.h > ceiling - floor) floor = 0;  // too high for both: it may cover the buttons, but not the counters
    if (floor <= 0) all = Union(all, {house.x, house.y - buttons, house.w, house.h});
    camera.GoToShow(all, {margin, floor, width - 2 * margin, ceiling - floor});
}
