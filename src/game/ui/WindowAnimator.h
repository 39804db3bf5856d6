#pragma once

#include "engine/Ease.h"
#include "engine/Names.h"
#include "engine/ui/Templates.h"

// Animates the showing and hiding of the window on the same object.
class WindowAnimator : public Component {
 public:
    virtual void Init() = 0;  // sets the hidden state
    virtual void AnimateShow(float seconds) = 0;
    virtual void AnimateHide(float seconds) = 0;  // 0: at once
};

// Scales the content and fades the window. It starts from their current values, so that nothing jumps when another animation is
// under way. Either may be null.
void ScaleAndFade(Component& window, Object* content, float scale, CanvasGroup* group, float alpha, float seconds, Ease ease);

// Enlarges the child "Content" while the whole window fades in, and the reverse.
class DialogScaleAnimation final : public WindowAnimator, public IFromTemplate {
 public:
    bool ChangeScale = true, ChangeAlpha = true;

    void Read(const Attributes& attributes) override;
    void Init() override;
    void AnimateShow(float seconds) override;
    void AnimateHide(float seconds) override;

 private:
    void Animate(float scale, float alpha, float seconds, Ease ease);

    Ref<Object> _content;
    Ref<CanvasGroup> _canvasGroup;
};
using PanelScaleAnimation = DialogScaleAnimation;
