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

// Draws into a picture. Coordinates are pixels from the lower left corner, y up, unless `Place` is set. The calls are only
// recorded in a DrawList. So everything can be drawn again in each frame: what hasn't changed costs almost nothing.
class Painter {
 public:
    Painter(DrawList& list, int width, int height);

    Affine Place;         // converts the coordinates of the calls to pixels
    Color Tint;           // multiplies every colour and the opacity
    float Grey = 0;       // 1 draws in shades of grey
    bool Smooth = false;  // draws sprites at fractions of a pixel, for slow movements

    void Draw(Sprite sprite, Rect to);                 // stretched to the rectangle
    void DrawPart(Sprite sprite, Rect part, Rect to);  // `part` as shares: {0, 0, 1, 1} is the whole
    void DrawFilled(Sprite sprite, Rect to, Filled filled);
    void DrawSliced(Sprite sprite, Rect to, float borderScale = 1);  // in nine parts: corners keep their size, times borderScale
    void DrawTiled(Sprite sprite, Rect to);                          // repeated in its own size, from the lower left
    void Fill(Rect rect, Color color);
    void Draw(const TextLayout& text, Vec2 lowerLeft);  // the lower left corner of its box
    void Draw(const std::shared_ptr<KeptPicture>& picture, Rect to);

    // Until PopClip nothing is drawn outside the rectangle (if turned: the box around it), nor outside earlier clips.
    void PushClip(Rect rect);
    void PopClip();
    // Whether any of it lies inside the clip: a cheap way to skip what is scrolled out of sight.
    bool Shows(Rect rect) const;

    int Width() const { return _width; }
    int Height() const { return _height; }

 private:
    void Put(const SpriteData& sprite, Rect part, Rect to, Filled filled);
    DrawList& _list;
    int _width, _height;
    std::vector<PixelRect> _clips;
};

// A picture that is rendered once and drawn many times: a window that grows, a group that fades.
class KeptPicture {
 public:
    KeptPicture();
    ~KeptPicture();
    // Renders it again if the size or anything that `draw` draws has changed. The painter covers the whole picture.
    void Render(int width, int height, const std::function<void(Painter&)>& draw);
    Pixels Shown() const;      // without data when the cache has dropped them; Render brings them back
    unsigned Version() const;  // a new number after each change

 private:
    struct Data;
    std::unique_ptr<Data> _data;
};

}  // namespace Engine
