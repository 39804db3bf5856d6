#include "engine/Play.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <memory>
#include <vector>

#include "base/Clock.h"
#include "engine/App.h"
#include "engine/Input.h"
#include "engine/Moments.h"
#include "engine/Touchables.h"
#include "engine/ui/Pointer.h"

inline namespace Engine {

namespace {
constexpr int kMouse = Pointer::kMouse;

// Converts between Play's points, from the upper left corner, and the game's, from the lower left one.
Vec2 Flipped(Vec2 point) { return {point.x, float(App::Height() - 1) - point.y}; }

std::string Short(float number) {
    char text[32];
    std::snprintf(text, sizeof text, "%g", std::round(double(number) * 100) / 100);
    return text;
}

int PointerId() { return Input::HasTouch() ? 0 : kMouse; }
}  // namespace

// A press by the mouse or a finger. The destructor releases it, so it also ends when an error is thrown.
class PlayPress {
 public:
    PlayPress(int finger, Vec2 at) : _finger(finger), _at(at) { Send(true, false); }
    ~PlayPress() { Send(false, false); }
    PlayPress(const PlayPress&) = delete;
    Vec2 At() const { return _at; }
    void MoveTo(Vec2 at) {
        _at = at;
        if (_finger == kMouse)
            Input::SendMouse(at);
        else
            Input::SendFinger(_finger, at, true, true);
    }

 private:
    void Send(bool down, bool moved) {
        if (_finger == kMouse)
            Input::SendButton(_at, down);
        else
            Input::SendFinger(_finger, _at, down, moved);
    }
    int _finger;
    Vec2 _at;
};

void Play::Frames(int count) {
    for (int i = 0; i < count; ++i) {
        if (App::IsEnding()) throw PlayError("the game has ended");
        App::Step();
        _frames.push_back(App::LastFrame());
    }
}

std::string Play::FrameCosts() {
    std::string costs = std::to_string(_frames.size()) + " frames";
    for (auto [what, cost] : {std::pair{"", &App::FrameCost::Seconds}, {" of CPU time", &App::FrameCost::CpuSeconds}}) {
        std::ranges::sort(_frames, {}, cost);
        const auto milliseconds = [&](double share) {
            return _frames.empty() ? 0 : _frames[std::size_t(share * double(_frames.size() - 1))].*cost * 1000;
        };
        char text[128];
        std::snprintf(text, sizeof text, "; half within %.1f ms%s, 99 of 100 within %.1f, all within %.1f", milliseconds(0.5),
                      what, milliseconds(0.99), milliseconds(1));
        costs += text;
    }
    _frames.clear();
    return costs;
}

void Play::Wait(float seconds) {
    for (double end = ClockSeconds() + double(seconds) - 1e-6; ClockSeconds() < end;) Frames(1);
}

// Converts real seconds to seconds of the game, for timeouts: on a fast clock, loading still takes the same real time.
static double GameSeconds(double seconds) { return seconds * std::max(1.0, ClockSpeed()); }

void Play::Until(std::string_view what, const std::function<bool()>& holds, float seconds) {
    for (double end = ClockSeconds() + GameSeconds(seconds); !holds(); Frames(1))
        if (ClockSeconds() >= end) throw PlayError("timeout of " + Short(seconds) + " s while waiting for " + std::string(what));
}

void Play::Until(std::string_view name, float seconds) {
    Until("'" + std::string(name) + "'", [name] { return Moments::WasReached(name) || Play().CanTouch(name); }, seconds);
}

// ---- hands ---------------------------------------------------------------------------------

Vec2 Play::PointOf(std::string_view name) {
    Touchable found;
    double end = ClockSeconds() + GameSeconds(Patience);
    for (;; Frames(1)) {
        bool there = Touchables::Find(name, found);
        if (there && found.Reachable) break;
        if (ClockSeconds() < end) continue;
        throw PlayError(there ? "'" + found.Name + "' is on the screen but cannot be touched"
                              : "nothing on the screen is called '" + std::string(name) + "'");
    }
    // Buttons still move while their window opens: wait until it stands still, but not for ever, as some things always move.
    const float still = float(App::Height()) / 1620;  // half a pixel at 1440 x 810
    for (int frame = 0; frame < 50; ++frame) {
        Vec2 before = found.Point;
        Frames(1);
        Touchable now;
        if (!Touchables::Find(name, now) || !now.Reachable) continue;
        found = now;
        if ((now.Point - before).Length() < still) break;
    }
    return Flipped(found.Point);
}

void Play::Tap(Vec2 point) { Hold(point, 0.04f); }
void Play::Tap(std::string_view name) {
    Vec2 point = PointOf(name);
    for (; EventSystem::IsStray(Flipped(point)); point = PointOf(name)) Frames(1);  // the game would ignore it
    Tap(point);
}
void Play::Hold(std::string_view name, float seconds) { Hold(PointOf(name), seconds); }

void Play::Hold(Vec2 point, float seconds) {
    if (!Input::HasTouch()) {
        Input::SendMouse(Flipped(point));
        Frames(1);
    }
    {
        PlayPress press(PointerId(), Flipped(point));
        Wait(seconds);
    }
    Frames(2);
}

void Play::Drag(std::string_view from, std::string_view to, float seconds) {
    Vec2 start = PointOf(from);
    Drag(start, PointOf(to), seconds);
}

void Play::Drag(Vec2 from, Vec2 to, float seconds) {
    Press(from);
    MoveTo(to, seconds);
    Release();
}

void Play::Press(Vec2 point) {
    if (!Input::HasTouch()) {
        Input::SendMouse(Flipped(point));
        Frames(1);
    }
    _pressed = std::make_shared<PlayPress>(PointerId(), Flipped(point));
    Frames(2);
}

void Play::MoveTo(Vec2 point, float seconds) {
    if (!_pressed) throw PlayError("nothing is pressed that could be moved");
    const std::shared_ptr<PlayPress> press = _pressed;
    const Vec2 from = press->At(), to = Flipped(point);
    const double start = ClockSeconds();
    for (float share = 0; share < 1; Frames(1)) {
        share = seconds > 0 ? std::min(1.0f, float((ClockSeconds() - start) / double(seconds))) : 1;
        press->MoveTo(from + (to - from) * share);
    }
}

void Play::Release() {
    Frames(2);  // hold still before the release, or a list would keep scrolling
    _pressed = nullptr;
    Frames(2);
}

void Play::Pinch(Vec2 middle, float fromPixels, float toPixels, float seconds) {
    Vec2 at = Flipped(middle);
    auto apart = [&](float pixels) { return Vec2{pixels / 2, 0}; };
    {
        PlayPress left(0, at - apart(fromPixels)), right(1, at + apart(fromPixels));
        Frames(2);
        double start = ClockSeconds();
        for (float share = 0; share < 1; Frames(1)) {
            share = std::min(1.0f, float((ClockSeconds() - start) / double(seconds)));
            left.MoveTo(at - apart(fromPixels + (toPixels - fromPixels) * share));
            right.MoveTo(at + apart(fromPixels + (toPixels - fromPixels) * share));
        }
    }
    Frames(2);
}

void Play::Wheel(float steps) { Wheel(steps, Vec2{float(App::Width()) / 2, float(App::Height()) / 2}); }
void Play::Wheel(float steps, Vec2 point) {
    Input::SendWheel(Flipped(point), steps);
    Frames(2);
}

void Play::Key(std::string_view name) {
    ::Key key = Input::KeyByName(name);
    if (key == ::Key(0)) throw PlayError("no key is called '" + std::string(name) + "'");
    Input::SendKey(key, true);
    Frames(2);
    Input::SendKey(key, false);
    Frames(2);
}

void Play::Type(std::string_view text) {
    Input::SendText(text);
    Frames(2);
}

void Play::Shot(const std::string& file) {
    if (!App::SavePicture(file)) throw PlayError("the picture " + file + " cannot be written");
}

void Play::Open(std::string_view window) {
    if (!OpenWindow || !OpenWindow(window)) throw PlayError("no window is called '" + std::string(window) + "'");
    Frames(2);
}

void Play::Close() {
    constexpr float kMoment = 0.7f;  // seconds; the next window may be about to open
    constexpr int kQuiet = 3, kMost = 60;
    constexpr std::string_view kCloses[] = {"ButtonClose", "ButtonOk",     "ButtonTake", "ButtonGetReward",
                                            "ButtonNo",    "ButtonCancel", "ButtonSpin"};
    const auto closes = [&](const Touchable& one) {
        const std::size_t slash = one.Name.rfind('/');
        const bool inCell = slash != one.Name.find('/');  // there, "ButtonCancel" cancels what the cell shows
        const std::string_view name = std::string_view(one.Name).substr(slash + 1);
        return one.Button && one.Reachable && !inCell && std::ranges::find(kCloses, name) != std::end(kCloses);
    };
    for (int quiet = 0, looks = 0; quiet < kQuiet; Wait(kMoment)) {
        if (++looks > kMost) throw PlayError("a window or panel is open and cannot be closed");
        if (!IsClear || IsClear()) {
            ++quiet;
            continue;
        }
        quiet = 0;
        const auto all = Touchables::All();
        const auto found = std::ranges::find_if(all, closes);
        // Without such a button: a tap anywhere continues a conversation, and a tap beside a panel closes it. If the panel
        // covers that point, the Escape key closes it. Try both in turn.
        if (found != all.end())
            Tap(Flipped(found->Point));
        else if (looks % 2)
            Tap(Vec2{float(App::Width()) / 2, float(App::Height()) * 0.97f});
        else
            Key("Escape");
    }
}

void Play::Find(std::string_view name) {
    constexpr int kLooks = 10;  // a window may open over it at any time
    for (int looks = 0; looks < kLooks; ++looks) {
        if (!LookAt || !LookAt(name)) throw PlayError("nothing in the world is called '" + std::string(name) + "'");
        Wait(0.3f);
        if (CanTouch(name)) break;
        if (IsClear && !IsClear()) Close();
    }
    PointOf(name);
}

// ---- eyes ------------------------------------------------------------------------------------

bool Play::Sees(std::string_view name) const {
    Touchable found;
    return Touchables::Find(name, found);
}

bool Play::CanTouch(std::string_view name) const {
    Touchable found;
    return Touchables::Find(name, found) && found.Reachable;
}

std::string Play::TextOf(std::string_view name) const {
    Touchable found;
    if (!Touchables::Find(name, found)) throw PlayError("nothing on the screen is called '" + std::string(name) + "'");
    return found.Text;
}

std::string Play::List() const {
    std::string list;
    for (const Touchable& one : Touchables::All()) {
        Vec2 point = Flipped(one.Point);
        list += one.Name.empty() ? "-" : one.Name;
        if (!one.Text.empty()) list += "  \"" + one.Text + "\"";
        list += "  at " + std::to_string(std::lround(point.x)) + " " + std::to_string(std::lround(point.y));
        list += "  size " + std::to_string(std::lround(one.Place.w)) + "x" + std::to_string(std::lround(one.Place.h));
        list += !one.Button ? "  text" : one.Reachable ? "" : "  out of reach";
        list += '\n';
    }
    return list;
}

}  // namespace Engine
