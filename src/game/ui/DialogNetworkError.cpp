#include "engine/Tween.h"
#include "game/core/ErrorWindows.h"
#include "game/core/LocalServer.h"
#include "game/ui/CommonDialogs.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"

// "Connection lost": a picture that pulses until the server answers again.
class DialogNetworkError final : public Dialog {
 public:
    void Awake() override {
        auto pulse = [this](std::function<void(float)> show) -> Tween& {
            return ValueTo(*this, 1, 0, 0.4f, std::move(show)).SetEase(Ease::Linear).SetLoops(-1, LoopType::Yoyo).Keep();
        };
        // The server is inside the game, so the connection is not the cause.
        if (LocalServer::IsPlayedAt) Need<Label>("Text").SetKey("error.farm.notSaved");
        _image = &Need<Image>("Image");
        _effect = _image->Get<UIEffect>();
        _effectTween = &pulse([this](float share) {
            if (_effect) _effect->Factor = 0.5f * (1 - share);
        });
        _fadeTween = &pulse([this](float share) {
            if (_image) _image->SetAlpha(0.5f + 0.5f * share);
        });
    }
    void OnEnable() override { _effectTween->Restart(), _fadeTween->Restart(); }
    void OnDisable() override { _effectTween->Rewind(), _fadeTween->Rewind(); }
    void Init() { Open(); }
    void NetworkOK() { Close(); }
    bool CanBackClose() override {
        AskToLeave();
        return false;
    }

 private:
    Ref<Image> _image;
    Ref<UIEffect> _effect;
    Ref<Tween> _effectTween, _fadeTween;
};

void SetNetworkWindow() {
    ErrorWindows::NetworkLost = [] {
        if (auto* dialog = DialogSystem::Get<DialogNetworkError>()) dialog->Init();
    };
    ErrorWindows::NetworkFound = [] {
        if (DialogSystem::Has<DialogNetworkError>()) DialogSystem::Get<DialogNetworkError>()->NetworkOK();
    };
}

template Component& AddNamed<DialogNetworkError>(Object&);
