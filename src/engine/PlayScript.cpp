#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cmath>
#include <condition_variable>
#include <cstdio>
#include <deque>
#include <fstream>
#include <mutex>
#include <thread>

#include "base/Clock.h"
#include "engine/Play.h"

// Runs scripts: text files with one action per line.

inline namespace Engine {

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

// The words after the action's name. Each call takes the next ones.
class Arguments {
 public:
    Arguments(std::vector<Word> words, const char* usage) : _words(std::move(words)), _usage(usage) {}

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
    // Whether a point comes next, "300 200", and not a name.
    bool AtPoint() const {
        float value;
        return _next + 1 < _words.size() && _words[_next].IsNumber(value) && _words[_next + 1].IsNumber(value);
    }
    std::string Name() {
        if (Empty()) Complain();
        return _words[_next++].text;
    }
    // Takes a name that may contain spaces. A number ends it.
    std::string LongName() {
        std::string name = Name();
        for (float value; !Empty() && !_words[_next].IsNumber(value);) name += " " + _words[_next++].text;
        return name;
    }
    void End() const {
        if (!Empty()) Complain();
    }

 private:
    [[noreturn]] void Complain() const { throw PlayError(std::string("usage: ") + _usage); }

    std::vector<Word> _words;
    std::size_t _next = 1;
    const char* _usage;
};

struct Action {
    const char *name, *usage, *help;
    void (*run)(Play&, Arguments&);
};

constexpr Action kActions[] = {
    {"tap", "tap NAME or tap X Y", "press and release",
     [](Play& play, Arguments& rest) {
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
    {"hold", "hold NAME [SECONDS] or hold X Y [SECONDS]", "press, wait and release",
     [](Play& play, Arguments& rest) {
         bool atPoint = rest.AtPoint();
         Vec2 point = atPoint ? rest.Point() : Vec2{};
         std::string name = atPoint ? "" : rest.LongName();
         float seconds = rest.Number(0.8f);
         rest.End();
         atPoint ? play.Hold(point, seconds) : play.Hold(name, seconds);
     }},
    {"drag", "drag FROM TO [SECONDS], each a name or X Y", "press, move and release",
     [](Play& play, Arguments& rest) {
         Vec2 points[2];
         std::string names[2];
         for (int i = 0; i < 2; ++i) rest.AtPoint() ? void(points[i] = rest.Point()) : void(names[i] = rest.Name());
         float seconds = rest.Number(0.5f);
         rest.End();
         for (int i = 0; i < 2; ++i)
             if (!names[i].empty()) points[i] = play.PointOf(names[i]);
         play.Drag(points[0], points[1], seconds);
     }},
    {"press", "press NAME or press X Y", "press without releasing",
     [](Play& play, Arguments& rest) {
         const Vec2 point = rest.AtPoint() ? rest.Point() : play.PointOf(rest.LongName());
         rest.End();
         play.Press(point);
     }},
    {"move", "move NAME [SECONDS] or move X Y [SECONDS]", "move the pressed pointer there",
     [](Play& play, Arguments& rest) {
         const Vec2 point = rest.AtPoint() ? rest.Point() : play.PointOf(rest.Name());
         const float seconds = rest.Number(0.3f);
         rest.End();
         play.MoveTo(point, seconds);
     }},
    {"release", "release", "end the press", [](Play& play, Arguments& rest) { rest.End(), play.Release(); }},
    {"wheel", "wheel STEPS [X Y]", "turn the mouse wheel; above 0: away from you",
     [](Play& play, Arguments& rest) {
         float steps = rest.Number();
         bool atPoint = !rest.Empty();
         Vec2 point = atPoint ? rest.Point() : Vec2{};
         rest.End();
         atPoint ? play.Wheel(steps, point) : play.Wheel(steps);
     }},
    {"key", "key NAME", "press a key: Escape, Return, A ...",
     [](Play& play, Arguments& rest) { play.Key(rest.Name()), rest.End(); }},
    {"type", "type TEXT", "type into the text field that was tapped",
     [](Play& play, Arguments& rest) {
         std::string text = rest.Name();
         while (!rest.Empty()) text += " " + rest.Name();
         play.Type(text);
     }},
    {"wait", "wait SECONDS", "let time pass", [](Play& play, Arguments& rest) { play.Wait(rest.Number()), rest.End(); }},
    {"until", "until NAME [SECONDS]", "wait for a NAME of --until, or until NAME can be touched",
     [](Play& play, Arguments& rest) {
         std::string name = rest.LongName();
         play.Until(name, rest.Number(60)), rest.End();
     }},
    {"close", "close", "close all windows", [](Play& play, Arguments& rest) { rest.End(), play.Close(); }},
    {"find", "find NAME", "move the map until NAME can be touched",
     [](Play& play, Arguments& rest) { play.Find(rest.LongName()), rest.End(); }},
    {"open", "open WINDOW", "show the template of a window, without data",
     [](Play& play, Arguments& rest) { play.Open(rest.Name()), rest.End(); }},
    {"shot", "shot FILE", "save a screenshot", [](Play& play, Arguments& rest) { play.Shot(rest.Name()), rest.End(); }},
    {"frames", "frames", "print how long the frames since the last \"frames\" took",
     [](Play& play, Arguments& rest) {
         rest.End();
         std::puts(play.FrameCosts().c_str());
         std::fflush(stdout);
     }},
    {"list", "list", "print the names, texts and positions of everything on the screen",
     [](Play& play, Arguments& rest) {
         rest.End();
         std::fputs(play.List().c_str(), stdout);
         std::fflush(stdout);
     }},
};

// The lines of a file, or of standard input, which a thread reads so that the game can run on while it waits for the next line.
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
            // read() instead of std::cin, which stays locked while it waits, so that the program could not exit.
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
        }).detach();  // never joined: it may wait for input for ever
    }
    // Waits for the next line, calling `meanwhile` again and again. False when the text has ended or the program is to end.
    bool Next(std::string& line, const std::function<void()>& meanwhile) {
        for (;;) {
            {
                std::unique_lock guard(_shared->lock);
                // On a stepped clock no frames run meanwhile: hours of game time would pass while somebody types.
                constexpr std::chrono::milliseconds kLook{200};
                const auto isThere = [&] { return _shared->ended || !_shared->lines.empty(); };
                while (IsClockStepped() && !_shared->more.wait_for(guard, kLook, isThere))
                    if (App::IsToEnd()) return false;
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
            Arguments rest(std::move(words), action.usage);
            return action.run(*this, rest);
        }
    std::string known;
    for (const Action& action : kActions) known += std::string(known.empty() ? "" : ", ") + action.name;
    throw PlayError("there is no action '" + words[0].text + "', only " + known);
}

std::string Play::Usage(std::string_view indent) {
    std::string text;
    for (const Action& action : kActions) {
        std::string usage = action.usage;
        usage.resize(44, ' ');
        text.append(indent).append(usage).append(action.help).append("\n");
    }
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
            const bool byHand = file == "-" && (isatty(STDIN_FILENO) || IsClockStepped());
            if (!byHand || App::IsEnding()) throw PlayError("line " + std::to_string(number) + ": " + error.what());
            std::fprintf(stderr, "%s\n", error.what());  // typed by hand: go on with the next line
        }
    }
}

}  // namespace Engine
