#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/Vector.h"
#include "engine/draw/Picture.h"

inline namespace Engine {

class Painter;

// The picture that the player sees: the map as the main camera shows it, and above it the layers in their order. Only
// rectangles that have changed are drawn.
class Screen {
 public:
    static void Resize(int width, int height);
    // From now on draws right into these pixels, which are those of a window of the same size. Null: into a picture of its own.
    static void DrawInto(std::uint32_t* pixels);
    static int Width();
    static int Height();

    // `draw` is called in every frame with a painter for the whole screen. Layers of a higher order lie above.
    static void AddLayer(int order, std::function<void(Painter&)> draw);
    static void ClearLayers();

    // Once a frame.
    static void Draw();
    static const Picture& Shown();
    // The rectangles that the last Draw has changed.
    static const std::vector<PixelRect>& Changed();
};

}  // namespace Engine
