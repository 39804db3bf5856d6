#include <cmath>

#include "engine/draw/DrawList.h"
#include "engine/draw/Font.h"
#include "engine/draw/TextLayoutData.h"

inline namespace Engine {

unsigned TextVersion(const TextLayout::Data& text) { return text.version; }

Rect TextBounds(const TextLayout::Data& text) {
    float margin = text.size * 0.5f, x = std::max(0.0f, text.used.x - text.box.x) + margin,
          y = std::max(0.0f, text.used.y - text.box.y) + margin;
    return {-x, -y, text.box.x + 2 * x, text.box.y + 2 * y};
}

void PaintText(const TextLayout::Data& text, Picture& to, const PixelRect& clip, const Affine& place, const Shade& shade) {
    float scale = std::hypot(place.b, place.d);
    if (scale * text.size < 1) return;
    bool isUpright = place.b == 0 && place.c == 0 && place.a > 0 && place.d < 0;
    if (!isUpright || std::abs(place.a + place.d) > 0.01f * scale) {  // turned or distorted: draw it upright into a picture first
        float margin = std::ceil(text.size * scale * 0.5f);
        float width = std::max(text.box.x, text.used.x), height = std::max(text.box.y, text.used.y);
        float left = std::min(0.0f, (text.box.x - text.used.x) / 2), below = std::min(0.0f, (text.box.y - text.used.y) / 2);
        Picture straight(int(std::ceil(width * scale + 2 * margin)), int(std::ceil(height * scale + 2 * margin)));
        straight.Clear();
        Affine upright{scale, 0, 0, -scale, margin - left * scale, float(straight.Height()) - margin + below * scale};
        PaintText(text, straight, straight.Area(), upright, {});
        return BlitTurned(to, clip, straight, upright * place.Inverse(), shade);
    }
    const TextColors& colors = text.style.Colors;
    const float pixels = text.size * scale, line = colors.Outline.a > 0 ? text.style.OutlineWidth * pixels : 0;
    const int shown = text.visible < 0 ? int(text.letters.size()) : std::min(text.visible, int(text.letters.size()));

    // Draws the shadows, the outlines or the faces of all letters: one pass for each, so that no outline covers another letter.
    auto pass = [&](const Color& all, bool face, float grow, float drop) {
        if (all.a <= 0 && !face) return;
        for (int i = 0; i < shown; ++i) {
            const auto& letter = text.letters[std::size_t(i)];
            if (letter.sprite || letter.code == ' ' || letter.code == '\n') continue;
            Color color = face && letter.colored ? letter.color : all;
            if (color.a <= 0 || (letter.colored && letter.color.a <= 0)) continue;
            Vec2 pen = place({letter.x, letter.y});
            float size = pixels * letter.factor, quarter = std::floor(pen.x * 4 + 0.5f);
            int x = int(std::floor(quarter / 4)), phase = int(quarter) - x * 4, y = int(std::lround(pen.y + drop));
            if (x - int(size) > clip.Right() || x + int(2 * size) < clip.x || y - int(2 * size) > clip.Bottom() ||
                y + int(size) < clip.y)
                continue;
            const Font::Glyph& glyph = Font::Shape(letter.face, letter.code, letter.bold, size, phase, grow);
            BlitMask(to, clip, glyph.cover.data(), glyph.width, glyph.height, x + glyph.left, y + glyph.top,
                     shade(PixelOf(color)));
        }
    };
    pass(colors.Underlay, false, line, std::max(1.0f, pixels * 0.07f));
    if (line > 0) pass(colors.Outline, false, line, 0);
    pass(colors.Face, true, 0, 0);

    for (int i = 0; i < shown; ++i) {
        const auto& letter = text.letters[std::size_t(i)];
        if (!letter.sprite) continue;
        DrawList one;
        DrawCommand& command = one.commands.emplace_back();
        float size = 1.2f * letter.factor * text.size;
        command.what = letter.sprite;
        command.place = place * Affine{letter.advance * text.size, 0, 0, -size, letter.x, letter.y + size * 0.83f};
        command.shade = shade;
        command.clip = clip;
        one.Paint(to, clip);
    }
}

}  // namespace Engine
