#include "base/Dice.h"

#include <random>

#include "base/EnumerableEx.h"

std::uint64_t SecureSeed() {
    std::random_device source;
    return (std::uint64_t(source()) << 32) | source();
}

std::string SecureDigits(int count) {
    std::random_device source;
    std::uniform_int_distribution<int> digit(0, 9);
    std::string digits;
    for (int i = 0; i < count; ++i) digits += char('0' + digit(source));
    return digits;
}

Dice& EnumerableEx::SharedDice() {
    static Dice dice(SecureSeed());
    return dice;
}
