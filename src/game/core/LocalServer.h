#pragma once

#include <functional>
#include <string>

// The game server inside the game, for whoever has no address to play at. The program's main file fills in how to start it; the
// game itself knows no server.
struct LocalServer {
    // Answers the port it listens on, 0 when it cannot start. Its files go into the folder; `projectKey` gets the key by which
    // it proves guests.
    static inline std::function<int(const std::string& folder, std::string& projectKey)> Start;

    static inline int Port = 0;   // while it runs
};
