#include "game/farm/FlyingItem.h"

#include <algorithm>
#include <cmath>

#include "base/Dice.h"
#include "base/MathUtils.h"
#include "engine/Ease.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Stage.h"
#include "game/map/GameUI.h"
#include "game/map/MainGUI.h"
#include "game/ui/GetterController.h"
#include "game/ui/WindowClass.h"
#include "rules/Buffs.h"

namespace {

constexpr float kArrived = 0.05f;
constexpr float kBreath = 0.4f;  // seconds for which the stage is held after the last item has landed

// Dice only for the animations, so that these don't change the random numbers of the game.
Dice dice{1};
float Between(float low, float high) { return low + (high - low) * float(dice.Share()); }
float Side() { return dice.Share() < 0.5 ? -1.f : 1.f; }
Vec2 InUnitBall() {
    for (;;)
        if (const Vec2 point{Between(-1, 1), Between(-1, 1)}; point.Length() <= 1) return point;
}

float Setting(std::string_view key, float otherwise) {
    const float value = ProjectUtils::GetConstFloat(key);
    return value > 0 ? value : otherwise;
}

// Moves `place` towards `end` by `step`. Returns the distance that is left.
float Approach(Vec2& place, Vec2 end, float step) {
    const Vec2 way = end - place;
    const float length = way.Length();
    if (length <= step) return place = end, 0.f;
    place += way * (step / length);
    return length - step;
}

}  // namespace

// ---- FlyingItem -----------------------------------------------------------------------------------------

void FlyingItem::Awake() { _image = Get<Image>(); }

void FlyingItem::Begin(ObjectPool& pool, const std::string& icon, Vec2 from, bool onScreen) {
    _pool = &pool;
    _place = from;
    _onScreen = onScreen;
    _since = Time::RealNow();
    _image->SetSprite(icon);
    Host().SetAsLastSibling();
    Hide();
}

void FlyingItem::End() { _pool->Return(Host()); }
void FlyingItem::Hide() { _image->SetAlpha(0); }

void FlyingItem::Show(Vec2 at, float scale) {
    // An icon's size on the map, in world units; the limits of its scale.
    constexpr float kOnMap = 1.1f, kSmallest = 0.75f, kLargest = 1.25f;
    const Camera* camera = _onScreen ? nullptr : Camera::Main();
    if (camera) {
        at = camera->ToScreen(at);
        scale *= std::clamp(kOnMap * camera->PixelsPerUnit() / Pixels(Host().Rect->Width()), kSmallest, kLargest);
    }
    Host().SetWorldPosition(at);
    Host().SetScale(scale);
    _image->SetAlpha(1);
}

Vec2 FlyingItem::PlaceOf(const Object& target) const {
    const bool targetOnScreen = target.Rect;
    const Vec2 at = targetOnScreen ? target.Rect->OnScreen().Center() : target.WorldPosition().xy();
    const Camera* camera = targetOnScreen == _onScreen ? nullptr : Camera::Main();
    return !camera ? at : _onScreen ? camera->ToScreen(at) : camera->ToWorld(at);
}

float FlyingItem::Pixels(float units) const {
    const Canvas* canvas = Host().GetInParents<Canvas>();
    return canvas ? units * canvas->ScaleFactor() : units;
}

// ---- DroppedItem ----------------------------------------------------------------------------------------

void DroppedItem::RunDrop(ObjectPool& pool, const Gain& gain, Vec2 from, bool onScreen, float delay) {
    constexpr float kArrivesAnyway = 6.55f;
    Begin(pool, gain.Icon, from, onScreen);
    _spent = false;
    _stored = !onScreen && gain.Landing == "storable";
    _landing = gain.Landing;
    _type = gain.Type;
    _amount = nullptr;
    // A bonus works from now on, as on the server. Only its icon still has to fly.
    if (BuffUtils::IsBuffProduct(MyFarm().config, gain.Type))
        ProjectUtils::AddConsum(gain.Type, gain.Count);
    else
        _amount = ProjectUtils::AddAnimatedConsum({gain.Type, gain.Count}, kArrivesAnyway);
    Enter(Step::Waiting, _stored ? 0 : delay);
    Stage::Hold(kBreath);
}

void DroppedItem::RunRemoveDrop(ObjectPool& pool, const std::string& icon, Vec2 from) {
    Begin(pool, icon, from, true);
    _spent = true, _stored = false;
    _amount = nullptr;
    Enter(Step::Waiting, Between(0.2f, 0.4f));
}

void DroppedItem::Enter(Step step, float seconds) {
    _step = step;
    _stepTime = 0;
    _stepSeconds = seconds;
}

void DroppedItem::Leap() {
    const bool lucky = _landing == "luckyCoin", sideways = _landing == "xp" || _landing == "coins";
    const float slowest = Setting("droppedItemSpeedMin", 15), fastest = Setting("droppedItemSpeedMax", 25);
    _speed = _onScreen ? Pixels(Between(700 * slowest / 15, 1200 * fastest / 25)) : Between(slowest, fastest);
    _fullScale = lucky ? 2.f : 1.f;
    _endScale = lucky ? 3.f : 0.55f;
    _age = 0;
    _from = _to = _place;
    _height = 0;
    _target = nullptr;

    if (_spent) {
        const Vec2 scatter = InUnitBall() * Pixels(100);
        _to = _place + Vec2{scatter.x, -std::abs(scatter.y)};
        _end = _place + Vec2{0, Pixels(500)};
        _growSeconds = 1.1f;
        _restSeconds = Between(0.2f, 0.4f);
        return Enter(Step::Leaping, 0.2f);
    }
    _target = GetterController::GetDroppedItemGetterPointByType(_landing);
    if (!_target) return Land();  // nowhere to fly to: it is owned at once
    _end = PlaceOf(*_target);
    _restSeconds = lucky || sideways ? 0.5f : Between(Setting("toTargetDelayMin", 0.7f), Setting("toTargetDelayMax", 1.5f));
    if (_stored) {
        _growSeconds = 0.7f;
        return Enter(Step::Leaping, 0);
    }
    if (_onScreen) {
        const float across = sideways ? Side() * Between(57, 100) : InUnitBall().x * 30;
        _to = _place + Vec2{Pixels(across), Pixels(Between(-7, 7) - (sideways ? 15.f : 14.f))};
        _height = Pixels(Between(95, 165));
        // If this is too high for the screen, it leaps less and lands lower.
        const float over = _place.y + _height + Pixels(50) - float(Screen::Height());
        if (over > 0) _height = std::max(0.f, _height - over), _to.y -= over;
    } else {
        const float across = sideways ? Side() * Between(1.2f, 2.1f) : InUnitBall().x * 0.65f;
        _to = _place + Vec2{across, Between(-0.15f, 0.15f) - 0.3f};
        _height = Between(2, 3.5f);
    }
    _growSeconds = sideways ? 0.8f : 1.1f;
    Enter(Step::Leaping, 0.5f);
}

void DroppedItem::GoToTarget() {
    constexpr float kSwing = 0.16f;  // a share of the way
    if (_target) _end = PlaceOf(*_target);
    _way = std::max((_end - _place).Length(), 0.001f);
    _bend = _spent ? 0 : _way * kSwing * (_end.x < _place.x ? -1.f : 1.f);
    _scale = 1;
    if (_landing == "luckyCoin") _speed *= 0.35f;
    Enter(Step::Flying, 0);
}

void DroppedItem::Update() {
    const float seconds = Time::Delta();
    if (!_spent) Stage::Hold(kBreath);
    _stepTime += seconds;
    if (_step == Step::Waiting) {
        if (_stepTime < _stepSeconds) return;
        Leap();
        if (!Host().Active()) return;
    }
    if (_step == Step::Flying) return Fly();
    _age += seconds;
    const float grown = _fullScale * (0.5f + 0.5f * Eased(Ease::OutQuad, std::min(1.f, _age / _growSeconds)));
    if (_step == Step::Leaping) {
        const float share = _stepSeconds <= 0 ? 1 : std::min(1.f, _stepTime / _stepSeconds);
        _place = _from + (_to - _from) * share + Vec2{0, 4 * _height * share * (1 - share)};
        if (share >= 1) Enter(Step::Resting, _restSeconds);
    } else if (_stepTime >= _stepSeconds) {
        GoToTarget();
    }
    Show(_place, grown);
}

// The item shrinks and gets faster on its way, which is slightly curved.
void DroppedItem::Fly() {
    if (_target) _end = PlaceOf(*_target);
    const float left = Approach(_place, _end, Time::Delta() * (_speed + (1 - _scale) * 5));
    _scale = MathUtils::RemapWithLimit(left, 0, _way, _endScale, 1);
    const Vec2 way = _end - _place;
    const float share = std::clamp(left / _way, 0.f, 1.f), swing = 4 * share * (1 - share) * _bend;
    const Vec2 aside = left > kArrived ? Vec2{-way.y, way.x} * (swing / left) : Vec2{};
    Show(_place + aside, _scale * (_endScale > 1 ? 1.f : _fullScale));
    if (left <= kArrived) Land();
}

void DroppedItem::Land() {
    if (_amount) ProjectUtils::AnimatedConsumToConsum(_amount);
    _amount = nullptr;
    GameUI* screen = _landing == "storable" && !_spent ? GameUI::Here() : nullptr;
    if (screen && screen->MainGUI) screen->MainGUI->AnimateShopGetter(_type);
    End();
}

// ---- LoadingItem ----------------------------------------------------------------------------------------

void LoadingItem::RunDrop(ObjectPool& pool, const std::string& icon, const Object& into, Callback<> landed) {
    constexpr float kAbove = 1.5f;
    _to = into.WorldPosition().xy();
    _way = kAbove;
    _scale = 1.3f;
    _landed = std::move(landed);
    Begin(pool, icon, _to + Vec2{0, kAbove}, false);
}

void LoadingItem::Update() {
    Stage::Hold(kBreath);
    const float faster = MathUtils::RemapWithLimit(_scale, 0.5f, 1.3f, 1, 0);
    const float left = Approach(_place, _to, Time::Delta() * (1.5f + faster));
    _scale = MathUtils::RemapWithLimit(left, 0, _way, 0.5f, 1.3f);
    Show(_place, _scale);
    _image->SetAlpha(std::min(1.f, left / _way));
    if (left > kArrived) return;
    const Callback<> landed = std::move(_landed);
    _landed = nullptr;
    End();
    landed();
}

template Component& AddNamed<DroppedItem>(Object&);
template Component& AddNamed<LoadingItem>(Object&);
