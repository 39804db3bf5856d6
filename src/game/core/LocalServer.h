#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/core/Background.h"

// The game server inside the game, for whoever has no address to play at. The program's main file fills in how to start it; the
// game itself knows no server.
struct LocalServer {
    // Answers the port it listens on. Its files go into the folder; `projectKey` gets the key by which it proves guests. Called
    // on a thread of its own, so that the window opens meanwhile.
    static inline std::function<int(const std::string& folder, std::string& projectKey)> Start;

    struct Started {
        int Port = 0;
        std::string Key;
    };
    static inline std::shared_ptr<Background<Started>> Starting;  // until the start-up has seen it
    static inline int Port = 0;                                   // while it runs
};
