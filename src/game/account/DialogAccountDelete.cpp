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

// Deletes the account: after a warning the player types a word to confirm, and the farm is deleted on the server and on this
// device.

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
        Input().OnValueChanged.Listen(*this, [this](const std::string&) { RedrawButtonOk(); });
        OnClick("ButtonOk", [this] { Delete(); });
        OnClick("ButtonCancel", [this] { Close(); });
        EventManager::AddListener<E_LocalizeChange, &DialogAccountDeleteConfirm::RedrawButtonOk>(this);
    }
    void Show(Callback<> shown) override {
        Input().SetText("");
        RedrawButtonOk();
        Dialog::Show(std::move(shown));
    }

 private:
    static std::string Word() { return LocalizeManager::Get("accountDeleteConfirm.wordKey"); }
    TextField& Input() const { return Need<TextField>("InputId"); }
    bool IsWordTyped() const { return !Word().empty() && Input().Text() == Word(); }
    void RedrawButtonOk() { Need<UIEffect>("ButtonOk").Factor = IsWordTyped() ? 0 : 1; }

    // IsNeedReset blocks other requests until the server has answered. If it refuses, the game goes on.
    void Delete() {
        Global& global = *Global::Instance();
        if (!IsWordTyped() || global.IsNeedReset || global.IsFriendFarm) return;
        global.IsNeedReset = true;
        PlayerUtils::NullMe(Forget, [] { Global::Instance()->IsNeedReset = false; });
        Close();
    }

    // Deletes all data on this device, so that the next start is like the very first one, and ends the game.
    static void Forget() {
        NotificationsManager::Instance()->CancelAllNotification();
        AnalyticsManager::Instance()->Forget();
        Guarded("DataStoreManager.ClearData() ERROR!", [] { DataStoreManager::Instance().ClearData(); });
        Guarded("DataStoreManager.ClearOptions() ERROR!", [] { DataStoreManager::Instance().ClearOptions(); });
        Global::Instance()->IsAuth = false;  // so that nothing is saved on quitting
        App::Quit();
    }
};

template Component& AddNamed<DialogAccountDeleteInfo>(Object&);
template Component& AddNamed<DialogAccountDeleteConfirm>(Object&);
