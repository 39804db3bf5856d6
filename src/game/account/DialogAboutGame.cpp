#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"

class DialogAboutGame final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonPrivacyPolicy", [] { ProjectUtils::OpenURL(LocalizeManager::Get("options.privacy.policy.link")); });
        OnClick("ButtonAccountDelete", [] {
            DialogSystem::CloseAll(true);
            DialogSystem::Open("DialogAccountDeleteInfo");
        });
    }
};

template Component& AddNamed<DialogAboutGame>(Object&);
