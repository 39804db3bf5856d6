#pragma once

#include <string>
#include <string_view>

#include "base/Signal.h"

struct SDL_Window;

inline namespace Engine {

// The window, or the memory that stands for it, and the loop that moves and draws the world in it. Main thread only.
//
// A frame: events → Input → FrameBegins → answers of servers → pointers of the interface → World::Frame → layouts → Screen::Draw
// → the window. What throws on the way is logged, and the frame goes on.
class App {
 public:
    struct Settings {
        std::string Title = "Plowmere";
        bool Offscreen = false;     // draws into memory; needs no display and makes no sound
        int Width = 0, Height = 0;  // of the window; 0: the whole screen
    };
    static void Open(const Settings& settings);
    static void SetIcon(std::string_view sprite);  // of the window
    static void Close();
    static bool IsOpen();

    // The picture's size in pixels. A screen wider than 1440 gets a picture 1440 wide that is stretched over it.
    static int Width();
    static int Height();
    static float Dpi();

    // One frame at its time; false once the program is to end. On a stepped clock each frame takes 1/50 s of the game and none of
    // the player's: it only waits for requests and loads that are under way.
    static bool Step();
    static int Run();  // steps until the end; returns the exit status
    struct FrameCost {
        double Seconds = 0, Processor = 0;  // how long it took, and this thread's work
    };
    static FrameCost LastFrame();
    static void SetFrameRate(int frames);              // a second; 50 unless set; 0: without waiting
    static bool SavePicture(const std::string& file);  // what there is to see now, as PNG

    // Asks the listeners of WantsToQuit, any of whom may set `allowed` to false.
    static void Quit();
    static void End(int status);  // without asking
    static bool IsEnding();
    static bool IsToEnd();  // also when the system has asked and no frame has heard of it yet
    static int Status();

    static Signal<> FrameBegins;
    static Signal<bool> Focused;  // the player turned to the game, or away
    static Signal<bool> Paused;   // the device put it to sleep, or woke it
    static Signal<bool&> WantsToQuit;
    static Signal<> Quitting;  // the last chance to save and send; the world still stands
    static Signal<> Resized;   // Width and Height changed

    static SDL_Window* Window();  // null offscreen; for the engine's own files
};

}  // namespace Engine
