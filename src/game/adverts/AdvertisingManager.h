#pragma once

#include <string>
#include <vector>

#include "game/core/Callback.h"
#include "game/core/RemoteConfigManager.h"
#include "game/core/Singleton.h"
#include "platform/Adverts.h"

// Shows all adverts of the game. Players who have bought the removal of adverts get each reward at once.
class AdvertisingManager final : public Singleton<AdvertisingManager> {
 public:
    void Init();  // on every start, after the question for consent
    bool IsInited() const { return _inited; }

    bool IsRewardedReady() const;
    // Checks the player's level, the number of adverts watched today, and that one is loaded. Workshops, the pier and the
    // theatre don't call this, as players who have paid may watch more there.
    static bool CanShowAdv();
    // `started` is called when there is an advert. `ended` is always called, with whether the reward is earned. If there is no
    // advert, a window tells the player. Sometimes the removal of adverts is offered first; buying it earns the reward as well.
    void TryShowRewardedIfReady(Callback<bool> started, Callback<bool> ended, float delay = 0);
    // The same, but `ended` gets how the advert has ended. Failed: the player has seen none.
    void ShowRewarded(Callback<bool> started, Callback<Adverts::End> ended, float delay = 0);

    static void TellNotReady();

    // Interstitials: adverts that the player hasn't chosen to watch. Only for players from certain campaigns or countries, and
    // not while a chosen advert is about to start.
    bool IsInterstitialReady() const;
    // False: none can be shown, and `ended` isn't called. Otherwise that gets whether the player has seen it.
    bool ShowInterstitialIfReady(Callback<bool> ended);

    struct AttributionNetworkCampaign {
        std::string Network, Campaign;

        friend void Describe(auto& f, AttributionNetworkCampaign& r) { f("N", r.Network)("C", r.Campaign); }
    };

 private:
    void DataLoaded();
    void ReadCampaigns(const RemoteConfigManager::RemoteSettings* settings);
    bool IsInNetworkCampaign() const;
    bool IsInCountry() const;
    bool TryShow(const std::string& unit, Callback<Adverts::End> ended);

    bool _inited = false, _canRequestAd = true;
    // Held by the callbacks of an advert that the player has chosen, so until it has ended or can't begin any more.
    std::weak_ptr<int> _chosen;
    std::vector<AttributionNetworkCampaign> _remoteCampaigns;
};
