#include "game/ui/StartPopups.h"

#include "base/MathUtils.h"
#include "engine/Time.h"
#include "engine/draw/TextLayout.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectData.h"
#include "game/core/ProjectUtils.h"

namespace {

Label& TextOf(Component& popup, std::string_view widget) { return *popup.Host().Need(widget).GetInChildren<Label>(); }

void OnClick(Component& popup, std::string_view button, std::function<void()> call) {
    popup.Host().Need<Button>(button).OnClick.Listen(popup, std::move(call));
}

}  // namespace

// ---- questions -----------------------------------------------------------------------------------

void StartQuestion::InitOnCreate() {
    canClose = false;
    OnClick(*this, "ButtonOk", [this] { ClickOK(); });
    if (Host().Find("ButtonCancel")) OnClick(*this, "ButtonCancel", [this] { ClickCancel(); });
    Initialize();
}

void StartQuestion::Activate(Callback<bool> callbackResult) {
    _callbackResult = std::move(callbackResult);
    Open();
}

void StartQuestion::Answer(bool yes) {
    if (IsProcessing()) return;
    Close();
    _callbackResult(yes);
}

void DialogAccountChoice::Activate(std::string_view accountName, Callback<bool> callbackResult) {
    TextOf(*this, "Text").SetKey("gp.choice.text", {{"name", EscapeTags(accountName)}});
    StartQuestion::Activate(std::move(callbackResult));
}

// ---- an old build --------------------------------------------------------------------------------

void DialogNeedUpdate::InitOnCreate() {
    canClose = false;
    OnClick(*this, "ButtonOk", [this] { ClickOK(); });
    Initialize();
}

void DialogNeedUpdate::Activate(Callback<> callback) {
    _callback = std::move(callback);
    Open();
}

void DialogNeedUpdate::ClickOK() {
    if (IsProcessing()) return;
    if (const std::string page = ProjectData::Instance().StorePage(); !page.empty()) ProjectUtils::OpenURL(page);
    Close();
    _callback();
}

// ---- the server's message ------------------------------------------------------------------------

void DialogServerMessage::InitOnCreate() {
    canClose = false;
    OnClick(*this, "ButtonOk", [this] { ButtonClick(); });
    OnShow = [this] {
        _closeTime = Time::RealNow() + double(_messageTime);
        _isRunTimer = true;
    };
    OnHide = [this] {
        _isRunTimer = false;
        _callback();
    };
    Initialize();
}

void DialogServerMessage::Activate(std::string_view messageKey, std::int64_t messageTime, Callback<> callback) {
    _messageTime = messageTime;
    _callback = std::move(callback);
    TextOf(*this, "Text").SetKey(messageKey);
    ShowTime(messageTime);
    Open();
}

// Shows the seconds until the button is enabled; 0 enables it.
void DialogServerMessage::ShowTime(std::int64_t seconds) {
    _currentTime = seconds;
    Button& button = Host().Need<Button>("ButtonOk");
    button.Interactable = seconds <= 0;
    button.Get<UIEffect>()->Factor = seconds <= 0 ? 0 : 1;
    const std::string retry = LocalizeManager::Get("retry");
    Label& caption = TextOf(*this, "ButtonOk");
    caption.SetText(seconds <= 0 ? retry : retry + " (" + ProjectUtils::ParseTimeGood(seconds, true) + ")");
    caption.SetColors(seconds <= 0 ? "priceOk" : "whiteDefault");
}

void DialogServerMessage::Update() {
    if (!_isRunTimer) return;
    const std::int64_t left = MathUtils::TrueMathRoundToInt(_closeTime - Time::RealNow());
    if (left != _currentTime) ShowTime(left);
    _isRunTimer = left > 0;
}
