#pragma once

#include <functional>
#include <string>

#include "base/Signal.h"

struct SDL_Renderer;

// The window, or the memory that stands for it, and the loop that moves and draws the world in it. Main thread only.
//
// A frame: events → Input → OnInput steps → World::Frame → OnDraw steps by layer → the picture appears. What a step throws is
// logged and the frame goes on.
class App {
 public:
    struct Settings {
        std::string Title = "Plowmere";
        bool Offscreen = false;      // draws into memory; needs no display and makes no sound
        int Width = 0, Height = 0;   // of the screen; 0: the whole screen
    };
    static void Open(const Settings& settings);
    static void Close();
    static bool IsOpen();

    // The picture's size in pixels. A screen wider than 1440 gets a picture 1440 wide that is stretched over it.
    static int Width();
    static int Height();
    static float Dpi();
    static bool IsOffscreen();

    // Draws into the picture, y downwards. The picture may be a render target itself: after drawing elsewhere go back to the target
    // that was set before, not to none.
    static SDL_Renderer* Renderer();
    // Adds a step to every frame: before the world moves, or when it is drawn, lower layers first (the world 0, the interface 100).
    static void OnInput(std::function<void()> step);
    static void OnDraw(int layer, std::function<void()> draw);

    static bool Step();                        // one frame without waiting; false once the program is to end
    static int Run();                          // frame by frame at the target rate until it ends; answers the exit status
    static void SetFrameRate(int frames);      // a second; 50 unless set
    static bool SavePicture(const std::string& file);   // what the last frame showed, as PNG

    // Asks the listeners of WantsToQuit, any of whom may set `allowed` to false.
    static void Quit(int status = 0);
    static bool IsQuitting();

    static Signal<bool> Focused;               // the player turned to the game, or away
    static Signal<bool> Paused;                // the device put it to sleep, or woke it
    static Signal<bool&> WantsToQuit;
    static Signal<> Quitting;                  // the last chance to save and send; the world still stands
    static Signal<> Resized;                   // Width and Height changed
};
