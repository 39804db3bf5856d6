#include "game/account/Pages.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"

class DialogAboutGame final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonPrivacyPolicy", [this] { OpenPage(Need("ButtonPrivacyPolicy"), "options.privacy.policy.link"); });
        OnClick("ButtonAccountDelete", [] {
            DialogSystem::CloseAll(true);
            DialogSystem::Open("DialogAccountDeleteInfo");
        });
    }
};

template Component& AddNamed<DialogAboutGame>(Object&);
