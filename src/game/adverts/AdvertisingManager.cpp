#include "game/adverts/AdvertisingManager.h"

#include "engine/Routine.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/ProjectData.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/AppEvents.h"
#include "platform/Adverts.h"
#include "platform/ConsentService.h"
#include "records/Player.h"
#include "rules/Buffs.h"

void AdvertisingManager::Init() {
    DebugX::Log("[AdvertisingManager] Call Init");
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
    if (!_canRequestAd) DebugX::LogWarning("[AdvertisingManager] Adverts may not be requested");
}

bool AdvertisingManager::IsRewardedReady() const {
    return BuffUtils::ExistPlayerAdsBuff(MyFarm()) || (_inited && _canRequestAd && !_showing);
}

bool AdvertisingManager::CanShowAdv() {
    const Farm farm = MyFarm();
    const auto* manager = Instance();
    return manager && farm.player.Level >= ProjectUtils::GetConstInt(farm, "advMinLevel") &&
           ProjectUtils::GetPlayerCustomLong(farm.player, "advCounter") < ProjectUtils::GetConstInt(farm, "advCount") &&
           manager->IsRewardedReady();
}

void AdvertisingManager::TryShowRewardedIfReady(Callback<bool> started, Callback<bool> ended, float delay) {
    if (BuffUtils::ExistPlayerAdsBuff(MyFarm())) {
        started(true);
        ended(true);
        return;
    }
    if (!IsRewardedReady()) return ended(false);
    started(true);
    _showing = true;
    auto show = [](AdvertisingManager& manager, Callback<bool> ended, float delay) -> Routine {
        co_await Seconds(delay);
        Adverts::Show(manager, ProjectData::Instance().RewardedUnitID(), [&manager, ended](bool watched) {
            manager._showing = false;
            ended(watched);
        });
    };
    StartRoutine(*this, show(*this, std::move(ended), delay));
}

bool AdvertisingManager::ShowInterstitialIfReady(Callback<bool> ended) {
    if (!IsInterstitialReady() || _showing) return false;
    _showing = true;
    Adverts::Show(*this, ProjectData::Instance().InterstitialUnitID(), [this, ended = std::move(ended)](bool watched) {
        _showing = false;
        ended(watched);
    });
    return true;
}
