#include "game/guide/Presses.h"

#include <algorithm>

#include "engine/ui/Button.h"
#include "engine/ui/Graphic.h"
#include "game/core/Inventory.h"
#include "game/guide/Places.h"
#include "game/guide/Script.h"
#include "game/guide/Supply.h"
#include "game/map/Building.h"
#include "game/map/CursorBuild.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/production/PanelActions.h"
#include "game/production/PanelSlotProcess.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/ProductCells.h"
#include "records/static/Farm.h"

namespace GuidePresses {

namespace {

bool IsShown(const Object& object) {  // panels fade out while one of their tools is in use
    const CanvasGroup* group = object.Rect ? object.Rect->Parts.group : nullptr;
    return object.ActiveSelf() && (!group || group->Alpha > 0.05f);
}
// Returns the first visible descendant of that name.
Object* FindShown(const Object& object, std::string_view name) {
    for (Object* child : object.Children())
        if (IsShown(*child) && child->Name == name) return child;
    for (Object* child : object.Children())
        if (Object* found = IsShown(*child) ? FindShown(*child, name) : nullptr) return found;
    return nullptr;
}

// Returns the topmost window. Notices don't count: the farm can be used below them.
const BaseWindow* TopWindow(std::string_view except) {
    const BaseWindow* top = nullptr;
    for (const auto& one : DialogSystem::Here()->Showed())
        if (one && one->IsOpen() && !one->Row().Notifies && one->Name() != except) top = one.Get();
    return top;
}
// True if another window covers this one. The guide's phrases don't count, as they may be about a window below them.
bool IsCovered(std::string_view window) {
    const BaseWindow* top = TopWindow("TutorialAlfred");
    return top && top->Name() != window;
}

// Finds a visible widget by its path: "DialogShop/mill/BuyButton". A path without a window belongs to the main screen.
Object* FindShown(std::string_view path) {
    const std::size_t end = path.find('/');
    const GameUI* screen = GameUI::Here();
    if (end == path.npos) {
        return screen && !IsCovered("") ? FindShown(screen->Host(), path) : nullptr;
    }
    const std::string_view name = path.substr(0, end);
    if (!IsWindowOpen(name) || IsCovered(name)) return nullptr;
    const BaseWindow* window = DialogSystem::Here()->FindMade(name);
    if (!window) window = PanelSystem::Here()->FindMade(name);
    const Object* object = &window->Host();
    for (std::string_view rest = path.substr(end + 1); object && !rest.empty();) {
        const std::size_t next = std::min(rest.find('/'), rest.size());
        object = FindShown(*object, rest.substr(0, next));
        rest.remove_prefix(std::min(next + 1, rest.size()));
    }
    return const_cast<Object*>(object);
}

// Like FindShown, but doesn't return the skip button of another field or site than `place`: skipping may cost rubies there.
Object* FindShownAt(const Building* place, std::string_view path) {
    const bool hurries = path.starts_with("PanelSlotProcess/") && PanelSystem::IsOpen("PanelSlotProcess");
    return hurries && PanelSystem::Get<PanelSlotProcess>()->Of() != place ? nullptr : FindShown(path);
}

// Returns the first cell that shows missing goods which can be made. A tap on it leads to where that is done.
Object* LackingCell(const Object& window) {
    for (const ProductCell* cell : window.AllInChildren<ProductCell>())
        if (cell->Lacks() && cell->Host().Active() && cell->Product() && IsWithinReach(cell->Product()->Id)) return &cell->Host();
    return nullptr;
}

Object* WayOutOf(const Object& window) {
    if (Object* cell = LackingCell(window)) return cell;
    const auto ready = [&window](std::string_view name) -> Object* {
        Object* button = FindShown(window, name);
        return button && button->Get<Button>()->Interactable ? button : nullptr;
    };
    if (Object* take = ready("ButtonGetReward")) return take;
    const auto lacks = [](const ProductCell* cell) { return cell->Host().Active() && cell->Lacks(); };
    const bool mayFinish = window.Name != "DialogRepair" && std::ranges::none_of(window.AllInChildren<ProductCell>(), lacks);
    if (Object* finish = mayFinish ? ready("ButtonRepair") : nullptr) return finish;
    Object* close = FindShown(window, "ButtonClose");
    return close ? close : FindShown(window, "ButtonCancel");  // confirmation windows have this one
}

// The button that ends the placing of a building: OK if the player owns it already (moved or from the storage) and it can stand
// there, otherwise Cancel.
Object* EndOfArranging(const Game& game) {
    const Building* building = game.MovedBuilding.Get();
    const bool isOwned = building && (game.GameMode == GameMode::BuildingMove || ProjectUtils::IsEnough(building->Type(), 1));
    const bool stays = isOwned && game.CursorBuild->CanBuildHere();
    Object* button = FindShown(stays ? "PanelBuildingMove/ButtonOK" : "PanelBuildingMove/ButtonCancel");
    return button ? button : FindShown("ButtonStopMoveBuildings");
}

bool IsPlacing(std::string_view kind) {
    const Game& game = *Game::Here();
    return game.GameMode == GameMode::ConstructionBuilding && game.MovedBuilding && game.MovedBuilding->Type() == kind;
}

Press WayThroughShop(std::string_view kind) {
    const Game& game = *Game::Here();
    if (game.GameMode == GameMode::ConstructionBuilding)
        return {IsPlacing(kind) && !Collides(kind) ? FindShown("PanelBuildingMove/ButtonOK") : nullptr};
    const std::string card = "DialogShop/" + std::string(kind);
    if (FindShown(card)) return {FindShown(card + "/BuyButton")};
    if (Object* tab = FindShown("DialogShop/TabBuildings")) return {tab, ArrowSide::BOTTOM};
    return {game.GameMode == GameMode::Normal ? FindShown("ButtonShop") : nullptr};
}

// The building whose tools the action panel shows; null if it is closed.
const Building* InPanel() {
    return PanelSystem::IsOpen("PanelActions") ? PanelSystem::Get<PanelActions>()->ActiveBuilding() : nullptr;
}

// Buildings of one kind or group have the same tools; workshops don't. Widget names alone aren't enough: "feed_chicken" is the
// product of the mill, and also the feed in the panel of the hen house.
bool IsAlike(const Building& one, const Building& other) {
    return one.Type() == other.Type() || (one.Group() == other.Group() && one.Group() != "produce");
}

}  // namespace

const BaseWindow* TopWindow() { return TopWindow(""); }

bool Collides(std::string_view kind) { return IsPlacing(kind) && !Game::Here()->CursorBuild->CanBuildHere(); }

bool IsInPanel(const Building* place) {
    const Building* other = InPanel();
    return place && other && IsAlike(*place, *other);
}

Press NextPress(const GuidePart& part, const Building* place) {
    if (place && InPanel() && !IsInPanel(place)) return {};
    // If a ripe crop hides the field, it catches the tap and has to be harvested first.
    if (place && place->Type() == "field" && InPanel() != place && GuidePlaces::IsBehindAnother(*place))
        if (Object* sickle = FindShown("PanelActions/sickle")) return {sickle, ArrowSide::RIGHT};
    if (const std::string choice = part.Choice ? part.Choice() : ""; !choice.empty())
        if (Object* widget = FindShown(choice)) return {widget, ArrowSide::BOTTOM};
    if (part.LacksGoods()) {
        if (const BaseWindow* window = TopWindow()) return {LackingCell(window->Host()), ArrowSide::BOTTOM};
        const SupplyStep next = NextSupply(part.Needs());
        return {next.Press.empty() ? nullptr : FindShownAt(next.At, next.Press), ArrowSide::BOTTOM};
    }
    for (const GuidePart::Press& one : part.Presses)
        if (Object* widget = FindShownAt(place, one.Widget))
            return {widget->Name == "ButtonClose" ? WayOutOf(TopWindow()->Host()) : widget, one.Side};
    return part.Buys.empty() || part.MustWait() ? Press() : WayThroughShop(part.Buys);
}

Object* WayOut() {
    if (const BaseWindow* window = TopWindow()) return window->Row().IsNews ? nullptr : WayOutOf(window->Host());
    const Game& game = *Game::Here();
    const bool arranges = game.GameMode == GameMode::BuildingMove || game.GameMode == GameMode::ConstructionBuilding;
    return arranges ? EndOfArranging(game) : nullptr;
}

}  // namespace GuidePresses
