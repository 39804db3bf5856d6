#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "base/Signal.h"
#include "game/core/Singleton.h"

// Settings that the makers can change without an update. The game fetches them before the login: they can make it wait, ask for
// an update, or switch to another protocol.
class RemoteConfigManager final : public Singleton<RemoteConfigManager> {
 public:
    struct RemoteSettings {
        std::string Message;           // the key of a text that blocks the start
        std::int64_t MessageTime = 0;  // seconds before the player may try again
        std::int32_t MinVersion = 0;   // lowest build that may play
        bool ShowBlockMessage = false;
        bool UseHTTP = false;
        std::string ServerURL;  // only logged: the game keeps the address of its build
        std::int32_t VersionToTestServer = -1;
        std::string AttributionNetworkCampaigns = "{}";
        std::string AdsConfig = "{}";
    };

    Signal<bool, const RemoteSettings*> OnRemoteSettingsFetch;  // raised after every fetch with the latest settings, or null

    void Init();  // fetches the settings
    bool IsInited() const { return _inited; }
    const RemoteSettings* RemoteConfig() const { return _last ? &*_last : nullptr; }  // null before a successful fetch

 private:
    bool _inited = false;
    std::optional<RemoteSettings> _last;
};
