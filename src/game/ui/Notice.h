#pragma once

#include "game/ui/Dialog.h"

// A window that only tells something: it goes by itself after a while, or with the next tap.
class Notice : public Dialog {
 public:
    void OnEnable() override;
    void Update() override;

 private:
    double _isOpenTime = 0;
    bool _btnDowned = false;
};
