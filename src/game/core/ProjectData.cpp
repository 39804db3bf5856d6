#include "game/core/ProjectData.h"

#include "base/Json.h"
#include "base/Lookup.h"
#include "base/StringUtils.h"
#include "engine/Files.h"
#include "game/core/DebugX.h"
#include "game/core/RemoteConfigManager.h"

namespace {
constexpr std::string_view kPlatform = "Android_GooglePlay";
}

ProjectData::ProjectData() {
    for (const std::string& path : {Files::Content("ProjectData.json"), Files::Data("ProjectData.json")}) {
        const auto text = Files::Read(path);
        std::map<std::string, std::string, std::less<>> settings;
        std::string error;
        if (text && !FromJson(*text, settings, &error)) DebugX::LogWarning(path + ": " + error);
        for (auto& [name, value] : settings) _settings[name] = value;
    }
    _key = Text("SKey");
}

std::string ProjectData::Text(std::string_view name) const { return ValueOf(_settings, name); }

std::string ProjectData::OfPlatform(std::string_view name) const { return Text(std::string(name) + std::string(kPlatform)); }

std::string ProjectData::AddressOf(std::string_view service) const {
    const std::string own = OfPlatform("_redefined" + std::string(service) + "Address_");
    return StringUtils::IsNullOrWhiteSpace(own) ? Text("_base" + std::string(service) + "Address") : own;
}
std::string ProjectData::ServerAddress() const { return AddressOf("Server"); }
std::string ProjectData::CDNServerAddress() const { return AddressOf("CDNServer"); }

std::string ProjectData::ServerPort() const {
    const std::int64_t build = BuildNumber();
    auto* remote = RemoteConfigManager::Instance();
    const bool test = build > 0 && remote && remote->RemoteConfig() && remote->RemoteConfig()->VersionToTestServer == build;
    return OfPlatform(test ? "_testServerPort_" : "_releaseServerPort_");
}

std::int64_t ProjectData::BuildNumber() const { return Shapes::KeyNumber(Text("_buildNumber")).value_or(0); }

std::string ProjectData::StorePage() const {
    const std::string host = Text("StoreHost");
    return host.empty() ? "" : "https://" + host + "/store/apps/details?id=" + Text("PackageID");
}
