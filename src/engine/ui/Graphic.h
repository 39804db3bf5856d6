#pragma once

#include "engine/draw/Painter.h"
#include "engine/ui/Layout.h"

inline namespace Engine {

// Base of everything visible in the interface. An object has at most one. Draw is called in every frame, so members may change
// at any time: the painter finds out what differs from the last frame.
class Graphic : public Component {
 public:
    Color Tint;
    bool RaycastTarget = true;  // pointers hit it

    void SetAlpha(float alpha) { Tint.a = alpha; }
    RectTransform& Rect() const { return *Host().Rect; }

    // Draws in canvas units, with the pivot at the origin. The painter's tint already contains Tint and the groups above.
    virtual void Draw(Painter& painter) = 0;
    virtual SizeHint GetSizeHint(int axis) const { return {}; }

    void OnEnable() override { Rect().Parts.graphic = this; }
    void OnDisable() override { Rect().Parts.graphic = nullptr; }
};

// Invisible, but pointers hit it.
class EmptyGraphic final : public Graphic {
    void Draw(Painter&) override {}
};

// Greys all pictures and texts of its object and below: 0 as painted, 1 fully grey.
class UIEffect final : public Component {
 public:
    float Factor = 0;

    void OnEnable() override { Host().Rect->Parts.effect = this; }
    void OnDisable() override { Host().Rect->Parts.effect = nullptr; }
};

// Sets the opacity and the reaction to pointers of everything below it. While it is scaled or faded, all of that is rendered
// into one picture, and the picture is drawn.
class CanvasGroup final : public Component {
 public:
    float Alpha = 1;
    bool Interactable = true;    // buttons below it react
    bool BlocksRaycasts = true;  // false: the pointer goes through everything below it
    bool Together = true;        // false: never as one picture; each object below it fades by itself
    std::shared_ptr<KeptPicture> Kept;

    void OnEnable() override { Host().Rect->Parts.group = this; }
    void OnDisable() override { Host().Rect->Parts.group = nullptr, Kept = nullptr; }
};

// Objects below it are visible and react to pointers only inside its rectangle.
class Mask final : public Component {
 public:
    void OnEnable() override { Host().Rect->Parts.mask = this; }
    void OnDisable() override { Host().Rect->Parts.mask = nullptr; }
};

}  // namespace Engine
