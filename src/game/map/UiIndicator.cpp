#include "game/map/UiIndicator.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/App.h"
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
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/core/events/ShopEvents.h"
#include "game/core/events/SocialEvents.h"
#include "game/core/events/WindowEvents.h"
#include "game/map/AlertItem.h"
#include "game/map/ArrowAlert.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/Windows.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/Placement.h"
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

// On the screen: what the guide's arrow leads to, with the arrow.
Rect PlaceOfTheLesson() {
    constexpr float kArrow = 90;
    const ArrowAlert* arrow = ArrowAlert::Leading();
    const auto* view = arrow && arrow->Host().Active() ? arrow->GetInParents<BuildingView>() : nullptr;
    const auto* shape = view ? view->Get<PolygonCollider>() : nullptr;
    const Camera* camera = Camera::Main();
    if (!shape || !camera) return {-1000, -1000, 0, 0};
    const Rect box = shape->WorldBox();
    const Vec2 low = camera->ToScreen({box.x, box.y}), high = camera->ToScreen({box.Right(), box.Top()});
    return {low.x, arrow->IsBelow() ? low.y - kArrow : low.y, high.x - low.x, high.y - low.y + kArrow};
}

// Nobody follows an arrow while he places a building or listens to the guide: then they would only lie over what matters.
void FadeWhereUseless(CanvasGroup& all) {
    constexpr float kSeconds = 0.25f;
    const Game* game = Game::Here();
    const bool used = game && (game->GameMode == GameMode::Normal || game->GameMode == GameMode::UseTool) &&
                      !DialogSystem::IsOpen("TutorialAlfred");
    const float step = Time::Delta() / kSeconds;
    all.Alpha = std::clamp(all.Alpha + (used ? step : -step), 0.f, 1.f);
    all.BlocksRaycasts = used;
}

// A bubble, which can be tapped, in that part of the screen.
std::optional<Rect> BubbleIn(const Rect& part) {
    const Camera& camera = *Camera::Main();
    const Vec2 low = camera.ToWorld({part.x, part.y}), high = camera.ToWorld({part.Right(), part.Top()});
    for (const Collider* one : Collider::In({low.x, low.y, high.x - low.x, high.y - low.y})) {
        if (!one->Get<AlertItem>()) continue;
        const Rect box = one->WorldBox();
        const Vec2 corner = camera.ToScreen({box.x, box.y});
        return Rect{corner.x, corner.y, CoordUtils::WorldSizeToScreen(box.w), CoordUtils::WorldSizeToScreen(box.h)};
    }
    return std::nullopt;
}

// On the screen, without its point, whichever way that turns.
Rect Disc(const Object& arrow) {
    const Affine& place = arrow.ToWorld();
    const float wide = arrow.Rect->Width() * std::hypot(place.a, place.c);
    const Vec2 middle = arrow.Rect->OnScreen().Center();
    return {middle.x - wide / 2, middle.y - wide / 2, wide, wide};
}

}  // namespace

// ---- UiIndicator ------------------------------------------------------------------------------------------

void UiIndicator::Awake() {
    _canvasGroup = &Host().GetOrAdd<CanvasGroup>();
    _canvasGroup->Alpha = 0;
    _canvasGroup->Interactable = _canvasGroup->BlocksRaycasts = false;
    Get<Button>()->OnClick.Listen(*this, [this] {
        if (_building && _building->Behavior) _building->Behavior->ComeToMe(true);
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
    // An arrow bounces: over the screen's edge this sign would come and go with it. And something may not be drawn yet.
    const bool byPlace = _target->Get<ArrowAlert>() || box.w <= 0;
    return Camera::Main()->View().Contains(byPlace ? _target->WorldPosition().xy() : box.Center());
}

// The guide's sign, which comes later, also stands for the building's own.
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

// What would peep out behind an open panel only makes it harder to read. The guide's sign is never lost.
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

// Who has not followed it by now knows of it, and wants to see what lies below.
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

// Where the way to it leaves the free part of the screen. None: it lies within.
std::optional<Vec2> UiIndicator::EdgePoint(Vec2 target) const {
    const Camera& camera = *Camera::Main();
    const Vec2 middle = camera.Host().WorldPosition().xy();
    const Vec2 from = camera.ToScreen(middle), to = camera.ToScreen(target);
    std::optional<Vec2> nearest;
    if (const GameUI* screen = GameUI::Here(); screen && screen->IndicatorField)
        for (const auto& line : screen->IndicatorField->Lines)
            if (const auto point = CoordUtils::SectionIntersectionPoint(from, to, line.Point1, line.Point2))
                if (!nearest || (*point - from).Length() < (*nearest - from).Length()) nearest = point;
    return nearest;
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

// ---- IndicatorField ---------------------------------------------------------------------------------------

void IndicatorPoint::Read(const Attributes& attributes) {
    _beside = attributes.Text("beside");
    _count = int(attributes.Number("count"));
    _more = attributes.Flag("more");
}

bool IndicatorPoint::Counts(const Object& screen) const {
    if (_beside.empty()) return true;
    const Object* group = screen.Find(_beside);
    int shown = 0;
    if (group && group->Active())
        for (const Object* child : group->Children()) shown += child->ActiveSelf();
    return shown == _count || (_more && shown > _count);
}

void IndicatorField::Start() {
    UpdateLines();
    App::Resized.Listen(*this, [this] { Invoke("Resized", 0, [this] { UpdateLines(); }); });
    EventManager::AddListener<E_ChangeLevel, &IndicatorField::UpdateLines>(this);
    EventManager::AddListener<E_FriendsGetGiftFromMail, &IndicatorField::UpdateLines>(this);
    EventManager::AddListener<E_FriendsGetGiftMails, &IndicatorField::UpdateLines>(this);
    EventManager::AddListener<E_MainGUIPanelButtonsUpdate, &IndicatorField::UpdateLines>(this);
    EventManager::AddListener<E_MainGUISideMenuToggle, &IndicatorField::UpdateLines>(this);
    EventManager::AddListener<E_MenuFriendsSwitchState, &IndicatorField::UpdateLines>(this);
    EventManager::AddListener<E_SalesUpdate, &IndicatorField::UpdateLines>(this);
    EventManager::AddListener<E_SubmarinePier_UpdateState, &IndicatorField::UpdateLines>(this);
}

void IndicatorField::UpdateLines() {
    std::vector<Vec2> corners;
    for (const Object* child : Host().Children())
        if (const auto* point = child->Get<IndicatorPoint>(); point && point->Counts(*Host().Parent()))
            corners.push_back(child->WorldPosition().xy());
    Lines.clear();
    for (std::size_t i = 0; i < corners.size(); ++i) Lines.push_back({corners[i], corners[(i + 1) % corners.size()]});
}

// Itself when it is free, else the nearest point that is.
Vec2 IndicatorField::FreePoint(Vec2 to) const {
    bool inside = false;
    std::optional<Vec2> nearest;
    for (const auto& [from, end] : Lines) {
        const Vec2 way = end - from, there = to - from;
        if ((from.y > to.y) != (end.y > to.y) && there.x < there.y / way.y * way.x) inside = !inside;
        const float length = way.Length();
        const float part = length > 0 ? std::clamp((there.x * way.x + there.y * way.y) / length / length, 0.f, 1.f) : 0;
        const Vec2 point = from + way * part;
        if (!nearest || (point - to).Length() < (*nearest - to).Length()) nearest = point;
    }
    return inside || !nearest ? to : *nearest;
}

// To the nearest place along the edge that covers none, and no other arrow.
void IndicatorField::KeepOffBubbles(Object& arrow, Vec2 along, std::span<Object* const> arrows) const {
    constexpr float kGap = 1;
    const Rect at = Disc(arrow);
    if (!BubbleIn(at)) return;
    const auto coveredIn = [&](const Rect& place) {
        auto covered = BubbleIn(place);
        for (const Object* other : arrows)
            if (const Rect its = Disc(*other); !covered && other != &arrow && its.Touches(place)) covered = its;
        return covered;
    };
    const Vec2 from = arrow.WorldPosition().xy();
    const auto moved = [&](Vec2 by) { return Rect{at.x + by.x, at.y + by.y, at.w, at.h}; };
    std::optional<Vec2> nearest;
    for (const Vec2 way : {along, -along}) {
        Vec2 by;
        while (const auto covered = coveredIn(moved(by))) {
            const Vec2 apart = Vec2{at.w + covered->w, at.h + covered->h} / 2 + Vec2{kGap, kGap};
            by += (covered->Center() - moved(by).Center()) * along * along + apart * way;
        }
        by = FreePoint(from + by) - from;
        if (!coveredIn(moved(by)) && (!nearest || by.Length() < nearest->Length())) nearest = by;
    }
    if (nearest) arrow.SetWorldPosition(from + *nearest);
}

// Arrows to things that lie behind each other would cover each other: they make room along the edge.
void IndicatorField::LateUpdate() {
    const GameUI* screen = GameUI::Here();
    if (!screen || !screen->Indicators) return;
    FadeWhereUseless(*screen->Indicators->Get<CanvasGroup>());
    if (Lines.empty()) return;
    std::vector<Object*> arrows;
    for (Object* one : screen->Indicators->Children())
        if (const auto* group = one->Get<CanvasGroup>(); group && one->Get<UiIndicator>() && group->Alpha > 0)
            arrows.push_back(one);
    if (arrows.empty()) return;
    Vec2 low = Lines[0].Point1, high = low;
    for (const IndicatorLine& line : Lines)
        low = {std::min(low.x, line.Point1.x), std::min(low.y, line.Point1.y)},
        high = {std::max(high.x, line.Point1.x), std::max(high.y, line.Point1.y)};
    const float apart = arrows[0]->Rect->Width() * screen->Indicators->ToWorld().d;
    const auto move = [&](Object& arrow, Vec2 by) { arrow.SetWorldPosition(FreePoint(arrow.WorldPosition().xy() + by)); };
    constexpr int kPasses = 30;  // enough for a column that ends at a button
    for (int pass = 0; pass < kPasses; ++pass)
        for (std::size_t i = 0; i < arrows.size(); ++i)
            for (std::size_t j = i + 1; j < arrows.size(); ++j) {
                const Vec2 way = (arrows[j]->WorldPosition() - arrows[i]->WorldPosition()).xy();
                const float half = (apart - way.Length()) / 2;
                if (half <= 0) continue;
                const bool across = std::abs(way.x) >= std::abs(way.y);
                const Vec2 aside = across ? Vec2{std::copysign(half, way.x), 0} : Vec2{0, std::copysign(half, way.y)};
                move(*arrows[i], aside * -1);
                move(*arrows[j], aside);
            }

    for (Object* arrow : arrows) {
        const Vec2 at = arrow->Rect->OnScreen().Center();
        const bool across = std::min(high.y - at.y, at.y - low.y) < std::min(high.x - at.x, at.x - low.x);
        KeepOffBubbles(*arrow, across ? Vec2{1, 0} : Vec2{0, 1}, arrows);
    }

    // Below what hangs there, from above: the stores' counters come and go.
    constexpr float kWithPoint = 1.35f;
    const auto counter = [&](std::string_view name) { return Host().Parent()->Need(name).Rect->OnScreen(); };
    for (const Rect& sign : {KeptClear(), counter("Barn"), counter("Silo")})
        for (Object* arrow : arrows) {
            Rect at = arrow->Rect->OnScreen();
            at.h *= kWithPoint;
            if (sign.w > 0 && at.Touches(sign)) move(*arrow, {0, sign.y - at.Top()});
        }
}

template Component& AddNamed<UiIndicator>(Object&);
template Component& AddNamed<IndicatorField>(Object&);
template Component& AddNamed<IndicatorPoint>(Object&);
