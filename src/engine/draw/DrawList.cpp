#include "engine/draw/DrawList.h"

#include <cmath>

#include "engine/draw/ScaledCopies.h"

inline namespace Engine {

namespace {

struct Source {
    StoredPixels pixels;
    PixelRect kept;             // the part of the whole picture that `pixels` holds
    int width = 0, height = 0;  // of the whole
    bool opaque = false;
    bool lasting = false;  // its pixels don't change, so a scaled copy is worth keeping
};

int Round(float value) { return int(std::floor(value + 0.5f)); }

// Whether a place is in the range in which pixel coordinates are exact.
bool IsInRange(const Affine& place) {
    constexpr float kWidest = 1 << 15, kFarthest = 1 << 20;
    return std::abs(place.a) + std::abs(place.b) <= kWidest && std::abs(place.c) + std::abs(place.d) <= kWidest &&
           std::abs(place.x) <= kFarthest && std::abs(place.y) <= kFarthest;
}

// Scales and draws a picture without keeping the scaled copy. Does so for some rows at a time, because getting memory for all
// of them would cost more than the drawing.
void PaintOnce(const StoredPixels& from, Rect part, Picture& to, const PixelRect& cover, const PixelRect& area,
               const Shade& shade, float sharper = 0) {
    constexpr int kRows = 32;
    static Picture rows;
    const int rim = sharper > 0 ? 1 : 0;  // sharpening also reads the neighbours
    for (int y = area.y; y < area.Bottom(); y += kRows) {
        const PixelRect strip{area.x, y, area.w, std::min(kRows, area.Bottom() - y)},
            mixed = cover.Cut({strip.x - rim, strip.y - rim, strip.w + 2 * rim, strip.h + 2 * rim});
        rows.Resize(mixed.w, mixed.h);
        Resample(from, part, rows, {cover.x - mixed.x, cover.y - mixed.y, cover.w, cover.h}, rows.Area());
        if (sharper > 0) Sharpen(rows, sharper);
        Blit(to, strip, rows, mixed.x, mixed.y, shade);
    }
}

// Draws a scaled copy. Where the copy is only one pixel wide or high, that pixel is repeated.
void PaintCopy(Pixels copy, Picture& to, const PixelRect& cover, const PixelRect& area, const Shade& shade) {
    if (copy.width == cover.w)
        return Blit(to, area, {copy.data, cover.w, cover.h, copy.height == cover.h ? copy.stride : 0}, cover.x, cover.y, shade);
    for (int y = area.y; y < area.Bottom(); ++y) FillRect(to, {area.x, y, area.w, 1}, shade(*copy.Row(y - cover.y)));
}

void PaintTurned(const DrawCommand& command, const Source& source, const Rect& wanted, Picture& to, const PixelRect& clip) {
    const Affine& place = command.place;
    Affine toSource = (place * Affine{1 / wanted.w, 0, 0, 1 / wanted.h, -wanted.x / wanted.w, -wanted.y / wanted.h}).Inverse();
    toSource.x -= float(source.kept.x), toSource.y -= float(source.kept.y);
    // BlitTurned reads only four source pixels for each target pixel, which is too few when a picture shrinks a lot. So take a
    // smaller copy first. Its size changes in steps, so that one copy serves several frames.
    float shrink = std::max(std::hypot(place.a, place.c) / wanted.w, std::hypot(place.b, place.d) / wanted.h);
    if (source.lasting && shrink < 0.7f && shrink > 0) {
        const float width = float(source.pixels.width), height = float(source.pixels.height);
        float step = std::exp2(std::ceil(std::log2(shrink) * 3) / 3);
        ScaledCopies::Wanted smaller{command.what, command.version, {0, 0, width, height}};
        smaller.width = std::max(1, Round(width * step)), smaller.height = std::max(1, Round(height * step));
        toSource = Affine{float(smaller.width) / width, 0, 0, float(smaller.height) / height, 0, 0} * toSource;
        return BlitTurned(to, clip, ScaledCopies::Get(smaller, source.pixels), toSource, command.shade);
    }
    BlitTurned(to, clip, source.pixels.All(), toSource, command.shade);
}

void PaintPixels(const DrawCommand& command, const Source& source, Picture& to, const PixelRect& clip, int originX, int originY) {
    // The part that is to be drawn, in pixels of the whole picture.
    Rect wanted{command.part.x * float(source.width), command.part.y * float(source.height), command.part.w * float(source.width),
                command.part.h * float(source.height)};
    const Affine& place = command.place;
    if (source.pixels.width <= 0 || !(wanted.w > 0 && wanted.h > 0) || command.shade.Invisible() || !IsInRange(place)) return;
    if (place.b != 0 || place.c != 0 || command.smooth) {
        DrawCommand moved = command;
        moved.place.x -= float(originX), moved.place.y -= float(originY);
        return PaintTurned(moved, source, wanted, to, clip);
    }
    const bool flipX = place.a < 0, flipY = place.d < 0;
    const int left = Round(std::min(place.x, place.x + place.a)), top = Round(std::min(place.y, place.y + place.d));
    const int w = Round(std::max(place.x, place.x + place.a)) - left, h = Round(std::max(place.y, place.y + place.d)) - top;
    if (w <= 0 || h <= 0) return;
    PixelRect over{left - originX, top - originY, w, h}, area = clip.Cut(over);
    if (area.Empty()) return;

    // The part of that rectangle that the stored pixels cover. Transparent borders of a sprite aren't stored.
    float scaleX = float(w) / wanted.w, scaleY = float(h) / wanted.h;
    const PixelRect& kept = source.kept;
    int x0 = int(std::floor(std::max(0.0f, (float(kept.x) - wanted.x) * scaleX) + 0.01f));
    int y0 = int(std::floor(std::max(0.0f, (float(kept.y) - wanted.y) * scaleY) + 0.01f));
    int x1 = int(std::ceil(std::min(float(w), (float(kept.Right()) - wanted.x) * scaleX) - 0.01f));
    int y1 = int(std::ceil(std::min(float(h), (float(kept.Bottom()) - wanted.y) * scaleY) - 0.01f));
    if (x1 <= x0 || y1 <= y0) return;
    Rect part{float(x0) / scaleX + wanted.x - float(kept.x), float(y0) / scaleY + wanted.y - float(kept.y),
              float(x1 - x0) / scaleX, float(y1 - y0) / scaleY};
    PixelRect cover{over.x + (flipX ? w - x1 : x0), over.y + (flipY ? h - y1 : y0), x1 - x0, y1 - y0};
    area = area.Cut(cover);
    if (area.Empty()) return;

    if (scaleX == 1 && scaleY == 1 && !flipX && !flipY && part.x == std::floor(part.x) && part.y == std::floor(part.y)) {
        PixelRect exact{int(part.x), int(part.y), cover.w, cover.h};
        if (PixelRect{0, 0, source.pixels.width, source.pixels.height}.Holds(exact))
            return Blit(to, area, source.pixels.Rows(exact.y, exact.Bottom()).Part(exact), cover.x, cover.y, command.shade);
    }
    const int size = flipX || flipY ? 0 : cover.w * cover.h;
    const bool large = size > 128 * 1024;
    if (large && source.opaque && command.shade.Plain())
        return Resample(source.pixels, part, to, cover, area);  // opaque, like the ground: scale right into the target
    if ((source.lasting && !(large && command.rare)) || flipX || flipY) {
        ScaledCopies::Wanted copy{command.what, command.version, part, cover.w, cover.h, flipX, flipY};
        if (!command.rare || size < 8 * 1024 || !ScaledCopies::IsFirst(copy))
            return PaintCopy(ScaledCopies::Get(copy, source.pixels), to, cover, area, command.shade);
    }
    if (!source.lasting) return PaintOnce(source.pixels, part, to, cover, area, command.shade);
    PaintOnce(source.pixels, part, to, cover, area, command.shade, ScaledCopies::Sharper(part, cover.w, cover.h));
}

Source SourceOf(const DrawCommand& command) {
    if (command.kind == DrawCommand::Kind::Kept) {
        const Pixels pixels = static_cast<const KeptPicture*>(command.what)->Shown();
        return {pixels, {0, 0, pixels.width, pixels.height}, pixels.width, pixels.height};
    }
    auto& sprite = *static_cast<const SpriteData*>(command.what);
    return {sprite.pixels, sprite.kept, sprite.width, sprite.height, sprite.opaque, true};
}

// Draws only a sector, which begins at the top: draws all into another picture, clears the rest there, and draws that picture.
void PaintRadial(const DrawCommand& command, Picture& to, const PixelRect& clip, int originX, int originY) {
    Picture aside(clip.w, clip.h);
    aside.Clear();
    DrawCommand whole = command;
    whole.radial = false;
    PaintCommand(whole, aside, aside.Area(), originX + clip.x, originY + clip.y);
    Affine toUnit = command.place.Inverse();
    for (int y = 0; y < clip.h; ++y)
        for (int x = 0; x < clip.w; ++x) {
            Vec2 p = toUnit({float(originX + clip.x + x) + 0.5f, float(originY + clip.y + y) + 0.5f}) - Vec2{0.5f, 0.5f};
            float turn = std::atan2(command.counter ? -p.x : p.x, -p.y) / 6.2831853f;
            if (turn < 0) turn += 1;
            if (turn > command.amount) aside.Row(y)[x] = 0;
        }
    Blit(to, clip, aside, clip.x, clip.y, {});
}

}  // namespace

void PaintCommand(const DrawCommand& command, Picture& to, const PixelRect& clip, int originX, int originY) {
    PixelRect own{command.clip.x - originX, command.clip.y - originY, command.clip.w, command.clip.h}, area = own.Cut(clip);
    if (area.Empty()) return;
    switch (command.kind) {
        case DrawCommand::Kind::Fill: return FillRect(to, area, command.pixel);
        case DrawCommand::Kind::Text: {
            Affine place = command.place;
            place.x -= float(originX), place.y -= float(originY);
            return PaintText(*static_cast<const TextLayout::Data*>(command.what), to, area, place, command.shade);
        }
        case DrawCommand::Kind::Kept:
        case DrawCommand::Kind::Sprite:
            if (command.radial) return PaintRadial(command, to, area, originX, originY);
            return PaintPixels(command, SourceOf(command), to, area, originX, originY);
    }
}

void DrawList::Clear() {
    commands.clear();
    kept.clear();
}

void DrawList::Paint(Picture& to, const PixelRect& clip) const {
    for (const DrawCommand& command : commands) PaintCommand(command, to, clip);
}

void DrawList::Changes(const DrawList& before, std::vector<PixelRect>& changed) const {
    std::size_t first = 0, ours = commands.size(), theirs = before.commands.size();
    while (first < ours && first < theirs && commands[first] == before.commands[first]) ++first;
    while (ours > first && theirs > first && commands[ours - 1] == before.commands[theirs - 1]) --ours, --theirs;
    for (std::size_t i = first; i < ours; ++i) changed.push_back(commands[i].clip);
    for (std::size_t i = first; i < theirs; ++i) changed.push_back(before.commands[i].clip);
}

}  // namespace Engine
