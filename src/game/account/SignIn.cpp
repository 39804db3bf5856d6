#include "game/account/SignIn.h"

#include "game/core/DataStoreManager.h"
#include "game/core/Global.h"
#include "game/net/Operation.h"
#include "game/ui/CommonDialogs.h"
#include "game/ui/DialogSystem.h"

void StartReloginGP(std::string_view question, bool confirmed) {
    auto* dialog = DialogSystem::Get<DialogConfirm>();
    if (!dialog) return;
    dialog->Activate(question, "conf.yes", "conf.no", [confirmed](bool yes) {
        if (!yes) return;
        Global& global = *Global::Instance();
        global.IsEnteredNow = global.IsLoggedIn = false;
        global.GPAuthConfirm = confirmed;
        DataStoreManager::Instance().Options().EnterCounter = DataStoreManager::SaveOptions::kAskedToSignIn;
        DataStoreManager::Instance().OptionsSave();
        Operations::Restart();
    });
}
