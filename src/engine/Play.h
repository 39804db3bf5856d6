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

// Hands that play the running game: they find things by name, press, drag and wait while frames go by. What cannot be done
// throws PlayError with one clear line. Times are seconds of the game.
//
// Points are in pixels of the picture from its UPPER left corner, as they are read off a saved picture.
struct PlayError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

class Play {
 public:
    double Patience = 20;  // seconds to wait for a thing that is asked for by name to become reachable

    void Tap(std::string_view name);
    void Tap(Vec2 point);
    void Hold(std::string_view name, float seconds = 0.8f);
    void Hold(Vec2 point, float seconds = 0.8f);
    void Drag(std::string_view from, std::string_view to, float seconds = 0.5f);
    void Drag(Vec2 from, Vec2 to, float seconds = 0.5f);
    // The same in steps, for a way with corners and for a look on the way.
    void Press(Vec2 point);
    void MoveTo(Vec2 point, float seconds = 0.3f);
    void Release();
    // Two fingers around a point, from one distance to another; for devices with touch.
    void Pinch(Vec2 middle, float fromPixels, float toPixels, float seconds = 0.5f);
    void Wheel(float steps);
    void Wheel(float steps, Vec2 point);
    void Key(std::string_view name);
    void Type(std::string_view text);
    void Wait(float seconds);
    void Frames(int count);
    void Until(std::string_view name, float seconds = 60);  // a moment, or something on the screen
    void Until(std::string_view what, const std::function<bool()>& holds, float seconds = 60);
    void Shot(const std::string& file);
    std::string FrameCosts();            // of all frames since this was last asked
    void Open(std::string_view window);  // as its template stands, for a look at it

    void Close();                      // presses what closes windows, until nothing lies over the world
    void Find(std::string_view name);  // brings a thing of the world to where a finger reaches it

    // Filled in by the game.
    static inline bool (*OpenWindow)(std::string_view name) = nullptr;  // false when there is none of that name
    static inline bool (*LookAt)(std::string_view name) = nullptr;      // turns the view there; false when nothing is called so
    static inline bool (*IsClear)() = nullptr;                          // nothing lies over the world

    bool Sees(std::string_view name) const;  // on the screen, reachable or not
    bool CanTouch(std::string_view name) const;
    std::string TextOf(std::string_view name) const;
    std::string List() const;  // everything that can be seen, a line each: name, text, place

    Vec2 PointOf(std::string_view name);  // waits until it can be touched and rests

    // One line of a played text: "tap ButtonShop", "drag 100 200 300 200 0.5", "until farm".
    void Do(std::string_view line);
    // A whole text; an error names its line.
    void DoAll(const std::string& file);
    // All that a line may say, each after that indent.
    static std::string Usage(std::string_view indent);

 private:
    std::shared_ptr<class PlayPress> _pressed;
    std::vector<App::FrameCost> _frames;
};

}  // namespace Engine
