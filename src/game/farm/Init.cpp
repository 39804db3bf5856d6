#include "game/farm/Init.h"

#include <algorithm>

#include "base/EnumerableEx.h"
#include "base/Fault.h"
#include "base/Format.h"
#include "base/StringUtils.h"
#include "engine/App.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "engine/Input.h"
#include "engine/Options.h"
#include "engine/World.h"
#include "game/adverts/AdvertisingManager.h"
#include "game/adverts/ConsentFlow.h"
#include "game/core/Background.h"
#include "game/core/DataStoreManager.h"
#include "game/core/DeveloperOverlays.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/Global.h"
#include "game/core/LocalServer.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectData.h"
#include "game/core/RemoteConfigManager.h"
#include "game/core/StaticData.h"
#include "game/core/SupportManager.h"
#include "game/core/events/AppEvents.h"
#include "game/farm/DialogStory.h"
#include "game/farm/LoadingCanvas.h"
#include "game/farm/LogoPreview.h"
#include "game/net/Heartbeat.h"
#include "game/net/PlayerUtils.h"
#include "game/net/ServerEventManager.h"
#include "game/services/AnalyticsManager.h"
#include "game/services/NotificationsManager.h"
#include "game/shop/MultiStoreManager.h"
#include "game/ui/StartPopups.h"
#include "platform/AppStoreClient.h"

namespace {

constexpr float kConnectionPause = 2;
constexpr int kFrameRate = 50;
constexpr double kEnterAt = 0.98;  // how full the bar has to be before the farm opens

Global& The() { return *Global::Instance(); }

}  // namespace

// ---- the screen ----------------------------------------------------------------------------------

void Init::Awake() {
    SupportManager::Instance()->Init();
    Heartbeat::BeginSession();
    The().Starttimer = _stageBegan = Time::RealNow();
    NotificationsManager::Instance()->Init();
    for (const auto& row : InternalLocalization::Data())
        if (row.Key.starts_with("loading.load")) _hints.push_back(row.Key);
    _hints = EnumerableEx::Shuffle(std::move(_hints));
    _messageTimer.Add<&Init::ShowHint>(this);
}

void Init::OnDestroy() { App::SetFrameRate(kFrameRate); }

void Init::Start() {
    // With more frames a second the start is faster, as most steps only wait for the next frame.
    if (Options::Current().SkipIntro) App::SetFrameRate(kFrameRate * 5);
    if (!The().Static) _lastConfiguration = InBackground(StaticData::LoadLast);
    DeveloperOverlay::InitAll();
    _canvas = World::FindComponent<LoadingCanvas>();
    Assert(_canvas, "the loading scene has a loading screen");
    StartRoutine(*this, Run());
}

void Init::Update() {
    _messageTimer.Tick();
    // The bar moves smoothly to its target, faster after a touch. But it goes back at once.
    _hurried = _hurried || Input::MouseDown() || LogoPreview::WasTouched;
    const float before = _progress;
    if (_target < _progress || Options::Current().SkipIntro)
        _progress = _target;
    else
        _progress += (_target - _progress) * (_hurried ? 0.3f : 0.05f);
    if (_progress != before) _canvas->SetProgress(_progress);

    if (!_ready || !_farm || _farm->AllowActivation || _progress < kEnterAt) return;
    The().IsLoadingFinish = true;
    if (DataStoreManager::Instance().Options().IsStoryShowed || The().IsStoryFinish) _farm->AllowActivation = true;
}

void Init::ShowHint() {
    if (!_showHints || _hints.empty()) return;
    if (_nextHint >= _hints.size()) _hints = EnumerableEx::Shuffle(std::move(_hints)), _nextHint = 0;
    _canvas->SetText(LocalizeManager::Get(_hints[_nextHint++]));
}

void Init::TellError(const char* key) {
    _showHints = false;
    _canvas->SetText(LocalizeManager::Get(key), LoadingCanvas::Tone::Error);
}

// The server inside the game needs no internet. It fails when it can't write its files.
void Init::ConnectionError() { TellError(LocalServer::IsPlayedAt ? "loading.FarmErr" : "loading.NetConErr"); }

void Init::PauseStory(bool on) {
    if (auto* story = World::FindComponent<DialogStory>()) story->SetPaused(on);
}

void Init::Report(LoadingStage stage) {
    AnalyticsManager::Instance()->Events_Loading(stage, Time::RealNow() - _stageBegan);
    _stageBegan = Time::RealNow();
}

// ---- the steps ---------------------------------------------------------------------------------------

Routine Init::Run() {
    using Step = Routine (Init::*)();
    constexpr Step kSteps[] = {&Init::AskConsent,     &Init::FetchSettings, &Init::Connect,           &Init::LoadAssets,
                               &Init::ChooseIdentity, &Init::LogIn,         &Init::LoadConfiguration, &Init::EnterFarm};
    do {
        _again = false;
        for (Step step : kSteps) {
            Routine next = (this->*step)();
            co_await std::move(next);
            if (_again) break;
        }
    } while (_again);
}

Routine Init::AskConsent() {
    ServerEventManager::Instance().Init();
    const double asked = Time::RealNow();
    auto consent = ConsentFlow::Run();
    co_await Done(consent);
    _stageBegan += Time::RealNow() - asked;  // the time for reading it doesn't count as loading time
    AdvertisingManager::Instance()->Init();
    AnalyticsManager::Instance()->Init(ConsentFlow::EEA);
    Report(LoadingStage::init_global);
}

Routine Init::FetchSettings() {
    _target = 0;
    LocalizeManager::Instance().Init();
    _showHints = DataStoreManager::Instance().Options().IsStoryShowed;
    ShowHint();
    _messageTimer.Start();
    The().LogInpPlatform();

    struct Fetch {
        bool IsDone = false, Success = false;
    };
    auto fetch = std::make_shared<Fetch>();
    auto& remote = *RemoteConfigManager::Instance();
    remote.OnRemoteSettingsFetch.Forget(*this);
    remote.OnRemoteSettingsFetch.Listen(
        *this, [fetch](bool success, const RemoteConfigManager::RemoteSettings*) { *fetch = {true, success}; });
    remote.Init();
    co_await Done(fetch);
    remote.OnRemoteSettingsFetch.Forget(*this);
    _canvas->ShowProgress(true);
    if (!fetch->Success) {
        DebugX::Log("Check can game: fetch config error but you can play now!");
        co_return;
    }

    const auto settings = *remote.RemoteConfig();
    The().Protocol = settings.UseHTTP ? "http" : "https";
    DebugX::Log(Format(
        "Remote config: message({0}), messageTime({1}), minVersion({2}), showBlockMessage({3}), useHTTP({4}), serverURL({5})",
        settings.Message, settings.MessageTime, settings.MinVersion, settings.ShowBlockMessage, settings.UseHTTP,
        settings.ServerURL));
    const std::int64_t build = ProjectData::Instance().BuildNumber();
    DebugX::Log("Factory.Instance.AppData.number: " + std::to_string(build));
    if (settings.ShowBlockMessage && !settings.Message.empty() && LocalizeManager::Has(settings.Message)) {
        DebugX::Log("Init:CheckCanGame error: " + settings.Message);
        Routine tell = TellServerMessage(settings.Message, settings.MessageTime);
        co_await std::move(tell);
    } else if (build < settings.MinVersion) {
        PauseStory(true);
        _canvas->Popup<DialogNeedUpdate>().Activate([] { App::Quit(); });
        co_await Until([] { return false; });
    } else {
        DebugX::Log("Init:CheckCanGame: you can play now!");
    }
}

Routine Init::TellServerMessage(std::string key, std::int64_t seconds) {
    bool read = false;
    PauseStory(true);
    _canvas->Popup<DialogServerMessage>().Activate(key, seconds, [&read] { read = true; });
    co_await Until([&read] { return read; });
    PauseStory(false);
    _stageBegan = Time::RealNow();
    _again = true;
}

Routine Init::Connect() {
    for (;;) {
        // The server inside the game may still be starting.
        if (const auto starting = LocalServer::Starting) {
            co_await Done(starting);
            LocalServer::Starting = nullptr;
            LocalServer::IsOpen = starting->Error.empty();
            ProjectData::Instance().SetSKey(starting->Value);
            if (!LocalServer::IsOpen && starting->Error != _serverError)
                DebugX::LogError("The server inside the game cannot start: " + starting->Error);
            _serverError = starting->Error;
        }
        if (LocalServer::IsPlayedAt && !LocalServer::IsOpen) {
            ConnectionError();
            co_await Seconds(kConnectionPause);
            LocalServer::Begin(Files::Data("server"));
            continue;
        }
        const std::string address = The().ServerAPIURL();
        DebugX::Log("CheckAPIConnection try connect to: '" + address + "'");
        auto call = Http::Send(*this, {.Url = address, .Headers = {{"Content-Type", "text/plain"}}, .Timeout = 30});
        co_await Done(call);
        if (call->Answer.Status == 200) {
            Objects::Factory::Instance().Offered = call->Answer.Headers["x-content"];
            break;
        }
        DebugX::LogWarning(
            Format("CheckServer: <b>false</b> [Status code: {0}] [Message: {1}]", call->Answer.Status, call->Answer.Error));
        ConnectionError();
        co_await Seconds(kConnectionPause);
    }
    const std::string standIns = The().ServerProtocol() + "://" + The().AddressWithPort();
    AppStoreClient::SetAddress(standIns + "/store");
    auto& settings = ProjectData::Instance();
    if (settings.CurrencyService().empty()) settings.SetCurrencyService(standIns);

    _canvas->SetText(LocalizeManager::Get("loading.checkUpdates"));
    _updateChecked = false;
    EventManager::AddListener<E_AppUpdateResponse, &Init::OnUpdateChecked>(this);
    EventManager::TriggerEvent(E_AppUpdateCheck{});
    co_await Until([this] { return _updateChecked; });
}

Routine Init::LoadAssets() {
    using Objects::Factory;
    auto& analytics = *AnalyticsManager::Instance();
    analytics.Events_AssetsUpload(true, 0);
    Factory::AssetCatalogResult result;
    Routine load = Factory::Instance().LoadAssetCatalog(
        [this](const Factory::AssetCatalogProgress& progress) {
            _target = progress.Size > 0 ? float(double(progress.Downloaded) / double(progress.Size)) : 0;
            if (progress.Downloaded <= 0) return;
            _showHints = false;
            _canvas->SetText(Format("{0} ({1} / {2})", LocalizeManager::Get("loading.DlRes"),
                                    Utils::ParseBytes(progress.Downloaded), Utils::ParseBytes(progress.Size)));
        },
        [&result](const Factory::AssetCatalogResult& end) { result = end; });
    co_await std::move(load);
    if (!result.ErrorMsg.empty()) DebugX::LogWarning(result.ErrorMsg);
    if (result.Error) {
        TellError("loading.DlResErr");
        co_await Seconds(1);
        _again = true;
        co_return;
    }
    analytics.Events_AssetsUpload(false, result.DownloadTime);
    if (result.Lacks) {
        TellError(result.Lacks);
        co_await Seconds(3);
    }
    _showHints = true;
    ShowHint();
}

Routine Init::EnterFarm() {
    Report(LoadingStage::upload_update_info);
    The().SWatchTimer = Time::RealNow();
    MultiStoreManager::Instance()->Init();
    _target = 0.75f;
    _farm = Scenes::LoadInBackground("Main", false);
    _ready = true;
    co_await Until([this] {
        _target = 0.75f + 0.25f * std::min(1.f, _farm->Progress / 0.9f);
        return _farm->Progress >= 0.9f;
    });
    AnalyticsManager::Instance()->LogVersions();
    PlayerUtils::CacheCleared();
}
