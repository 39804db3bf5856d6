#pragma once

#include <memory>
#include <string_view>

#include "engine/Component.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/TextLayout.h"

inline namespace Engine {

constexpr float kCellWidth = 2.2f, kCellHeight = 1.1f;  // of a map cell's diamond, in world units
constexpr float kSpritePixels = 128 / kCellWidth;       // pixels of a sprite that make a world unit

// From the ground up. Within one, a lower `Order` is drawn first, then what has the greater world z and so is farther away,
// then what was made first.
enum class SortingLayer : std::uint8_t { Ground, Shadow, Field, Building, Effects, Signs };
SortingLayer LayerByName(std::string_view name);  // Building when there is none of that name

struct DrawCommand;
struct WorldItem;

// Something that is drawn in the world. It costs nothing as long as it does not change.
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
    Rect WorldBox() const;   // around all it draws
    bool IsInSight() const;  // near or in the picture; what is not may rest

    void OnEnable() override;
    void OnDisable() override;
    void OnMoved() override { Changed(); }

 protected:
    // Notes what it draws: places lead from the unit square (upper left to lower right) to world units with y down.
    virtual void Compose(std::vector<DrawCommand>& commands, float pixelsPerUnit) = 0;
    // It is composed and drawn anew in this frame.
    void Changed();

 private:
    friend class WorldPicture;
    std::unique_ptr<WorldItem> _item;
    Color _tint;
    SortingLayer _layer = SortingLayer::Building;
    int _order = 0;
};

// A sprite whose front pixel stands on the object's place.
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

// A text in the world, in the middle of its box around the object's place. Sizes count in sprite pixels.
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
