#include "game/ui/BaseElement.h"

#include "base/Log.h"
#include "engine/Input.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/Global.h"
#include "game/ui/Tooltip.h"
#include "game/ui/UIUtils.h"

namespace {
constexpr float kClickReach = 25;  // pixels between press and release

bool IsFinger(const PointerEvent& event) { return event.Id != Pointer::kMouse; }
}  // namespace

bool BaseElement::ByTouch() { return Global::Instance() && Global::Instance()->InpPlatform != Global::InputPlatform::Mouse; }

void BaseElement::InitOnCreate() {
    if (Object* icon = Host().Find("Icon")) Icon = icon->Get<Image>();
    if (Object* count = Host().Find("Count")) TextCount = count->Get<Label>();
    Catalyst = Host().Find("Catalyst");
    Effect = Get<UIEffect>();
}

void BaseElement::Init(bool isShortTapEvent, bool isLongTapEvent) {
    _wantsShortTap = isShortTapEvent;
    _wantsLongTap = isLongTapEvent;
    _shortTapTimer = _longTapTimer = -1;
    if (Catalyst) Catalyst->SetActive(false);
    if (Icon) Icon->Host().SetScale(1);
}

void BaseElement::OpenTooltip() {
    CancelInvoke("told");
    _shortTapped = _longTapped = false;
    _shortTapTimer = Time::Now() + (ByTouch() ? 0.13f : 0.3f);
    _longTapTimer = Time::Now() + (ByTouch() ? 0.5f : 1);
    _pointerDown = true;
    if (_animateIconWithTooltip && Icon) Icon->Host().SetScale(1.25f);
}

void BaseElement::CloseTooltip() {
    if (_animateIconWithTooltip && Icon) Icon->Host().SetScale(1);
    _pointerDown = false;
    OnTapEnd();
}

void BaseElement::TellAWhile(float seconds) {
    OnShortTap();
    if (ByTouch()) Invoke("told", seconds, [this] { OnTapEnd(); });  // with a mouse, leaving the cell ends it
}

void BaseElement::OnTapEnd() { Tooltip::EndAbout(Host()); }

void BaseElement::OnHidden() {
    _pointerDown = false;
    if (Icon) Icon->Host().SetScale(1);
}

void BaseElement::Update() {
    if (!_pointerDown) return;
    auto fire = [&](bool& fired, double& timer, bool wanted, void (BaseElement::*what)()) {
        if (!_pointerDown || fired || timer <= 0 || Time::Now() < timer) return;
        fired = true;
        if (wanted) Guarded(Host().Name, [&] { (this->*what)(); });
    };
    fire(_shortTapped, _shortTapTimer, _wantsShortTap, &BaseElement::OnShortTap);
    fire(_longTapped, _longTapTimer, _wantsLongTap, &BaseElement::OnLongTap);
}

void BaseElement::OnPointerDown(PointerEvent& event) {
    _downPos = event.Position;
    _isPressed = true;
    UIUtils::PlayOneShot("ui_click");
    if (IsFinger(event)) OpenTooltip();
}

void BaseElement::OnPointerUp(PointerEvent& event) {
    if (IsFinger(event)) CloseTooltip();
}

void BaseElement::OnPointerEnter(PointerEvent& event) {
    if (!IsFinger(event)) OpenTooltip();
}

void BaseElement::OnPointerExit(PointerEvent& event) {
    if (!IsFinger(event)) CloseTooltip();
}

void BaseElement::OnPointerClick(PointerEvent& event) {
    if (IsFinger(event) && _longTapped) return;
    _shortTapTimer = _longTapTimer = -1;
    if (_isPressed && (event.Position - _downPos).Length() <= kClickReach) OnClick();
}

void BaseElement::ForgetPress() { _isPressed = false; }

void BaseElement::RotateBlink(float delay) {
    CancelInvoke("Animate");
    Invoke("Animate", delay, [this] { Animate(); });
}

void BaseElement::Animate() {
    Object& cell = Host();
    Tweens::NewSequence(*this)
        .Append(TurnTo(cell, 3, 0.04f).SetEase(Ease::InOutQuad))
        .Append(TurnTo(cell, -3, 0.08f).SetEase(Ease::InOutQuad).SetLoops(18, LoopType::Yoyo))
        .Append(TurnTo(cell, 0, 0.04f).SetEase(Ease::InOutQuad));
}
