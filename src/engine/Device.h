#pragma once

#include <cstdint>
#include <string>

inline namespace Engine {

// Facts about the machine, and small services of it.
class Device {
 public:
    static void SetClipboard(const std::string& text);

    // Opens a web page or a new e-mail in the player's own programs. Only http, https and mailto are allowed; false when the
    // address is refused or no program can be started.
    static bool OpenAddress(const std::string& address);

    static void Vibrate(int milliseconds);  // a phone or a game controller
    static bool CanVibrate();

    struct Disk {
        std::int64_t FreeBytes = 0, Bytes = 0;
    };
    static Disk DataDisk();  // the disk with the game's data folder
    static std::int64_t MemoryMegabytes();
    static std::int64_t GraphicsMegabytes();  // memory of all AMD graphics cards; other drivers don't tell it
    static void TrimMemory();                 // returns freed heap memory to the system if there is a lot of it
    static std::string Name();                // the host name
    static std::string Model();
    static std::string Processor();  // model, MHz and number of cores
    static std::string Battery();    // "80 (CHARGING)"
    static std::string System();     // name and version
    static std::string Language();   // two letters: "en"
    static std::string Id();         // a random number that the preferences keep, so that it stays the same
};

}  // namespace Engine
