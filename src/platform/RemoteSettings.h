#pragma once

#include <functional>
#include <map>
#include <string>

#include "base/Owner.h"
#include "base/RawJson.h"

// The service that can tell a running game to wait, to update, or to use another server. The stand-in reads the settings from
// "remote.json" in the player's data folder, a JSON object. Without that file there are none, and that counts as success.
class RemoteSettings {
 public:
    using Values = std::map<std::string, RawJson, std::less<>>;

    // `done` is called after this function has returned, but not if the owner is gone by then.
    static void Fetch(Owner& owner, const std::string& environment, std::function<void(bool success, const Values&)> done);
};
