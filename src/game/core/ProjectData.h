#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "game/core/Singleton.h"

// The settings of this build, from content/ProjectData.json. A file of the same name among the player's files overrides them. A
// setting may have one value for each platform on which the game is sold; this build reads its own.
class ProjectData final : public SingletonNET<ProjectData> {
 public:
    void Init() {}

    std::string ServerAddress() const;     // empty: play on the server inside the game
    std::string CDNServerAddress() const;  // where missing content is downloaded; empty: from the game server
    std::string ServerPort() const;        // the test port when the remote settings name this build
    std::string SubDomain() const { return OfPlatform("_releaseSubDomain_"); }
    std::string RemoteConfigEnvID() const { return OfPlatform("_releaseRemoteConfigID_"); }
    std::string Platform() const { return OfPlatform("_releasePlatform_"); }
    bool UseSubDomain() const { return OfPlatform("_useSubDomains_") == "true"; }
    std::string RewardedUnitID() const { return Text("RewardedUnitID"); }
    std::string InterstitialUnitID() const { return Text("InterstitialUnitID"); }

    // The key that proves to the server that this game made a guest's id. Never write it to a log.
    const std::string& SKey() const { return _key; }
    void SetSKey(std::string key) { _key = std::move(key); }

    std::int64_t BuildNumber() const;  // 0 when it is not a number
    std::string Version() const { return Text("_version"); }
    // The address of the service that converts currencies; empty when there is none. If the build names none, the start-up sets
    // the stand-in on the game server.
    std::string CurrencyService() const { return Text("CurrencyService"); }
    void SetCurrencyService(std::string address) { _settings["CurrencyService"] = std::move(address); }
    std::string CurrencyServiceKey() const { return Text("CurrencyServiceKey"); }
    std::string AdNetwork() const { return Text("AdNetwork"); }  // the advert network's name in the statistics
    // The network of most advertising campaigns for this game.
    std::string CampaignNetwork() const { return Text("CampaignNetwork"); }
    std::string AttributionToken() const { return Text("AttributionToken"); }
    std::string AttributionEvent(std::string_view name) const { return Text("AttributionEvent_" + std::string(name)); }
    std::string StorePage() const;  // this game's page in the app store; empty: there is none

 private:
    friend class SingletonNET<ProjectData>;
    ProjectData();
    std::string Text(std::string_view name) const;
    std::string OfPlatform(std::string_view name) const;
    std::string AddressOf(std::string_view service) const;

    std::map<std::string, std::string, std::less<>> _settings;
    std::string _key;
};
