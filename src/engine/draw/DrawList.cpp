#include "engine/draw/DrawList.h"

#include <cmath>

namespace {

bool Upright(const Affine& m) { return m.b == 0 && m.c == 0 && m.a > 0 && m.d > 0; }

void PaintPixels(const DrawCommand& command, Pixels pixels, const PixelRect& kept, int width, int height, Picture& to, const PixelRect& clip) {
    // The wanted part in pixels of the whole picture, and the pixels that there are of it.
    Rect wanted{command.part.x * float(width), command.part.y * float(height), command.part.w * float(width), command.part.h * float(height)};
    if (!pixels.data || wanted.w <= 0 || wanted.h <= 0) return;
    const Affine& place = command.place;
    Affine toSource = (place * Affine{1 / wanted.w, 0, 0, 1 / wanted.h, -wanted.x / wanted.w, -wanted.y / wanted.h}).Inverse();
    toSource.x -= float(kept.x), toSource.y -= float(kept.y);
    if (!Upright(place)) return BlitTurned(to, clip, pixels, toSource, command.shade);
    int left = int(std::lround(place.x)), top = int(std::lround(place.y));
    int w = int(std::lround(place.x + place.a)) - left, h = int(std::lround(place.y + place.d)) - top;
    if (w <= 0 || h <= 0) return;
    // Where the kept part lies within the target box.
    float scaleX = float(w) / wanted.w, scaleY = float(h) / wanted.h;
    float x0 = std::max(0.0f, (float(kept.x) - wanted.x) * scaleX), x1 = std::min(float(w), (float(kept.Right()) - wanted.x) * scaleX);
    float y0 = std::max(0.0f, (float(kept.y) - wanted.y) * scaleY), y1 = std::min(float(h), (float(kept.Bottom()) - wanted.y) * scaleY);
    int px = int(std::floor(x0 + 0.01f)), py = int(std::floor(y0 + 0.01f)), pw = int(std::ceil(x1 - 0.01f)) - px, ph = int(std::ceil(y1 - 0.01f)) - py;
    if (pw <= 0 || ph <= 0) return;
    Rect source{float(px) / scaleX + wanted.x - float(kept.x), float(py) / scaleY + wanted.y - float(kept.y), float(pw) / scaleX, float(ph) / scaleY};
    if (scaleX == 1 && scaleY == 1 && source.x == std::floor(source.x) && source.y == std::floor(source.y)) {
        PixelRect exact{int(source.x), int(source.y), pw, ph};
        if (PixelRect{0, 0, pixels.width, pixels.height}.Holds(exact))
            return Blit(to, clip.Cut({left, top, w, h}), pixels.Part(exact), left + px, top + py, command.shade);
    }
    Picture scaled(pw, ph);
    Resample(pixels, source, scaled);
    Blit(to, clip.Cut({left, top, w, h}), scaled, left + px, top + py, command.shade);
}

// The share of a turn from the top: drawn aside, cut, and laid on.
void PaintRadial(const DrawCommand& command, Picture& to, const PixelRect& clip, const SpriteData& sprite) {
    Picture aside(clip.w, clip.h);
    aside.Clear();
    DrawCommand moved = command;
    moved.place.x -= float(clip.x), moved.place.y -= float(clip.y);
    PaintPixels(moved, sprite.pixels, sprite.kept, sprite.width, sprite.height, aside, aside.Area());
    Affine inside = moved.place.Inverse();
    for (int y = 0; y < clip.h; ++y)
        for (int x = 0; x < clip.w; ++x) {
            Vec2 p = inside({float(x) + 0.5f, float(y) + 0.5f}) - Vec2{0.5f, 0.5f};
            float turn = std::atan2(command.counter ? -p.x : p.x, -p.y) / 6.2831853f;
            if (turn < 0) turn += 1;
            if (turn > command.amount) aside.Row(y)[x] = 0;
        }
    Blit(to, clip, aside, clip.x, clip.y, {});
}

}  // namespace

bool DrawCommand::SameAs(const DrawCommand& o) const {
    return kind == o.kind && what == o.what && version == o.version && clip == o.clip && pixel == o.pixel && amount == o.amount &&
           radial == o.radial && counter == o.counter && part == o.part && place.a == o.place.a && place.b == o.place.b &&
           place.c == o.place.c && place.d == o.place.d && place.x == o.place.x && place.y == o.place.y && shade.red == o.shade.red &&
           shade.green == o.shade.green && shade.blue == o.shade.blue && shade.alpha == o.shade.alpha && shade.grey == o.shade.grey;
}

void DrawList::Clear() {
    commands.clear();
    kept.clear();
}

void DrawList::Paint(Picture& to, const PixelRect& clip) const {
    for (const DrawCommand& command : commands) {
        PixelRect area = command.clip.Cut(clip);
        if (area.Empty()) continue;
        switch (command.kind) {
            case DrawCommand::Kind::Fill: FillRect(to, area, command.pixel); break;
            case DrawCommand::Kind::Text: PaintText(*static_cast<const TextLayout::Inside*>(command.what), to, area, command.place, command.shade); break;
            case DrawCommand::Kind::Kept: {
                const Picture& picture = static_cast<const KeptPicture*>(command.what)->Pixels();
                PaintPixels(command, picture, picture.Area(), picture.Width(), picture.Height(), to, area);
                break;
            }
            case DrawCommand::Kind::Sprite: {
                auto& sprite = *static_cast<const SpriteData*>(command.what);
                if (command.radial) {
                    PaintRadial(command, to, area, sprite);
                } else {
                    PaintPixels(command, sprite.pixels, sprite.kept, sprite.width, sprite.height, to, area);
                }
            }
        }
    }
}

void DrawList::Changes(const DrawList& before, std::vector<PixelRect>& changed) const {
    std::size_t first = 0, ours = commands.size(), theirs = before.commands.size();
    while (first < ours && first < theirs && commands[first].SameAs(before.commands[first])) ++first;
    while (ours > first && theirs > first && commands[ours - 1].SameAs(before.commands[theirs - 1])) --ours, --theirs;
    for (std::size_t i = first; i < ours; ++i) changed.push_back(commands[i].clip);
    for (std::size_t i = first; i < theirs; ++i) changed.push_back(before.commands[i].clip);
}
