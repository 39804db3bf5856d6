#pragma once

#include <vector>

#include "engine/Object.h"
#include "engine/draw/Renderer.h"

// Draws the cells of a footprint as flat tiles with a line around them. The tiles are reused.
class FootprintTiles {
 public:
    enum class Look { Frame, Floor, Line };  // line and faint cells; line and solid cells; only the line

    FootprintTiles(Look look, SortingLayer layer) : _look(look), _layer(layer) {}
    void Become(Look look, SortingLayer layer);  // the look changes with the next Lay
    // Makes the tiles children of `parent`, which stands on the anchor. `At(row, column)` is the tile of the cell (row,
    // -column) from the anchor.
    void Lay(Object& parent, int width, int height);
    SpriteRenderer& At(int row, int column) const { return *_tiles[std::size_t(column * _height + row)]; }
    int Width() const { return _width; }
    int Height() const { return _height; }

 private:
    Look _look;
    SortingLayer _layer;
    int _width = 0, _height = 0;
    std::vector<Ref<SpriteRenderer>> _tiles;
};
