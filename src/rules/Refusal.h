#pragma once

#include <cstdint>
#include <string>

// Why something may not be done: a code of records/Errors.h. None when it may.
struct Refusal {
    std::int32_t Code = 0;
    std::string Data;  // JSON that the game needs with some codes

    Refusal() = default;
    Refusal(std::int32_t code, std::string data = {}) : Code(code), Data(std::move(data)) {}
    explicit operator bool() const { return Code != 0; }
};
