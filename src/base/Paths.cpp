#include "base/Paths.h"

#include <filesystem>

std::string BuildFolder(std::string_view below) {
    static const std::string folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    return folder + std::string(below);
}
std::string ContentFolder(std::string_view below) { return BuildFolder("/content") + std::string(below); }
