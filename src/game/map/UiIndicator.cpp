#include "game/map/UiIndicator.h"

#include <algorithm>
#include <optional>

#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Collider.h"
#include "engine/draw/Renderer.h"
#include "engine/ui/Button.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Image.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/events/MapEvents.h"
#include "game/map/ArrowAlert.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/IndicatorField.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/WindowClass.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"

namespace {

struct IconRow {
    std::string_view group, id;  // "": every other one of the group
    std::string_view name;       // of indicator_<name>
    bool states = false;
};
constexpr IconRow kIcons[] = {
    {"achievs", "", "achieves"},
    {"cave", "", "cave"},
    {"chest", "", "chest"},
    {"decor", "golden_tree", "tree"},
    {"orders", "pier", "boat", true},
    {"orders", "submarine_pier", "submarine", true},
    {"other", "ad_theater", "cinema"},
    {"other", "billboard", "daily_rating"},
    {"other", "lighthouse", "lighthouse", true},
    {"paddler", "", "paddler_free"},
    {"tunnel", "", "tunnel", true},
};

// The part of the screen taken up by the building to which the guide's arrow leads, and by the arrow.
Rect PlaceOfTheLesson() {
    constexpr float kArrow = 90;
    const ArrowAlert* arrow = ArrowAlert::Leading();
    const auto* view = arrow && arrow->Host().Active() ? arrow->GetInParents<BuildingView>() : nullptr;
    const auto* shape = view ? view->Get<PolygonCollider>() : nullptr;
    const Camera* camera = Camera::Main();
    if (!shape || !camera) return {-1000, -1000, 0, 0};
    const Rect place = camera->OnScreen(shape->WorldBox());
    return {place.x, arrow->IsBelow() ? place.y - kArrow : place.y, place.w, place.h + kArrow};
}

}  // namespace

void UiIndicator::Awake() {
    _canvasGroup = &Host().GetOrAdd<CanvasGroup>();
    _canvasGroup->Alpha = 0;
    _canvasGroup->Interactable = _canvasGroup->BlocksRaycasts = false;
    Get<Button>()->OnClick.Listen(*this, [this] {
        if (_building && _building->Behavior) _building->Behavior->ComeToMe();
    });
    EventManager::AddListener<&UiIndicator::OnBuildingRemove>(this);
}

void UiIndicator::Init(Building& building, Object* target) {
    _building = building;
    _buildingId = building.Id();
    _target = target ? target : &building.View.Host();
    _targetRenderer = _target->GetInChildren<SpriteRenderer>();
    Host().Name = "indicator_" + building.Type();
    UpdateIcon();
}

void UiIndicator::UpdateIcon() {
    if (!_building) return;
    std::string name = "default";
    for (const IconRow& picture : kIcons) {
        if (picture.group != _building->Group() || (!picture.id.empty() && picture.id != _building->StaticData->Id)) continue;
        const auto* state = picture.states ? _building->As<IIndicated>() : nullptr;
        name = std::string(picture.name) + (state && !state->IsIndicated() ? "_free" : "");
    }
    Host().Need<Image>("Icon").SetSprite(Objects::Factory::Instance().GetCustomSprite("indicator_" + name));
}

void UiIndicator::Hop() {
    constexpr float kUp = 0.18f, kPause = 2.2f;
    _matters = true;
    Tweens::NewSequence(Host())
        .AppendInterval(kPause)
        .Append(ScaleTo(Host(), 1.35f, kUp).SetEase(Ease::OutQuad))
        .Append(ScaleTo(Host(), 1, kUp).SetEase(Ease::InQuad))
        .Append(ScaleTo(Host(), 1.2f, kUp).SetEase(Ease::OutQuad))
        .Append(ScaleTo(Host(), 1, kUp).SetEase(Ease::InQuad))
        .SetLoops(-1);
}

bool UiIndicator::InSight() const {
    if (!_targetRenderer) return false;
    const Rect box = _targetRenderer->WorldBox();
    // An arrow above a building counts as in view by its position: its picture bounces, so at the screen's edge this sign would
    // appear and disappear with it. The same goes for a target that is not drawn yet.
    const bool byPlace = _target->Get<ArrowAlert>() || box.w <= 0;
    return Camera::Main()->View().Contains(byPlace ? _target->WorldPosition().xy() : box.Center());
}

// True when a later sign for the same building is visible: the guide's sign replaces the building's own.
bool UiIndicator::IsDoubled() const {
    bool later = false;
    for (const Object* one : Host().Parent()->Children()) {
        const auto* other = one->Get<UiIndicator>();
        if (other == this)
            later = true;
        else if (later && other && other->_building == _building && other->_active)
            return true;
    }
    return false;
}

// True when an open panel or the building to which the guide leads is in the way: behind them a sign would only distract. Never
// true for a sign that matters (Hop).
bool UiIndicator::IsCovered() const {
    if (_matters) return false;
    const PanelSystem* panels = PanelSystem::Here();
    const Rect at = Host().Rect->OnScreen();
    if (at.Touches(PlaceOfTheLesson())) return true;
    return panels && std::ranges::any_of(panels->Showed(), [&](const Ref<BaseWindow>& panel) {
               return panel && panel->IsOpen() && panel->Host().Rect->OnScreen().Touches(at);
           });
}

void UiIndicator::Update() {
    constexpr int kSettles = 2;  // frames until the place of a new target is known
    if (!_target || !_target->Active()) {
        if (_active) Fade(0, 0);
        return;
    }
    if (!Camera::Main() || ++_frames <= kSettles) return;
    const auto edge = EdgePoint(_target->WorldPosition().xy());
    if (!edge || InSight() || IsDoubled() || IsCovered())
        HideMe();
    else
        ShowMe();
    if (edge && (_active || _canvasGroup->Alpha > 0)) PointAt(_target->WorldPosition().xy(), *edge);
    CalmDown();
}

// After a while the sign becomes smaller: by then the player knows of it and wants to see the map below.
void UiIndicator::CalmDown() {
    constexpr float kNews = 25, kSmall = 0.72f;
    if (!_active || _matters || _shownFor > kNews) return;
    _shownFor += Time::Delta();
    if (_shownFor > kNews) ScaleTo(Host(), kSmall, 0.6f).SetEase(Ease::InOutSine);
}

void UiIndicator::OnEnable() {
    _shownFor = 0;
    if (!_matters) Host().SetScale(1);
}

void UiIndicator::PointAt(Vec2 target, Vec2 edge) {
    if (_active) {  // while it fades it keeps its direction
        const float angle = CoordUtils::CalculateAngle360(target - Camera::Main()->Host().WorldPosition().xy());
        Host().SetTurn(angle);
        Host().Need("Center").SetTurn(-angle);  // the icon stays level while the arrow turns
    }
    Host().SetWorldPosition(edge);
}

// Where the line from the middle of the view to the target leaves the free part of the screen. Empty when the target is within.
std::optional<Vec2> UiIndicator::EdgePoint(Vec2 target) const {
    const Camera& camera = *Camera::Main();
    const GameUI* screen = GameUI::Here();
    if (!screen || !screen->IndicatorField) return std::nullopt;
    return screen->IndicatorField->Exit(camera.ToScreen(camera.Host().WorldPosition().xy()), camera.ToScreen(target));
}

void UiIndicator::ShowMe() {
    if (!_active) Fade(1, 0.65f);
}
void UiIndicator::HideMe() {
    if (_active) Fade(0, 0.25f);
}

void UiIndicator::Fade(float alpha, float seconds) {
    _active = alpha > 0;
    _canvasGroup->Interactable = _canvasGroup->BlocksRaycasts = _active;
    Tweens::Kill(*_canvasGroup);
    if (seconds <= 0)
        _canvasGroup->Alpha = alpha;
    else
        ValueTo(*_canvasGroup, _canvasGroup->Alpha, alpha, seconds, [group = _canvasGroup](float now) { group->Alpha = now; });
}

void UiIndicator::OnBuildingRemove(const E_BuildingRemove& event) {
    GameUI* screen = GameUI::Here();
    if (!event.BuildingData || event.BuildingData->Id != _buildingId ||
        event.BuildingData->Type.find("chest") == std::string::npos || !screen)
        return;
    screen->ClearChestIndicator();
    Host().Destroy();
    screen->UpdateChestIndicators();
}

template Component& AddNamed<UiIndicator>(Object&);
