#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "game/core/Singleton.h"

// The settings of this build, from content/ProjectData.json; a file of that name among the player's files goes before it. A
// setting has a column for each platform the game is sold on, and this build reads its own.
class ProjectData final : public SingletonNET<ProjectData> {
 public:
    void Init() {}

    std::string ServerAddress() const;     // empty: play at the server inside the game
    std::string CDNServerAddress() const;  // where content comes from that this game lacks; empty: from the game server
    std::string ServerPort() const;        // the test port when the remote settings name this very build
    std::string SubDomain() const { return OfPlatform("_releaseSubDomain_"); }
    std::string RemoteConfigEnvID() const { return OfPlatform("_releaseRemoteConfigID_"); }
    std::string Platform() const { return OfPlatform("_releasePlatform_"); }
    bool UseSubDomain() const { return OfPlatform("_useSubDomains_") == "true"; }
    std::string RewardedUnitID() const { return Text("RewardedUnitID"); }
    std::string InterstitialUnitID() const { return Text("InterstitialUnitID"); }

    // By which the server knows that a guest's id was made by this game. Never write it to a log.
    const std::string& SKey() const { return _key; }
    void SetSKey(std::string key) { _key = std::move(key); }

    std::int64_t BuildNumber() const;  // 0 when it is not a number
    std::string Version() const { return Text("_version"); }
    // "https://..."; empty: there is none. The stand-in is the game server, for who plays without the makers' services.
    std::string CurrencyService() const { return Text("CurrencyService"); }
    void SetCurrencyService(std::string address) { _settings["CurrencyService"] = std::move(address); }
    std::string CurrencyServiceKey() const { return Text("CurrencyServiceKey"); }
    std::string AdNetwork() const { return Text("AdNetwork"); }              // as the statistics call who brings the adverts
    std::string CampaignNetwork() const { return Text("CampaignNetwork"); }  // by which most of the makers' campaigns run
    std::string AttributionToken() const { return Text("AttributionToken"); }
    std::string AttributionEvent(std::string_view name) const { return Text("AttributionEvent_" + std::string(name)); }
    std::string StorePage() const;  // of this game in the app store; empty where there is none

 private:
    friend class SingletonNET<ProjectData>;
    ProjectData();
    std::string Text(std::string_view name) const;
    std::string OfPlatform(std::string_view name) const;
    std::string AddressOf(std::string_view service) const;

    std::map<std::string, std::string, std::less<>> _settings;
    std::string _key;
};
