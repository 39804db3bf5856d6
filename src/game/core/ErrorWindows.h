#pragma once

#include <cstdint>
#include <functional>
#include <string>

// Hooks for the windows that tell what went wrong, set by ui/. Without them, as on the loading screen, the log must do.
struct ErrorWindows {
    using Words = std::function<std::string()>;  // in the language that is spoken when it is asked

    static inline std::function<void()> NetworkLost;   // opens "connection lost", once
    static inline std::function<void()> NetworkFound;  // closes it again
    static inline std::function<void(const Words& text)> Error;
    // Alfred tells that the game must restart; its only button runs the action.
    static inline std::function<void(const Words& text, const std::string& button, std::int32_t code,
                                     std::function<void()> action)>
        Fatal;
};
