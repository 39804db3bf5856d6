// The part of the start-up that needs to know who plays.
#include "base/Dice.h"
#include "base/Format.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "engine/Options.h"
#include "engine/World.h"
#include "game/core/Background.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/LocalServer.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/RemoteConfigManager.h"
#include "game/core/StaticData.h"
#include "game/core/events/AppEvents.h"
#include "game/farm/DialogStory.h"
#include "game/farm/Init.h"
#include "game/farm/LoadingCanvas.h"
#include "game/net/Operation.h"
#include "game/net/SessionAuth.h"
#include "game/seasons/Seasons.h"
#include "game/ui/StartPopups.h"
#include "platform/AppStoreClient.h"
#include "platform/CrashReporter.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/static/Static.h"

namespace {

constexpr float kRetryPause = 3;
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

}  // namespace

// ---- who plays -----------------------------------------------------------------------------------

void Init::UseStoreAccount(const std::string& name, const std::string& id) {
    The().localUser.username = name;
    The().localUser.id = id;
    The().EnterEngine = Global::LoginEngine::Store;
    DebugX::Log("<b>Try authenticate with store ID</b> [" + name + " : " + DebugX::Masked(id) + "]");
}

void Init::UseGuest() {
    auto& options = Store().Options();
    if (options.GuestID.empty()) {
        options.GuestID = std::exchange(options.LeftGuestID, "");
        if (options.GuestID.empty() && LocalServer::IsOpen && LocalServer::LastGuest) options.GuestID = LocalServer::LastGuest();
        if (options.GuestID.empty()) options.GuestID = NewGuestId();
        // Another game may be starting here just now. Of two guests only one would be remembered.
        options.GuestID = Files::WriteFirst(DataStoreManager::GuestFile(), options.GuestID).value_or(options.GuestID);
        Store().OptionsSave();
        DebugX::Log("<b>Create guest ID: " + DebugX::Masked(options.GuestID) + "</b>");
    }
    UseGuest(options.GuestID);
}

// Not as the guest of this device: the store would think that his farm shall become the account's.
void Init::UseAwayGuest() {
    auto& options = Store().Options();
    if (options.AwayGuestID.empty()) {
        options.AwayGuestID = options.LeftGuestID.empty() ? NewGuestId() : options.LeftGuestID;
        Store().OptionsSave();
    }
    UseGuest(options.AwayGuestID);
}

void Init::UseGuest(const std::string& id) {
    The().localUser.username = "";
    The().localUser.id = id;
    The().EnterEngine = Global::LoginEngine::GuestID;
    DebugX::Log("<b>Try authenticate with GUID</b> [" + DebugX::Masked(id) + "]");
}

// A guest finds his farm only as long as this device has the game's files. When he comes for the third time it is dear to him, so
// he hears once how it is safe, if there is a store to sign in at.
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

// On a full disk: whoever cannot be remembered would find another farm the next time.
Routine Init::RememberWhoPlays() {
    while (!Preferences::Flush()) {
        TellError("loading.FarmErr");
        co_await Seconds(kRetryPause);
    }
}

// The game server lets an account in only with what the store has given it.
Routine Init::ProveAccount() {
    bool answered = false;
    AppStoreClient::SignIn(*this, {Device::Id(), The().UserID(), The().UserName()},
                           [&answered](bool, const AppStore::Profile&) { answered = true; });
    co_await Until([&answered] { return answered; });
}

Routine Init::ChooseIdentity() {
    _target = 0;
    if (The().IsLoggedIn) co_return;  // a restart goes on with whom it had
    auto& options = Store().Options();
    const std::string known = options.GuestID + options.AwayGuestID;
    const ::Options& asked = ::Options::Current();
    _stageBegan = Time::RealNow();
    Report(LoadingStage::activate_login_os);
    if (asked.Local && !asked.Uid.empty()) {
        UseStoreAccount(asked.Name, asked.Uid);
        Routine prove = ProveAccount();
        co_await std::move(prove);
    } else {
        if (options.EnterCounter != kAskedToSignIn) {
            Routine advise = AdviseGuest();
            co_await std::move(advise);
        }
        struct SignIn {
            bool IsDone = false, Success = false;
            AppStore::Profile Profile;
        };
        auto signIn = std::make_shared<SignIn>();
        auto* story = World::FindComponent<DialogStory>();
        if (story) story->SetLoginProcess(true);
        AppStoreClient::SignIn(*this, options.EnterCounter == kAskedToSignIn,
                               [signIn](bool success, const AppStore::Profile& profile) { *signIn = {true, success, profile}; });
        co_await Done(signIn);
        if (story) story->SetLoginProcess(false);

        if (!signIn->Success) {
            DebugX::Log("Authentication failed");
            if (std::exchange(options.EnterCounter, 0) == kAskedToSignIn) {
                Store().OptionsSave();
                TellError("loading.SignInErr");
                co_await Seconds(kRetryPause);
            }
            // Who has signed out goes back to the farm that he left for the account's.
            if (!options.LeftGuestID.empty() && !AppStoreClient::IsSignedIn())
                options.LastStoreID = options.LastStoreUsername = "";
            if (options.LastStoreID.empty()) {
                UseGuest();
            } else {
                UseStoreAccount(options.LastStoreUsername, options.LastStoreID);
                Routine prove = ProveAccount();
                co_await std::move(prove);
                // The account is of another server when this one has no store that could prove it.
                if (!AppStoreClient::IsThere()) UseAwayGuest();
            }
        } else if (options.GuestID.empty()) {
            UseStoreAccount(signIn->Profile.Name, signIn->Profile.Id);
            options.LastStoreID = signIn->Profile.Id;
            options.LastStoreUsername = signIn->Profile.Name;
            Store().OptionsSave();
        } else {
            UseGuest();
            _storeName = signIn->Profile.Name;
            _storeId = signIn->Profile.Id;
        }
        if (signIn->Success) {
            EventManager::TriggerEvent(E_GPGAuthOK{});
            Report(LoadingStage::auth_login_os);
        }
    }
    if (options.GuestID + options.AwayGuestID != known) {
        Routine remember = RememberWhoPlays();
        co_await std::move(remember);
    }
    _target = 0.25f;
    The().IsLoggedIn = true;
    EventManager::TriggerEvent(E_LoginEngineAuth{});
}

// ---- the login ---------------------------------------------------------------------------------------

Routine Init::LogIn() {
    std::string who;
    for (_loggedIn = false; !_loggedIn;) {
        _showHints = true;
        DebugX::Log("<b>Try connect to " + The().ServerAPIURL() + "</b>");
        // An attempt that was given up may still arrive. As one of the same session it ends nothing.
        if (who != The().UserID()) The().ClearSession();
        who = The().UserID();
        _stageBegan = Time::RealNow();
        auto login = Ask(MakeSessionAuth({}));
        co_await Done(login);
        if (login->Error.Code == ErrorConsts::STILL_LOGGED_IN && The().FullData)
            login->Reply.Text = ToJson(*The().FullData), login->Ok = true;
        if (login->Ok) {
            The().FullData = nullptr;
            The().MyProfile = nullptr;
            if (!_storeId.empty()) {
                Routine move = MoveGuest();
                co_await std::move(move);
                if (The().EnterEngine == Global::LoginEngine::Store) continue;  // now as the store's account
            }
            Report(LoadingStage::auth_login_server);
            Routine load = LoadReply(login->Reply.Text);
            co_await std::move(load);
            if (_loggedIn) co_return;
        } else if (login->Error.Code == ErrorConsts::MAINTENANCE) {
            const auto* remote = RemoteConfigManager::Instance()->RemoteConfig();
            Routine tell = TellServerMessage("error.server.wip", remote ? remote->MessageTime : 0);
            co_await std::move(tell);
            co_return;
        }
        DebugX::LogWarning("Reconnecting...");
        if (login->Error.Code == ErrorConsts::OTHER_KEY)
            TellError("loading.KeyErr");
        else if (login->Error.Code == ErrorConsts::TOO_MANY_GUESTS)
            TellError("loading.Crowded");
        else
            ConnectionError();
        co_await Seconds(kRetryPause);
        if (login->Error.Code == ErrorConsts::REFUSED && The().EnterEngine == Global::LoginEngine::Store) {
            Routine prove = ProveAccount();
            co_await std::move(prove);
        }
    }
}

// The guest has signed in to the store: his farm becomes that account's.
Routine Init::MoveGuest() {
    const std::string guest = The().UserID(), name = std::exchange(_storeName, ""), id = std::exchange(_storeId, "");
    auto& options = Store().Options();
    auto become = [&] {
        UseStoreAccount(name, id);
        options.GuestID.clear();
        if (options.AwayGuestID.empty()) options.AwayGuestID = guest;
        Files::Remove(DataStoreManager::GuestFile());
        options.LastStoreID = id;
        options.LastStoreUsername = name;
        Store().OptionsSave();
    };
    auto change = Ask(Requests::PlayerChangeID{id});
    co_await Done(change);
    if (change->Ok) {
        Store().CarryOver(guest, id);
        become();
    } else if (change->Error.Code == ErrorConsts::Player::ID_TAKEN) {
        std::optional<bool> theAccounts;
        _canvas->Popup<DialogAccountChoice>().Activate(name, [&theAccounts](bool yes) { theAccounts = yes; });
        co_await Until([&theAccounts] { return theAccounts.has_value(); });
        if (*theAccounts) {
            options.LeftGuestID = guest;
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

Routine Init::LoadReply(std::string reply) {
    _target = 0.5f;
    using Net::AuthResponse::AuthResponse;
    auto parse = InBackground([reply = std::move(reply)] {
        auto data = std::make_shared<AuthResponse>();
        std::string error;
        if (!FromJson(reply, *data, &error) || !data->Player) throw std::runtime_error(error.empty() ? "no player" : error);
        return data;
    });
    {
        auto measured = The().CodeMeter.Measure("Deserialize AuthResponse to FullData object");
        co_await Done(parse);
    }
    if (!parse->Value) {
        DebugX::LogError("Error: deserialize AuthResponse (FullData): " + parse->Error);
        co_return;
    }
    The().FullData = parse->Value;
    The().MyProfile = The().FullData->Player;
    CrashReporter::SetUserId(The().MyProfile->Uid);
    The().SetupMyTime(The().FullData->Time);
    DebugX::Log("<b>Update time: " + The().LogTime() + "</b>");
    The().UpdateTotalConsums();
    The().IsAuth = true;
    _loggedIn = true;
    _configurationTold = false;
    EventManager::TriggerEvent(E_ServerAuthOK{});
    EventManager::TriggerEvent(E_FullDataLoaded{});
    if (The().MyProfile->Service.ClearPlayerData) Store().ClearOnInit();
}

// ---- the configuration ---------------------------------------------------------------------------------

Routine Init::LoadConfiguration() {
    const std::string tag = The().FullData->Cache, group = StaticData::GroupName(The().MyProfile->Group);
    bool forced = The().MyProfile->Service.ClearStaticData;
    auto use = [&](std::shared_ptr<const Net::Static::Static> configuration) {
        SeasonUtils::ReplaceMissingLooks(*configuration);
        The().Static = std::move(configuration);
        The().UpdateTotalConsums();  // what has to be stored is known only now
        DebugX::Log("<b>Static data now is available. (Cache: (" + ProjectUtils::GetCacheInfo(The().Static->Cache) + "))</b>");
    };
    auto isCurrent = [&] {
        return !forced && The().Static && The().Static->Cache == tag && The().Static->Group == The().MyProfile->Group;
    };

    if (const auto last = std::exchange(_lastConfiguration, nullptr)) {
        co_await Done(last);
        if (last->Value && !forced && last->Value->Cache == tag) use(last->Value);
    }
    if (!forced && !isCurrent() && StaticData::CacheTag(group) == tag) {
        auto measured = The().CodeMeter.Measure("Deserialize Static data object");
        auto load = InBackground([group] {
            std::string error;
            auto configuration = StaticData::LoadFromDisk(group, error);
            if (!configuration) throw std::runtime_error(error);
            return configuration;
        });
        co_await Done(load);
        if (load->Value)
            use(load->Value);
        else
            DebugX::LogWarning("Static data on disk: " + load->Error);
    }
    Report(LoadingStage::get_user_data);

    while (!isCurrent()) {
        const std::string address = StaticData::Address(group);
        DebugX::Log("Loading new 'static data' from server ( " + address + " )");
        HttpRequest request{.Url = address, .IdleTimeout = 30};
        const bool mayStay = !forced && The().Static && !The().Static->Cache.empty();
        if (mayStay) request.Headers.emplace_back("If-None-Match", The().Static->Cache);
        auto call = Http::Send(*this, std::move(request));
        co_await Until([&] {
            _target = 0.5f + 0.25f * call->Progress;
            return call->IsDone;
        });
        if (mayStay && call->Answer.Status == 304) break;  // what we hold is what the server means
        std::string error = call->Answer.Ok() ? "HTTP status " + std::to_string(call->Answer.Status) : call->Answer.Error;
        if (call->Answer.Status == 200) {
            auto load = InBackground([document = std::move(call->Answer.Body), group, tag] {
                std::string error;
                auto configuration = StaticData::Read(document, error);
                if (!configuration) throw std::runtime_error(error);
                StaticData::SaveToDisk(group, document, tag);
                return configuration;
            });
            co_await Done(load);
            if (load->Value) {
                use(load->Value);
                break;
            }
            error = load->Error;
        }
        DebugX::LogError("Error in loading and deserialize static data (" + error + ")");
        ConnectionError();
        co_await Seconds(kRetryPause);
        _showHints = true;
    }
    if (!std::exchange(_configurationTold, true)) EventManager::TriggerEvent(E_StaticDataLoaded{});
}
