#include "engine/Device.h"

#include <SDL.h>
#include <malloc.h>
#include <spawn.h>
#include <sys/statvfs.h>
#include <sys/utsname.h>
#include <sys/wait.h>

#include <cstring>
#include <thread>

#include "base/Dice.h"
#include "base/Log.h"
#include "engine/App.h"
#include "engine/Files.h"

extern char** environ;

inline namespace Engine {

namespace {

std::string FirstLine(const char* path) {
    std::string text = Files::Read(path).value_or("");
    return text.substr(0, text.find('\n'));
}

SDL_Haptic* Motor() {
    static SDL_Haptic* const motor = [] {
        SDL_Haptic* found = SDL_InitSubSystem(SDL_INIT_HAPTIC) == 0 && SDL_NumHaptics() > 0 ? SDL_HapticOpen(0) : nullptr;
        return found && SDL_HapticRumbleInit(found) == 0 ? found : nullptr;
    }();
    return motor;
}

}  // namespace

void Device::SetClipboard(const std::string& text) {
    if (App::Window()) SDL_SetClipboardText(text.c_str());
}

bool Device::OpenAddress(const std::string& address) {
    bool known = false, clean = true;
    for (const char* scheme : {"https://", "http://", "mailto:"})
        known |= SDL_strncasecmp(address.c_str(), scheme, std::strlen(scheme)) == 0;
    for (unsigned char letter : address) clean &= letter > ' ' && letter != 127;
    if (!known || !clean) {
        LogLine(LogLevel::Warning, "Only pages and mail addresses can be opened, not '" + address + "'");
        return false;
    }
    LogLine(LogLevel::Info, "Open " + address);
    if (!App::Window()) return true;  // offscreen nobody would see the page
    std::string program = "xdg-open", argument = address;
    char* const words[] = {program.data(), argument.data(), nullptr};
    pid_t child = 0;
    if (posix_spawnp(&child, "xdg-open", nullptr, nullptr, words, environ) != 0) return false;
    std::thread([child] { waitpid(child, nullptr, 0); }).detach();
    return true;
}

void Device::Vibrate(int milliseconds) {
    if (CanVibrate()) SDL_HapticRumblePlay(Motor(), 0.5f, std::uint32_t(milliseconds));
}
bool Device::CanVibrate() { return App::Window() && Motor(); }

Device::Disk Device::DataDisk() {
    Files::MakeFolder(Files::Data());
    struct statvfs about;
    if (statvfs(Files::Data().c_str(), &about) != 0) return {};
    const auto block = std::int64_t(about.f_frsize);
    return {std::int64_t(about.f_bavail) * block, std::int64_t(about.f_blocks) * block};
}

std::int64_t Device::MemoryMegabytes() { return SDL_GetSystemRAM(); }
std::int64_t Device::GraphicsMegabytes() {
    std::int64_t bytes = 0;
    for (const std::string& card : Files::List("/sys/class/drm"))
        if (card.starts_with("card"))  // "renderD128" is the same device again
            bytes += std::atoll(FirstLine(("/sys/class/drm/" + card + "/device/mem_info_vram_total").c_str()).c_str());
    return bytes >> 20;
}
void Device::TrimMemory() {
    constexpr std::size_t kMuch = 32 << 20;  // bytes; less is soon needed again, and getting it from the system is slow
    const auto heap = mallinfo2();
    if (heap.fordblks - heap.keepcost > kMuch) malloc_trim(heap.keepcost);
}

std::string Device::Model() {
    std::string model = FirstLine("/sys/devices/virtual/dmi/id/product_name");
    return model.empty() ? "PC" : model;
}

std::string Device::Name() {
    utsname names;
    return uname(&names) == 0 ? names.nodename : "";
}

std::string Device::Processor() {
    const std::string about = Files::Read("/proc/cpuinfo").value_or("");
    auto value = [&about](std::string_view key) {
        const auto line = about.find(key), colon = about.find(": ", line), end = about.find('\n', line);
        return line < colon && colon < end ? about.substr(colon + 2, end - colon - 2) : "unknown";
    };
    return value("model name") + " " + std::to_string(std::atoi(value("cpu MHz").c_str())) + " (" +
           std::to_string(SDL_GetCPUCount()) + ")";
}

std::string Device::Battery() {
    int percent = -1;
    const SDL_PowerState state = SDL_GetPowerInfo(nullptr, &percent);
    const char* name = state == SDL_POWERSTATE_ON_BATTERY   ? "DISCHARGING"
                       : state == SDL_POWERSTATE_NO_BATTERY ? "NONE"
                       : state == SDL_POWERSTATE_CHARGING   ? "CHARGING"
                       : state == SDL_POWERSTATE_CHARGED    ? "FULL"
                                                            : "UNKNOWN";
    return std::to_string(percent) + " (" + name + ")";
}

std::string Device::System() {
    utsname names;
    return uname(&names) == 0 ? std::string(names.sysname) + " " + names.release : "Linux";
}

std::string Device::Language() {
    std::string language = "en";
    if (SDL_Locale* wanted = SDL_GetPreferredLocales()) {
        if (wanted->language) language = wanted->language;
        SDL_free(wanted);
    }
    return language;
}

std::string Device::Id() {
    std::string id = Preferences::Get("Device");
    if (id.empty()) {
        id = SecureDigits(20);
        Preferences::Set("Device", id);
        Preferences::Flush();
    }
    return id;
}

}  // namespace Engine
