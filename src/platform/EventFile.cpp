#include "platform/EventFile.h"

#include <cstdio>

#include "base/Clock.h"
#include "engine/Files.h"

std::string EventFileOf(std::string_view service) { return Files::Data("platform/" + std::string(service) + ".log"); }

void WriteEvent(std::string_view service, std::string_view line) {
    const std::string path = EventFileOf(service);
    std::FILE* file = std::fopen(path.c_str(), "a");
    if (!file && Files::MakeFolder(Files::Data("platform"))) file = std::fopen(path.c_str(), "a");
    if (!file) return;
    std::fprintf(file, "%.3f %.*s\n", UtcSeconds(), int(line.size()), line.data());
    std::fclose(file);
}
