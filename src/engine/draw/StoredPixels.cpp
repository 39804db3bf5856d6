#include "engine/draw/StoredPixels.h"

#include <zstd.h>

#include <algorithm>
#include <vector>

#include "base/Log.h"
#include "engine/draw/Pack.h"

namespace {
constexpr std::size_t kMostBytes = 96 << 20;
}

class StoredPixels::Unpacked {
 public:
    Unpacked(std::shared_ptr<const Pack> pack, std::string_view packed) : _pack(std::move(pack)), _packed(packed) {}
    ~Unpacked() { Forget(); }

    const std::uint32_t* Rows(int first, int end, int width, int height) {
        if (_pixels.Width() == 0) Begin(width, height);
        _lastUsed = frame;
        const int rows = StripRows(width);
        for (int strip = first / rows; strip * rows < end; ++strip) {
            if (_ready[std::size_t(strip)]) continue;
            _ready[std::size_t(strip)] = true;
            const std::string_view packed = _strips[std::size_t(strip)];
            std::uint32_t* const to = _pixels.Row(strip * rows);
            const std::size_t count = std::size_t(std::min(rows, height - strip * rows)) * std::size_t(width);
            static ZSTD_DCtx* const context = ZSTD_createDCtx();
            if (ZSTD_decompressDCtx(context, to, count * 4, packed.data(), packed.size()) != count * 4) {
                LogLine(LogLevel::Error, "The pack of sprites is damaged");
                std::fill_n(to, count, 0u);
            }
            _bytes += count * 4, all += count * 4;
        }
        return _pixels.Row(0);
    }

    static void Tidy() {
        ++frame;
        if (all < kMostBytes) return;
        std::sort(shown.begin(), shown.end(), [](const Unpacked* a, const Unpacked* b) { return a->_lastUsed > b->_lastUsed; });
        while (all > kMostBytes / 4 * 3 && shown.back()->_lastUsed + 1 < frame) shown.back()->Forget();
    }

 private:
    void Begin(int width, int height) {
        _pixels.Resize(width, height);
        shown.push_back(this);
        std::string_view rest = _packed;
        for (int y = 0; y < height; y += StripRows(width)) {
            const std::size_t size = std::min(ZSTD_findFrameCompressedSize(rest.data(), rest.size()), rest.size());
            _strips.push_back(rest.substr(0, size));
            rest.remove_prefix(size);
        }
        _ready.assign(_strips.size(), false);
    }
    void Forget() {
        if (_pixels.Width() == 0) return;
        std::erase(shown, this);
        all -= std::exchange(_bytes, 0);
        _pixels = {};
        _strips.clear();
    }

    static inline std::vector<Unpacked*> shown;  // that have pixels
    static inline std::size_t all = 0;           // bytes unpacked
    static inline unsigned frame = 0;

    const std::shared_ptr<const Pack> _pack;
    const std::string_view _packed;
    Picture _pixels;
    std::vector<std::string_view> _strips;
    std::vector<bool> _ready;  // which of them are unpacked
    std::size_t _bytes = 0;
    unsigned _lastUsed = 0;
};

StoredPixels::StoredPixels(std::shared_ptr<const Pack> pack, std::string_view strips, int width, int height)
    : width(width), height(height), _unpacked(std::make_shared<Unpacked>(std::move(pack), strips)) {}

Pixels StoredPixels::Rows(int first, int end) const {
    return _unpacked ? Pixels{_unpacked->Rows(first, end, width, height), width, height, width} : _pixels;
}

void StoredPixels::Tidy() { Unpacked::Tidy(); }
