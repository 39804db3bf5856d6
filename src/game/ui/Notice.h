#pragma once

#include "game/ui/Dialog.h"

// A window with a short message. It closes after five seconds, or with the next tap.
class Notice : public Dialog {
 public:
    void OnEnable() override;
    void Update() override;

 private:
    double _isOpenTime = 0;
    bool _btnDowned = false;
};
