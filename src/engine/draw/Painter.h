#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "base/Vector.h"
#include "engine/draw/Pixels.h"
#include "engine/draw/Sprite.h"

inline namespace Engine {

class TextLayout;
class KeptPicture;
class DrawList;

// How much of a picture shows, 0 to 1, and from which side it fills.
struct Filled {
    enum Way {
        FromLeft,
        FromRight,
        FromBottom,
        FromTop,
        Clockwise,
        CounterClockwise
    } way = FromLeft;  // the last two begin at the top
    float amount = 1;
};

// Draws into a picture. Coordinates are pixels from the lower left corner, y up, or what `Place` makes of them.
// It only notes what is to be drawn: each frame everything is drawn again, and what is as it was costs almost nothing.
class Painter {
 public:
    Painter(DrawList& list, int width, int height);

    Affine Place;         // from the coordinates of the calls to pixels
    Color Tint;           // multiplies every colour; its alpha fades
    float Grey = 0;       // 1 draws in shades of grey
    bool Smooth = false;  // sprites may stand between two pixels, as slow movements need it

    void Draw(Sprite sprite, Rect to);                 // stretched to the rectangle
    void DrawPart(Sprite sprite, Rect part, Rect to);  // part in shares of the whole, {0, 0, 1, 1}
    void DrawFilled(Sprite sprite, Rect to, Filled filled);
    void DrawSliced(Sprite sprite, Rect to, float borderScale = 1);  // in nine parts: corners keep their size, times borderScale
    void DrawTiled(Sprite sprite, Rect to);                          // repeated in its own size, from the lower left
    void Fill(Rect rect, Color color);
    void Draw(const TextLayout& text, Vec2 lowerLeft);  // the lower left corner of its box
    void Draw(const std::shared_ptr<KeptPicture>& picture, Rect to);

    // Nothing is drawn outside, until PopClip. Clips add up. With a turned Place it is the box around the rectangle.
    void PushClip(Rect rect);
    void PopClip();
    // Whether anything of it could show: a cheap way to skip what is scrolled out.
    bool Shows(Rect rect) const;

    int Width() const { return _width; }
    int Height() const { return _height; }

 private:
    void Put(const SpriteData& sprite, Rect part, Rect to, Filled filled);
    DrawList& _list;
    int _width, _height;
    std::vector<PixelRect> _clips;
};

// A picture that is drawn once and shown many times: a window that grows, a group that fades.
class KeptPicture {
 public:
    KeptPicture();
    ~KeptPicture();
    // Draws it anew when the size or anything that `draw` draws has changed. Pixels count as those of the screen.
    void Render(int width, int height, const std::function<void(Painter&)>& draw);
    Pixels Shown() const;
    unsigned Version() const;  // another one after each change

 private:
    struct Inside;
    std::unique_ptr<Inside> _inside;
};

}  // namespace Engine
