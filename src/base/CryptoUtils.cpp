#include "base/CryptoUtils.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstdint>
#include <cstring>

namespace {

using Digest = std::array<std::uint32_t, 4>;

void AddBlock(Digest& digest, const char* block) {
    static const auto kSines = [] {
        std::array<std::uint32_t, 64> table{};
        for (int i = 0; i < 64; ++i)
            table[std::size_t(i)] = std::uint32_t(std::floor(std::abs(std::sin(i + 1.0)) * 4294967296.0));
        return table;
    }();
    constexpr int kTurns[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

    std::uint32_t words[16];
    std::memcpy(words, block, sizeof words);
    auto [a, b, c, d] = digest;
    for (int i = 0; i < 64; ++i) {
        std::uint32_t mix;
        int word;
        switch (i / 16) {
            case 0: mix = (b & c) | (~b & d), word = i; break;
            case 1: mix = (d & b) | (~d & c), word = 5 * i + 1; break;
            case 2: mix = b ^ c ^ d, word = 3 * i + 5; break;
            default: mix = c ^ (b | ~d), word = 7 * i;
        }
        const std::uint32_t sum = a + mix + kSines[std::size_t(i)] + words[word % 16];
        a = d, d = c, c = b;
        b += std::rotl(sum, kTurns[i / 16][i % 4]);
    }
    digest = {digest[0] + a, digest[1] + b, digest[2] + c, digest[3] + d};
}

// Gives the text in blocks of 64 bytes. The last one ends with how many bits there were.
template <class Add>
void ForEachBlock(std::string_view text, std::uint64_t bits, Add add) {
    std::size_t at = 0;
    for (; at + 64 <= text.size(); at += 64) add(text.data() + at);
    std::string rest(text.substr(at));
    rest += char(0x80);
    rest.resize((rest.size() + 8 + 63) / 64 * 64 - 8);
    rest.append(reinterpret_cast<const char*>(&bits), 8);
    for (at = 0; at < rest.size(); at += 64) add(rest.data() + at);
}

// The first bits behind the point of a prime's root.
std::uint32_t Fraction(double root) { return std::uint32_t((root - std::floor(root)) * 4294967296.0); }

struct Primes {
    std::array<std::uint32_t, 64> roots, cubeRoots;
    Primes() {
        for (std::size_t found = 0, next = 2; found < 64; ++next) {
            bool prime = true;
            for (std::size_t part = 2; part * part <= next; ++part) prime &= next % part != 0;
            if (!prime) continue;
            roots[found] = Fraction(std::sqrt(double(next)));
            cubeRoots[found++] = Fraction(std::cbrt(double(next)));
        }
    }
};
const Primes& ThePrimes() {
    static const Primes primes;
    return primes;
}

using LongDigest = std::array<std::uint32_t, 8>;

void AddLongBlock(LongDigest& digest, const char* block) {
    const auto& factors = ThePrimes().cubeRoots;
    std::uint32_t words[64];
    std::memcpy(words, block, 64);
    for (int i = 0; i < 16; ++i) words[i] = __builtin_bswap32(words[i]);
    for (int i = 16; i < 64; ++i) {
        const std::uint32_t far = words[i - 15], near = words[i - 2];
        words[i] = words[i - 16] + words[i - 7] + (std::rotr(far, 7) ^ std::rotr(far, 18) ^ far >> 3) +
                   (std::rotr(near, 17) ^ std::rotr(near, 19) ^ near >> 10);
    }
    auto [a, b, c, d, e, f, g, h] = digest;
    for (std::size_t i = 0; i < 64; ++i) {
        const std::uint32_t one = h + (std::rotr(e, 6) ^ std::rotr(e, 11) ^ std::rotr(e, 25)) + ((e & f) ^ (~e & g)) +
                                  factors[i] + words[i],
                            two = (std::rotr(a, 2) ^ std::rotr(a, 13) ^ std::rotr(a, 22)) + ((a & b) ^ (a & c) ^ (b & c));
        h = g, g = f, f = e, e = d + one, d = c, c = b, b = a, a = one + two;
    }
    const std::uint32_t now[] = {a, b, c, d, e, f, g, h};
    for (std::size_t i = 0; i < 8; ++i) digest[i] += now[i];
}

std::string Base64(std::string_view bytes) {
    constexpr const char* kLetters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        std::uint32_t three = 0;
        for (std::size_t k = 0; k < 3; ++k) three = three << 8 | (i + k < bytes.size() ? std::uint8_t(bytes[i + k]) : 0);
        for (std::size_t k = 0; k < 4; ++k) text += i + k <= bytes.size() ? kLetters[three >> (18 - 6 * k) & 63] : '=';
    }
    return text;
}

}  // namespace

std::string CryptoUtils::GetMD5Hash(std::string_view text) {
    static_assert(std::endian::native == std::endian::little);
    Digest digest{0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    ForEachBlock(text, text.size() * 8, [&](const char* block) { AddBlock(digest, block); });
    return Base64({reinterpret_cast<const char*>(digest.data()), 16});
}

std::string CryptoUtils::GetSHA256Hash(std::string_view text) {
    LongDigest digest;
    std::copy_n(ThePrimes().roots.begin(), digest.size(), digest.begin());
    ForEachBlock(text, __builtin_bswap64(text.size() * 8), [&](const char* block) { AddLongBlock(digest, block); });
    std::string hex;
    for (const std::uint32_t word : digest)
        for (int shift = 28; shift >= 0; shift -= 4) hex += "0123456789abcdef"[word >> shift & 15];
    return hex;
}
