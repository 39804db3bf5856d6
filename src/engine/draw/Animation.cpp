#include "engine/draw/Animation.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>

#include "base/Json.h"
#include "base/Log.h"
#include "engine/Files.h"
#include "engine/draw/SpriteData.h"

inline namespace Engine {

// ---- the files' content
namespace {

struct PartText {
    std::string Sprite, Parent;
    std::vector<float> At, Pivot, On;
    int Order = 0;
    friend void Describe(auto& f, PartText& p) {
        f("sprite", p.Sprite)("parent", p.Parent)("at", p.At)("pivot", p.Pivot)("on", p.On)("order", p.Order);
    }
};
using KeyTexts = std::vector<std::vector<float>>;
struct TrackText {
    KeyTexts Move, Turn, Size, Alpha;
    std::vector<std::vector<RawJson>> Sprite;
    friend void Describe(auto& f, TrackText& t) {
        f("move", t.Move)("turn", t.Turn)("size", t.Size)("alpha", t.Alpha)("sprite", t.Sprite);
    }
};
struct MovementText {
    float Length = 0;
    bool Loop = true;
    std::map<std::string, TrackText> Tracks;
    friend void Describe(auto& f, MovementText& m) { f("length", m.Length)("loop", m.Loop)("tracks", m.Tracks); }
};
struct FileText {
    std::map<std::string, PartText> Parts;
    std::map<std::string, std::map<std::string, std::string>> Skins;
    std::map<std::string, MovementText> Animations;
    friend void Describe(auto& f, FileText& t) { f("parts", t.Parts)("skins", t.Skins)("animations", t.Animations); }
};

}  // namespace

// ---- prepared for playing
struct Curve {
    struct Key {
        float time, value, slope;
    };
    std::vector<Key> keys;

    float At(float time, float without) const {
        if (keys.empty()) return without;
        if (time <= keys.front().time) return keys.front().value;
        if (time >= keys.back().time) return keys.back().value;
        std::size_t next = 1;
        while (keys[next].time <= time) ++next;
        const Key &a = keys[next - 1], &b = keys[next];
        float length = b.time - a.time, t = (time - a.time) / length, u = 1 - t;
        return u * u * (1 + 2 * t) * a.value + t * t * (3 - 2 * t) * b.value + t * u * length * (u * a.slope - t * b.slope);
    }

    // Chooses slopes with which the curve stays between the values of two neighbouring keys. If the first and the last value
    // are equal, the curve also loops smoothly.
    void Smooth() {
        auto rise = [&](std::size_t i) {
            return (keys[i + 1].value - keys[i].value) / std::max(1e-6f, keys[i + 1].time - keys[i].time);
        };
        auto between = [](float one, float other) { return one * other <= 0 ? 0 : 2 * one * other / (one + other); };
        if (keys.size() < 2) return;
        std::size_t last = keys.size() - 1;
        for (std::size_t i = 1; i < last; ++i) keys[i].slope = between(rise(i - 1), rise(i));
        bool round = keys.front().value == keys.back().value;
        keys.front().slope = round ? between(rise(last - 1), rise(0)) : rise(0);
        keys.back().slope = round ? keys.front().slope : rise(last - 1);
    }
};

struct Track {
    int part = 0;
    Curve x, y, turn, wide, high, alpha;
    std::vector<std::pair<float, const SpriteData*>> sprites;
    bool moves = false;

    // Whether the part looks the same all the time.
    bool IsStill() const {
        const Curve* const curves[] = {&x, &y, &turn, &wide, &high, &alpha};
        return std::ranges::all_of(curves, [](const Curve* curve) { return curve->keys.size() < 2; }) &&
               std::ranges::all_of(sprites, [](const auto& key) { return key.first <= 0; });
    }
};
struct Movement {
    std::string name;
    float length = 0;
    bool loop = true, isStill = false;
    std::vector<Track> tracks;
};
struct AnimationFile {
    struct Part {
        std::string name;
        const SpriteData* sprite = nullptr;
        Vec2 at, pivot{-1, -1};
        std::optional<Vec2> on;  // its place on the parent's sprite, as shares of the size
        int parent = -1, order = 0;
    };
    std::vector<Part> parts;  // a parent before its children
    std::vector<int> drawn;   // indexes of the parts in the order of drawing
    std::vector<std::pair<std::string, std::vector<const SpriteData*>>> skins;
    std::vector<Movement> movements;

    const Movement* Find(std::string_view name) const {
        for (const Movement& movement : movements)
            if (movement.name == name) return &movement;
        return nullptr;
    }
};

namespace {

struct Library {
    std::string folder;
    std::map<std::string, std::shared_ptr<const AnimationFile>, std::less<>> files;
} library;

// Whether all numbers are in a sensible range. Larger ones can only be mistakes.
bool IsInRange(const FileText& text) {
    constexpr float kFarthest = 10'000;
    const auto inRange = [](const std::vector<float>& numbers) {
        return std::ranges::all_of(numbers, [](float number) { return std::abs(number) <= kFarthest; });
    };
    const auto allInRange = [&](const KeyTexts& keys) { return std::ranges::all_of(keys, inRange); };
    for (auto& [id, part] : text.Parts)
        if (!inRange(part.At) || !inRange(part.Pivot) || !inRange(part.On)) return false;
    for (auto& [id, movement] : text.Animations) {
        if (!inRange({movement.Length})) return false;
        for (auto& [part, track] : movement.Tracks)
            if (!allInRange(track.Move) || !allInRange(track.Turn) || !allInRange(track.Size) || !allInRange(track.Alpha))
                return false;
    }
    return true;
}

std::shared_ptr<const AnimationFile> Build(const FileText& text, const std::string& name) {
    auto file = std::make_shared<AnimationFile>();
    auto warn = [&](const std::string& what) { LogLine(LogLevel::Warning, "Figure '" + name + "': " + what); };
    std::map<std::string, int> places;
    // Each round adds the parts whose parent has been added. The parents of those left in the end are missing or form a circle.
    for (std::size_t before = 1; before != file->parts.size();) {
        before = file->parts.size();
        for (auto& [id, part] : text.Parts) {
            if (places.contains(id) || (!part.Parent.empty() && !places.contains(part.Parent))) continue;
            places[id] = int(file->parts.size());
            AnimationFile::Part& made = file->parts.emplace_back();
            made.name = id;
            made.sprite = Sprites::Get(part.Sprite).Data();
            made.parent = part.Parent.empty() ? -1 : places[part.Parent];
            made.order = part.Order;
            if (part.At.size() == 2) made.at = {part.At[0], part.At[1]};
            if (part.Pivot.size() == 2) made.pivot = {part.Pivot[0], part.Pivot[1]};
            if (part.On.size() == 2) made.on = {part.On[0], part.On[1]};
        }
        if (file->parts.empty()) break;
    }
    for (auto& [id, part] : text.Parts)
        if (!places.contains(id)) warn("part '" + id + "' has no parent '" + part.Parent + "'");
    for (int i = 0; i < int(file->parts.size()); ++i) file->drawn.push_back(i);
    std::stable_sort(file->drawn.begin(), file->drawn.end(),
                     [&](int a, int b) { return file->parts[std::size_t(a)].order < file->parts[std::size_t(b)].order; });

    for (auto& [skin, sprites] : text.Skins) {
        auto& [id, list] = file->skins.emplace_back(skin, std::vector<const SpriteData*>());
        for (auto& part : file->parts) list.push_back(part.sprite);
        for (auto& [part, sprite] : sprites) {
            if (places.contains(part)) {
                list[std::size_t(places[part])] = Sprites::Get(sprite).Data();
            } else {
                warn("skin '" + skin + "' has a sprite for the part '" + part + "', which does not exist");
            }
        }
    }
    for (auto& [id, movement] : text.Animations) {
        Movement& made = file->movements.emplace_back();
        made.name = id, made.length = movement.Length, made.loop = movement.Loop;
        for (auto& [part, track] : movement.Tracks) {
            if (!places.contains(part)) {
                warn("animation '" + id + "' moves the part '" + part + "', which does not exist");
                continue;
            }
            Track& curves = made.tracks.emplace_back();
            curves.part = places[part];
            auto read = [](const KeyTexts& keys, std::size_t place, Curve& curve) {
                for (auto& key : keys)
                    if (key.size() > place) curve.keys.push_back({key[0], key[place], 0});
                curve.Smooth();
            };
            read(track.Move, 1, curves.x), read(track.Move, 2, curves.y);
            read(track.Turn, 1, curves.turn), read(track.Alpha, 1, curves.alpha);
            read(track.Size, 1, curves.wide), read(track.Size, 2, curves.high);
            for (auto& key : track.Sprite) {
                float time = 0;
                std::string sprite;
                if (key.size() == 2 && FromJson(key[0].Text, time) && FromJson(key[1].Text, sprite))
                    curves.sprites.emplace_back(time, Sprites::Get(sprite).Data());
            }
            curves.moves = !track.Move.empty() || !track.Turn.empty() || !track.Size.empty();
        }
        made.isStill = std::ranges::all_of(made.tracks, &Track::IsStill);
    }
    return file;
}

std::shared_ptr<const AnimationFile> Load(std::string_view name) {
    if (auto known = library.files.find(name); known != library.files.end()) return known->second;
    auto& file = library.files[std::string(name)];
    const std::string own = std::string(name) + ".json",
                      path = library.folder.empty() ? Files::Content("animations/" + own) : library.folder + "/" + own;
    std::string error = "it is missing";
    FileText read;
    const auto text = Files::Read(path);
    const bool isRead = text && FromJson(*text, read, &error);
    if (isRead && IsInRange(read))
        file = Build(read, std::string(name));
    else
        LogLine(LogLevel::Warning, path + ": " + (isRead ? "a number in it is too large" : error));
    return file;
}

}  // namespace

void OpenAnimations(const std::string& folder) { library = {folder, {}}; }

bool AnimationPlayer::Load(std::string_view name) {
    *this = {};
    _file = ::Load(name);
    return _file != nullptr;
}

bool AnimationPlayer::SetSkin(std::string_view skin) {
    if (!_file) return false;
    if (skin.empty()) return _skin = -1, true;
    for (std::size_t i = 0; i < _file->skins.size(); ++i)
        if (_file->skins[i].first == skin) return _skin = int(i), true;
    return false;
}

std::vector<std::string> AnimationPlayer::Animations() const {
    std::vector<std::string> names;
    if (_file)
        for (const Movement& movement : _file->movements) names.push_back(movement.name);
    return names;
}
bool AnimationPlayer::Has(std::string_view animation) const { return _file && _file->Find(animation); }
bool AnimationPlayer::Loops(std::string_view animation) const {
    const Movement* found = _file ? _file->Find(animation) : nullptr;
    return found && found->loop;
}
float AnimationPlayer::Duration(std::string_view animation) const {
    const Movement* found = _file ? _file->Find(animation) : nullptr;
    return found ? found->length : 0;
}

void AnimationPlayer::Play(std::string_view animation, PlayOptions options) {
    const Movement* found = _file ? _file->Find(animation) : nullptr;
    if (!found) return;
    _movement = found;
    _name = animation;
    _time = std::clamp(options.from, 0.0f, 1.0f) * found->length;
    _loop = options.loop;
    _onPass = std::move(options.onPass);
    _playing = true;
}

void AnimationPlayer::Stop() { _playing = false; }
float AnimationPlayer::Progress() const {
    return _movement && _movement->length > 0 ? _time / _movement->length : _movement && !_playing ? 1 : 0;
}

bool AnimationPlayer::Step(float seconds) {
    if (!_playing || seconds < 0) return false;
    const bool moves = !_movement->isStill;
    _time += seconds;
    if (_time < _movement->length) return moves;
    const bool ends = !_loop || _movement->length <= 0;
    _time = ends ? _movement->length : std::fmod(_time, _movement->length);
    _playing = !ends;
    if (_onPass) {
        auto call = _onPass;  // a copy, as the call may play something else
        call();
    }
    return moves;
}

void AnimationPlayer::ComputePoses(std::vector<Part>& poses, std::vector<Affine>& places) const {
    const std::size_t count = _file ? _file->parts.size() : 0;
    places.resize(count), poses.resize(count);
    auto pivotOf = [&](std::size_t i) {
        const AnimationFile::Part& part = _file->parts[i];
        const SpriteData& sprite = *poses[i].sprite;
        return part.pivot.x < 0 ? sprite.front : Vec2{part.pivot.x * float(sprite.width), part.pivot.y * float(sprite.height)};
    };
    for (std::size_t i = 0; i < count; ++i) {
        const AnimationFile::Part& part = _file->parts[i];
        const Track* track = nullptr;
        if (_movement)
            for (const Track& one : _movement->tracks)
                if (one.part == int(i)) track = &one;
        Part& pose = poses[i];
        pose = {_skin < 0 ? part.sprite : _file->skins[std::size_t(_skin)].second[i], {}, 1, false};
        Vec2 moved, size{1, 1};
        float turn = 0;
        if (track) {
            moved = {track->x.At(_time, 0), track->y.At(_time, 0)};
            turn = track->turn.At(_time, 0);
            size = {track->wide.At(_time, 1), track->high.At(_time, 1)};
            pose.alpha = track->alpha.At(_time, 1);
            pose.moves = track->moves;
            for (auto& [time, sprite] : track->sprites)
                if (time <= _time) pose.sprite = sprite;
        }
        if (part.parent >= 0) {
            const auto above = std::size_t(part.parent);
            Vec2 at = part.at - _file->parts[above].at;
            if (const SpriteData* under = poses[above].sprite; part.on && under)
                at = Vec2{part.on->x * float(under->width), part.on->y * float(under->height)} - pivotOf(above);
            places[i] = places[above] * Affine::Of(at + moved, turn, size);
            pose.alpha *= poses[above].alpha;
            pose.moves |= poses[above].moves;
        } else {
            places[i] = Affine::Of(part.at + moved, turn, size);
        }
        if (!pose.sprite) continue;
        Vec2 pivot = pivotOf(i);
        pose.place = places[i] * Affine{1, 0, 0, 1, -pivot.x, -pivot.y};
    }
}

static thread_local std::vector<Affine> places;
static thread_local std::vector<AnimationPlayer::Part> poses;

void AnimationPlayer::Pose(std::vector<Part>& parts) const {
    if (!_file) return;
    ComputePoses(poses, places);
    for (int i : _file->drawn)
        if (const Part& pose = poses[std::size_t(i)]; pose.sprite && pose.alpha > 0) parts.push_back(pose);
}

std::optional<Vec2> AnimationPlayer::PlaceOf(std::string_view part) const {
    ComputePoses(poses, places);
    for (std::size_t i = 0; i < poses.size(); ++i)
        if (_file->parts[i].name == part) return places[i]({0, 0});
    return {};
}

Rect AnimationPlayer::Bounds() const {
    std::vector<Part> parts;
    Pose(parts);
    if (parts.empty()) return {};
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (const Part& part : parts) {
        const auto w = float(part.sprite->width), h = float(part.sprite->height);
        for (Vec2 corner : {Vec2{0, 0}, Vec2{w, 0}, Vec2{0, h}, Vec2{w, h}}) {
            Vec2 at = part.place(corner);
            low = {std::min(low.x, at.x), std::min(low.y, at.y)};
            high = {std::max(high.x, at.x), std::max(high.y, at.y)};
        }
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace Engine
