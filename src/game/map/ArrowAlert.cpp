#include "game/map/ArrowAlert.h"

#include "engine/Tween.h"
#include "engine/draw/Renderer.h"
#include "game/map/BubbleParts.h"
#include "game/map/GameUI.h"

ArrowAlert& ArrowAlert::Make(Object* parent) {
    Object& object = Object::Make("arrow_alert", parent);
    ArrowAlert& arrow = object.Add<ArrowAlert>();
    arrow._content = Object::Make("content", &object);
    BubbleParts::Sprite(*arrow._content, "ui/arrow_down", {0, 44}, 1.3f, 3);
    arrow.OnEnable();
    return arrow;
}

void ArrowAlert::Init(Building& building) {
    if (GameUI* screen = _indicator ? nullptr : GameUI::Here()) _indicator = screen->AddUiIndicator(building, &Host());
}

void ArrowAlert::OnEnable() {
    if (!_content) return;
    constexpr float kSeconds = 0.55f;
    _content->SetPosition({});
    _content->SetScale(Vec2{1.2f, 1});
    MoveYTo(*_content, 0.25f, kSeconds).SetLoops(-1, LoopType::Yoyo);
    ScaleTo(*_content, {0.8f, 1.3f}, kSeconds).SetLoops(-1, LoopType::Yoyo);
}
void ArrowAlert::OnDisable() {
    if (_content) Tweens::Kill(*_content);
}
