#pragma once

#include <source_location>
#include <stdexcept>
#include <string>

// Our own mistake. Thrown in every build; the frame step, event delivery, callbacks and the server's request loop
// catch it, log it and go on.
struct Fault : std::logic_error {
    using std::logic_error::logic_error;
};

[[noreturn]] void ThrowFault(const std::string& what, const std::source_location& where = std::source_location::current());

// States what must hold; the text says what was expected.
inline void Assert(bool holds, const char* expected, const std::source_location& where = std::source_location::current()) {
    if (!holds) [[unlikely]]
        ThrowFault(expected, where);
}
