#pragma once

#include <cstdint>
#include <string>

// The reason why an action is not allowed: a code of records/Errors.h. It is 0, and the refusal converts to false, when the
// action is allowed.
struct Refusal {
    std::int32_t Code = 0;
    std::string Data;  // JSON with details that the game needs for some codes

    Refusal() = default;
    Refusal(std::int32_t code, std::string data = {}) : Code(code), Data(std::move(data)) {}
    explicit operator bool() const { return Code != 0; }
};
