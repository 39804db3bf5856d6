#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/Vector.h"

union SDL_Event;

inline namespace Engine {

// Keys by their meaning, not by their place on the keyboard; the values are SDL's key codes. Letters and digits are their own
// character: Key('w').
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

// The mouse or a finger. Pressed and Released are never set in the same frame: a quick release waits for the next frame.
struct Pointer {
    static constexpr int kMouse = -1;  // fingers have numbers from 0 up; the number of a lifted finger is reused

    int Id = kMouse;
    Vec2 Position;           // in pixels of the picture, from its lower left corner
    Vec2 Delta;              // since the last frame
    bool Pressed = false;    // in this frame
    bool Held = false;       // also in the frame of the press, not in that of the release
    bool Released = false;   // in this frame
    bool Cancelled = false;  // released by the device, not by the player
};

// The state of mouse, fingers and keyboard in this frame.
class Input {
 public:
    // First the mouse, as soon as it has been used, even while no button is held. Then the fingers on the screen, in the order in
    // which they touched it.
    static const std::vector<Pointer>& Pointers();
    static const Pointer* Find(int pointerId);
    static std::vector<Pointer> Touches();  // only the fingers
    static bool HasTouch();                 // the device has a touch screen
    static void PretendTouch(bool has);     // overrides HasTouch, for tests

    // The mouse, for code that doesn't care about touch: fingers count as the left button, and the position is the centre of all
    // fingers.
    static Vec2 MousePosition();
    static bool MouseDown(int button = 0);  // pressed in this frame; 0 left, 1 right, 2 middle
    static bool MouseHeld(int button = 0);
    static bool MouseUp(int button = 0);
    static float Wheel();         // steps in this frame; positive: turned away from the player
    static double IdleSeconds();  // seconds since a finger or the left mouse button was last down

    static bool KeyDown(Key key);  // pressed in this frame
    // For text fields: the keys pressed in this frame, including repeats of held keys, and the text typed or pasted in it.
    static const std::vector<Key>& TypedKeys();
    static const std::string& Text();
    static void WantText(bool wanted);  // turns text input on or off; a phone shows its on-screen keyboard

    // Simulated input. It goes through the same queue as real input.
    static void SendMouse(Vec2 position);
    static void SendButton(Vec2 position, bool down, int button = 0);
    static void SendFinger(int finger, Vec2 position, bool down, bool moved = false);
    static void SendWheel(Vec2 position, float steps);
    static void SendKey(Key key, bool down);
    static void SendText(std::string_view text);
    static Key KeyByName(std::string_view name);  // "Escape", "A", "Left"; Key(0) when there is none

    // Called by App::Step: Arrive for each event, then BeginFrame, which updates the state that the functions above return.
    static void Arrive(const SDL_Event& event);
    static void BeginFrame();
    static void CancelFingers();
    static void Clear();
};

}  // namespace Engine
