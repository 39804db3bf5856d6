#include "engine/draw/StoredPixels.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <vector>

#include "base/Log.h"

namespace {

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
    if (buffer.size() < count) buffer = std::vector<std::uint32_t>(count);  // no larger than it must be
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
