#pragma once

#include <cstdint>
#include <string>

inline namespace Engine {

// Small things that the machine knows or does.
class Device {
 public:
    static void SetClipboard(const std::string& text);

    // Opens a page or a letter in the player's own programs. Only http, https and mailto; false when refused or impossible.
    static bool OpenAddress(const std::string& address);

    static void Vibrate(int milliseconds);  // a phone, or a controller
    static bool CanVibrate();

    struct Disk {
        std::int64_t FreeBytes = 0, Bytes = 0;
    };
    static Disk DataDisk();  // where the game keeps its files
    static std::int64_t MemoryMegabytes();
    static std::int64_t GraphicsMegabytes();  // of the cards' own memory; 0 when they don't tell
    static void TrimMemory();                 // gives back what the program has let go of, when that is much
    static std::string Name();                // that its owner gave it
    static std::string Model();
    static std::string Processor();  // name, speed and number
    static std::string Battery();    // "80 (CHARGING)"
    static std::string System();     // name and version
    static std::string Language();   // two letters: "en"
    static std::string Id();         // the same on every start on this device and for this user
};

}  // namespace Engine
