#pragma once

#include <cstdint>
#include <string>

// A random number generator. The same seed always gives the same numbers.
class Dice {
 public:
    explicit Dice(std::uint64_t seed) : _state(seed) {}

    std::uint64_t Next() {
        std::uint64_t z = (_state += 0x9E3779B97F4A7C15u);
        z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9u;
        z = (z ^ (z >> 27)) * 0x94D049BB133111EBu;
        return z ^ (z >> 31);
    }
    // An integer from low to high - 1; low when that range is empty.
    std::int64_t Below(std::int64_t low, std::int64_t high) {
        return high > low ? low + std::int64_t(Next() % std::uint64_t(high - low)) : low;
    }
    // An integer from low to high, both inclusive.
    std::int64_t Between(std::int64_t low, std::int64_t high) { return Below(low, high + 1); }
    // A number from 0 to below 1.
    double Share() { return double(Next() >> 11) * 0x1.0p-53; }

 private:
    std::uint64_t _state;
};

// From the system's secure random numbers, for everything that must not be guessed: a seed, decimal digits, or letters and
// digits.
std::uint64_t SecureSeed();
std::string SecureDigits(int count);
std::string SecureLetters(int count);
