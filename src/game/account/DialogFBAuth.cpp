#include "game/account/SignIn.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"

// The question for AskFBAuth. The back key doesn't close it.
class DialogFBAuth final : public Dialog {
 public:
    void Activate(Callback<bool> callbackResult) {
        _callbackResult = std::move(callbackResult);
        Open();
    }
    void Awake() override {
        OnClick("ButtonOk", [this] { Answer(true); });
        OnClick("ButtonCancel", [this] { Answer(false); });
    }
    bool CanBackClose() override { return false; }

 private:
    void Answer(bool yes) {
        if (IsProcessing()) return;
        Close();
        _callbackResult(yes);
    }
    Callback<bool> _callbackResult;
};

void AskFBAuth(Callback<bool> answer) {
    if (auto* dialog = DialogSystem::Get<DialogFBAuth>()) dialog->Activate(std::move(answer));
}

template Component& AddNamed<DialogFBAuth>(Object&);
