#pragma once

#include "engine/Tween.h"
#include "engine/ui/Graphic.h"
#include "game/core/Callback.h"

// A popup that doesn't belong to DialogSystem: it is part of its scene, and its own code shows and hides it. Its content is the
// child "Content".
class DialogScaleShower : public Component {
 public:
    enum class DialogScaleShowerType { Unknown = 0, Dialog, Panel };

    DialogScaleShowerType Type = DialogScaleShowerType::Unknown;
    Callback<> OnShow, OnHide, OnTryBackClose;
    bool ChangeScale = true, ChangeAlpha = true;
    bool canClose = true;
    float _showSpeed = 0.3f;  // seconds of the animations

    bool CanClose() const { return canClose; }
    void TryBackClose() { OnTryBackClose(); }
    bool IsProcessing() const { return _isOpening || _isClosing; }
    bool IsOpen() const { return !IsProcessing() && Host().ActiveSelf(); }
    bool IsClose() const { return !IsProcessing() && !Host().ActiveSelf(); }

    virtual void Initialize();  // hides it; only the first call does anything
    virtual void Open() { Show(); }
    virtual void Close();
    void SilentClose();  // at once, without a callback

    void Awake() final { InitOnCreate(); }

 protected:
    virtual void InitOnCreate() { Initialize(); }
    virtual void OnHideInvoke();

 private:
    void Show();
    void OnShowInvoke();
    void Animate(float scale, float alpha, Ease ease);

    Ref<Object> Content;
    Ref<CanvasGroup> _canvasGroup;
    bool _inited = false, _isOpening = false, _isClosing = false;
};
