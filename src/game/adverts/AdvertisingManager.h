#pragma once

#include <string>
#include <vector>

#include "game/core/Callback.h"
#include "game/core/RemoteConfigManager.h"
#include "game/core/Singleton.h"

// Every advert of the game passes through here. A player without adverts gets each reward at once.
class AdvertisingManager final : public Singleton<AdvertisingManager> {
 public:
    void Init();  // on every start, after the question for consent
    bool IsInited() const { return _inited; }

    bool IsRewardedReady() const;
    // Level, adverts watched today, one is ready. Whoever has paid may go on at workshops, the pier and the theater, which do not
    // ask here.
    static bool CanShowAdv();
    // `started` hears that there is one; then `ended`, in every case, whether the reward is earned. The player is told when there
    // is none. Now and then he may end all adverts instead, and has earned it as well.
    void TryShowRewardedIfReady(Callback<bool> started, Callback<bool> ended, float delay = 0);

    static void TellNotReady();

    // Adverts that interrupt: only for players from certain campaigns or countries, and never in the way of one that was chosen.
    bool IsInterstitialReady() const;
    bool ShowInterstitialIfReady(Callback<bool> ended);  // false: none can be shown, and nobody is called

    struct AttributionNetworkCampaign {
        std::string Network, Campaign;

        friend void Describe(auto& f, AttributionNetworkCampaign& r) { f("N", r.Network)("C", r.Campaign); }
    };

 private:
    void DataLoaded();
    void ReadCampaigns(const RemoteConfigManager::RemoteSettings* settings);
    bool IsInNetworkCampaign() const;
    bool IsInCountry() const;
    bool TryShow(const std::string& unit, Callback<bool> ended, bool mustBeWatched);

    bool _inited = false, _canRequestAd = true;
    bool _isChosenComing = false;  // from the player's touch to the film's end
    std::vector<AttributionNetworkCampaign> _remoteCampaigns;
};
