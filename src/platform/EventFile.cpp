#include "platform/EventFile.h"

#include <cstdio>

#include "base/Clock.h"
#include "engine/Files.h"

std::string EventFileOf(std::string_view service) { return Files::Data("platform/" + std::string(service) + ".log"); }

void WriteEvent(std::string_view service, std::string_view line) {
    constexpr std::size_t kKept = 1 << 20;
    char when[32];
    std::snprintf(when, sizeof when, "%.3f ", UtcSeconds());
    Files::Append(EventFileOf(service), when + std::string(line) + "\n", kKept);
}

void WriteState(std::string_view service, std::string_view text) {
    const std::string path = Files::Data("platform/" + std::string(service) + ".txt");
    std::FILE* file = std::fopen(path.c_str(), "w");
    if (!file && Files::MakeFolder(Files::Data("platform"))) file = std::fopen(path.c_str(), "w");
    if (!file) return;
    std::fwrite(text.data(), 1, text.size(), file);
    std::fclose(file);
}
