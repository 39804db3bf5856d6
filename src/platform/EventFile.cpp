#include "platform/EventFile.h"

#include <cstdio>

#include "base/Clock.h"
#include "engine/Files.h"

namespace {

std::FILE* Open(const std::string& path, const char* mode) {
    std::FILE* file = std::fopen(path.c_str(), mode);
    return file || !Files::MakeFolder(Files::Data("platform")) ? file : std::fopen(path.c_str(), mode);
}

}  // namespace

std::string EventFileOf(std::string_view service) { return Files::Data("platform/" + std::string(service) + ".log"); }

void WriteEvent(std::string_view service, std::string_view line) {
    constexpr long kKept = 1 << 20;
    const std::string path = EventFileOf(service);
    std::FILE* file = Open(path, "a");
    if (!file) return;
    std::fprintf(file, "%.3f %.*s\n", UtcSeconds(), int(line.size()), line.data());
    std::fflush(file);
    const bool isLong = std::ftell(file) > 2 * kKept;
    std::fclose(file);
    if (isLong) Files::KeepEnd(path, kKept);
}

void WriteState(std::string_view service, std::string_view text) {
    std::FILE* file = Open(Files::Data("platform/" + std::string(service) + ".txt"), "w");
    if (!file) return;
    std::fwrite(text.data(), 1, text.size(), file);
    std::fclose(file);
}
