#pragma once

#include <functional>
#include <string>

// The game server inside the game, for whoever has no address to play at. The program's main file provides it; the game itself
// knows no server.
struct LocalServer {
    // Starts it, with its files in this folder, and answers the port it listens on; 0 when it cannot start. `key` gets the
    // project key by which it proves guests.
    static inline std::function<int(const std::string& folder, std::string& key)> Start;
    static inline std::function<void()> Stop;
};
