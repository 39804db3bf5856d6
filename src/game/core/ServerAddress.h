#pragma once

#include <string>

// The address of the game server: the one that the command line names, the server inside the game, or the one of the build.
// Part of Global.
struct ServerAddress {
    std::string Protocol = "https";
    std::string ServerProtocol() const;
    std::string AddressWithPort() const;
    std::string ServerAPIURL() const;
    std::string StaticDataURL() const;
};
