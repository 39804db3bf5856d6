#include "engine/draw/StoredPixels.h"

#include <zstd.h>

#include <algorithm>
#include <vector>

#include "base/Log.h"
#include "content/Pack.h"
#include "engine/draw/PixelCache.h"

inline namespace Engine {

struct StoredPixels::Packed {
    std::shared_ptr<const Pack> pack;
    std::string_view bytes;  // the compressed strips, one after the other

    PixelCache::Block block;
    std::vector<std::string_view> strips;
    std::vector<bool> ready;  // which of them are unpacked

    void Begin(int width, int height) {
        block.Allocate(std::size_t(width) * std::size_t(height));
        strips.clear();
        std::string_view rest = bytes;
        for (int y = 0; y < height; y += StripRows(width)) {
            const std::size_t size = std::min(ZSTD_findFrameCompressedSize(rest.data(), rest.size()), rest.size());
            strips.push_back(rest.substr(0, size));
            rest.remove_prefix(size);
        }
        ready.assign(strips.size(), false);
    }

    void Unpack(std::size_t strip, std::uint32_t* to, std::size_t count) {
        static ZSTD_DCtx* const context = ZSTD_createDCtx();
        ready[strip] = true;
        if (ZSTD_decompressDCtx(context, to, count * 4, strips[strip].data(), strips[strip].size()) == count * 4) return;
        LogLine(LogLevel::Error, "The pack of sprites is damaged");
        std::fill_n(to, count, 0u);
    }
};

StoredPixels::StoredPixels(std::shared_ptr<const Pack> pack, std::string_view strips, int width, int height)
    : width(width), height(height), _packed(std::make_shared<Packed>(std::move(pack), strips)) {}

Pixels StoredPixels::Rows(int first, int end) const {
    if (!_packed) return _pixels;
    if (!_packed->block.Pixels()) _packed->Begin(width, height);
    std::uint32_t* const pixels = _packed->block.Pixels();
    for (int rows = StripRows(width), y = first / rows * rows; y < end; y += rows)
        if (!_packed->ready[std::size_t(y / rows)])
            _packed->Unpack(std::size_t(y / rows), pixels + std::ptrdiff_t(y) * width,
                            std::size_t(std::min(rows, height - y)) * std::size_t(width));
    return {pixels, width, height, width};
}

}  // namespace Engine
