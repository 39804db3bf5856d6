#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "base/Signal.h"
#include "game/core/Singleton.h"

// What the maker can tell a running game before it logs in: to wait, to update, to use another protocol.
class RemoteConfigManager final : public Singleton<RemoteConfigManager> {
 public:
    struct RemoteSettings {
        std::string Message;           // key of a blocking text
        std::int64_t MessageTime = 0;  // seconds before the player may try again
        std::int32_t MinVersion = 0;   // lowest build that may play
        bool ShowBlockMessage = false;
        bool UseHTTP = false;
        std::string ServerURL;  // read and logged; the address of the build stays
        std::int32_t VersionToTestServer = -1;
        std::string AttributionNetworkCampaigns = "{}";
        std::string AdsConfig = "{}";
    };

    Signal<bool, const RemoteSettings*> OnRemoteSettingsFetch;  // after every fetch; the settings held, or null

    void Init();  // asks for them
    bool IsInited() const { return _inited; }
    const RemoteSettings* RemoteConfig() const { return _last ? &*_last : nullptr; }  // null before a successful fetch

 private:
    bool _inited = false;
    std::optional<RemoteSettings> _last;
};
