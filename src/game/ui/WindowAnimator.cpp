#include "game/ui/WindowAnimator.h"

#include "engine/Tween.h"
#include "engine/ui/Graphic.h"
#include "game/ui/WindowClass.h"

void DialogScaleAnimation::Read(const Attributes& attributes) {
    ChangeScale = attributes.Flag("changeScale", true);
    ChangeAlpha = attributes.Flag("changeAlpha", true);
}

void DialogScaleAnimation::Init() {
    _content = Host().Find("Content");
    _canvasGroup = &Host().GetOrAdd<CanvasGroup>();
    _canvasGroup->Together = false;  // the content is drawn as one picture already, and the dark background only fades
    Animate(0, 0, 0, Ease::InBack);
}

void DialogScaleAnimation::AnimateShow(float seconds) { Animate(1, 1, seconds, Ease::OutBack); }
void DialogScaleAnimation::AnimateHide(float seconds) { Animate(seconds > 0 ? 0.01f : 0, 0, seconds, Ease::InBack); }

void DialogScaleAnimation::Animate(float scale, float alpha, float seconds, Ease ease) {
    ScaleAndFade(*this, ChangeScale ? _content.Get() : nullptr, scale, ChangeAlpha ? _canvasGroup.Get() : nullptr, alpha, seconds,
                 ease);
}

void ScaleAndFade(Component& window, Object* content, float scale, CanvasGroup* group, float alpha, float seconds, Ease ease) {
    Tweens::Kill(window);
    const auto change = [&](float from, float to, auto set) {
        if (seconds <= 0)
            set(to);
        else
            ValueTo(window, from, to, seconds, set).SetEase(ease);
    };
    if (content)
        change(content->Scale().x, scale, [content = Ref(content)](float now) {
            if (content) content->SetScale(std::max(0.f, now));
        });
    if (group)
        change(group->Alpha, alpha, [group = Ref(group)](float now) {
            if (group) group->Alpha = std::clamp(now, 0.f, 1.f);
        });
}

template Component& AddNamed<DialogScaleAnimation>(Object&);
