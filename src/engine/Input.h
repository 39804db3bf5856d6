#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/Vector.h"

union SDL_Event;

inline namespace Engine {

// Keys by what they mean. Letters and digits are their own character: Key('w').
enum class Key : int {
    Backspace = 8,
    Tab = 9,
    Enter = 13,
    Escape = 27,
    Space = 32,
    Delete = 127,
    F1 = 1 << 30 | 58,
    F12 = 1 << 30 | 69,
    Home = 1 << 30 | 74,
    PageUp,
    End = 1 << 30 | 77,
    PageDown,
    Right,
    Left,
    Down,
    Up,
    Control = 1 << 30 | 224,
    Shift = 1 << 30 | 225,
    Alt = 1 << 30 | 226,
};

// A mouse or a finger. Pressed and released are never in the same frame: what follows too fast comes a frame later.
struct Pointer {
    static constexpr int kMouse = -1;  // fingers count from 0; a number is free again once the finger has left

    int Id = kMouse;
    Vec2 Position;           // in pixels of the picture, from its lower left corner
    Vec2 Delta;              // since the last frame
    bool Pressed = false;    // in this frame
    bool Held = false;       // also in the frame of the press, not in that of the release
    bool Released = false;   // in this frame
    bool Cancelled = false;  // released by the device, not by the player
};

// What the player's hands do, as it stands in this frame.
class Input {
 public:
    // The mouse, also while no button is held; or the fingers on the screen in the order in which they came.
    static const std::vector<Pointer>& Pointers();
    static const Pointer* Find(int pointerId);
    static std::vector<Pointer> Touches();  // the fingers only
    static bool HasTouch();                 // the device has a touch screen
    static void PretendTouch(bool has);     // for played sessions

    // The mouse as a farm without touch sees it; fingers move it too: one is the left button, between several lies its place.
    static Vec2 MousePosition();
    static bool MouseDown(int button = 0);  // pressed in this frame; 0 left, 1 right, 2 middle
    static bool MouseHeld(int button = 0);
    static bool MouseUp(int button = 0);
    static float Wheel();    // steps of this frame, positive away from the player
    static double Rested();  // seconds since a finger or a button was down

    static bool KeyDown(Key key);  // pressed in this frame
    // Keys struck in this frame, repeats of held ones included, and the text written by them: what a text field reads.
    static const std::vector<Key>& Strokes();
    static const std::string& Text();
    static void WantText(bool wanted);  // shows the keyboard of a device that has none

    // Invented events. They join the queue in which the device's own arrive.
    static void SendMouse(Vec2 position);
    static void SendButton(Vec2 position, bool down, int button = 0);
    static void SendFinger(int finger, Vec2 position, bool down, bool moved = false);
    static void SendWheel(Vec2 position, float steps);
    static void SendKey(Key key, bool down);
    static void SendText(std::string_view text);
    static Key KeyByName(std::string_view name);  // "Escape", "A", "Left"; Key(0) when there is none

    // Called by the frame step: what arrives, then the state of a new frame.
    static void Arrive(const SDL_Event& event);
    static void BeginFrame();
    static void CancelFingers();
    static void Clear();
};

}  // namespace Engine
