// The part of the start-up that asks the server for the farm and its configuration.
#include "engine/Http.h"
#include "game/core/Background.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/Global.h"
#include "game/core/ProjectUtils.h"
#include "game/core/RemoteConfigManager.h"
#include "game/core/StaticData.h"
#include "game/core/events/AppEvents.h"
#include "game/farm/Init.h"
#include "game/net/Operation.h"
#include "game/net/SessionAuth.h"
#include "game/seasons/Seasons.h"
#include "platform/CrashReporter.h"
#include "records/Bounds.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/static/Static.h"
#include "rules/Weather.h"

namespace {

Global& The() { return *Global::Instance(); }
DataStoreManager& Store() { return DataStoreManager::Instance(); }

}  // namespace

// ---- the login ---------------------------------------------------------------------------------------

Routine Init::LogIn() {
    std::string who;
    for (_loggedIn = false; !_loggedIn;) {
        _showHints = true;
        DebugX::Log("<b>Try connect to " + The().ServerAPIURL() + "</b>");
        // An earlier attempt may still reach the server. With the same session id it doesn't end the session of this one.
        if (who != The().UserID()) The().ClearSession();
        who = The().UserID();
        _stageBegan = Time::RealNow();
        auto login = Ask(MakeSessionAuth({}));
        co_await Done(login);
        if (login->Error.Code == ErrorConsts::STILL_LOGGED_IN && The().FullData) {
            The().FullData->Time = The().MyTime();
            login->Reply.Text = ToJson(*The().FullData), login->Ok = true;
        }
        if (login->Ok) {
            The().FullData = nullptr;
            The().MyProfile = nullptr;
            if (!_storeId.empty()) {
                Routine move = MoveGuest();
                co_await std::move(move);
                if (The().EnterEngine == Global::LoginEngine::Store) continue;  // log in again, now with the store's account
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

Routine Init::LoadReply(std::string reply) {
    _target = 0.5f;
    using Net::AuthResponse::AuthResponse;
    auto parse = InBackground([reply = std::move(reply)] {
        auto data = std::make_shared<AuthResponse>();
        std::string error;
        if (!FromJson(reply, *data, &error) || !data->Player) throw std::runtime_error(error.empty() ? "no player" : error);
        Bounds::Keep(*data);
        WeatherUtils::Announce(data->Player->Vegetables->Weather, data->Time);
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
    Store().SwitchToFarm(The().MyProfile->Uid + " " + std::to_string(The().MyProfile->Service.InstallTime));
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
        The().UpdateTotalConsums();  // only the configuration says which goods need storage
        DebugX::Log("<b>Static data now is available. (Cache: (" + ProjectUtils::GetCacheInfo(The().Static->Cache) + "))</b>");
    };
    auto isOfGroup = [&] { return The().Static && The().Static->Group == group; };
    auto isCurrent = [&] { return !forced && !tag.empty() && isOfGroup() && The().Static->Cache == tag; };

    if (const auto last = std::exchange(_lastConfiguration, nullptr)) {
        co_await Done(last);
        if (last->Value && !forced && last->Value->Group == group && last->Value->Cache == tag) use(last->Value);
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
        const bool mayStay = !forced && isOfGroup() && !The().Static->Cache.empty();
        if (mayStay) request.Headers.emplace_back("If-None-Match", The().Static->Cache);
        auto call = Http::Send(*this, std::move(request));
        co_await Until([&] {
            _target = 0.5f + 0.25f * call->Progress;
            return call->IsDone;
        });
        if (mayStay && call->Answer.Status == 304) break;  // the game has the right configuration already
        std::string error = call->Answer.Ok() ? "HTTP status " + std::to_string(call->Answer.Status) : call->Answer.Error;
        if (call->Answer.Status == 200) {
            auto load = InBackground([document = std::move(call->Answer.Body), group, tag] {
                std::string error;
                auto configuration = StaticData::Read(document, group, error);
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
