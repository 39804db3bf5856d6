#include "content/MappedFile.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

inline namespace Engine {

static std::string_view Map(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return {};
    struct stat about{};
    fstat(file, &about);
    const auto size = std::size_t(about.st_size);
    void* const mapped = size > 0 ? mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0) : MAP_FAILED;
    close(file);
    return mapped == MAP_FAILED ? std::string_view() : std::string_view(static_cast<const char*>(mapped), size);
}

MappedFile::MappedFile(const std::string& path) : Bytes(Map(path)) {}

MappedFile::~MappedFile() {
    if (!Bytes.empty()) munmap(const_cast<char*>(Bytes.data()), Bytes.size());
}

}  // namespace Engine
