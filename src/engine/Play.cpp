#include "engine/Play.h"

#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <condition_variable>
#include <cstdio>
#include <deque>
#include <fstream>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "base/Clock.h"
#include "engine/App.h"
#include "engine/Input.h"
#include "engine/Moments.h"
#include "engine/Touchables.h"

inline namespace Engine {

namespace {
constexpr int kMouse = Pointer::kMouse;

// Points of the picture are read from its upper left corner, the game counts from the lower left.
Vec2 Flipped(Vec2 point) { return {point.x, float(App::Height() - 1) - point.y}; }

std::string Short(float number) {
    char text[32];
    std::snprintf(text, sizeof text, "%g", std::round(double(number) * 100) / 100);
    return text;
}

int Hand() { return Input::HasTouch() ? 0 : kMouse; }
}  // namespace

// A button's or finger's press that ends even when the play breaks off.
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
    for (auto [what, cost] : {std::pair{"", &App::FrameCost::Seconds}, {" of the processor", &App::FrameCost::Processor}}) {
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

// How long to wait in vain is a matter of our own time: loading takes as long, however fast the game's clock runs.
static double Patient(double seconds) { return seconds * std::max(1.0, ClockSpeed()); }

void Play::Until(std::string_view what, const std::function<bool()>& holds, float seconds) {
    for (double end = ClockSeconds() + Patient(seconds); !holds(); Frames(1))
        if (ClockSeconds() >= end) throw PlayError("waited " + Short(seconds) + " s in vain for " + std::string(what));
}

void Play::Until(std::string_view name, float seconds) {
    Until("'" + std::string(name) + "'", [name] { return Moments::WasReached(name) || Play().CanTouch(name); }, seconds);
}

// ---- hands ---------------------------------------------------------------------------------

Vec2 Play::PointOf(std::string_view name) {
    Touchable found;
    double end = ClockSeconds() + Patient(Patience);
    for (;; Frames(1)) {
        bool there = Touchables::Find(name, found);
        if (there && found.Reachable) break;
        if (ClockSeconds() < end) continue;
        throw PlayError(there ? "'" + found.Name + "' is on the screen but cannot be touched"
                              : "nothing on the screen is called '" + std::string(name) + "'");
    }
    // A window that is still growing carries its buttons along; what never rests is taken on the way.
    for (int frame = 0; frame < 50; ++frame) {
        Vec2 before = found.Point;
        Frames(1);
        Touchable now;
        if (!Touchables::Find(name, now) || !now.Reachable) continue;
        found = now;
        if ((now.Point - before).Length() < 0.5f) break;
    }
    return Flipped(found.Point);
}

void Play::Tap(Vec2 point) { Hold(point, 0.04f); }
void Play::Tap(std::string_view name) { Tap(PointOf(name)); }
void Play::Hold(std::string_view name, float seconds) { Hold(PointOf(name), seconds); }

void Play::Hold(Vec2 point, float seconds) {
    if (!Input::HasTouch()) {
        Input::SendMouse(Flipped(point));
        Frames(1);
    }
    {
        PlayPress press(Hand(), Flipped(point));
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
    _pressed = std::make_shared<PlayPress>(Hand(), Flipped(point));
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
    Frames(2);  // rests before it lets go, so that nothing is flung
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

// ---- played texts ------------------------------------------------------------------------------

namespace {
struct Word {
    std::string text;
    bool quoted = false;

    bool IsNumber(float& value) const {
        auto end = text.data() + text.size();
        auto read = std::from_chars(text.data(), end, value);
        return !quoted && !text.empty() && read.ec == std::errc() && read.ptr == end && std::isfinite(value);
    }
};

std::vector<Word> Words(std::string_view line) {
    std::vector<Word> words;
    for (std::size_t i = 0; i < line.size();) {
        if (line[i] == ' ' || line[i] == '\t' || line[i] == '\r') {
            ++i;
        } else if (line[i] == '"') {
            auto end = line.find('"', i + 1);
            if (end == line.npos) throw PlayError("a quotation mark is missing");
            words.push_back({std::string(line.substr(i + 1, end - i - 1)), true});
            i = end + 1;
        } else {
            auto end = std::min(line.find_first_of(" \t\r", i), line.size());
            words.push_back({std::string(line.substr(i, end - i))});
            i = end;
        }
    }
    return words;
}

// The words after the action's name, taken from the front.
class Rest {
 public:
    Rest(std::vector<Word> words, const char* usage) : _words(std::move(words)), _usage(usage) {}

    bool Empty() const { return _next >= _words.size(); }
    float Number() {
        float value = 0;
        if (Empty() || !_words[_next].IsNumber(value)) Complain();
        ++_next;
        return value;
    }
    float Number(float otherwise) { return Empty() ? otherwise : Number(); }
    Vec2 Point() {
        float x = Number();
        return {x, Number()};
    }
    // "300 200" is a point; anything else is a name of as many words as are left, less those that must follow.
    bool AtPoint() const {
        float value;
        return _next + 1 < _words.size() && _words[_next].IsNumber(value) && _words[_next + 1].IsNumber(value);
    }
    std::string Name() {
        if (Empty()) Complain();
        return _words[_next++].text;
    }
    // Names may have spaces; a number at the end is not part of it.
    std::string LongName() {
        std::string name = Name();
        for (float value; !Empty() && !_words[_next].IsNumber(value);) name += " " + _words[_next++].text;
        return name;
    }
    void End() const {
        if (!Empty()) Complain();
    }

 private:
    [[noreturn]] void Complain() const { throw PlayError(std::string("it is: ") + _usage); }

    std::vector<Word> _words;
    std::size_t _next = 1;
    const char* _usage;
};

struct Action {
    const char* name;
    const char* usage;
    void (*run)(Play&, Rest&);
};

constexpr Action kActions[] = {
    {"tap", "tap NAME or tap X Y",
     [](Play& play, Rest& rest) {
         if (rest.AtPoint()) {
             Vec2 point = rest.Point();
             rest.End();
             play.Tap(point);
         } else {
             std::string name = rest.LongName();
             rest.End();
             play.Tap(name);
         }
     }},
    {"hold", "hold NAME [SECONDS] or hold X Y [SECONDS]",
     [](Play& play, Rest& rest) {
         bool atPoint = rest.AtPoint();
         Vec2 point = atPoint ? rest.Point() : Vec2{};
         std::string name = atPoint ? "" : rest.LongName();
         float seconds = rest.Number(0.8f);
         rest.End();
         atPoint ? play.Hold(point, seconds) : play.Hold(name, seconds);
     }},
    {"drag", "drag FROM TO [SECONDS], each a name or X Y",
     [](Play& play, Rest& rest) {
         Vec2 points[2];
         std::string names[2];
         for (int i = 0; i < 2; ++i) rest.AtPoint() ? void(points[i] = rest.Point()) : void(names[i] = rest.Name());
         float seconds = rest.Number(0.5f);
         rest.End();
         for (int i = 0; i < 2; ++i)
             if (!names[i].empty()) points[i] = play.PointOf(names[i]);
         play.Drag(points[0], points[1], seconds);
     }},
    {"press", "press NAME or press X Y",
     [](Play& play, Rest& rest) {
         const Vec2 point = rest.AtPoint() ? rest.Point() : play.PointOf(rest.LongName());
         rest.End();
         play.Press(point);
     }},
    {"move", "move NAME [SECONDS] or move X Y [SECONDS]",
     [](Play& play, Rest& rest) {
         const Vec2 point = rest.AtPoint() ? rest.Point() : play.PointOf(rest.Name());
         const float seconds = rest.Number(0.3f);
         rest.End();
         play.MoveTo(point, seconds);
     }},
    {"release", "release", [](Play& play, Rest& rest) { rest.End(), play.Release(); }},
    {"wheel", "wheel STEPS [X Y]",
     [](Play& play, Rest& rest) {
         float steps = rest.Number();
         bool atPoint = !rest.Empty();
         Vec2 point = atPoint ? rest.Point() : Vec2{};
         rest.End();
         atPoint ? play.Wheel(steps, point) : play.Wheel(steps);
     }},
    {"key", "key NAME", [](Play& play, Rest& rest) { play.Key(rest.Name()), rest.End(); }},
    {"type", "type TEXT",
     [](Play& play, Rest& rest) {
         std::string text = rest.Name();
         while (!rest.Empty()) text += " " + rest.Name();
         play.Type(text);
     }},
    {"wait", "wait SECONDS", [](Play& play, Rest& rest) { play.Wait(rest.Number()), rest.End(); }},
    {"until", "until NAME [SECONDS]",
     [](Play& play, Rest& rest) {
         std::string name = rest.LongName();
         play.Until(name, rest.Number(60)), rest.End();
     }},
    {"open", "open WINDOW", [](Play& play, Rest& rest) { play.Open(rest.Name()), rest.End(); }},
    {"shot", "shot FILE", [](Play& play, Rest& rest) { play.Shot(rest.Name()), rest.End(); }},
    {"frames", "frames",
     [](Play& play, Rest& rest) {
         rest.End();
         std::puts(play.FrameCosts().c_str());
         std::fflush(stdout);
     }},
    {"list", "list",
     [](Play& play, Rest& rest) {
         rest.End();
         std::fputs(play.List().c_str(), stdout);
         std::fflush(stdout);
     }},
};

// Lines of a text that may still be being written; the game goes on while it waits for the next one.
class Lines {
 public:
    explicit Lines(const std::string& file) : _shared(std::make_shared<Shared>()) {
        if (file != "-") {
            std::ifstream in(file);
            if (!in) throw PlayError("cannot read " + file);
            for (std::string line; std::getline(in, line);) _shared->lines.push_back(line);
            _shared->ended = true;
            return;
        }
        std::thread([shared = _shared] {
            // Read without the stream: it is locked while it waits, and the program could not end.
            std::string rest;
            char piece[4096];
            for (ssize_t size; (size = ::read(0, piece, sizeof piece)) > 0;) {
                rest.append(piece, std::size_t(size));
                std::lock_guard guard(shared->lock);
                for (std::size_t end; (end = rest.find('\n')) != std::string::npos; rest.erase(0, end + 1))
                    shared->lines.push_back(rest.substr(0, end));
                shared->more.notify_one();
            }
            std::lock_guard guard(shared->lock);
            if (!rest.empty()) shared->lines.push_back(rest);
            shared->ended = true;
            shared->more.notify_one();
        }).detach();  // it may wait for ever for a line that nobody writes
    }
    // False at the end.
    bool Next(std::string& line, const std::function<void()>& meanwhile) {
        for (;;) {
            {
                std::unique_lock guard(_shared->lock);
                // On a stepped clock the game would run away from somebody who types.
                if (IsClockStepped()) _shared->more.wait(guard, [&] { return _shared->ended || !_shared->lines.empty(); });
                if (!_shared->lines.empty()) {
                    line = std::move(_shared->lines.front());
                    _shared->lines.pop_front();
                    return true;
                }
                if (_shared->ended) return false;
            }
            meanwhile();
        }
    }

 private:
    struct Shared {
        std::mutex lock;
        std::condition_variable more;
        std::deque<std::string> lines;
        bool ended = false;
    };
    std::shared_ptr<Shared> _shared;
};
}  // namespace

void Play::Do(std::string_view line) {
    auto words = Words(line);
    if (words.empty() || words[0].text.starts_with('#')) return;
    for (const Action& action : kActions)
        if (words[0].text == action.name) {
            Rest rest(std::move(words), action.usage);
            return action.run(*this, rest);
        }
    std::string known;
    for (const Action& action : kActions) known += std::string(known.empty() ? "" : ", ") + action.name;
    throw PlayError("'" + words[0].text + "' is none of " + known);
}

std::string Play::Usage(std::string_view indent) {
    std::string text;
    for (const Action& action : kActions) text.append(indent).append(action.usage).append("\n");
    return text;
}

void Play::DoAll(const std::string& file) {
    Lines lines(file);
    int number = 0;
    for (std::string line; lines.Next(line, [this] { Frames(1); });) {
        ++number;
        try {
            Do(line);
        } catch (const PlayError& error) {
            throw PlayError("line " + std::to_string(number) + ": " + error.what());
        }
    }
}

}  // namespace Engine
