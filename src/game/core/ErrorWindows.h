#pragma once

#include <cstdint>
#include <functional>
#include <string>

// Hooks that open the windows about errors; ui/ sets them. Where there are no windows, as on the loading screen, errors only go
// to the log.
struct ErrorWindows {
    using Words = std::function<std::string()>;  // returns the text in the language that is set by then

    static inline std::function<void()> NetworkLost;   // opens "connection lost", once
    static inline std::function<void()> NetworkFound;  // closes it again
    static inline std::function<void(const Words& text)> Error;
    // Opens the window in which Alfred says that the game must restart. Its only button runs the action.
    static inline std::function<void(const Words& text, const std::string& button, std::int32_t code,
                                     std::function<void()> action)>
        Fatal;
};
