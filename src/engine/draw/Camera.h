#pragma once

#include "base/Vector.h"
#include "engine/Component.h"
#include "engine/draw/Pixels.h"

inline namespace Engine {

// Looks straight at the plane of the map from where its object is. The first one that is switched on draws the world.
class Camera final : public Component {
 public:
    static Camera* Main();

    float Size = 5;  // half the height of the view, in world units
    // While the size runs towards another one, that one: the picture is then drawn ahead instead of again and again. 0: none.
    float SizeToCome = 0;
    Color Background{0, 0, 0, 1};

    float PixelsPerUnit() const;
    float UnitsPerPixel() const { return 1 / PixelsPerUnit(); }
    float Aspect() const;             // width by height
    Rect View() const;                // in world units
    Vec2 ToScreen(Vec2 world) const;  // pixels from the lower left corner
    Vec2 ToWorld(Vec2 screen) const;
    Rect OnScreen(const Rect& world) const;
    Rect InWorld(const Rect& screen) const;

    // The size nearest to this one at which a cell of the map is a whole number of pixels, so that neighbours meet exactly.
    static float SharpSize(float size);
    static float SharpSizeWithin(float size);  // the largest such size that is no larger than this one

    // The pixels of the whole map at this size that are seen, y down. What stands at the world's origin has the pixel (0, 0).
    PixelRect PixelsSeen() const;

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace Engine
