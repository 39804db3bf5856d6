// The part of the start-up that finds out who plays: a guest of this device, or an account of the store. The answer is kept for
// each server (DataStoreManager::Identity). So signing in on one server doesn't change which farm the player has on another.
#include "base/Dice.h"
#include "base/Format.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Options.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/Global.h"
#include "game/core/LocalServer.h"
#include "game/core/events/AppEvents.h"
#include "game/farm/Init.h"
#include "game/farm/LoadingCanvas.h"
#include "game/net/Operation.h"
#include "game/ui/StartPopups.h"
#include "platform/AppStoreClient.h"
#include "records/Errors.h"
#include "records/requests/Player.h"

namespace {

constexpr auto kAskedToSignIn = DataStoreManager::SaveOptions::kAskedToSignIn;

Global& The() { return *Global::Instance(); }
DataStoreManager& Store() { return DataStoreManager::Instance(); }

// "gen_" and 32 hexadecimal digits that nobody can guess.
std::string NewGuestId() {
    char digits[33];
    std::snprintf(digits, sizeof digits, "%016llx%016llx", static_cast<unsigned long long>(SecureSeed()),
                  static_cast<unsigned long long>(SecureSeed()));
    return std::string("gen_") + digits;
}

// Returns the guest id of this device. It is the same on all servers, as a server may change its address.
std::string DeviceGuest() {
    std::string& guest = Store().Options().DeviceGuestID;
    if (guest.empty()) {
        guest = NewGuestId();
        // A second game may be starting at the same moment. Both have to use the same id, as only one will be remembered.
        guest = Files::WriteFirst(DataStoreManager::GuestFile(), guest).value_or(guest);
        Store().OptionsSave();
    }
    return guest;
}

}  // namespace

void Init::UseStoreAccount(const std::string& name, const std::string& id) {
    The().localUser.username = name;
    The().localUser.id = id;
    The().EnterEngine = Global::LoginEngine::Store;
    DebugX::Log("<b>Try authenticate with store ID</b> [" + name + " : " + DebugX::Masked(id) + "]");
}

void Init::UseGuest() {
    auto& options = Store().Options();
    if (options.GuestID.empty()) {
        options.GuestID = std::exchange(options.GuestIDBeforeSignIn, "");
        if (options.GuestID.empty() && LocalServer::IsOpen && LocalServer::LastGuest) options.GuestID = LocalServer::LastGuest();
        if (options.GuestID.empty()) options.GuestID = DeviceGuest();
        Store().OptionsSave();
        DebugX::Log("<b>Create guest ID: " + DebugX::Masked(options.GuestID) + "</b>");
    }
    UseGuest(options.GuestID);
}

void Init::UseGuest(const std::string& id) {
    The().localUser.username = "";
    The().localUser.id = id;
    The().EnterEngine = Global::LoginEngine::GuestID;
    DebugX::Log("<b>Try authenticate with GUID</b> [" + DebugX::Masked(id) + "]");
}

// A guest's farm is lost when this device loses the game's files. So at the third start the game asks once whether the guest
// wants to sign in to the store, if there is one.
Routine Init::AdviseGuest() {
    constexpr const char* kReturns = "GuestReturns";
    constexpr int kAdvised = 2;
    auto& options = Store().Options();
    const bool concerns = !options.GuestID.empty() && options.LastStoreID.empty() && !AppStoreClient::IsSignedIn();
    if (!concerns || LocalServer::IsPlayedAt || ::Options::Current().SkipIntro) co_return;
    const int returns = std::atoi(Preferences::Get(kReturns).c_str()) + 1;
    Preferences::Set(kReturns, std::to_string(returns));
    Preferences::Flush();
    if (returns != kAdvised) co_return;
    bool answered = false;
    AppStoreClient::Catalogue(*this, [&answered](const auto&) { answered = true; });
    co_await Until([&answered] { return answered; });
    if (!AppStoreClient::IsThere()) co_return;
    std::optional<bool> yes;
    _canvas->Popup<DialogInstallGP>().Activate([&yes](bool answer) { yes = answer; });
    co_await Until([&yes] { return yes.has_value(); });
    if (*yes) options.EnterCounter = kAskedToSignIn;
}

// Saves who plays, and tries again while the disk is full. Otherwise the player would get another farm at the next start.
Routine Init::RememberWhoPlays() {
    while (!Preferences::Flush()) {
        TellError("loading.FarmErr");
        co_await Seconds(kRetryPause);
    }
}

// Signs the account in to the store. The game server accepts it only with the token that the store returns.
Routine Init::ProveAccount() {
    bool answered = false;
    AppStoreClient::SignIn(*this, {Device::Id(), The().UserID(), The().UserName()},
                           [&answered](bool, const AppStore::Profile&) { answered = true; });
    co_await Until([&answered] { return answered; });
}

// Asks the store with which account the player has signed in there.
Routine Init::AskStore() {
    auto& options = Store().Options();
    if (options.EnterCounter != kAskedToSignIn) {
        Routine advise = AdviseGuest();
        co_await std::move(advise);
    }
    struct SignIn {
        bool IsDone = false, Success = false;
        AppStore::Profile Profile;
    };
    auto signIn = std::make_shared<SignIn>();
    PauseStory(true);
    AppStoreClient::SignIn(*this, options.EnterCounter == kAskedToSignIn,
                           [signIn](bool success, const AppStore::Profile& profile) { *signIn = {true, success, profile}; });
    co_await Done(signIn);
    PauseStory(false);

    if (!signIn->Success) {
        Routine stay = KeepLastIdentity();
        co_await std::move(stay);
        co_return;
    }
    if (options.GuestID.empty()) {
        UseStoreAccount(signIn->Profile.Name, signIn->Profile.Id);
        options.LastStoreID = signIn->Profile.Id;
        options.LastStoreUsername = signIn->Profile.Name;
        Store().OptionsSave();
    } else {
        UseGuest();
        _storeName = signIn->Profile.Name;
        _storeId = signIn->Profile.Id;
    }
    EventManager::TriggerEvent(E_GPGAuthOK{});
    Report(LoadingStage::auth_login_os);
}

// The player has not signed in to the store: goes on with the account or guest of the last start.
Routine Init::KeepLastIdentity() {
    auto& options = Store().Options();
    DebugX::Log("Authentication failed");
    if (std::exchange(options.EnterCounter, 0) == kAskedToSignIn) {
        Store().OptionsSave();
        TellError("loading.SignInErr");
        co_await Seconds(kRetryPause);
    }
    // A player who has signed out of the store returns to the guest's farm that they had left for the account's.
    if (!options.GuestIDBeforeSignIn.empty() && !AppStoreClient::IsSignedIn())
        options.LastStoreID = options.LastStoreUsername = "";
    if (options.LastStoreID.empty()) {
        UseGuest();
        co_return;
    }
    UseStoreAccount(options.LastStoreUsername, options.LastStoreID);
    Routine prove = ProveAccount();
    co_await std::move(prove);
    // Without a store the account can't be proven, so the player is a guest for now. The account stays in the options and is
    // used again when the store is back.
    if (!AppStoreClient::IsThere()) UseGuest(DeviceGuest());
}

Routine Init::ChooseIdentity() {
    _target = 0;
    if (The().IsLoggedIn) co_return;  // a restart keeps the account
    The().BoatRentalBeginDialogIsShown = false;
    Store().SwitchToServer(The().AddressWithPort());
    const auto& options = Store().Options();
    const std::string known = options.GuestID + options.DeviceGuestID;
    const ::Options& asked = ::Options::Current();
    _stageBegan = Time::RealNow();
    Report(LoadingStage::activate_login_os);
    if (asked.Local && !asked.Uid.empty()) {
        UseStoreAccount(asked.Name, asked.Uid);
        Routine prove = ProveAccount();
        co_await std::move(prove);
    } else {
        Routine ask = AskStore();
        co_await std::move(ask);
    }
    if (options.GuestID + options.DeviceGuestID != known) {
        Routine remember = RememberWhoPlays();
        co_await std::move(remember);
    }
    _target = 0.25f;
    The().IsLoggedIn = true;
    EventManager::TriggerEvent(E_LoginEngineAuth{});
}

// The guest has signed in to the store: moves the guest's farm to that account.
Routine Init::MoveGuest() {
    const std::string guest = The().UserID(), name = std::exchange(_storeName, ""), id = std::exchange(_storeId, "");
    auto& options = Store().Options();
    auto become = [&] {
        UseStoreAccount(name, id);
        options.GuestID.clear();
        options.LastStoreID = id;
        options.LastStoreUsername = name;
        Store().OptionsSave();
    };
    auto change = Ask(Requests::PlayerChangeID{id});
    co_await Done(change);
    if (change->Ok) {
        Store().MoveDocument(guest, id);
        become();
    } else if (change->Error.Code == ErrorConsts::Player::ID_TAKEN) {
        std::optional<bool> theAccounts;
        _canvas->Popup<DialogAccountChoice>().Activate(name, [&theAccounts](bool yes) { theAccounts = yes; });
        co_await Until([&theAccounts] { return theAccounts.has_value(); });
        if (*theAccounts) {
            options.GuestIDBeforeSignIn = guest;
            become();
        } else {
            AppStoreClient::SignOut();
        }
    } else {
        DebugX::LogError(
            Format("Error in operation [PlayerChangeIDOperation] (user_id: {0} new_uid: {1}): code=\"{2}\" msg=\"{3}\"",
                   DebugX::Masked(guest), DebugX::Masked(id), change->Error.Code, change->Error.Msg));
    }
    options.EnterCounter = 0;
    Store().OptionsSave();
    if (The().EnterEngine != Global::LoginEngine::Store) co_return;
    Routine remember = RememberWhoPlays();
    co_await std::move(remember);
}
