#pragma once

#include <memory>
#include <string_view>

#include "engine/Component.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/TextLayout.h"

inline namespace Engine {

constexpr float kCellWidth = 2.2f, kCellHeight = 1.1f;  // of a map cell's diamond, in world units
constexpr float kSpritePixels = 128 / kCellWidth;       // sprite pixels per world unit

// Drawn in this order. Within a layer, things with a lower `Order` are drawn first; of equal order, those with a greater world
// z, which are farther away; of equal z, those that became active first.
enum class SortingLayer : std::uint8_t { Ground, Shadow, Field, Building, Effects, Signs };
SortingLayer LayerByName(std::string_view name);  // Building when there is no such layer

struct DrawCommand;
struct WorldItem;

// Base of everything that is drawn on the map. It costs nothing as long as it doesn't change.
class Renderer : public Component {
 public:
    Renderer();
    ~Renderer() override;

    const Color& Tint() const { return _tint; }
    void SetTint(const Color& tint);
    void SetAlpha(float alpha);
    SortingLayer Layer() const { return _layer; }
    void SetLayer(SortingLayer layer);
    int Order() const { return _order; }
    void SetOrder(int order);
    Rect WorldBox() const;   // around everything it drew in the last frame; empty before
    bool IsInSight() const;  // in or near the visible part of the map; otherwise it needn't be updated

    void OnEnable() override;
    void OnDisable() override;
    void OnMoved() override { Changed(); }

 protected:
    // Adds the commands that draw it. Their `place` converts the unit square to world units, both with y down.
    virtual void Compose(std::vector<DrawCommand>& commands, float pixelsPerUnit) = 0;
    // Call this after every change of its look, so that it is composed and drawn again in this frame.
    void Changed();

 private:
    friend class WorldPicture;
    std::unique_ptr<WorldItem> _item;
    Color _tint;
    SortingLayer _layer = SortingLayer::Building;
    int _order = 0;
};

// Draws a sprite with its front pixel at the object's place.
class SpriteRenderer final : public Renderer {
 public:
    Sprite Shown() const { return _sprite; }
    void Show(Sprite sprite);
    void Show(std::string_view id) { Show(Sprites::Get(id)); }
    void SetFlip(bool flipped);  // mirrored at the front pixel

 private:
    void Compose(std::vector<DrawCommand>& commands, float pixelsPerUnit) override;
    Sprite _sprite;
    bool _flipped = false;
};

// Draws a text on the map. The object's place is the middle of its box. Sizes are in sprite pixels.
class WorldText final : public Renderer {
 public:
    WorldText();
    void SetText(std::string_view text);
    void SetStyle(const TextStyle& style);
    void SetColors(const TextColors& colors);
    void SetBox(Vec2 size);
    const TextLayout& Layout() const { return _text; }

 private:
    void Compose(std::vector<DrawCommand>& commands, float pixelsPerUnit) override;
    TextLayout _text;
};

}  // namespace Engine
