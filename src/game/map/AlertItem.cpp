#include "game/map/AlertItem.h"

#include "engine/Input.h"
#include "engine/Tween.h"
#include "engine/draw/Collider.h"
#include "engine/draw/Renderer.h"
#include "game/map/BubbleParts.h"
#include "game/map/Game.h"
#include "game/map/PressAndHold.h"
#include "game/map/Windows.h"

AlertItem& AlertItem::Make(Object* parent) {
    Object& object = Object::Make("alert", parent);
    object.SetActive(false);
    AlertItem& item = object.Add<AlertItem>();
    BubbleParts::Sprite(object, "ui/bubble", {}, 1, 0);
    item._icon = BubbleParts::Sprite(object, "", {0, 3}, 0.55f, 1);
    item._completedIcon = BubbleParts::Sprite(object, "ui/check", {28, -22}, 0.8f, 2);
    item._completedIcon->Host().SetActive(false);
    item._counter = BubbleParts::Text(object, {24, -28}, 26, 3);
    object.Add<CircleCollider>().Set({}, 50 / kSpritePixels);
    return item;
}

AlertItem& AlertItem::SetIconSprite(Sprite sprite, bool ifNull) {
    if (_icon && (!ifNull || !_icon->Shown())) _icon->Show(sprite);
    return *this;
}
AlertItem& AlertItem::SetCounter(std::int64_t count) {
    if (_counter) _counter->SetText(count > 1 ? std::to_string(count) : "");
    return *this;
}
AlertItem& AlertItem::SetOnClickHandler(std::function<void()> handler) { return _onClick = std::move(handler), *this; }
AlertItem& AlertItem::SetPID(std::string_view pid) { return Pid = pid, *this; }
AlertItem& AlertItem::Enable() { return Host().SetActive(true), *this; }
AlertItem& AlertItem::Disable() { return Host().SetActive(false), *this; }

AlertItem& AlertItem::AnimationEnable() {
    if (_icon && !Tweens::IsTweening(_icon->Host()))
        ScaleTo(_icon->Host(), 0.62f, 0.5f).SetEase(Ease::InOutSine).SetLoops(-1, LoopType::Yoyo).AtHalfRate();
    return *this;
}
AlertItem& AlertItem::AnimationDisable() {
    if (!_icon) return *this;
    Tweens::Kill(_icon->Host());
    _icon->Host().SetScale(0.55f);
    return *this;
}

void AlertItem::SetCompletionMark(bool isCompleted) {
    if (_completedIcon) _completedIcon->Host().SetActive(isCompleted);
}

void AlertItem::Reset() { SetIconSprite({}).SetCounter(0).SetOnClickHandler({}).SetPID("").AnimationDisable().Disable(); }

void AlertItem::PointerDown() {
    _movedTouch = false;
    _downPos = Input::MousePosition();
}
void AlertItem::PointerDrag() {
    if ((Input::MousePosition() - _downPos).Length() >= PressAndHold::kTapReach) _movedTouch = true;
}
void AlertItem::PointerUp() {
    const Ref<Game> game = Game::Here();
    if (IsNotUP() || !_onClick || Windows::IsPointerOver() || !game || game->GameMode != GameMode::Normal) return;
    const auto click = _onClick;  // it may set another one
    click();
}
