#include "game/map/SelectorBuild.h"

#include <cmath>

#include "engine/draw/Renderer.h"
#include "game/map/CoordUtils.h"

namespace {

constexpr int kWidth = 128, kHeight = 64, kMargin = 16;   // of a cell, and around it, in pixels

enum Side { LowerLeft = 1, UpperRight = 2, UpperLeft = 4, LowerRight = 8 };

// A cell with a line along some of its sides, just outside it, so that it shows around the building that stands there. Along the
// whole frame the lines of neighbours meet.
Sprite CellWithSides(int sides) {
    const std::string id = "map/selection." + std::to_string(sides);
    if (Sprites::Has(id)) return Sprites::Get(id);
    Picture picture(kWidth + 2 * kMargin, kHeight + 2 * kMargin);
    for (int y = 0; y < picture.Height(); ++y)
        for (int x = 0; x < picture.Width(); ++x) {
            // Along the cell's sides both run from -1 to 1; beyond that lies its outside.
            const float across = (float(x) + 0.5f - kMargin) / kWidth * 2 - 1, down = (float(y) + 0.5f - kMargin) / kHeight * 2 - 1;
            const float toLowerRight = across + down, toUpperRight = across - down;
            const auto line = [&](int side, float outwards, float along) {
                if (!(sides & side)) return 0.0f;
                const float pixels = (outwards - 1) * kWidth / 4;          // from the side, measured on the ground
                const float ends = std::clamp((1.27f - std::abs(along)) * 20, 0.0f, 1.0f);
                return std::clamp((5.5f - std::abs(pixels - 4)) / 2, 0.0f, 1.0f) * ends;
            };
            const float cover = std::max({line(LowerRight, toLowerRight, toUpperRight), line(UpperLeft, -toLowerRight, toUpperRight),
                                          line(UpperRight, toUpperRight, toLowerRight), line(LowerLeft, -toUpperRight, toLowerRight)});
            const bool inside = std::abs(toLowerRight) < 1 && std::abs(toUpperRight) < 1;
            const auto value = std::uint32_t(std::max(cover, inside ? 0.28f : 0) * 255);
            picture.Row(y)[x] = value << 24 | value << 16 | value << 8 | value;
        }
    return Sprites::Add(id, std::move(picture));
}

}  // namespace

SelectorBuild& SelectorBuild::Make(Object* parent) {
    Object& object = Object::Make("SelectorBuild", parent);
    object.SetActive(false);
    return object.Add<SelectorBuild>();
}

void SelectorBuild::Init(int width, int height) {
    width = std::max(1, width), height = std::max(1, height);
    const std::size_t count = std::size_t(width * height);
    while (m_tiles.size() < count) {
        auto& renderer = Object::Make("tile", &Host()).Add<SpriteRenderer>();
        renderer.SetLayer(SortingLayer::Shadow);
        renderer.SetTint({0.21568628f, 0.7647059f, 0.93333334f, 1});
        m_tiles.emplace_back(renderer);
    }
    for (std::size_t i = 0; i < m_tiles.size(); ++i) {
        Object& tile = m_tiles[i]->Host();
        tile.SetActive(i < count);
        if (i >= count) continue;
        const int column = int(i) / height, row = int(i) % height;
        m_tiles[i]->Show(CellWithSides((row == 0 ? LowerLeft : 0) | (row == height - 1 ? UpperRight : 0) | (column == 0 ? UpperLeft : 0) |
                                       (column == width - 1 ? LowerRight : 0)));
        constexpr float kStep = IsometricUtils::kTileHeight;
        tile.SetPosition(IsometricUtils::CartesianToIsometric(kStep * float(row), -kStep * float(column)));
    }
    Host().SetActive(true);
}
