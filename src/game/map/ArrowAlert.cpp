#include "game/map/ArrowAlert.h"

#include <algorithm>

#include "engine/Tween.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "game/core/Global.h"
#include "game/core/TutorialBase.h"
#include "game/map/BubbleParts.h"
#include "game/map/CoordUtils.h"
#include "game/map/GameUI.h"
#include "game/map/UiIndicator.h"
#include "game/ui/Placement.h"

namespace {
constexpr float kArrowSize = 60;  // sprite pixels
}

ArrowAlert& ArrowAlert::Make(Object* parent) {
    Object& object = Object::Make("arrow_alert", parent);
    ArrowAlert& arrow = object.Add<ArrowAlert>();
    arrow._aside = Object::Make("aside", &object);
    arrow._content = Object::Make("content", arrow._aside.Get());
    // Its tip is the object's own place: there it stays however large the arrow is drawn.
    constexpr float kPicture = 48, kScale = 1.3f;
    arrow._picture = BubbleParts::Sprite(*arrow._content, "ui/arrow_down", {0, kPicture * kScale / 2}, kScale, 3);
    arrow.OnEnable();
    return arrow;
}

void ArrowAlert::Init(Building& building) {
    if (GameUI* screen = _indicator ? nullptr : GameUI::Here()) _indicator = screen->AddUiIndicator(building, &Host());
}

void ArrowAlert::Lead() {
    _leading = this;
    if (UiIndicator* sign = _indicator ? _indicator->Get<UiIndicator>() : nullptr) sign->Hop();
}

void ArrowAlert::OnEnable() {
    if (!_content) return;
    constexpr float kSeconds = 0.55f;
    _content->SetPosition({});
    _content->SetScale(Vec2{1.2f, 1});
    MoveYTo(*_content, 0.25f, kSeconds).SetLoops(-1, LoopType::Yoyo);
    ScaleTo(*_content, {0.8f, 1.3f}, kSeconds).SetLoops(-1, LoopType::Yoyo);
}
void ArrowAlert::KeepClear() {
    constexpr float kHigh = 1.6f;  // at its highest
    const Camera* camera = Camera::Main();
    if (!camera || !_aside) return;
    const Vec2 tip = camera->ToScreen(Host().WorldPosition().xy());
    const float size = CoordUtils::WorldSizeToScreen(kArrowSize / kSpritePixels) * Host().Scale().x;
    const ::Rect sign = KeptClear();
    const bool below = tip.x + size / 2 > sign.x && tip.x - size / 2 < sign.Right() && tip.y < sign.Top();
    const float lower = sign.w <= 0 || !below ? 0 : std::max(0.f, tip.y + size * kHigh - sign.y);
    _aside->SetPosition({0, -lower * camera->UnitsPerPixel() / Host().Scale().x, 0});
}

void ArrowAlert::LateUpdate() {
    constexpr float kReadable = 62;  // pixels on the screen, from however far away
    const float shown = CoordUtils::WorldSizeToScreen(kArrowSize / kSpritePixels), scale = std::max(1.f, kReadable / shown);
    if (shown > 0 && Host().Scale().x != scale) Host().SetScale(scale);
    KeepClear();
    const Ref<TutorialBase> tutorial = Global::Instance()->Tutorial;
    const bool another = _leading && _leading != this && _leading->Host().Active();
    const float alpha = another || (tutorial && tutorial->IsShowedArrowUI()) ? 0 : 1;
    if (_picture && _picture->Tint().a != alpha) _picture->SetTint({1, 1, 1, alpha});
}

void ArrowAlert::OnDestroy() {
    if (_indicator) _indicator->Destroy();
}

void ArrowAlert::OnDisable() {
    if (_content) Tweens::Kill(*_content);
}
