#pragma once

#include <functional>
#include <vector>

#include "engine/ui/RectTransform.h"

inline namespace Engine {

class Painter;

// The screen as the interface sees it: at least 1440 x 810 units whatever the screen's size, so that everything laid out for that
// fits. An object's place in the world is then its screen pixel.
class Canvas final : public Component {
 public:
    static constexpr Vec2 kReference{1440, 810};

    // A new canvas at the top of the scene; a higher order is drawn above and hears the pointer first.
    static Canvas& Make(std::string name, int order = 0);

    int Order() const { return _order; }
    float ScaleFactor() const { return Host().Scale().x; }  // screen pixels a unit
    static const std::vector<Canvas*>& All();               // by order

    // Draws all canvases, the lowest first, on a painter for the whole screen.
    static void DrawAll(Painter& painter);

    void Awake() override;
    void OnDestroy() override;

 private:
    static void Draw(const RectTransform& rect, const Affine& parentPlace, Painter& painter);
    static void DrawTogether(const RectTransform& rect, const Affine& place, Painter& painter);
    static void DrawInside(const RectTransform& rect, const Affine& place, Painter& painter);
    void FitScreen();

    int _order = 0;
};

}  // namespace Engine
