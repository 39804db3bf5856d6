#pragma once

#include <string>

// Where the game server is: the one that was asked for at the start, the one inside the game, or the one of the build. Part of
// Global.
struct ServerAddress {
    std::string Protocol = "https";
    std::string ServerProtocol() const;
    std::string AddressWithPort() const;
    std::string ServerAPIURL() const;
    std::string StaticDataURL() const;
};
