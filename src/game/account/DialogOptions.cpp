#include "game/account/Pages.h"
#include "game/account/SignIn.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/core/SupportManager.h"
#include "game/core/events/AppEvents.h"
#include "game/map/GameUI.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "platform/AppStoreClient.h"
#include "records/Player.h"
#include "rules/PlayerIds.h"

// The options window: settings, the player's account, and ways to contact us.
class DialogOptions final : public Dialog {
 public:
    void Awake() override {
        for (const Switch& one : kSwitches)
            Need<Toggle>(one.name).OnValueChanged.Listen(*this, [option = one.option](bool on) {
                DataStoreManager::Instance().Options().*option = on;
                DataStoreManager::Instance().OptionsSave();
                EventManager::TriggerEvent(E_ChangeOptions{});
            });
        for (const auto& [code, language] : kLanguages) {
            Object& element = Need(code);
            element.Need<Image>("Icon").SetSprite(Objects::Factory::Instance().GetLanguageSprite(int(language)));
            element.Need<Label>("Language").SetKey("option.language." + std::string(code));
            OnClick(code, [language = language] { LocalizeManager::Instance().SetLanguage(language); });
        }
        const auto opens = [this](const char* button, const char* address) {
            OnClick(button, [this, button, address] { OpenPage(Need(button), address); });
        };
        opens("ButtonWhriteFB", "options.contacts.fb");
        opens("ButtonWhriteVK", "options.contacts.vk");
        opens("ButtonWhriteOK", "options.contacts.ok_new");
        OnClick("ButtonWhriteMail", [this] {
            SupportManager::Instance()->TrySendMail();
            GameUI::Tell(Need("ButtonWhriteMail").Rect->OnScreen().Center(),
                         LocalizeManager::Get("options.writes", {{"address", LocalizeManager::Get("options.contacts.mailto")}}));
        });
        OnClick("ButtonChangeAvatar", [] { DialogSystem::Open("DialogAvatars"); });
        OnClick("ButtonChangeName", [] { DialogSystem::Open("DialogNames"); });
        OnClick("ButtonLoginGP", [] { StartReloginGP("gp.authorization.confirm", true); });
        OnClick("ButtonAboutGame", [] {
            DialogSystem::CloseAll(true);
            DialogSystem::Open("DialogAboutGame");
        });
        EventManager::AddListener<E_LocalizeChange, &DialogOptions::ShowLanguage>(this);
        EventManager::AddListener<E_NameChange, &DialogOptions::ShowPlayer>(this);
        EventManager::AddListener<E_ChangeOptions, &DialogOptions::ShowSwitches>(this);
    }

    void Show(Callback<> shown) override {
        ShowPlayer();
        ShowSwitches();
        ShowLanguage();
        // Only an account of the store offers a second name.
        SetActive("ButtonChangeName", AppStoreClient::IsThere());
        SetActive("ButtonLoginGP", Global::Instance()->EnterEngine == Global::LoginEngine::GuestID && AppStoreClient::IsThere());
        Dialog::Show(std::move(shown));
    }

 private:
    struct Switch {
        const char* name;
        bool DataStoreManager::SaveOptions::* option;
    };
    static constexpr Switch kSwitches[] = {{"SoundFX", &DataStoreManager::SaveOptions::SoundFX},
                                           {"Music", &DataStoreManager::SaveOptions::Music},
                                           {"Vibration", &DataStoreManager::SaveOptions::Vibration}};
    static constexpr std::pair<std::string_view, ELanguage> kLanguages[] = {{"en", ELanguage::EN}, {"ru", ELanguage::RU},
                                                                            {"fr", ELanguage::FR}, {"jp", ELanguage::JP},
                                                                            {"de", ELanguage::DE}, {"es", ELanguage::ES}};

    void ShowPlayer() {
        const auto& player = MyFarm().player;
        SetText("UserName", EscapeTags(ProjectUtils::GetUserName(player.ShortUid, player.Name)));
        SetSprite("UserAvatar", UIUtils::AvatarOf(player.ShortUid));
    }
    void ShowSwitches() {
        const auto& options = DataStoreManager::Instance().Options();
        for (const Switch& one : kSwitches) Need<Toggle>(one.name).SetOn(options.*one.option, false);
    }
    // Two of the communities are only for speakers of Russian.
    void ShowLanguage() {
        const ELanguage chosen = LocalizeManager::Instance().CurrentLanguage();
        for (const auto& [code, language] : kLanguages) Need(code).Need("Icon").SetScale(language == chosen ? 1.3f : 1);
        for (const char* button : {"ButtonWhriteVK", "ButtonWhriteOK"}) SetActive(button, chosen == ELanguage::RU);
    }
};

template Component& AddNamed<DialogOptions>(Object&);
