#include "game/ui/Notice.h"

#include "engine/Input.h"
#include "engine/Time.h"

void Notice::OnEnable() {
    constexpr float kStays = 5;  // seconds
    _btnDowned = false;
    _isOpenTime = Time::UnscaledNow();
    CancelInvoke("Close");
    Invoke("Close", kStays, [this] { Close(); });
}

void Notice::Update() {
    constexpr double kReads = 0.35;  // seconds until a tap may close it
    if (Time::UnscaledNow() - _isOpenTime < kReads) return;
    if (Input::MouseDown())
        _btnDowned = true;
    else if (_btnDowned && Input::MouseUp())
        Close();
}
