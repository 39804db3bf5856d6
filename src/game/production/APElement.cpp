#include <algorithm>
#include <cmath>

#include "base/StringUtils.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Collider.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/Factory.h"
#include "game/core/Stage.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/production/APElements.h"
#include "game/production/ToolTargets.h"
#include "game/ui/PanelProductDescription.h"

void APElement::Fill(::Building& building, ScrollRect* list, bool anyAnglesDrag, bool moveable, std::string_view icon,
                     std::string_view tool) {
    MovedElement::Init(list, anyAnglesDrag, moveable);
    _building = building;
    Icon->SetSprite(icon);
    Icon->SetAlpha(1);
    _toolDelta = Vec3(Objects::Factory::Instance().GetToolDelta(tool).value_or(Vec2{}));
    SetGrey(false);
    SetCount("");
    Redraw();
    Host().SetActive(true);
}

void APElement::SetGrey(bool grey) {
    if (Effect) Effect->Factor = grey ? 1 : 0;
}
void APElement::SetCount(std::string_view text, bool enough) {
    TextCount->SetText(text);
    TextCount->SetColors(enough ? "amount" : "amountBad");
}
void APElement::SetStock(std::int64_t stock, std::int64_t need) {
    SetCount(StringUtils::PrettyBigNumber(std::max<std::int64_t>(0, stock)) + "/" + StringUtils::PrettyBigNumber(need),
             stock > 0);
}

// ---- dragging over the map

void APElement::OnBeginMove(PointerEvent&) {
    _last.reset();
    _lastSum = -1;  // objects that couldn't be used in the last drag are tried again
}

// A quick finger moves far between two frames: everything on its way counts.
void APElement::OnMove(Vec3 point) {
    const Ref<Game> game = Game::Here();
    if (!game || !game->CamController) return;
    Stage::Hold(0.5f);             // no window opens while a tool is in use
    constexpr float kStep = 0.4f;  // a cell is 1.1 wide at its narrowest
    const Vec2 to = game->CamController->Eye().ToWorld(point.xy()), from = _last.value_or(to);
    _last = to;
    const int steps = std::clamp(int(std::ceil((to - from).Length() / kStep)), 1, 200);
    for (int i = 1; i <= steps && game->GameMode == GameMode::UseTool; ++i) Touch(from + (to - from) * (float(i) / float(steps)));
}

static std::vector<Collider*> ThingsAt(Vec2 world) {
    std::vector<Collider*> hits = Collider::NearestAt(world);
    std::erase_if(hits, [](const Collider* hit) { return hit->Layer != TouchLayer::Building; });
    return hits;
}

bool APElement::IsDroppedOnIt(const PointerEvent* event) const {
    const Ref<Game> game = Game::Here();
    if (!event || HasWorked || !_building || !game || !game->CamController || !EventSystem::At(event->Position).empty())
        return false;
    const auto things = ThingsAt(game->CamController->Eye().ToWorld(event->Position));
    if (things.empty()) return false;
    if (const auto* animal = things.front()->Get<IYardAnimal>()) return &animal->Yard() == _building.Get();
    const auto* view = things.front()->Get<BuildingView>();
    return view && view->Owned() == _building.Get();
}

void APElement::Touch(Vec2 world) {
    std::vector<Collider*> hits = ThingsAt(world);
    if (hits.empty()) return;
    if (OnlyNearest()) hits.resize(1);
    std::int64_t sum = 0;
    for (const Collider* hit : hits) sum += std::int64_t(reinterpret_cast<std::intptr_t>(hit));
    if (sum == _lastSum) return;
    for (Collider* hit : hits) {
        const auto* view = hit->Get<BuildingView>();
        bool used = false;
        Guarded("tool", [&] { used = Use({hit->Host(), view ? view->Owned() : nullptr, world}); });
        if (used) return;
    }
    _lastSum = sum;
}
