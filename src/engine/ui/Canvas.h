#pragma once

#include <vector>

#include "engine/ui/RectTransform.h"

class Painter;

// The screen as the interface sees it: at least 1440 x 810 units whatever the screen's size, so that everything laid out for that
// fits. An object's place in the world is then its screen pixel.
class Canvas final : public Component {
 public:
    static constexpr Vec2 kReference{1440, 810};

    // A new canvas at the top of the scene; a higher order is drawn above and hears the pointer first.
    static Canvas& Make(std::string name, int order = 0);

    int Order() const { return _order; }
    float ScaleFactor() const { return _scale; }
    static Vec2 ScreenSize();
    // The program's window has this size now; all canvases follow.
    static void SetScreenSize(Vec2 pixels);
    static const std::vector<Canvas*>& All();   // by order

    // Brings all layouts up to date; before drawing, once a frame.
    static void Layout();

    void Awake() override;
    void OnDestroy() override;
    void Draw(Painter& painter);

 private:
    int _order = 0;
    float _scale = 1;
};
