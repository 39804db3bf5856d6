#pragma once

#include "engine/ui/Graphic.h"

inline namespace Engine {

// A picture that fills its rectangle. If the sprite has a border, the border keeps its width and only the middle is stretched.
class Image final : public Graphic {
 public:
    bool KeepAspect = false;  // scaled to fit the rectangle, centred
    bool Tiled = false;
    float BorderScale = 1;  // scale of the sprite's border
    Filled Fill;            // how much of it is visible

    ::Sprite Sprite() const { return _sprite; }
    void SetSprite(::Sprite sprite);
    void SetSprite(std::string_view id) { SetSprite(Sprites::Get(id)); }
    void SetNativeSize();  // takes the size of the sprite

    void Draw(Painter& painter) override;
    SizeHint GetSizeHint(int axis) const override;

 private:
    ::Sprite _sprite;
};

}  // namespace Engine
