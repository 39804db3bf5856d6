#pragma once

#include "game/ui/Dialog.h"

// Windows that the whole game uses. Instead of a text they also take its key; then the text follows the language.

// A question with two answers; the callback gets true for yes. The back key means no.
class DialogConfirm final : public Dialog {
 public:
    enum class DialogConfirmType { Default = 0, Lighthouse };

    void Activate(std::string_view text, std::string_view yesButton, std::string_view noButton, Callback<bool> callbackResult,
                  bool isAds = false, bool revertButtonColor = false, DialogConfirmType confirmType = DialogConfirmType::Default);
    DialogConfirmType ConfirmType() const { return _confirmType; }  // what the open question is about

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

// An error message. The back key doesn't close it.
class DialogError final : public Dialog {
 public:
    void SetText(std::string_view str) { SetTextOrKey("Text", str); }
    void SetText(std::function<std::string()> tell) { Dialog::SetText("Text", std::move(tell)); }
    bool CanBackClose() override { return false; }
};

// Alfred says that the game can't go on. The button and the back key run the callback.
class DialogAlfredError final : public Dialog {
 public:
    void Activate(std::function<std::string()> text, std::string_view buttonText, Callback<> callback, int errorCode);
    bool CanBackClose() override;
    void Awake() override;

 private:
    void Click();
    Callback<> _callback;
};

// Asks whether to quit the game.
void AskToLeave();

// Set the hooks of ErrorWindows.
void SetErrorWindows();
void SetNetworkWindow();
