#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/core/Background.h"

// The game server inside the game, for whoever has no address to play at. The program's main file fills in how to start it; the
// game itself knows no server.
struct LocalServer {
    // Returns the port it listens on. Its files go into the folder; `projectKey` gets the key by which it proves guests. Called
    // on a thread of its own, so that the window opens meanwhile.
    static inline std::function<int(const std::string& folder, std::string& projectKey)> Start;

    // The id by which a guest last logged in there, "" when none has: should the game have lost its own files, not the farm's.
    static inline std::function<std::string()> LastGuest;

    struct Started {
        int Port = 0;
        std::string Key;
    };
    static inline std::shared_ptr<Background<Started>> Starting;  // until the start-up has seen it
    static inline int Port = 0;                                   // while it runs
    static inline bool IsPlayedAt = false;                        // no address is known, so this one it must be

    static void Begin(const std::string& folder) {
        IsPlayedAt = true;
        Starting = InBackground([folder] {
            Started started;
            started.Port = Start(folder, started.Key);
            return started;
        });
    }
};
