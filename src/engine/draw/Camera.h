#pragma once

#include "base/Vector.h"
#include "engine/Component.h"
#include "engine/draw/Pixels.h"

inline namespace Engine {

// Shows the map around its object's place. If several cameras are active, the one that was enabled first draws the world.
class Camera final : public Component {
 public:
    static Camera* Main();

    float Size = 5;  // half the height of the view, in world units
    // While Size is changing gradually, its final value, or 0 if unknown. The map is then drawn once for that, not repeatedly.
    float SizeToCome = 0;
    Color Background{0, 0, 0, 1};

    float PixelsPerUnit() const;
    float UnitsPerPixel() const { return 1 / PixelsPerUnit(); }
    float Aspect() const;             // width divided by height
    Rect View() const;                // in world units
    Vec2 ToScreen(Vec2 world) const;  // pixels from the lower left corner
    Vec2 ToWorld(Vec2 screen) const;
    Rect OnScreen(const Rect& world) const;
    Rect InWorld(const Rect& screen) const;

    // The size nearest to this one at which cells of the map measure whole pixels, so that there are no gaps between them.
    static float SharpSize(float size);
    static float SharpSizeWithin(float size);  // the largest such size up to this one
    static float NextSharpSize(float size, bool closer);

    // The visible part of the map in pixels at the current size, y down. The world's origin is the pixel (0, 0).
    PixelRect PixelsSeen() const;

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace Engine
