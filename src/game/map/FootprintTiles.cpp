#include "game/map/FootprintTiles.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Picture.h"
#include "game/map/CoordUtils.h"

namespace {

constexpr int kWidth = 128, kHeight = 64, kMargin = 16;  // the size of a cell and the margin around it, in pixels

enum Side { LowerLeft = 1, UpperRight = 2, UpperLeft = 4, LowerRight = 8 };

// How a tile is painted.
struct Paint {
    const char* id;
    float line, thickness;  // distance of the line from the cell and its thickness, in pixels
    float inside;           // opacity of the cell itself
    float gap;              // transparent margin inside the cell, as a share of half its width; 0 for none
};
constexpr Paint kPaints[] = {
    {"map/selection.", 4, 5.5f, 0.28f, 0}, {"map/floor.", 3, 5, 0.6f, 0.035f}, {"map/outline.", 4, 5.5f, 0, 0}};

// The picture of a cell with a line along the given sides. The lines of neighbouring cells meet.
Sprite CellWithSides(const Paint& paint, int sides) {
    const std::string id = paint.id + std::to_string(sides);
    if (Sprites::Has(id)) return Sprites::Get(id);
    Picture picture(kWidth + 2 * kMargin, kHeight + 2 * kMargin);
    for (int y = 0; y < picture.Height(); ++y)
        for (int x = 0; x < picture.Width(); ++x) {
            const float across = (float(x) + 0.5f - kMargin) / kWidth * 2 - 1,
                        down = (float(y) + 0.5f - kMargin) / kHeight * 2 - 1;
            // Both run from -1 to 1 between opposite sides of the cell, and are outside that range beyond them.
            const float toLowerRight = across + down, toUpperRight = across - down;
            const auto line = [&](int side, float outwards, float along) {
                if (!(sides & side)) return 0.0f;
                const float pixels = (outwards - 1) * kWidth / 4;  // distance from the side, as it would be on the ground
                const float ends = std::clamp((1 + paint.line * 0.0675f - std::abs(along)) * 20, 0.0f, 1.0f);
                return std::clamp((paint.thickness - std::abs(pixels - paint.line)) / 2, 0.0f, 1.0f) * ends;
            };
            const float cover =
                std::max({line(LowerRight, toLowerRight, toUpperRight), line(UpperLeft, -toLowerRight, toUpperRight),
                          line(UpperRight, toUpperRight, toLowerRight), line(LowerLeft, -toUpperRight, toLowerRight)});
            const float edge = 1 - std::max(std::abs(toLowerRight), std::abs(toUpperRight));
            const float inside = paint.gap > 0 ? std::clamp((edge - paint.gap) * 24, 0.0f, 1.0f) : edge > 0 ? 1.0f : 0.0f;
            const auto value = std::uint32_t(std::max(cover, inside * paint.inside) * 255);
            picture.Row(y)[x] = value << 24 | value << 16 | value << 8 | value;
        }
    return Sprites::Add(id, std::move(picture));
}

}  // namespace

void FootprintTiles::Become(Look look, SortingLayer layer) {
    _look = look;
    _layer = layer;
    for (const auto& tile : _tiles) tile->SetLayer(layer);
}

void FootprintTiles::Lay(Object& parent, int width, int height) {
    _width = std::max(1, width), _height = std::max(1, height);
    const std::size_t count = std::size_t(_width * _height);
    while (_tiles.size() < count) {
        auto& renderer = Object::Make("tile", &parent).Add<SpriteRenderer>();
        renderer.SetLayer(_layer);
        _tiles.emplace_back(renderer);
    }
    for (std::size_t i = 0; i < _tiles.size(); ++i) {
        Object& tile = _tiles[i]->Host();
        const int column = int(i) / _height, row = int(i) % _height;
        const int sides = (row == 0 ? LowerLeft : 0) | (row == _height - 1 ? UpperRight : 0) | (column == 0 ? UpperLeft : 0) |
                          (column == _width - 1 ? LowerRight : 0);
        tile.SetActive(i < count && (sides || _look != Look::Line));
        if (!tile.ActiveSelf()) continue;
        _tiles[i]->Show(CellWithSides(kPaints[int(_look)], sides));
        constexpr float kStep = IsometricUtils::kTileHeight;
        tile.SetPosition(IsometricUtils::CartesianToIsometric(kStep * float(row), -kStep * float(column)));
    }
}
