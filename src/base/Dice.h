#pragma once

#include <cstdint>
#include <string>

// A source of chance with a seed, so that tests and the server can repeat a game.
class Dice {
 public:
    explicit Dice(std::uint64_t seed) : _state(seed) {}

    std::uint64_t Next() {
        std::uint64_t z = (_state += 0x9E3779B97F4A7C15u);
        z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9u;
        z = (z ^ (z >> 27)) * 0x94D049BB133111EBu;
        return z ^ (z >> 31);
    }
    // A whole number from low up to but without high; low when the range is empty.
    std::int64_t Below(std::int64_t low, std::int64_t high) {
        return high > low ? low + std::int64_t(Next() % std::uint64_t(high - low)) : low;
    }
    // From low to high, both included.
    std::int64_t Between(std::int64_t low, std::int64_t high) { return Below(low, high + 1); }
    // From 0 up to but without 1.
    double Share() { return double(Next() >> 11) * 0x1.0p-53; }

 private:
    std::uint64_t _state;
};

// A seed, decimal digits, and letters and digits from the system's secure source: for what nobody may guess.
std::uint64_t SecureSeed();
std::string SecureDigits(int count);
std::string SecureLetters(int count);
