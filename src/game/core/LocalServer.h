#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/core/Background.h"

// The game server that runs inside the game, for players without the address of another one. The game doesn't include the
// server's code: the program's main file sets the functions.
struct LocalServer {
    // The host name by which the game reaches it (Http::AnswerInside).
    static constexpr const char* kAddress = "inside";

    // Starts the server with its files in this folder. Returns the key that ProjectData::SetSKey takes. Runs on another thread,
    // so that the window opens meanwhile.
    static inline std::function<std::string(const std::string& folder)> Start;

    // The guest who logged in there last, or "". Needed when the game has lost its own files, but not the farm.
    static inline std::function<std::string()> LastGuest;

    static inline std::shared_ptr<Background<std::string>> Starting;  // null once the start-up has taken its result
    static inline bool IsOpen = false;
    static inline bool IsPlayedAt = false;  // true: the game plays here, as no other address is known

    static void Begin(const std::string& folder) {
        IsPlayedAt = true;
        Starting = InBackground([folder] { return Start(folder); });
    }
};
