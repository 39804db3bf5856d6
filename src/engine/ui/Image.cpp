#include "engine/ui/Image.h"

inline namespace Engine {

void Image::SetSprite(::Sprite sprite) {
    if (sprite == _sprite) return;
    _sprite = sprite;
    MarkLayout(Host());
}

void Image::SetNativeSize() {
    if (_sprite) Rect().SetSize(_sprite.Size());
}

SizeHint Image::GetSizeHint(int axis) const {
    if (!_sprite || !(_sprite.Border() == Sprite::Edges{})) return {};  // a sprite with a border fits any size
    return {-1, Along(_sprite.Size(), axis), -1};
}

void Image::Draw(Painter& painter) {
    ::Rect to = Rect().Local();
    if (!_sprite) {
        if (!KeepAspect) painter.Fill(to, {1, 1, 1, 1});  // a plain rectangle; but a missing icon shows nothing
        return;
    }
    bool sliced = !(_sprite.Border() == ::Sprite::Edges{});
    if (KeepAspect) {
        Vec2 size = _sprite.Size();
        float scale = std::min(to.w / size.x, to.h / size.y);
        to = {to.x + (to.w - size.x * scale) / 2, to.y + (to.h - size.y * scale) / 2, size.x * scale, size.y * scale};
    }
    if (Tiled)
        painter.DrawTiled(_sprite, to);
    else if (Fill.amount < 1)
        painter.DrawFilled(_sprite, to, Fill);
    else if (sliced)
        painter.DrawSliced(_sprite, to, BorderScale);
    else
        painter.Draw(_sprite, to);
}

}  // namespace Engine
