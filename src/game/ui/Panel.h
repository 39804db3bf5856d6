#pragma once

#include "base/Vector.h"
#include "game/ui/BaseWindow.h"

// A window that doesn't block the farm: for tools, slots and descriptions.
class Panel : public BaseWindow {
 public:
    Signal<> OnSilentHide;

    void Open(Callback<> shown = {});
    virtual void Close();
    virtual void Close(Callback<> hidden);
    virtual void Leave() { Close(); }           // called for the back key
    const Rect& Wish() const { return _wish; }  // where a panel that follows something would be on a screen without edges

 protected:
    const char* Kind() const override { return "Panel"; }
    const char* AnimationTimeConst() const override { return "panelAnimationTime"; }
    void Opened() override;
    void Closed() override;
    void SilentlyHidden() override;
    void Follow(Vec2 screenPoint, float moreOnTheRight = 0);

 private:
    Rect _wish;
};
