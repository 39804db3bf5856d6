#include "content/Pack.h"

#include <sys/mman.h>
#include <zstd.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "base/CryptoUtils.h"
#include "base/Json.h"

inline namespace Engine {

namespace {
constexpr int kWidest = 8192;                 // pixels
constexpr std::size_t kMostBytes = 64 << 20;  // decompressed
constexpr std::size_t kMostCorners = 1000;    // of an outline; joining many takes long
}  // namespace

bool CanBeDrawn(const PackedSprite& sprite) {
    const auto isLength = [](int length) { return length > 0 && length <= kWidest; };
    const auto isPoint = [](float number) { return std::abs(number) <= 4 * kWidest; };
    const int width = sprite.Width, height = sprite.Height;
    if (!isLength(width) || !isLength(height) || sprite.Kept.size() != 4 || sprite.Front.size() != 2) return false;
    const int left = sprite.Kept[0], top = sprite.Kept[1], keptWidth = sprite.Kept[2], keptHeight = sprite.Kept[3];
    if (!isLength(keptWidth) || !isLength(keptHeight) || left < 0 || top < 0 || left > width - keptWidth ||
        top > height - keptHeight || std::size_t(keptWidth) * std::size_t(keptHeight) * 4 > kMostBytes)
        return false;
    const std::vector<float>& border = sprite.Border;
    const bool hasBorder = border.size() == 4 && std::ranges::all_of(border, [](float edge) { return edge >= 0; }) &&
                           border[0] + border[2] <= float(width) && border[1] + border[3] <= float(height);
    std::size_t corners = 0;
    for (const auto& path : sprite.Outline) corners += path.size() / 2;
    return (border.empty() || hasBorder) && std::ranges::all_of(sprite.Front, isPoint) && corners <= kMostCorners &&
           std::ranges::all_of(sprite.Outline, [&](const auto& path) { return std::ranges::all_of(path, isPoint); });
}

Pack::Pack(const std::string& file) : _file(file) {}

std::shared_ptr<const Pack> Pack::Open(const std::string& path) {
    const std::shared_ptr<Pack> pack(new Pack(path));
    const std::string_view bytes = pack->_file.Bytes;
    std::uint64_t length = 0;
    if (bytes.size() < sizeof length) return nullptr;
    std::memcpy(&length, bytes.data(), sizeof length);
    if (length > bytes.size() - sizeof length) return nullptr;
    pack->_strips = bytes.substr(sizeof length + length);
    if (!FromJson(bytes.substr(sizeof length, length), pack->Index) || pack->Index.Version != PackIndex::kVersion) return nullptr;
    std::erase_if(pack->Index.Sprites, [](const PackedSprite& sprite) { return !CanBeDrawn(sprite); });
    // Reads the file in the background while the game starts.
    madvise(const_cast<char*>(bytes.data()), bytes.size(), MADV_WILLNEED);
    return pack;
}

std::string Pack::Head(const PackIndex& index) {
    const std::string text = ToJson(index);
    const std::uint64_t length = text.size();
    return std::string(reinterpret_cast<const char*>(&length), sizeof length) + text;
}

std::string_view Pack::StripsOf(const PackedSprite& sprite) const {
    const auto at = std::size_t(sprite.At), size = std::size_t(sprite.Size);
    return at <= _strips.size() && size <= _strips.size() - at ? _strips.substr(at, size) : std::string_view{};
}

std::string Pack::SumOf(const PackedSprite& sprite) const {
    const std::size_t size = std::size_t(sprite.Kept[2]) * std::size_t(sprite.Kept[3]) * 4;
    std::string pixels(size, '\0');
    const std::string_view strips = StripsOf(sprite);
    if (ZSTD_decompress(pixels.data(), size, strips.data(), strips.size()) != size) return {};
    return Engine::SumOf(sprite, pixels);
}

std::string SumOf(PackedSprite sprite, std::string_view pixels) {
    sprite.At = sprite.Size = sprite.Stamp = 0;
    sprite.Sum = CryptoUtils::GetSHA256Hash(pixels);
    return CryptoUtils::GetSHA256Hash(ToJson(sprite));
}

}  // namespace Engine
