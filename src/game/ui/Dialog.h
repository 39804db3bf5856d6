#pragma once

#include "game/ui/BaseWindow.h"

// A modal window. Its class has the name of its template and, as a rule, an Activate of its own that fills it and calls Open.
class Dialog : public BaseWindow {
 public:
    void Open(Callback<> shown = {});
    virtual void Close();
    virtual void Close(Callback<> hidden);  // called only when there was something to close
    void BackClose();                       // the back key
    virtual void Leave() { Close(); }       // the cross in the corner, and that key
    // Asked by the back key. A dialog that does something else than close does it here and returns false.
    virtual bool CanBackClose() { return true; }
    // False while it has to stay, as during a payment.
    virtual bool MayClose() const { return true; }

 protected:
    const char* Kind() const override { return "Dialog"; }
    const char* AnimationTimeConst() const override { return "dialogAnimationTime"; }
    void Opened() override;
    void Closed() override;
    void SilentlyHidden() override;
};
