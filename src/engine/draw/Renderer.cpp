#include "engine/draw/Renderer.h"

#include <cmath>

#include "engine/Object.h"
#include "engine/draw/WorldPicture.h"

inline namespace Engine {

SortingLayer LayerByName(std::string_view name) {
    static constexpr std::string_view kNames[] = {"Ground", "Shadow", "Field", "Building", "Effects", "Signs"};
    auto at = std::find(std::begin(kNames), std::end(kNames), name);
    return at == std::end(kNames) ? SortingLayer::Building : SortingLayer(at - std::begin(kNames));
}

Renderer::Renderer() : _item(new WorldItem) {}
Renderer::~Renderer() { WorldPicture::The().Remove(*this); }
void Renderer::OnEnable() { WorldPicture::The().Add(*this); }
void Renderer::OnDisable() { WorldPicture::The().Remove(*this); }
void Renderer::Changed() { WorldPicture::The().Change(*this); }
Rect Renderer::WorldBox() const { return _item->box; }
bool Renderer::IsInSight() const { return WorldPicture::The().IsInSight(*_item); }

void Renderer::SetTint(const Color& tint) {
    if (_tint == tint) return;
    _tint = tint;
    Changed();
}
void Renderer::SetAlpha(float alpha) { SetTint({_tint.r, _tint.g, _tint.b, alpha}); }
void Renderer::SetLayer(SortingLayer layer) {
    if (_layer == layer) return;
    _layer = layer;
    Changed();
}
void Renderer::SetOrder(int order) {
    if (_order == order) return;
    _order = order;
    Changed();
}

void SpriteRenderer::Show(Sprite sprite) {
    if (_sprite == sprite) return;
    _sprite = sprite;
    Changed();
}
void SpriteRenderer::SetFlip(bool flipped) {
    if (_flipped == flipped) return;
    _flipped = flipped;
    Changed();
}
void SpriteRenderer::Compose(std::vector<DrawCommand>& commands, float) {
    if (_sprite)
        commands.push_back(
            PlaceSprite(*_sprite.Data(), Host().ToWorld() * Affine{_flipped ? -1.0f : 1.0f, 0, 0, 1, 0, 0}, Tint()));
}

WorldText::WorldText() { SetLayer(SortingLayer::Signs); }
void WorldText::SetText(std::string_view text) {
    if (_text.Text() == text) return;
    _text.SetText(text);
    Changed();
}
void WorldText::SetStyle(const TextStyle& style) {
    _text.SetStyle(style);
    Changed();
}
void WorldText::SetColors(const TextColors& colors) {
    _text.SetColors(colors);
    Changed();
}
void WorldText::SetBox(Vec2 size) {
    _text.SetBox(size);
    Changed();
}
void WorldText::Compose(std::vector<DrawCommand>& commands, float) {
    if (_text.Text().empty()) return;
    DrawCommand& command = commands.emplace_back();
    command.kind = DrawCommand::Kind::Text;
    command.what = &_text.LaidOut();
    command.version = TextVersion(_text.LaidOut());
    command.shade = Shade::Of(Tint(), 0);
    constexpr float kUnit = 1 / kSpritePixels;
    Vec2 box = _text.Box();
    command.place =
        Affine{1, 0, 0, -1, 0, 0} * Host().ToWorld() * Affine{kUnit, 0, 0, kUnit, -box.x * kUnit / 2, -box.y * kUnit / 2};
}

}  // namespace Engine
