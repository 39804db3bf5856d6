#include "game/adverts/AdvertisingManager.h"

#include <algorithm>

#include "base/Json.h"
#include "engine/Routine.h"
#include "game/adverts/InterstitialsManager.h"
#include "game/core/ErrorWindows.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/GoTo.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectData.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Stage.h"
#include "game/core/events/AppEvents.h"
#include "game/services/AnalyticsManager.h"
#include "platform/ConsentService.h"
#include "records/Player.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/Buffs.h"

using Campaign = AdvertisingManager::AttributionNetworkCampaign;

// ---- start -------------------------------------------------------------------------------------------

void AdvertisingManager::Init() {
    DebugX::Log("[AdvertisingManager] Call Init");
    auto& remote = *RemoteConfigManager::Instance();
    ReadCampaigns(remote.RemoteConfig());
    remote.OnRemoteSettingsFetch.Forget(*this);
    remote.OnRemoteSettingsFetch.Listen(*this, [this](bool success, const RemoteConfigManager::RemoteSettings* settings) {
        ReadCampaigns(success ? settings : nullptr);
    });
    if (_inited) return;
    EventManager::AddListener<E_FullDataLoaded, &AdvertisingManager::DataLoaded>(this);
    EventManager::AddListener<E_StaticDataLoaded, &AdvertisingManager::DataLoaded>(this);
    DataLoaded();
}

void AdvertisingManager::DataLoaded() {
    const Global& global = *Global::Instance();
    if (_inited || !global.IsAuth || !global.MyProfile || !global.Static) return;
    _canRequestAd = ConsentService::CanRequestAds();
    _inited = true;
    if (!_canRequestAd) return DebugX::LogWarning("[AdvertisingManager] Adverts may not be requested");
    constexpr std::int64_t kUsually = 5;  // the number of adverts that are kept loaded
    const auto preload = [](const std::string& unit, std::string_view amount) {
        const std::int64_t count = ProjectUtils::GetConstLong(amount);
        Adverts::Preload(unit, count > 0 ? count : kUsually);
    };
    preload(ProjectData::Instance().RewardedUnitID(), "RewardAdBufferSize");
    preload(ProjectData::Instance().InterstitialUnitID(), "InterstitialAdBufferSize");
}

// ---- adverts that pay the player ------------------------------------------------------------------------

bool AdvertisingManager::IsRewardedReady() const {
    return BuffUtils::ExistPlayerAdsBuff(MyFarm()) ||
           (_inited && _canRequestAd && Adverts::IsReady(ProjectData::Instance().RewardedUnitID()));
}

bool AdvertisingManager::CanShowAdv() {
    const Farm farm = MyFarm();
    const auto* manager = Instance();
    return manager && farm.player.Level >= ProjectUtils::GetConstInt(farm, "advMinLevel") &&
           ProjectUtils::GetPlayerCustomLong(farm.player, Custom::AdvCounter) < ProjectUtils::GetConstInt(farm, "advCount") &&
           manager->IsRewardedReady();
}

void AdvertisingManager::TryShowRewardedIfReady(Callback<bool> started, Callback<bool> ended, float delay) {
    ShowRewarded(std::move(started), [ended](Adverts::End end) { ended(end == Adverts::End::Watched); }, delay);
}

void AdvertisingManager::ShowRewarded(Callback<bool> started, Callback<Adverts::End> ended, float delay) {
    const auto earned = [started, ended] {
        started(true);
        ended(Adverts::End::Watched);
    };
    const Farm farm = MyFarm();
    if (BuffUtils::ExistPlayerAdsBuff(farm)) return earned();

    const auto chosen = std::make_shared<int>();
    _chosen = chosen;
    const auto show = [this, started, ended, delay, chosen] {
        auto afterDelay = [](AdvertisingManager& manager, Callback<bool> started, Callback<Adverts::End> ended,
                             float delay) -> Routine {
            if (manager.IsRewardedReady()) started(true);
            co_await Seconds(delay);
            if (!manager.TryShow(ProjectData::Instance().RewardedUnitID(), ended)) ended(Adverts::End::Failed);
        };
        const auto over = [ended, chosen](Adverts::End end) {
            InterstitialsManager::Instance()->Reset();
            if (end == Adverts::End::Failed) TellNotReady();
            ended(end);
        };
        StartRoutine(*this, afterDelay(*this, started, over, delay));
    };
    const std::int64_t watched = ProjectUtils::GetPlayerCustomLong(farm.player, Custom::AdvCounter);
    const std::int64_t between = ProjectUtils::GetConstLong(farm, "noadsOfferAdsCountToShow");
    const bool offers = watched <= 0 || between <= 0 || watched % (between + 1) == 0;
    if (!offers || !ProjectUtils::GetConstBool("noadsOfferEnable") || !GoTo::NoAdverts) return show();
    GoTo::NoAdverts([earned, show](bool bought) { bought ? earned() : show(); });
}

void AdvertisingManager::TellNotReady() {
    if (ErrorWindows::Error) ErrorWindows::Error([] { return LocalizeManager::Get("adv.RewardedNotReady"); });
}

bool AdvertisingManager::TryShow(const std::string& unit, Callback<Adverts::End> ended) {
    const auto paid = [unit](const Adverts::Payment& payment) {
        if (auto* analytics = AnalyticsManager::Instance())
            analytics->Revenue_Advert(payment.Source, unit, payment.Micros, payment.Currency);
    };
    const auto end = [ended = std::move(ended)](Adverts::End end) {
        constexpr float kReturns = 4;  // seconds in which nothing opens by itself: the player wants to go on after the advert
        Stage::Hold(kReturns);
        Guarded("the end of an advert", [&] { ended(end); });
    };
    return Adverts::TryShow(*this, unit, {paid, end});
}

// ---- adverts that interrupt -----------------------------------------------------------------------------

bool AdvertisingManager::IsInterstitialReady() const {
    return _inited && _canRequestAd && _chosen.expired() && !BuffUtils::ExistPlayerAdsBuff(MyFarm()) &&
           Adverts::IsReady(ProjectData::Instance().InterstitialUnitID()) && (IsInNetworkCampaign() || IsInCountry());
}

bool AdvertisingManager::ShowInterstitialIfReady(Callback<bool> ended) {
    const auto shown = [ended](Adverts::End end) { ended(end != Adverts::End::Failed); };
    return IsInterstitialReady() && TryShow(ProjectData::Instance().InterstitialUnitID(), shown);
}

void AdvertisingManager::ReadCampaigns(const RemoteConfigManager::RemoteSettings* settings) {
    if (!settings || settings->AttributionNetworkCampaigns.find_first_not_of(" {}\n") == std::string::npos) return;
    std::vector<Campaign> campaigns;
    std::string error;
    if (FromJson(settings->AttributionNetworkCampaigns, campaigns, &error))
        _remoteCampaigns = std::move(campaigns);
    else
        DebugX::LogWarning("[AdvertisingManager] Campaigns: " + error);
}

bool AdvertisingManager::IsInNetworkCampaign() const {
    const std::string network = ProjectData::Instance().CampaignNetwork();
    const std::vector<Campaign> known = {{"Applovin", "Plowmere_Android_AdROAS1"},
                                         {network, "PW_Android_AdROAS_D0"},
                                         {network, "Plowmere_Android_Creative_Testing"},
                                         {network, "Plowmere_Android_AdROAS"},
                                         {"Tapjoy", "WW-Android-PPE-40 -- WW-Android-PPE-40"},
                                         {"Fyber", "WW_PW_Android_PPE_1505"}};
    const auto* analytics = AnalyticsManager::Instance();
    const auto& campaigns = _remoteCampaigns.empty() ? known : _remoteCampaigns;
    return analytics && std::any_of(campaigns.begin(), campaigns.end(), [&](const Campaign& one) {
               return one.Network == analytics->AttributionNetwork() && one.Campaign == analytics->AttributionCampaign();
           });
}

bool AdvertisingManager::IsInCountry() const {
    const Farm farm = MyFarm();
    const std::string& mine = farm.player.Country;
    const auto& countries = farm.config.AdvertisingDatas;
    return ProjectUtils::GetConstBool("enableCheckIntCoutry") && !mine.empty() &&
           std::any_of(countries.begin(), countries.end(), [&](const auto& row) { return row.Country == mine; });
}
