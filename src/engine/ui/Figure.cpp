#include "engine/ui/Figure.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/Time.h"
#include "engine/draw/SpriteData.h"

inline namespace Engine {

bool Figure::Load(std::string_view name) {
    _name = name;
    const bool loaded = _player.Load(name);
    _bounds = _player.Bounds();
    MarkLayout(Host());
    PlaceChildren();
    return loaded;
}

bool Figure::SetSkin(std::string_view skin) {
    const bool known = _player.SetSkin(skin);
    PlaceChildren();
    return known;
}

void Figure::Play(std::string_view animation, std::function<void()> ended, float from) {
    _waiting = 0;
    if (_player.Has(animation)) {
        _player.Play(animation, {.loop = _player.Loops(animation), .from = from, .onPass = std::move(ended)});
        PlaceChildren();
        return;
    }
    LogLine(LogLevel::Warning, "Figure '" + _name + "' has no animation '" + std::string(animation) + "'");
    if (ended) ended();
}

bool Figure::Attach(Object& child, std::string_view part) {
    std::erase_if(_attached, [&](const Attachment& one) { return !one.child || &*one.child == &child; });
    if (!_player.PlaceOf(part)) {
        LogLine(LogLevel::Warning, "Figure '" + _name + "' has no part '" + std::string(part) + "'");
        return false;
    }
    _attached.push_back({Ref(child), std::string(part)});
    PlaceChildren();
    return true;
}

void Figure::Update() {
    if (_player.IsPlaying()) {
        _waiting += Time::Delta() * Speed;
        if (_waiting >= Time::kHalfRateSeconds) _player.Step(std::exchange(_waiting, 0.0f));
    }
    PlaceChildren();  // the rectangle may have another size now
}

void Figure::PlaceChildren() {
    if (_attached.empty()) return;
    const Affine frame = Frame();
    for (Attachment& one : _attached)
        if (auto place = _player.PlaceOf(one.part); place && one.child) one.child->SetPosition(frame(*place));
}

Affine Figure::Frame() const {
    const ::Rect to = Rect().Local();
    if (!KeepAspect || _bounds.w <= 0 || _bounds.h <= 0) return {1, 0, 0, 1, to.x + to.w / 2, to.y};
    const float scale = std::min(to.w / _bounds.w, to.h / _bounds.h);
    const Vec2 middle = to.Center(), own = _bounds.Center();
    return {scale, 0, 0, scale, middle.x - own.x * scale, middle.y - own.y * scale};
}

SizeHint Figure::GetSizeHint(int axis) const { return {-1, axis ? _bounds.h : _bounds.w, -1}; }

void Figure::Draw(Painter& painter) {
    static std::vector<AnimationPlayer::Part> parts;
    parts.clear();
    _player.Pose(parts);
    const Affine place = painter.Place, frame = place * Frame();
    const Color tint = painter.Tint;
    for (const AnimationPlayer::Part& part : parts) {
        painter.Place = frame * part.place;
        painter.Tint = tint * Color{1, 1, 1, part.alpha};
        painter.Smooth = part.moves;
        painter.Draw(Sprite(part.sprite), {0, 0, float(part.sprite->width), float(part.sprite->height)});
    }
    painter.Place = place, painter.Tint = tint, painter.Smooth = false;
}

}  // namespace Engine
