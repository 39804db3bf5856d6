#pragma once

#include <functional>
#include <vector>

#include "engine/ui/RectTransform.h"

inline namespace Engine {

class Painter;

// The root of interface objects; covers the whole screen. It measures at least 1440 x 810 units on every screen, so that
// windows made for that size always fit. WorldPosition of the objects below it is in screen pixels.
class Canvas final : public Component {
 public:
    static constexpr Vec2 kReference{1440, 810};

    // Creates a canvas at the top level of the scene. One with a higher order is drawn above and gets pointer events first.
    static Canvas& Make(std::string name, int order = 0);

    int Order() const { return _order; }
    float ScaleFactor() const { return Host().Scale().x; }  // screen pixels per canvas unit
    static const std::vector<Canvas*>& All();               // sorted by order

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
