#include "game/ui/DialogScaleShower.h"

#include "game/core/DebugX.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowAnimator.h"

void DialogScaleShower::Initialize() {
    if (_inited) return;
    _inited = true;
    Content = Host().Find("Content");
    _canvasGroup = &Host().GetOrAdd<CanvasGroup>();
    _canvasGroup->Together = false;
    if (ChangeScale && Content) Content->SetScale(0);
    if (ChangeAlpha) _canvasGroup->Alpha = 0;
    Host().SetActive(false);
}

void DialogScaleShower::Animate(float scale, float alpha, Ease ease) {
    ScaleAndFade(*this, ChangeScale ? Content.Get() : nullptr, scale, ChangeAlpha ? _canvasGroup.Get() : nullptr, alpha,
                 _showSpeed, ease);
}

void DialogScaleShower::Show() {
    Initialize();
    if (_isOpening || IsOpen()) return;
    CancelInvokes();
    _isOpening = true;
    _isClosing = false;
    Host().SetActive(true);
    UIUtils::PlayOneShot("popup");
    Animate(1, 1, Ease::OutBack);
    if (_showSpeed <= 0)
        OnShowInvoke();
    else
        Invoke("OnShowInvoke", _showSpeed, [this] { OnShowInvoke(); });
}

void DialogScaleShower::OnShowInvoke() {
    DebugX::Log("OnShowInvoke: " + Host().Name);
    try {
        OnShow();
    } catch (const std::exception& error) {
        DebugX::LogError(error.what());
    }
    _isOpening = false;
}

void DialogScaleShower::Close() {
    PanelSystem::Close<PanelProductDescription>();
    if (_isClosing || IsClose()) return;
    CancelInvokes();
    _isOpening = false;
    _isClosing = true;
    Animate(_showSpeed > 0 ? 0.01f : 0, 0, Ease::InBack);
    if (_showSpeed <= 0)
        OnHideInvoke();
    else
        Invoke("OnHideInvoke", _showSpeed, [this] { OnHideInvoke(); });
}

void DialogScaleShower::OnHideInvoke() {
    Host().SetActive(false);
    _isClosing = false;
    Guarded(Host().Name, [&] { OnHide(); });
}

void DialogScaleShower::SilentClose() {
    PanelSystem::Close<PanelProductDescription>();
    CancelInvokes();
    Tweens::Kill(*this);
    if (ChangeScale && Content) Content->SetScale(0);
    if (ChangeAlpha && _canvasGroup) _canvasGroup->Alpha = 0;
    _isOpening = _isClosing = false;
    Host().SetActive(false);
}
