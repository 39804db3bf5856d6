#pragma once

#include "engine/ui/Graphic.h"

inline namespace Engine {

// A picture, stretched over its rectangle: in nine parts when the picture has a border.
class Image final : public Graphic {
 public:
    bool KeepAspect = false;  // as large as fits, in the middle
    bool Tiled = false;
    float BorderScale = 1;  // size of the nine-part stretch's corners
    Filled Fill;            // how much of it shows

    ::Sprite Sprite() const { return _sprite; }
    void SetSprite(::Sprite sprite);
    void SetSprite(std::string_view id) { SetSprite(Sprites::Get(id)); }
    void SetNativeSize();  // the picture's own

    void Draw(Painter& painter) override;
    Wish Wants(int axis) const override;

 private:
    ::Sprite _sprite;
};

}  // namespace Engine
