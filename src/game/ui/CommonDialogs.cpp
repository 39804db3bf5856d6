#include "game/ui/CommonDialogs.h"

#include "engine/App.h"
#include "game/core/ErrorWindows.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"

// ---- DialogConfirm -----------------------------------------------------------------------------------

void DialogConfirm::Awake() {
    OnClick("ButtonYes", [this] { Answer(true); });
    OnClick("ButtonNo", [this] { Answer(false); });
}

void DialogConfirm::Activate(std::string_view text, std::string_view yesButton, std::string_view noButton,
                             Callback<bool> callbackResult, bool isAds, bool revertButtonColor, DialogConfirmType confirmType) {
    SetTextOrKey("Text", text);
    SetTextOrKey("ButtonYes", yesButton);
    SetTextOrKey("ButtonNo", noButton);
    SetActive("AdsIcon", isAds);
    Need("ButtonYes").Need<Image>("Face").SetSprite(revertButtonColor ? "ui/button_red" : "ui/button_green");
    Need("ButtonNo").Need<Image>("Face").SetSprite(revertButtonColor ? "ui/button_green" : "ui/button_red");
    _callbackResult = std::move(callbackResult);
    _confirmType = confirmType;
    Open();
}

void DialogConfirm::Answer(bool yes) {
    if (IsProcessing()) return;
    Close();
    _callbackResult(yes);
}

bool DialogConfirm::CanBackClose() {
    Answer(false);
    return false;
}

// ---- DialogInfo --------------------------------------------------------------------------------------

void DialogInfo::Awake() {
    OnClick("ButtonOk", [this] { ClickOK(); });
}

void DialogInfo::Activate(std::string_view description, std::string_view btnOkText, Callback<> callbackOk) {
    SetTextOrKey("Text", description);
    SetTextOrKey("ButtonOk", btnOkText);
    _callbackOk = std::move(callbackOk);
    Open();
}

void DialogInfo::ClickOK() {
    if (IsProcessing()) return;
    Close();
    _callbackOk();
}

// ---- DialogAlfredError ---------------------------------------------------------------------------------

void DialogAlfredError::Awake() {
    OnClick("ButtonOk", [this] { Click(); });
}

void DialogAlfredError::Activate(std::function<std::string()> text, std::string_view buttonText, Callback<> callback,
                                 int errorCode) {
    SetText("Text", [text = std::move(text), errorCode] { return text() + " [" + std::to_string(errorCode) + "]"; });
    SetTextOrKey("ButtonOk", buttonText);
    SetActive("Icon", errorCode == 11);
    _callback = std::move(callback);
    Open();
}

void DialogAlfredError::Click() {
    if (IsProcessing()) return;
    Close();
    _callback();
}

bool DialogAlfredError::CanBackClose() {
    Click();
    return false;
}

void AskToLeave() {
    if (auto* dialog = DialogSystem::Get<DialogConfirm>())
        dialog->Activate("exit.title", "conf.yes", "conf.no", [](bool yes) {
            if (yes) App::Quit();
        });
}

void SetErrorWindows() {
    SetNetworkWindow();
    ErrorWindows::Error = [](const ErrorWindows::Words& text) {
        auto* dialog = DialogSystem::Get<DialogError>();
        if (!dialog) return LogLine(LogLevel::Error, text());
        dialog->SetText(text);
        dialog->Open();
    };
    ErrorWindows::Fatal = [](const ErrorWindows::Words& text, const std::string& button, std::int32_t code,
                             std::function<void()> action) {
        auto* dialog = DialogSystem::Get<DialogAlfredError>();
        if (!dialog) return LogLine(LogLevel::Error, text() + " [" + std::to_string(code) + "]");
        dialog->Activate(text, button, std::move(action), code);
    };
}

template Component& AddNamed<DialogConfirm>(Object&);
template Component& AddNamed<DialogInfo>(Object&);
template Component& AddNamed<DialogError>(Object&);
template Component& AddNamed<DialogAlfredError>(Object&);
