#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/Vector.h"
#include "engine/draw/Picture.h"

inline namespace Engine {

class Painter;

// The picture that the player sees: the world of the main camera, over it the layers in their order. Only rectangles that changed
// are drawn.
class Screen {
 public:
    static void Resize(int width, int height);
    // Draws into these pixels from now on, as many as the screen has: the window's own. Without any it keeps a picture itself.
    static void DrawInto(std::uint32_t* pixels);
    static int Width();
    static int Height();

    // Called in every frame with a painter for the whole screen; higher orders lie above.
    static void AddLayer(int order, std::function<void(Painter&)> draw);
    static void ClearLayers();

    // Once a frame.
    static void Draw();
    static const Picture& Shown();
    // What the last Draw changed, in few rectangles.
    static const std::vector<PixelRect>& Changed();
};

}  // namespace Engine
