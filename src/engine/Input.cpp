#include "engine/Input.h"

#include <SDL.h>

#include <algorithm>
#include <deque>

#include "engine/App.h"
#include "engine/Time.h"

inline namespace Engine {

namespace {
struct KeyState {
    Key key;
    bool down, held, up;
};

struct Button {
    bool down = false, held = false, up = false;
};

struct State {
    std::deque<SDL_Event> waiting;
    std::vector<Pointer> pointers;        // the mouse first, when there is one
    std::vector<SDL_FingerID> fingerIds;  // by Pointer::Id; 0: this number is free
    Button buttons[3];
    std::vector<KeyState> keys;
    std::vector<Key> typedKeys;
    std::string text;
    float wheel = 0;
    double touched = -1e9;  // when a finger or the left button was last down
    int pretendTouch = -1;  // -1: ask the device
} state;

constexpr SDL_FingerID kFirstSimulated = SDL_FingerID(1) << 40;  // simulated fingers have ids from here up

Pointer* FindPointer(int id) {
    for (auto& pointer : state.pointers)
        if (pointer.Id == id) return &pointer;
    return nullptr;
}

Pointer& Mouse() {
    if (Pointer* mouse = FindPointer(Pointer::kMouse)) return *mouse;
    return *state.pointers.insert(state.pointers.begin(), Pointer{.Position = {-1, -1}});
}

// The window may be larger than the picture.
Vec2 WindowSize() {
    int width = App::Width(), height = App::Height();
    if (App::Window()) SDL_GetWindowSize(App::Window(), &width, &height);
    return {float(std::max(1, width)), float(std::max(1, height))};
}

Vec2 ToPicture(int x, int y) {
    Vec2 window = WindowSize();
    return {float(x) * float(App::Width()) / window.x, float(App::Height() - 1) - float(y) * float(App::Height()) / window.y};
}

SDL_Point ToWindow(Vec2 p) {
    Vec2 window = WindowSize();
    return {int(std::lround(p.x * window.x / float(App::Width()))),
            int(std::lround((float(App::Height() - 1) - p.y) * window.y / float(App::Height())))};
}

void Move(Pointer& pointer, Vec2 to) {
    if (pointer.Position.x >= 0 || pointer.Position.y >= 0) pointer.Delta += to - pointer.Position;
    pointer.Position = to;
}

int FingerNumber(SDL_FingerID id) {
    auto at = std::find(state.fingerIds.begin(), state.fingerIds.end(), id);
    return at == state.fingerIds.end() ? -1 : int(at - state.fingerIds.begin());
}

int NewFinger(SDL_FingerID id) {
    auto free = std::find(state.fingerIds.begin(), state.fingerIds.end(), 0);
    if (free == state.fingerIds.end()) free = state.fingerIds.insert(free, 0);
    *free = id;
    return int(free - state.fingerIds.begin());
}

KeyState& StateOf(Key key) {
    for (auto& one : state.keys)
        if (one.key == key) return one;
    return state.keys.emplace_back(KeyState{key, false, false, false});
}

// The game doesn't distinguish the left and the right Control, Shift and Alt.
Key KeyOf(SDL_Keycode code) {
    switch (code) {
        case SDLK_RCTRL: return Key::Control;
        case SDLK_RSHIFT: return Key::Shift;
        case SDLK_RALT: return Key::Alt;
        case SDLK_KP_ENTER: return Key::Enter;
        case SDLK_AC_BACK: return Key::Escape;  // the back key of a phone
        default: return Key(code);
    }
}

// Whether this is Ctrl+V. On a keyboard without Latin letters it is the key in the place of V.
bool Pastes(const SDL_Keysym& key) {
    return key.mod & KMOD_CTRL && (key.sym == SDLK_v || (key.sym > 127 && key.scancode == SDL_SCANCODE_V));
}

std::string Clipboard() {
    char* const text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

// Applies an event to this frame's state. Returns false if it must wait for the next frame, because the same button, key or
// finger has already been pressed or released in this one.
bool Take(const SDL_Event& event) {
    switch (event.type) {
        case SDL_MOUSEMOTION: {
            Pointer& mouse = Mouse();
            if (mouse.Pressed || mouse.Released) return false;
            Move(mouse, ToPicture(event.motion.x, event.motion.y));
            return true;
        }
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: {
            int index = event.button.button == SDL_BUTTON_LEFT     ? 0
                        : event.button.button == SDL_BUTTON_RIGHT  ? 1
                        : event.button.button == SDL_BUTTON_MIDDLE ? 2
                                                                   : -1;
            if (index < 0) return true;
            Button& button = state.buttons[index];
            if (button.down || button.up) return false;
            Pointer& mouse = Mouse();
            Move(mouse, ToPicture(event.button.x, event.button.y));
            bool down = event.type == SDL_MOUSEBUTTONDOWN;
            if (down == button.held) return true;
            button.held = down;
            (down ? button.down : button.up) = true;
            if (index == 0) mouse.Held = down, (down ? mouse.Pressed : mouse.Released) = true;
            return true;
        }
        case SDL_MOUSEWHEEL: state.wheel += event.wheel.preciseY != 0 ? event.wheel.preciseY : float(event.wheel.y); return true;
        case SDL_WINDOWEVENT:  // the mouse left the window
            if (Pointer* mouse = FindPointer(Pointer::kMouse); mouse && !mouse->Held && !mouse->Released)
                mouse->Position = {-1, -1};
            return true;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: {
            Vec2 place{event.tfinger.x * float(App::Width()), (1 - event.tfinger.y) * float(App::Height())};
            int number = FingerNumber(event.tfinger.fingerId);
            if (event.type == SDL_FINGERDOWN) {
                if (number >= 0) return !FindPointer(number)->Released;
                state.pointers.push_back(
                    {.Id = NewFinger(event.tfinger.fingerId), .Position = place, .Pressed = true, .Held = true});
                return true;
            }
            Pointer* finger = number >= 0 ? FindPointer(number) : nullptr;
            if (!finger || finger->Released) return true;
            if (finger->Pressed) return false;
            Move(*finger, place);
            if (event.type == SDL_FINGERUP) finger->Held = false, finger->Released = true;
            return true;
        }
        case SDL_KEYDOWN:
        case SDL_KEYUP: {
            Key key = KeyOf(event.key.keysym.sym);
            KeyState& one = StateOf(key);
            bool down = event.type == SDL_KEYDOWN;
            if (event.key.repeat == 0 && down != one.held) {
                if (one.down || one.up) return false;
                one.held = down;
                (down ? one.down : one.up) = true;
            }
            if (down) state.typedKeys.push_back(key);
            if (down && Pastes(event.key.keysym)) state.text += Clipboard();
            return true;
        }
        case SDL_TEXTINPUT: state.text += event.text.text; return true;
        default: return true;
    }
}
}  // namespace

// ---- the state of this frame -----------------------------------------------------------------

const std::vector<Pointer>& Input::Pointers() { return state.pointers; }
const Pointer* Input::Find(int pointerId) { return FindPointer(pointerId); }

std::vector<Pointer> Input::Touches() {
    std::vector<Pointer> touches;
    for (auto& pointer : state.pointers)
        if (pointer.Id != Pointer::kMouse) touches.push_back(pointer);
    return touches;
}

bool Input::HasTouch() {
    if (state.pretendTouch >= 0) return state.pretendTouch;
    for (int i = 0; i < SDL_GetNumTouchDevices(); ++i)
        if (SDL_GetTouchDeviceType(SDL_GetTouchDevice(i)) == SDL_TOUCH_DEVICE_DIRECT) return true;
    return false;
}
void Input::PretendTouch(bool has) { state.pretendTouch = has; }

Vec2 Input::MousePosition() {
    Vec2 sum;
    int count = 0;
    for (auto& pointer : state.pointers)
        if (pointer.Id != Pointer::kMouse) sum += pointer.Position, ++count;
    if (count) return sum / float(count);
    const Pointer* mouse = FindPointer(Pointer::kMouse);
    return mouse ? mouse->Position : Vec2{-1, -1};
}

bool Input::MouseDown(int button) {
    if (button == 0 && state.pointers.size() && state.pointers.back().Id != Pointer::kMouse)
        return state.pointers.back().Pressed &&
               (state.pointers.size() == 1 || state.pointers[state.pointers.size() - 2].Id == Pointer::kMouse);
    return button >= 0 && button < 3 && state.buttons[button].down;
}

bool Input::MouseHeld(int button) {
    if (button == 0)
        for (auto& pointer : state.pointers)
            if (pointer.Held) return true;
    return button >= 0 && button < 3 && state.buttons[button].held;
}

bool Input::MouseUp(int button) {
    if (button != 0) return button > 0 && button < 3 && state.buttons[button].up;
    bool released = false;
    for (auto& pointer : state.pointers) {
        if (pointer.Held) return false;
        released |= pointer.Released;
    }
    return released;
}

float Input::Wheel() { return state.wheel; }

bool Input::KeyDown(Key key) { return StateOf(key).down; }
const std::vector<Key>& Input::TypedKeys() { return state.typedKeys; }
const std::string& Input::Text() { return state.text; }
void Input::WantText(bool wanted) {
    if (App::Window()) wanted ? SDL_StartTextInput() : SDL_StopTextInput();
}

// ---- simulated input -------------------------------------------------------------------------

void Input::SendMouse(Vec2 position) {
    SDL_Event event{};
    SDL_Point at = ToWindow(position);
    event.type = SDL_MOUSEMOTION;
    event.motion.x = at.x, event.motion.y = at.y;
    SDL_PushEvent(&event);
}

void Input::SendButton(Vec2 position, bool down, int button) {
    SDL_Event event{};
    SDL_Point at = ToWindow(position);
    event.type = down ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP;
    event.button.button = button == 0 ? SDL_BUTTON_LEFT : button == 1 ? SDL_BUTTON_RIGHT : SDL_BUTTON_MIDDLE;
    event.button.x = at.x, event.button.y = at.y;
    SDL_PushEvent(&event);
}

void Input::SendFinger(int finger, Vec2 position, bool down, bool moved) {
    SDL_Event event{};
    event.type = moved ? SDL_FINGERMOTION : down ? SDL_FINGERDOWN : SDL_FINGERUP;
    event.tfinger.fingerId = kFirstSimulated + finger;
    event.tfinger.x = position.x / float(App::Width());
    event.tfinger.y = 1 - position.y / float(App::Height());
    SDL_PushEvent(&event);
}

void Input::SendWheel(Vec2 position, float steps) {
    SendMouse(position);
    SDL_Event event{};
    event.type = SDL_MOUSEWHEEL;
    event.wheel.preciseY = steps;
    event.wheel.y = int(steps);
    SDL_PushEvent(&event);
}

void Input::SendKey(Key key, bool down) {
    SDL_Event event{};
    event.type = down ? SDL_KEYDOWN : SDL_KEYUP;
    event.key.keysym.sym = SDL_Keycode(key);
    SDL_PushEvent(&event);
}

void Input::SendText(std::string_view text) {
    // An event holds 31 bytes. Don't split a UTF-8 character.
    while (!text.empty()) {
        std::size_t length = std::min<std::size_t>(text.size(), SDL_TEXTINPUTEVENT_TEXT_SIZE - 1);
        while (length < text.size() && length > 0 && (text[length] & 0xC0) == 0x80) --length;
        SDL_Event event{};
        event.type = SDL_TEXTINPUT;
        text.copy(event.text.text, length);
        SDL_PushEvent(&event);
        text.remove_prefix(length);
    }
}

Key Input::KeyByName(std::string_view name) {
    std::string text(name);
    if (text == "Enter") text = "Return";
    if (text == "Back") text = "AC Back";
    return KeyOf(SDL_GetKeyFromName(text.c_str()));
}

// ---- the frame -------------------------------------------------------------------------------

void Input::Arrive(const SDL_Event& event) { state.waiting.push_back(event); }

void Input::BeginFrame() {
    std::erase_if(state.pointers, [](const Pointer& pointer) {
        if (pointer.Id == Pointer::kMouse || !pointer.Released) return false;
        state.fingerIds[std::size_t(pointer.Id)] = 0;
        return true;
    });
    for (auto& pointer : state.pointers) pointer.Pressed = pointer.Released = pointer.Cancelled = false, pointer.Delta = {};
    for (auto& button : state.buttons) button.down = button.up = false;
    std::erase_if(state.keys, [](const KeyState& key) { return !key.held; });
    for (auto& key : state.keys) key.down = false;
    state.typedKeys.clear();
    state.text.clear();
    state.wheel = 0;
    while (!state.waiting.empty() && Take(state.waiting.front())) state.waiting.pop_front();
    if (std::ranges::any_of(state.pointers, [](const Pointer& pointer) { return pointer.Held || pointer.Released; }))
        state.touched = Time::UnscaledNow();
}

double Input::IdleSeconds() { return Time::UnscaledNow() - state.touched; }

void Input::CancelFingers() {
    for (auto& pointer : state.pointers)
        if (pointer.Id != Pointer::kMouse && pointer.Held) pointer.Held = false, pointer.Released = pointer.Cancelled = true;
}

void Input::Clear() { state = {}; }

}  // namespace Engine
