#include "game/core/RemoteConfigManager.h"

#include "game/core/DebugX.h"
#include "game/core/ProjectData.h"
#include "platform/RemoteSettings.h"

void RemoteConfigManager::Init() {
    _inited = true;
    ::RemoteSettings::Fetch(
        *this, ProjectData::Instance().RemoteConfigEnvID(), [this](bool success, const ::RemoteSettings::Values& values) {
            if (success) {
                auto number = [&](std::string_view key) {
                    const auto found = values.find(key);
                    return found == values.end() ? 0.0 : found->second.AsNumber().value_or(0);
                };
                auto text = [&](std::string_view key, std::string otherwise) {
                    const auto found = values.find(key);
                    return found == values.end() ? otherwise : found->second.Bare();
                };
                _last = RemoteSettings{.Message = text("Message", ""),
                                       .MessageTime = std::int64_t(number("MessageTime")),
                                       .MinVersion = std::int32_t(number("MinVersion")),
                                       .ShowBlockMessage = number("ShowBlockMessage") != 0,
                                       .UseHTTP = number("UseHTTP") != 0,
                                       .ServerURL = text("ServerURL", ""),
                                       .VersionToTestServer = std::int32_t(number("VersionToTestServer")),
                                       .AttributionNetworkCampaigns = text("AttributionNetworkCampaigns", "{}"),
                                       .AdsConfig = text("AdsConfig", "{}")};
                DebugX::Log("Remote settings fetched.");
            } else {
                LogLine(LogLevel::Error, "Remote settings: the fetch failed.");
            }
            OnRemoteSettingsFetch(success, RemoteConfig());
        });
}
