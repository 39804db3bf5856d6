#pragma once

#include <string>
#include <string_view>

inline namespace Engine {

// A memory-mapped file: its bytes are read from the disk when they are used.
class MappedFile {
 public:
    explicit MappedFile(const std::string& path);
    ~MappedFile();
    MappedFile(const MappedFile&) = delete;

    const std::string_view Bytes;  // empty if it cannot be read
};

}  // namespace Engine
