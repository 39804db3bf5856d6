#include "base/Log.h"
#include "engine/App.h"
#include "engine/ui/TextField.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/core/events/AppEvents.h"
#include "game/net/PlayerUtils.h"
#include "game/services/AnalyticsManager.h"
#include "game/services/NotificationsManager.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"

// The way out: a warning, a word to type, and the farm is gone from the server and from this device.

class DialogAccountDeleteInfo final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonOk", [] {
            DialogSystem::CloseAll(true);
            DialogSystem::Open("DialogAccountDeleteConfirm");
        });
        OnClick("ButtonCancel", [this] { Close(); });
    }
};

class DialogAccountDeleteConfirm final : public Dialog {
 public:
    void Awake() override {
        SetText("Text", [] { return LocalizeManager::Get("accountDeleteConfirm.description") + " " + Word(); });
        Input().OnValueChanged.Listen(*this, [this](const std::string&) { ShowWhetherSure(); });
        OnClick("ButtonOk", [this] { Delete(); });
        OnClick("ButtonCancel", [this] { Close(); });
        EventManager::AddListener<E_LocalizeChange, &DialogAccountDeleteConfirm::ShowWhetherSure>(this);
    }
    void Show(Callback<> shown) override {
        Input().SetText("");
        ShowWhetherSure();
        Dialog::Show(std::move(shown));
    }

 private:
    static std::string Word() { return LocalizeManager::Get("accountDeleteConfirm.wordKey"); }
    TextField& Input() const { return Need<TextField>("InputId"); }
    bool IsSure() const { return !Word().empty() && Input().Text() == Word(); }
    void ShowWhetherSure() { Need<UIEffect>("ButtonOk").Factor = IsSure() ? 0 : 1; }

    // Nothing else is asked of the server until it has answered. When it refuses, the farm goes on.
    void Delete() {
        Global& global = *Global::Instance();
        if (!IsSure() || global.IsNeedReset || global.IsFriendFarm) return;
        global.IsNeedReset = true;
        PlayerUtils::NullMe(Forget, [] { Global::Instance()->IsNeedReset = false; });
        Close();
    }

    // The next start is the first one.
    static void Forget() {
        NotificationsManager::Instance()->CancelAllNotification();
        AnalyticsManager::Instance()->Forget();
        Guarded("DataStoreManager.ClearData() ERROR!", [] { DataStoreManager::Instance().ClearData(); });
        Guarded("DataStoreManager.ClearOptions() ERROR!", [] { DataStoreManager::Instance().ClearOptions(); });
        Global::Instance()->IsAuth = false;  // nobody is left to be saved
        App::Quit();
    }
};

template Component& AddNamed<DialogAccountDeleteInfo>(Object&);
template Component& AddNamed<DialogAccountDeleteConfirm>(Object&);
