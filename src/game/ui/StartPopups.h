#pragma once

#include <cstdint>
#include <string_view>

#include "game/ui/DialogScaleShower.h"

// Alfred's messages and questions during the start-up, when the farm and its dialogs don't exist yet. The player has to answer
// them.

// A question; the callback gets true for yes. Without "ButtonCancel" it is a message.
class StartQuestion : public DialogScaleShower {
 public:
    void Activate(Callback<bool> callbackResult);
    void ClickOK() { Answer(true); }
    void ClickCancel() { Answer(false); }

 protected:
    void InitOnCreate() override;

 private:
    void Answer(bool yes);
    Callback<bool> _callbackResult;
};

// These ask a guest to sign in, so that the farm can't be lost.
class DialogAuthorize final : public StartQuestion {};
class DialogInstallGP final : public StartQuestion {};
class DialogFbLogin final : public StartQuestion {};

// Asks which farm to play, when the account that has just signed in has one of its own. Yes: the account's; no: the guest's.
class DialogAccountChoice final : public StartQuestion {
 public:
    void Activate(std::string_view accountName, Callback<bool> callbackResult);
};

// Says that this build is too old for the server. The button opens the game's page in the store, then calls the callback.
class DialogNeedUpdate final : public DialogScaleShower {
 public:
    void Activate(Callback<> callback);
    void ClickOK();

 protected:
    void InitOnCreate() override;

 private:
    Callback<> _callback;
};

// A message while nobody can play on the server. The button "try again" is enabled after `messageTime` seconds.
class DialogServerMessage final : public DialogScaleShower {
 public:
    void Activate(std::string_view messageKey, std::int64_t messageTime, Callback<> callback);
    void ButtonClick() { Close(); }
    void Update() override;

 protected:
    void InitOnCreate() override;

 private:
    void ShowTime(std::int64_t seconds);

    Callback<> _callback;
    std::int64_t _messageTime = 0, _currentTime = 0;
    double _closeTime = 0;  // the Time::RealNow() at which the button is enabled
    bool _isRunTimer = false;
};
