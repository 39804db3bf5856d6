#pragma once

#include <cstdint>
#include <string>

// Small things that the machine knows or does.
class Device {
 public:
    static void SetClipboard(const std::string& text);

    // Opens a page or a letter in the player's own programs. Only http, https and mailto; false when refused or impossible.
    static bool OpenAddress(const std::string& address);

    static void Vibrate(int milliseconds);     // where there is something in the hand that can

    static std::int64_t FreeDiskBytes();       // where the game keeps its files
    static std::int64_t MemoryMegabytes();
    static void TrimMemory();      // gives back what the program has let go of; some milliseconds
    static std::string Model();
    static std::string System();               // name and version
    static std::string Language();             // two letters: "en"
    static std::string Id();                   // the same on every start on this device and for this user
};
