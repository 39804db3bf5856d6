#pragma once

#include <string>
#include <string_view>

inline namespace Engine {

// A file whose bytes are read from the disk where they are looked at, and take no memory of ours.
class MappedFile {
 public:
    explicit MappedFile(const std::string& path);
    ~MappedFile();
    MappedFile(const MappedFile&) = delete;

    const std::string_view Bytes;  // none when it cannot be read
};

}  // namespace Engine
