#pragma once

#include <cstdint>
#include <string_view>

#include "game/ui/DialogScaleShower.h"

// What Alfred has to tell or to ask before there is a farm, and with it the dialogs. The player cannot pass any of them by.

// A question; the callback hears true for yes. Without a button for no it is a notice.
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

// Whether a guest signs in, lest his farm be lost.
class DialogAuthorize final : public StartQuestion {};
class DialogInstallGP final : public StartQuestion {};
class DialogFbLogin final : public StartQuestion {};

// The account that has just signed in has a farm of its own: yes plays that one, no the guest's.
class DialogAccountChoice final : public StartQuestion {
 public:
    void Activate(std::string_view accountName, Callback<bool> callbackResult);
};

// This build is too old for the server. Its button leads to the store's page and ends the game.
class DialogNeedUpdate final : public DialogScaleShower {
 public:
    void Activate(Callback<> callback);
    void ClickOK();

 protected:
    void InitOnCreate() override;

 private:
    Callback<> _callback;
};

// The server cannot be played at for now. The button to try again wakes after some seconds.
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
    double _closeTime = 0;  // real time
    bool _isRunTimer = false;
};
