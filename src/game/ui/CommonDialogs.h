#pragma once

#include "game/ui/Dialog.h"

// The windows that serve the whole game. Where they take a text a key does as well; then it follows a change of the language.

// A question with two answers; the callback gets true for yes. The back key says no.
class DialogConfirm final : public Dialog {
 public:
    enum class DialogConfirmType { Default = 0, Lighthouse };

    void Activate(std::string_view text, std::string_view yesButton, std::string_view noButton, Callback<bool> callbackResult,
                  bool isAds = false, bool revertButtonColor = false, DialogConfirmType confirmType = DialogConfirmType::Default);
    DialogConfirmType ConfirmType() const { return _confirmType; }  // whose question is open

    bool CanBackClose() override;
    void Awake() override;

 private:
    void Answer(bool yes);
    Callback<bool> _callbackResult;
    DialogConfirmType _confirmType = DialogConfirmType::Default;
};

// A message with one button.
class DialogInfo final : public Dialog {
 public:
    void Activate(std::string_view description, std::string_view btnOkText, Callback<> callbackOk = {});
    void Awake() override;

 private:
    void ClickOK();
    Callback<> _callbackOk;
};

// What went wrong. The back key does not close it.
class DialogError final : public Dialog {
 public:
    void SetText(std::string_view str) { SetTextOrKey("Text", str); }
    void SetText(std::function<std::string()> tell) { Dialog::SetText("Text", std::move(tell)); }
    bool CanBackClose() override { return false; }
};

// Alfred tells that something cannot go on; his button runs the callback.
class DialogAlfredError final : public Dialog {
 public:
    void Activate(std::function<std::string()> text, std::string_view buttonText, Callback<> callback, int errorCode);
    bool CanBackClose() override;
    void Awake() override;

 private:
    void Click();
    Callback<> _callback;
};

// Asks whether to end the game for today.
void AskToLeave();

// Set the hooks of ErrorWindows.
void SetErrorWindows();
void SetNetworkWindow();
