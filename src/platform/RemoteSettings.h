#pragma once

#include <functional>
#include <map>
#include <string>

#include "base/Owner.h"
#include "base/RawJson.h"

// The service from which a running game can be told to wait, to update or to play elsewhere. Its stand-in reads the file
// "remote.json" among the player's files: an object of settings. Without the file there are none, which is a success.
class RemoteSettings {
 public:
    using Values = std::map<std::string, RawJson, std::less<>>;

    // The answer comes in a later frame and never once the owner is gone.
    static void Fetch(Owner& owner, const std::string& environment, std::function<void(bool success, const Values&)> done);
};
