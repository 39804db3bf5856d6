#pragma once

#include <string>
#include <string_view>

#include "base/Signal.h"

struct SDL_Window;

inline namespace Engine {

// The game's window (offscreen: a picture in memory) and its main loop. Main thread only.
//
// The order of a frame: device events, Input, FrameBegins, HTTP answers, pointers on the interface and on the map,
// World::Frame, which also updates layouts and draws, then the window. An exception in one step is logged, and the next step
// still runs.
class App {
 public:
    struct Settings {
        std::string Title = "Plowmere";
        bool Offscreen = false;     // draws into memory; needs no display and makes no sound
        int Width = 0, Height = 0;  // of the window; 0: the whole screen, or 1440 x 810 offscreen
    };
    static void Open(const Settings& settings);
    static void SetIcon(std::string_view sprite);  // of the window
    static void Close();
    static bool IsOpen();

    // The size in pixels of the picture that is drawn. It is at most 1440 wide and is stretched to fill a wider window.
    static int Width();
    static int Height();
    static float Dpi();

    // Waits until the next frame is due and runs it. Returns false once the program is to end. On a stepped clock each frame
    // advances the game by 1/50 s and waits, at most that long, only while a request or a load is under way.
    static bool Step();
    static int Run();  // steps until the end; returns the exit status
    struct FrameCost {
        double Seconds = 0, CpuSeconds = 0;  // wall-clock time, and CPU time of the main thread
    };
    static FrameCost LastFrame();
    static void SetFrameRate(int frames);              // frames per second; default 50; 0: as fast as possible
    static bool SavePicture(const std::string& file);  // draws the screen and saves it as PNG

    // Ends the program unless a listener of WantsToQuit sets `allowed` to false.
    static void Quit();
    static void End(int status);  // ends the program without asking the listeners
    static bool IsEnding();
    static bool IsToEnd();  // also when the system's request to quit has not been handled by a frame yet
    static int Status();

    static Signal<> FrameBegins;
    static Signal<bool> Focused;  // true: the window got the keyboard focus; false: lost it
    static Signal<bool> Paused;   // true: the device puts the game into the background; false: it is back
    static Signal<bool&> WantsToQuit;
    static Signal<> Quitting;  // the last chance to save and to send requests; all objects still exist
    static Signal<> Resized;   // Width and Height changed

    static SDL_Window* Window();  // null offscreen; only for files of the engine
};

}  // namespace Engine
