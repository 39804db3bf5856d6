#include "game/map/SelectorBuild.h"

#include "engine/draw/Renderer.h"
#include "game/map/CoordUtils.h"

SelectorBuild& SelectorBuild::Make(Object* parent) {
    Object& object = Object::Make("SelectorBuild", parent);
    object.SetActive(false);
    return object.Add<SelectorBuild>();
}

void SelectorBuild::Init(int width, int height) {
    width = std::max(1, width), height = std::max(1, height);
    const std::size_t count = std::size_t(width * height);
    while (m_tiles.size() < count) {
        Object& tile = Object::Make("tile", &Host());
        auto& renderer = tile.Add<SpriteRenderer>();
        renderer.SetLayer(SortingLayer::Shadow);
        renderer.Show("ground/cell_chosen");
        renderer.SetTint({0.21568628f, 0.7647059f, 0.93333334f, 1});
        m_tiles.emplace_back(tile);
    }
    for (std::size_t i = 0; i < m_tiles.size(); ++i) {
        m_tiles[i]->SetActive(i < count);
        const int column = int(i) / height, row = int(i) % height;
        const float step = IsometricUtils::kTileHeight;
        m_tiles[i]->SetPosition(IsometricUtils::CartesianToIsometric(step * float(row), -step * float(column)));
    }
    Host().SetActive(true);
}
