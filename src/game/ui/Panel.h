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
    virtual void Leave() { Close(); }  // called for the back key
    // The area that PutAt would have given the panel on a screen without edges. Empty before the first call.
    const Rect& UnclampedArea() const { return _unclampedArea; }

 protected:
    const char* Kind() const override { return "Panel"; }
    const char* AnimationTimeConst() const override { return "panelAnimationTime"; }
    void Opened() override;
    void Closed() override;
    void SilentlyHidden() override;
    // Puts the panel on this point of the screen, or as near to it as possible with all of it on the screen.
    void PutAt(Vec2 screenPoint, float moreOnTheRight = 0);

 private:
    Rect _unclampedArea;
};
