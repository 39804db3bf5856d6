#include "engine/draw/StoredPixels.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cmath>
#include <vector>

#include "base/Log.h"
#include "engine/draw/Blit.h"

namespace {

constexpr int kAtOnce = 64 * 1024;  // pixels that are read in one go, so that they are still near when they are mixed

int pack = -1;
std::vector<std::uint32_t> buffer;

}  // namespace

std::int64_t StoredPixels::OpenPack(const std::string& file) {
    if (pack >= 0) close(pack);
    pack = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    struct stat state{};
    return pack >= 0 && fstat(pack, &state) == 0 ? state.st_size / 4 : 0;
}

void StoredPixels::Expect() const {
    constexpr std::int64_t kLarge = 1 << 18, kWhole = 8 << 20;  // what is larger still is never seen at once
    const std::int64_t count = std::int64_t(width) * height;
    if (!InMemory() && count > kLarge && count < kWhole) posix_fadvise(pack, _at * 4, count * 4, POSIX_FADV_WILLNEED);
}

Pixels StoredPixels::Rows(int first, int end) const {
    if (InMemory()) return _pixels;
    const std::size_t before = std::size_t(first) * std::size_t(width), count = std::size_t(end - first) * std::size_t(width);
    if (buffer.size() < count) buffer.resize(count);
    char* to = reinterpret_cast<char*>(buffer.data());
    for (std::size_t done = 0; done < count * 4;) {
        const ssize_t read = pread(pack, to + done, count * 4 - done, off_t((std::size_t(_at) + before) * 4 + done));
        if (read <= 0) {
            LogLine(LogLevel::Error, "The pack of sprites has lost pixels");
            std::fill(buffer.begin(), buffer.end(), 0u);
            break;
        }
        done += std::size_t(read);
    }
    return {buffer.data() - before, width, height, width};
}

void Resample(const StoredPixels& from, Rect part, Picture& to, const PixelRect& over, const PixelRect& clip) {
    const PixelRect area = clip.Cut(over);
    if (area.Empty() || from.width <= 0 || from.height <= 0) return;
    const float step = part.h / float(over.h);  // source rows a target row
    const bool exact = part == Rect{std::floor(part.x), std::floor(part.y), float(over.w), float(over.h)} && part.x >= 0 && part.y >= 0 &&
                       part.Right() <= float(from.width) && part.Top() <= float(from.height);
    const int rows = std::max(1, int(float(kAtOnce / from.width) / step));
    for (int y = area.y; y < area.Bottom(); y += rows) {
        const PixelRect strip{area.x, y, area.w, std::min(rows, area.Bottom() - y)};
        const float top = part.y + float(strip.y - over.y) * step, bottom = top + float(strip.h) * step;
        const int first = std::clamp(int(std::floor(top)) - 1, 0, from.height - 1), end = std::clamp(int(std::ceil(bottom)) + 1, first + 1, from.height);
        const Pixels pixels = from.Rows(first, end);
        if (exact) {
            for (int row = strip.y; row < strip.Bottom(); ++row)
                std::copy_n(pixels.Row(row - over.y + int(part.y)) + (strip.x - over.x + int(part.x)), strip.w, to.Row(row) + strip.x);
        } else {
            Resample(pixels, part, to, over, strip);
        }
    }
}
