#include "game/guide/Presses.h"

#include <algorithm>

#include "engine/ui/Button.h"
#include "engine/ui/Graphic.h"
#include "game/guide/Supply.h"
#include "game/map/GameUI.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/ProductCells.h"
#include "records/static/Farm.h"

namespace GuidePresses {

namespace {

bool IsShown(const Object& object) {  // a panel fades while one of its tools is in use
    const CanvasGroup* group = object.Rect ? object.Rect->Parts.group : nullptr;
    return object.ActiveSelf() && (!group || group->Alpha > 0.05f);
}
// The first one of that name that is in sight.
Object* FindShown(const Object& object, std::string_view name) {
    for (Object* child : object.Children())
        if (IsShown(*child) && child->Name == name) return child;
    for (Object* child : object.Children())
        if (Object* found = IsShown(*child) ? FindShown(*child, name) : nullptr) return found;
    return nullptr;
}

}  // namespace

Object* FindShown(std::string_view path) {
    const std::size_t end = path.find('/');
    const GameUI* screen = GameUI::Here();
    if (end == path.npos) {
        const int words = DialogSystem::IsOpen("TutorialAlfred");  // he may speak of it
        return screen && DialogSystem::OpenedCountWoNotify() <= words ? FindShown(screen->Host(), path) : nullptr;
    }
    const std::string_view name = path.substr(0, end);
    if (!IsWindowOpen(name)) return nullptr;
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

const BaseWindow* TopWindow() {
    const BaseWindow* top = nullptr;
    for (const auto& one : DialogSystem::Here()->Showed())
        if (one && one->IsOpen()) top = one.Get();
    return top;
}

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
    const bool mayFinish = window.Name != kRepair && std::ranges::none_of(window.AllInChildren<ProductCell>(), lacks);
    if (Object* finish = mayFinish ? ready("ButtonRepair") : nullptr) return finish;
    Object* close = FindShown(window, "ButtonClose");
    return close ? close : FindShown(window, "ButtonCancel");  // of a question
}

}  // namespace GuidePresses
