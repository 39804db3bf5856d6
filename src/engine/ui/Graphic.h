#pragma once

#include "engine/draw/Painter.h"
#include "engine/ui/Layout.h"

inline namespace Engine {

// What an object of the interface shows; one an object. It is asked to draw in every frame and may change its members at any
// time: the painter sees what differs from the last frame.
class Graphic : public Component {
 public:
    Color Tint;
    bool RaycastTarget = true;  // takes the pointer

    void SetAlpha(float alpha) { Tint.a = alpha; }
    RectTransform& Rect() const { return *Host().Rect; }

    // In the frame of its rectangle: pivot at the origin, canvas units. The painter's tint holds Tint and the groups above.
    virtual void Draw(Painter& painter) = 0;
    virtual Wish Wants(int axis) const { return {}; }

    void OnEnable() override { Rect().Parts.graphic = this; }
    void OnDisable() override { Rect().Parts.graphic = nullptr; }
};

// Draws nothing and takes the pointer.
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

// Opacity and touch of everything below it. While it is scaled or faded it is drawn as one kept picture.
class CanvasGroup final : public Component {
 public:
    float Alpha = 1;
    bool Interactable = true;    // buttons below it react
    bool BlocksRaycasts = true;  // false: the pointer goes through everything below it
    bool Together = true;        // false: its parts fade one by one
    std::shared_ptr<KeptPicture> Kept;

    void OnEnable() override { Host().Rect->Parts.group = this; }
    void OnDisable() override { Host().Rect->Parts.group = nullptr, Kept = nullptr; }
};

// Shows what is below it only inside its rectangle, and keeps the pointer out elsewhere.
class Mask final : public Component {
 public:
    void OnEnable() override { Host().Rect->Parts.mask = this; }
    void OnDisable() override { Host().Rect->Parts.mask = nullptr; }
};

}  // namespace Engine
