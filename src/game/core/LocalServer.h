#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/core/Background.h"

// The game server inside the game, for whoever has no address to play at. The program's main file fills in how to start it; the
// game itself knows no server.
struct LocalServer {
    // What it is asked by (Http::AnswerInside), as if it were a host.
    static constexpr const char* kAddress = "inside";

    // Opens it, with its files in the folder. Returns the key by which it proves guests. Called on a thread of its own, so that
    // the window opens meanwhile.
    static inline std::function<std::string(const std::string& folder)> Start;

    // The id by which a guest last logged in there, "" when none has: should the game have lost its own files, not the farm's.
    static inline std::function<std::string()> LastGuest;

    static inline std::shared_ptr<Background<std::string>> Starting;  // until the start-up has seen it
    static inline bool IsOpen = false;
    static inline bool IsPlayedAt = false;  // no address is known, so this one it must be

    static void Begin(const std::string& folder) {
        IsPlayedAt = true;
        Starting = InBackground([folder] { return Start(folder); });
    }
};
