#pragma once

#include <map>
#include <vector>

#include "engine/draw/DrawList.h"
#include "engine/draw/Renderer.h"

inline namespace Engine {

class Camera;

// Where an item is listed: in these cells of the grid, or else among the pictures of the ground.
struct GridCells {
    int left = 0, right = -1, low = 0, high = -1;
    bool ground = false;
    friend bool operator==(const GridCells&, const GridCells&) = default;
};

// What the WorldPicture knows about a renderer. Pixels count from the world's origin at the current scale, y down.
struct WorldItem {
    std::vector<DrawCommand> commands;
    Rect box;  // around all of them, in world units
    PixelRect pixels;
    float scale = 0;           // at which the commands were composed
    std::int64_t key = 0;      // layer, order and depth, for sorting
    std::uint32_t serial = 0;  // of equal keys, the one with the higher serial lies above
    GridCells cells;
    unsigned seen = 0;  // the last search that found it
    int listed = -1;    // its index in the list of changed renderers
    bool shown = false;
};

// The picture of the map, which is kept from frame to frame. Where something changes, a small rectangle is drawn again, from
// the ground up. When the camera moves, the picture is shifted, and only its new edge is drawn. While the camera zooms, the
// picture is stretched; when the zoom has ended, it is drawn again in the final size.
class WorldPicture {
 public:
    static WorldPicture& The();

    void Add(Renderer& renderer);
    void Remove(Renderer& renderer);
    void Change(Renderer& renderer);

    // Updates the picture. Adds the rectangles that have to be copied to the screen `to` again.
    void Draw(const Camera& camera, const Picture& to, std::vector<PixelRect>& changed);
    void Copy(Picture& to, const PixelRect& rect) const;
    void Forget();  // the next Draw draws everything again
    bool IsInSight(const WorldItem& item) const {
        return item.scale == _scale && item.pixels.Touches({_area.x - 200, _area.y - 200, _area.w + 400, _area.h + 400});
    }

 private:
    static constexpr int kColumns = 64, kRows = 64;
    static constexpr float kCell = 5;  // world units

    void Link(Renderer& renderer, bool in);  // updates in which cells it is listed; `in` false: in none
    void Compose(Renderer& renderer);        // asks for its commands and places them on whole pixels
    void Update(Renderer& renderer);         // after a change: composes it and notes what has to be drawn again
    void Restart(float scale, const PixelRect& area);
    void MoveTo(const PixelRect& area);
    void PaintGround(Picture& to, const PixelRect& rect, int originX, int originY);
    void CopyGround(const PixelRect& rect);
    void Paint(const PixelRect& rect);
    Rect PartFor(const PixelRect& seen, float scale) const;

    std::vector<Renderer*> _grid[kColumns * kRows], _grounds, _changed, _found;
    std::vector<DrawCommand> _before;
    std::vector<PixelRect> _rects, _groundRects;  // have to be drawn again; counted from the world's origin
    Picture _picture;
    std::map<std::pair<int, int>, Picture> _ground;  // pieces of the bare ground, for places where something moves
    PixelRect _area, _shown;                         // what the picture holds; what the screen showed in the last frame
    float _scale = 0, _lastScale = 0;                // of the picture; of the camera in the last frame
    int _restFrames = 0;                             // since the last change of the camera's size
    bool _stretched = false;
    Rect _part;  // the part of the picture that is stretched over the screen
    std::uint32_t _background = 0xff000000, _lastSerial = 0;
    unsigned _search = 0;
};

// For Renderer::Compose: the command for a sprite whose front pixel is at the origin of `toWorld`.
DrawCommand PlaceSprite(const SpriteData& sprite, const Affine& toWorld, const Color& tint);

// Joins rectangles that overlap or nearly touch, as long as that adds little.
void JoinRects(std::vector<PixelRect>& rects);

}  // namespace Engine
