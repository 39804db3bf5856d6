#pragma once

#include "game/core/Callback.h"
#include "game/core/Singleton.h"

// Every advert of the game passes through here. A player without adverts gets each reward at once.
class AdvertisingManager final : public Singleton<AdvertisingManager> {
 public:
    enum class ADPlacementType { None, Chest, SubmarinePier, Mine, BoatPier, Building, Slot, Theater, RefillEnergy, UseBooster };

    void Init();  // on every start, after the question for consent
    bool IsInited() const { return _inited; }

    bool IsRewardedReady() const;
    static bool CanShowAdv();  // level, adverts watched today, one is ready
    // `ended` hears whether the reward is earned.
    void TryShowRewardedIfReady(Callback<bool> started, Callback<bool> ended, float delay = 0);

    bool IsInterstitialReady() const { return _inited && _canRequestAd; }
    bool ShowInterstitialIfReady(Callback<bool> ended);

 private:
    void DataLoaded();
    bool _inited = false, _canRequestAd = true, _showing = false;
};
