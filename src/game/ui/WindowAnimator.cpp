#include "game/ui/WindowAnimator.h"
#include "game/ui/WindowClass.h"

#include "engine/Tween.h"
#include "engine/ui/Graphic.h"

void DialogScaleAnimation::Read(const Attributes& attributes) {
    ChangeScale = attributes.Flag("changeScale", true);
    ChangeAlpha = attributes.Flag("changeAlpha", true);
}

void DialogScaleAnimation::Init() {
    _content = Host().Find("Content");
    _canvasGroup = &Host().GetOrAdd<CanvasGroup>();
    _canvasGroup->Together = false;              // the content is one picture already, the shade behind it only fades
    Animate(0, 0, 0, false);
}

void DialogScaleAnimation::AnimateShow(float seconds) { Animate(1, 1, seconds, true); }
void DialogScaleAnimation::AnimateHide(float seconds) { Animate(seconds > 0 ? 0.01f : 0, 0, seconds, false); }

// From where a turned-back animation stands, so that nothing jumps.
void DialogScaleAnimation::Animate(float scale, float alpha, float seconds, bool shows) {
    Tweens::Kill(*this);
    Ease ease = shows ? Ease::OutBack : Ease::InBack;
    if (ChangeScale && _content) {
        if (seconds <= 0) _content->SetScale(scale);
        else ValueTo(*this, _content->Scale().x, scale, seconds, [this](float now) { if (_content) _content->SetScale(std::max(0.f, now)); }).SetEase(ease);
    }
    if (ChangeAlpha && _canvasGroup) {
        if (seconds <= 0) _canvasGroup->Alpha = alpha;
        else ValueTo(*this, _canvasGroup->Alpha, alpha, seconds, [this](float now) { if (_canvasGroup) _canvasGroup->Alpha = std::clamp(now, 0.f, 1.f); }).SetEase(ease);
    }
}

template Component& AddNamed<DialogScaleAnimation>(Object&);
