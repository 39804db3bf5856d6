#pragma once

#include <source_location>
#include <stdexcept>
#include <string>

// A programming error. It is thrown in release builds, too. The main loop, signals, callbacks and the server's request loop
// catch it, log it and continue.
struct Fault : std::logic_error {
    using std::logic_error::logic_error;
};

[[noreturn]] void ThrowFault(const std::string& what, const std::source_location& where = std::source_location::current());

// Throws a Fault unless the condition holds. `expected` describes the condition.
inline void Assert(bool holds, const char* expected, const std::source_location& where = std::source_location::current()) {
    if (!holds) [[unlikely]]
        ThrowFault(expected, where);
}
