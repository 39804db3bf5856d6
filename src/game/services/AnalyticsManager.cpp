#include "game/services/AnalyticsManager.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "base/Format.h"
#include "engine/App.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectData.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/AppEvents.h"
#include "game/core/events/ProductionEvents.h"
#include "game/core/events/ProgressEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/Act.h"
#include "platform/Attribution.h"
#include "platform/ConsentService.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Days.h"

template class Singleton<AnalyticsManager>;

namespace {

constexpr std::int64_t kSessionPause = 5 * 60;

std::string YesNo(bool yes) { return yes ? "1" : "0"; }

// Analytics must not get a guest's user id, as it lets anybody log in as this guest. The public id identifies the player, too.
std::string CustomerId() {
    const Global& global = *Global::Instance();
    return global.EnterEngine == Global::LoginEngine::Store ? global.UserID() : MyFarm().player.Uid;
}

std::int64_t UtcNow() { return std::int64_t(UtcSeconds()); }

}  // namespace

// ---- start and consent

void AnalyticsManager::AwakeSingleton() {
    App::Focused.Listen(*this, [this](bool focused) { focused ? StartSession() : StampSession(); });
    App::Paused.Listen(*this, [this](bool paused) { paused ? StampSession() : StartSession(); });
    App::Quitting.Listen(*this, [this] {
        StampSession();
        if (_eventsInited) EventAnalytics::CloseSession();
    });
    OnSessionStart.Listen(*this, [this](std::int64_t number) {
        DebugX::Log("<b>Session #" + std::to_string(number) + " started</b>");
        UpdateRequired();
        UpdateCustomDimensions();
    });
    OnSessionClose.Listen(*this,
                          [](std::int64_t number) { DebugX::Log("<b>Session #" + std::to_string(number) + " closed</b>"); });
}

void AnalyticsManager::Init(bool needsConsent) {
    AddListeners();
    if (std::exchange(_inited, true)) return;
    const DMAResult may = needsConsent ? GetDMAParametersFromConsent(ConsentService::Preference("IABTCF_AddtlConsent"),
                                                                     ConsentService::Preference("IABTCF_PurposeConsents"))
                                       : DMAResult{true, true, true};
    DebugX::Log(Format("Consent: needed {0}, adverts {1}, user data {2}, attribution {3}", needsConsent, may.adPersonalization,
                       may.adUserData, may.attributionConsent));
    Attribution::RequestAdvertisingId();
    Attribution::ShareData("google_dma", {{"eea", YesNo(needsConsent)},
                                          {"ad_personalization", YesNo(may.adPersonalization)},
                                          {"ad_user_data", YesNo(may.adUserData)}});
    Attribution::Start(ProjectData::Instance().AttributionToken());
    if (may.attributionConsent) Attribution::RequestDeviceId();
    _attributionInited = true;
}

// `purposes` has one character for each purpose, the first for purpose 1. A missing one counts neither as refused nor as
// granted.
AnalyticsManager::DMAResult AnalyticsManager::GetDMAParametersFromConsent(std::string_view providers, std::string_view purposes) {
    constexpr std::string_view kProvider = "2822";
    bool consented = false;
    providers = providers.substr(0, providers.find("dv"));
    while (!consented && !providers.empty()) {
        const std::size_t end = std::min(providers.find_first_of(".~"), providers.size());
        consented = providers.substr(0, end) == kProvider;
        providers.remove_prefix(std::min(end + 1, providers.size()));
    }
    if (!consented || purposes.starts_with('0')) return {};
    const auto granted = [&](std::size_t purpose) { return purposes.size() >= purpose && purposes[purpose - 1] != '0'; };
    return {.adPersonalization = granted(2) && granted(4), .adUserData = granted(3), .attributionConsent = true};
}

void AnalyticsManager::AddListeners() {
    EventManager::AddListener<E_ServerAuthOK, &AnalyticsManager::ServerAuthOK>(this);
    EventManager::AddListener<&AnalyticsManager::ChangeLevel>(this);
    EventManager::AddListener<&AnalyticsManager::Watch>(this);
    EventManager::AddListener<&AnalyticsManager::OnBuff>(this);
    EventManager::AddListener<E_StaticDataLoaded, &AnalyticsManager::StaticLoaded>(this);
    EventManager::AddListener<E_SeasonRewardGet, &AnalyticsManager::UpdateCustomDimension10>(this);
}

void AnalyticsManager::ServerAuthOK() {
    Guarded("ServerAuthOK. Error in analytics setup", [&] { StartSession(); });
    _eventsInited = true;
}

void AnalyticsManager::StaticLoaded() {
    Guarded("StaticLoaded. Error in analytics setup", [&] {
        const Farm farm = MyFarm();
        AttributionReady();
        Attribution::SetGlobalParameter("cbp_profile_id", CustomerId());
        Attribution::SetGlobalParameter("cbp_developer_status", farm.player.IsDeveloper ? "true" : "false");
        if (!farm.player.Group.empty()) Attribution::SetGlobalParameter("cbp_cfg_group", farm.player.Group);
        Attribution::SetGlobalParameter("cbp_cfg_name", ProjectUtils::GetConstString("cbp_cfg_name"));
    });
    Guarded("StaticLoaded. Error in analytics setup", [&] { UpdateRequired(); });
    UpdateCustomDimensions();
}

void AnalyticsManager::ChangeLevel(const E_ChangeLevel&) {
    UpdateRequired();
    UpdateCustomDimensions();
}

void AnalyticsManager::Forget() {
    _inited = _eventsInited = _attributionInited = false;
    Guarded("[GDPR] The attribution service", [] { Attribution::Forget(); });
    Guarded("[GDPR] The event analytics", [] { EventAnalytics::OptOut(); });
}

void AnalyticsManager::LogVersions() {
    DebugX::Log("Attribution " + Attribution::Version() + ", event analytics " + EventAnalytics::Version());
}

// Asks for the source only until it is known, as it never changes.
void AnalyticsManager::InitAttributionNetworkAndCampaign() {
    if (!_attributionInited || !_attributionNetwork.empty()) return;
    Attribution::RequestSource(*this, [this](const Attribution::Source* source) {
        if (!_attributionNetwork.empty()) return;
        const auto known = [](const std::string& text) { return text.empty() ? "none" : text; };
        _attributionNetwork = source ? known(source->Network) : "unknown";
        _attributionCampaign = source ? known(source->Campaign) : "unknown";
    });
}

// ---- sessions: leaving the game for less than five minutes does not end one

void AnalyticsManager::StampSession() {
    const Global* global = Global::Existing();
    auto* data = global && global->IsLoggedIn && global->IsAuth ? DataStoreManager::Instance().Data() : nullptr;
    if (!data) return;
    data->SessionCloseTime = UtcNow();
    DataStoreManager::Instance().DataSave(true);
}

void AnalyticsManager::StartSession() {
    const Global* global = Global::Existing();
    auto* data = global && global->IsLoggedIn && global->IsAuth ? DataStoreManager::Instance().Data() : nullptr;
    if (!data) return;
    if (data->SessionCloseTime >= 0) {
        // The difference may be negative, as the device's clock may have been ahead.
        if (std::abs(UtcNow() - data->SessionCloseTime) < kSessionPause) return;
        OnSessionClose(data->SessionNumber);
        ++data->SessionNumber;
    }
    data->SessionCloseTime = UtcNow();
    DataStoreManager::Instance().DataSave(true);
    OnSessionStart(data->SessionNumber);
}

// ---- what accompanies every event

void AnalyticsManager::UpdateRequired() {
    const Farm farm = MyFarm();
    const auto* data = DataStoreManager::Instance().Data();
    const std::int64_t day = farm.now / kDay - farm.player.Service.InstallTime / kDay;
    _requiredAttributes = {{"Customer ID", CustomerId()},
                           {"Level", std::to_string(farm.player.Level)},
                           {"Session number", std::to_string(data ? data->SessionNumber : 0)},
                           {"Config group", farm.player.Group},
                           {"Day", std::to_string(day)},
                           {"Config name", Session::Config() ? ProjectUtils::GetConstString("cbp_cfg_name") : ""}};
}

void AnalyticsManager::UpdateCustomDimensions() {
    constexpr const char* kEngines[] = {"Google Play", "Facebook", "Guest"};
    const Farm farm = MyFarm();
    const auto* data = DataStoreManager::Instance().Data();
    EventAnalytics::SetDimension(0, YesNo(farm.player.IsDeveloper));
    EventAnalytics::SetDimension(1, YesNo(data && data->Payable));
    EventAnalytics::SetDimension(2, std::to_string(ProjectUtils::GetSessionGroup(data ? data->SessionNumber : 0)));
    EventAnalytics::SetDimension(3, std::to_string(farm.player.Level));
    EventAnalytics::SetDimension(4, kEngines[int(Global::Instance()->EnterEngine)]);
    InitAttributionNetworkAndCampaign();
    EventAnalytics::SetDimension(5, _attributionNetwork);
    EventAnalytics::SetDimension(6, _attributionCampaign);
    if (!farm.player.Group.empty()) EventAnalytics::SetDimension(7, farm.player.Group);
    if (Session::Config())
        if (const std::string name = ProjectUtils::GetConstString("cbp_cfg_name"); !name.empty())
            EventAnalytics::SetDimension(8, name);
    if (farm.player.Season) EventAnalytics::SetDimension(9, YesNo(farm.player.Season->SeasonPass));
    UpdateCustomDimension10();
}

void AnalyticsManager::UpdateCustomDimension10() {
    std::int64_t level = 0;
    if (const auto season = MyFarm().player.Season)
        for (const auto& stage : season->Stages)
            if (stage.Rewarded || (season->SeasonPass && stage.Xrewarded)) level = std::max(level, stage.Level);
    EventAnalytics::SetDimension(10, std::to_string(level));
}

bool AnalyticsManager::IsReady(std::string_view method) const {
    if (!_eventsInited) DebugX::LogWarning(std::string(method) + ": the analytics service is not initialised yet");
    return _eventsInited;
}

void AnalyticsManager::Send(std::string_view event, EventAnalytics::Attributes attributes) {
    attributes.insert(attributes.end(), _requiredAttributes.begin(), _requiredAttributes.end());
    EventAnalytics::TagEvent(event, attributes);
}

void AnalyticsManager::Tag(std::string_view method, std::string_view event,
                           const std::function<void(EventAnalytics::Attributes&)>& fill) {
    AnalyticsManager* self = Instance();
    if (!self || !self->IsReady(method)) return;
    Guarded(std::string(method) + ". Error in send analytics events", [&] {
        EventAnalytics::Attributes attributes;
        fill(attributes);
        self->Send(event, std::move(attributes));
    });
}

bool AnalyticsManager::AttributionReady() {
    if (!Instance()) return false;
    if (!Instance()->_attributionInited) return DebugX::LogWarning("The attribution service must be started first"), false;
    Attribution::SetGlobalParameter("cbp_level", std::to_string(MyFarm().player.Level));
    return true;
}

void AnalyticsManager::Track(std::string_view name, Attribution::Event event) {
    event.Name = name;
    event.Token = ProjectData::Instance().AttributionEvent(name);
    Attribution::Track(event);
}
