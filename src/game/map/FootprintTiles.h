#pragma once

#include <vector>

#include "engine/Object.h"
#include "engine/draw/Renderer.h"

// The cells of a footprint as flat tiles: along its rim runs a line. Tiles are made once and shown again.
class FootprintTiles {
 public:
    enum class Look { Frame, Floor, Line };  // a bright line around hardly anything; full cells; nothing but the line

    FootprintTiles(Look look, SortingLayer layer) : _look(look), _layer(layer) {}
    void Become(Look look, SortingLayer layer);  // from the next Lay on
    // Below the object, whose place is the anchor's. Row by row: the cell (row, -column) from the anchor is `At(row, column)`.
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
