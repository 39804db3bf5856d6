#include "engine/draw/Pack.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstring>

#include "base/Json.h"

inline namespace Engine {

std::shared_ptr<const Pack> Pack::Open(const std::string& folder) {
    const int file = open((folder + kName).c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return nullptr;
    struct stat about{};
    fstat(file, &about);
    const auto size = std::size_t(about.st_size);
    void* const mapped = size > 0 ? mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0) : MAP_FAILED;
    close(file);
    if (mapped == MAP_FAILED) return nullptr;

    auto pack = std::make_shared<Pack>();
    pack->_file = {static_cast<const char*>(mapped), size};
    std::uint64_t length = 0;
    if (size < sizeof length) return nullptr;
    std::memcpy(&length, mapped, sizeof length);
    if (length > size - sizeof length) return nullptr;
    pack->_strips = pack->_file.substr(sizeof length + length);
    if (!FromJson(pack->_file.substr(sizeof length, length), pack->Index) || pack->Index.Version != PackIndex::kVersion)
        return nullptr;
    madvise(mapped, size, MADV_WILLNEED);  // comes from the disk while the game starts
    return pack;
}

Pack::~Pack() {
    if (!_file.empty()) munmap(const_cast<char*>(_file.data()), _file.size());
}

std::string_view Pack::StripsOf(const PackedSprite& sprite) const {
    const auto at = std::size_t(sprite.At), size = std::size_t(sprite.Size);
    return at <= _strips.size() && size <= _strips.size() - at ? _strips.substr(at, size) : std::string_view{};
}

}  // namespace Engine
