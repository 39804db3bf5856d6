#include "base/CryptoUtils.h"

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
    std::string padded(text);
    padded += char(0x80);
    padded.resize((padded.size() + 8 + 63) / 64 * 64 - 8);
    const std::uint64_t bits = text.size() * 8;
    padded.append(reinterpret_cast<const char*>(&bits), 8);

    Digest digest{0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    for (std::size_t i = 0; i < padded.size(); i += 64) AddBlock(digest, &padded[i]);
    return Base64({reinterpret_cast<const char*>(digest.data()), 16});
}
