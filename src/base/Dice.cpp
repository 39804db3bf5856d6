#include "base/Dice.h"

#include <random>

#include "base/EnumerableEx.h"

std::uint64_t SecureSeed() {
    std::random_device source;
    return (std::uint64_t(source()) << 32) | source();
}

namespace {

std::string Draw(int count, std::string_view from) {
    std::random_device source;
    std::uniform_int_distribution<std::size_t> place(0, from.size() - 1);
    std::string text;
    for (int i = 0; i < count; ++i) text += from[place(source)];
    return text;
}

constexpr std::string_view kLetters = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";

}  // namespace

std::string SecureDigits(int count) { return Draw(count, kLetters.substr(0, 10)); }
std::string SecureLetters(int count) { return Draw(count, kLetters); }

Dice& EnumerableEx::SharedDice() {
    static Dice dice(SecureSeed());
    return dice;
}
