#pragma once

#include "game/ui/BaseWindow.h"

// A modal window. Its class has the name of its template and, as a rule, an Activate of its own that fills it and calls Open.
class Dialog : public BaseWindow {
 public:
    void Open(Callback<> shown = {});
    void Show(Callback<> shown = {}) override;
    virtual void Close();
    virtual void Close(Callback<> hidden);  // `hidden` is called only if the dialog was open
    void BackClose();                       // called for the back key
    virtual void Leave() { Close(); }       // called for the cross in the corner, and for the back key
    // Called for the back key. A dialog that does something other than close does it here and returns false.
    virtual bool CanBackClose() { return true; }
    // False while the dialog has to stay open, such as during a payment.
    virtual bool MayClose() const { return true; }

 protected:
    const char* Kind() const override { return "Dialog"; }
    const char* AnimationTimeConst() const override { return "dialogAnimationTime"; }
    void Opened() override;
    void Closed() override;
    void SilentlyHidden() override;
};
