#include "game/ui/BaseWindow.h"

#include "base/Fault.h"
#include "engine/Input.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowAnimator.h"

void BaseWindow::Setup(const WindowRow& row) {
    if (_row) return;
    _row = &row;
    if (_group == 20) _group = row.Group;
    std::string error = std::string("Error in ") + Kind() + " [" + Name() + "] ";
    OnStartShow.Name = error + "OnStartShow event";
    OnStartHide.Name = error + "OnStartHide event";
    OnShow.Name = error + "OnShow event";
    OnHide.Name = error + "OnHide event";
    Host().SetActive(false);
    _animator = Get<WindowAnimator>();
    if (_animator) _animator->Init();
}

float BaseWindow::AnimationTime() {
    if (_animationTime < 0) _animationTime = ProjectUtils::GetConstFloat(AnimationTimeConst());
    if (_animationTime <= 0) _animationTime = 0.3f;
    return _animationTime;
}

// Disables the buttons of a window that closes. Otherwise a quick second tap could buy a second time, at another price.
void BaseWindow::SetClosing(bool closing) {
    _closing = closing;
    if (auto* group = Get<CanvasGroup>()) group->Interactable = !closing;
}

void BaseWindow::Run(const char* what, Callback<> call) {
    Guarded(std::string("Error in ") + Kind() + " [" + Name() + "] " + what, [&] { call(); });
}

void BaseWindow::Show(Callback<> shown) {
    _onShown = std::move(shown);
    if (_opening || IsOpen()) return Run("show callback", _onShown);
    CancelInvokes();
    if (_closing) OnHideInvoke();
    _opening = true;
    SetClosing(false);
    OnStartShow();
    SetEnabled(false);  // so that OnEnable finds all its parts awake
    Host().SetActive(true);
    SetEnabled(true);
    UIUtils::PlayOneShot("popup");
    if (_animator) _animator->AnimateShow(AnimationTime());
    Invoke("OnShowInvoke", AnimationTime(), [this] { OnShowInvoke(); });
}

void BaseWindow::Hide(Callback<> hidden) {
    _onHidden = std::move(hidden);
    if (_closing || IsClose()) return Run("hide callback", _onHidden);
    CancelInvokes();
    _opening = false;
    SetClosing(true);
    OnStartHide();
    if (_animator) _animator->AnimateHide(AnimationTime());
    Invoke("OnHideInvoke", AnimationTime(), [this] { OnHideInvoke(); });
}

void BaseWindow::OnShowInvoke() {
    Run("show callback", _onShown);
    OnShow();
    _opening = false;
    Opened();
}

void BaseWindow::OnHideInvoke() {
    Host().SetActive(false);
    _closing = false;
    Run("hide callback", _onHidden);
    OnHide();
    Closed();
}

void BaseWindow::SilentHide() {
    CancelInvokes();
    if (_animator) _animator->AnimateHide(0);
    _opening = _closing = false;
    Host().SetActive(false);
    SilentlyHidden();
}

static constexpr float kRest = 1;  // seconds
bool BaseWindow::HandRests() { return Input::IdleSeconds() >= kRest; }
void BaseWindow::AtRest(std::string_view name, std::function<void()> call) {
    CancelInvoke(name);
    if (HandRests()) return call();
    Invoke(name, kRest, [this, name = std::string(name), call = std::move(call)] { AtRest(name, call); });
}

void BaseWindow::OnClick(std::string_view button, std::function<void()> call) {
    Need<Button>(button).OnClick.Listen(*this, std::move(call));
}

void BaseWindow::SetTextOrKey(std::string_view label, std::string_view textOrKey) {
    if (LocalizeManager::Has(textOrKey))
        TextOf(label).SetKey(textOrKey);
    else
        TextOf(label).SetText(textOrKey);
}

Label& BaseWindow::TextOf(std::string_view name) const {
    Object& object = Need(name);
    Label* label = object.GetInChildren<Label>();
    Assert(label, "a label, or a widget with a label");
    return *label;
}
