#pragma once

#include <map>
#include <vector>

#include "engine/draw/DrawList.h"
#include "engine/draw/Renderer.h"

inline namespace Engine {

class Camera;

// The cells of the grid that hold an item, or the list of the ground's pictures.
struct Cells {
    int left = 0, right = -1, low = 0, high = -1;
    bool ground = false;
    friend bool operator==(const Cells&, const Cells&) = default;
};

// What a renderer has in the picture. Pixels count from the world's origin at the present scale, y down.
struct WorldItem {
    std::vector<DrawCommand> commands;
    Rect box;  // around all of them, in world units
    PixelRect pixels;
    float scale = 0;        // for which the commands hold
    std::int64_t key = 0;   // layer, order, depth
    std::uint32_t age = 0;  // of equal keys the younger one lies above
    Cells cells;
    unsigned seen = 0;  // the last search that found it
    int listed = -1;    // its place in the list of changes
    bool shown = false;
};

// The kept picture of the world. What changes is drawn anew in small rectangles, from the ground up; when the camera moves
// the picture is shifted and its new edge drawn; while it zooms the picture is stretched, and drawn sharp when the zoom rests.
class WorldPicture {
 public:
    static WorldPicture& The();

    void Add(Renderer& renderer);
    void Remove(Renderer& renderer);
    void Change(Renderer& renderer);

    // Brings the picture up to date and tells which rectangles of the screen `to` have to be copied anew.
    void Draw(const Camera& camera, const Picture& to, std::vector<PixelRect>& changed);
    void Copy(Picture& to, const PixelRect& rect) const;
    void Forget();  // draws all anew next time
    bool IsInSight(const WorldItem& item) const {
        return item.scale == _scale && item.pixels.Touches({_area.x - 200, _area.y - 200, _area.w + 400, _area.h + 400});
    }

 private:
    static constexpr int kColumns = 64, kRows = 64;
    static constexpr float kCell = 5;  // world units

    void Link(Renderer& renderer, bool in);
    void Compose(Renderer& renderer);
    void Follow(Renderer& renderer);
    void Restart(float scale, const PixelRect& area);
    void MoveTo(const PixelRect& area);
    void PaintGround(Picture& to, const PixelRect& rect, int originX, int originY);
    void CopyGround(const PixelRect& rect);
    void Paint(const PixelRect& rect);
    Rect PartFor(const PixelRect& seen, float scale) const;

    std::vector<Renderer*> _grid[kColumns * kRows], _grounds, _changed, _found;
    std::vector<DrawCommand> _before;
    std::vector<PixelRect> _rects, _groundRects;  // to be drawn anew, counted from the world's origin
    Picture _picture;
    std::map<std::pair<int, int>, Picture> _ground;  // pieces of the ground alone, where something moved over it
    PixelRect _area, _shown;                         // what the picture holds; what the screen showed last
    float _scale = 0, _lastScale = 0;                // of the picture; of the camera in the last frame
    int _restFrames = 0;                             // since the camera's size changed
    bool _stretched = false;
    Rect _part;  // of the picture, while it is stretched over the screen
    std::uint32_t _background = 0xff000000, _ages = 0;
    unsigned _search = 0;
};

// A sprite with its front pixel on the place's origin, for Renderer::Compose.
DrawCommand PlaceSprite(const SpriteData& sprite, const Affine& toWorld, const Color& tint);

// Joins rectangles that overlap or nearly touch, as long as that adds little.
void JoinRects(std::vector<PixelRect>& rects);

}  // namespace Engine
