#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "base/Vector.h"
#include "engine/App.h"

inline namespace Engine {

// Says in one line why something couldn't be done.
struct PlayError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Plays the running game in place of a player: finds things by name, taps, drags and waits, and runs the game's frames
// meanwhile. Throws PlayError when something can't be done. Times are seconds of the game. On a faster clock, timeouts get longer
// by the same factor.
//
// Points are in pixels from the UPPER left corner of the picture, as in a saved screenshot.
class Play {
 public:
    double Patience = 20;  // how many seconds to wait until something given by name can be touched

    void Tap(std::string_view name);
    void Tap(Vec2 point);
    void Hold(std::string_view name, float seconds = 0.8f);
    void Hold(Vec2 point, float seconds = 0.8f);
    void Drag(std::string_view from, std::string_view to, float seconds = 0.5f);
    void Drag(Vec2 from, Vec2 to, float seconds = 0.5f);
    // A drag in single steps: for a path with corners, or to check something on the way.
    void Press(Vec2 point);
    void MoveTo(Vec2 point, float seconds = 0.3f);
    void Release();
    // Moves two fingers around a point from one distance to another. Only for devices with touch.
    void Pinch(Vec2 middle, float fromPixels, float toPixels, float seconds = 0.5f);
    void Wheel(float steps);
    void Wheel(float steps, Vec2 point);
    void Key(std::string_view name);
    void Type(std::string_view text);
    void Wait(float seconds);
    void Frames(int count);
    void Until(std::string_view name, float seconds = 60);  // until a moment (Moments.h) is reached or something can be touched
    void Until(std::string_view what, const std::function<bool()>& holds, float seconds = 60);
    void Shot(const std::string& file);
    std::string FrameCosts();            // of all frames since the last call
    void Open(std::string_view window);  // shows the window's template without any data, to look at it

    void Close();                      // closes all windows and panels
    void Find(std::string_view name);  // moves the view so that something on the map can be touched

    // Set by the game, as the engine knows neither its windows nor its map.
    static inline bool (*OpenWindow)(std::string_view name) = nullptr;  // false when there is no such window
    static inline bool (*LookAt)(std::string_view name) = nullptr;      // moves the view there; false when there is no such thing
    static inline bool (*IsClear)() = nullptr;                          // no window or panel is open

    bool Sees(std::string_view name) const;  // whether it is on the screen, even if it can't be touched
    bool CanTouch(std::string_view name) const;
    std::string TextOf(std::string_view name) const;
    std::string List() const;  // everything on the screen, one per line: name, text, place

    Vec2 PointOf(std::string_view name);  // waits until it can be touched and has stopped moving

    // Runs one line of a script: "tap ButtonShop", "drag 100 200 300 200 0.5", "until farm".
    void Do(std::string_view line);
    // Runs all lines of a file, or of standard input ("-"). Throws a PlayError with the number of the first line that fails. If
    // somebody types the lines, it only prints the error and goes on: with a terminal as standard input, or on a stepped clock.
    void DoAll(const std::string& file);
    // The help text for scripts: one line for each action, each after this indent.
    static std::string Usage(std::string_view indent);

 private:
    std::shared_ptr<class PlayPress> _pressed;
    std::vector<App::FrameCost> _frames;
};

}  // namespace Engine
