#pragma once

#include <vector>

#include "base/Vector.h"
#include "engine/Names.h"

// The layout of the land's picture: content/map/valley.json.
struct Valley {
    struct Picture {
        float Left = 0, Top = 0, Width = 0, Height = 0;  // in half cells
        float CellPixels = 96, Page = 1344;
        friend void Describe(auto& f, Picture& p) {
            f("left", p.Left)("top", p.Top)("width", p.Width)("height", p.Height)("cellPixels", p.CellPixels)("page", p.Page);
        }
    };
    using Places = std::vector<std::vector<float>>;  // x, y in the coordinates of the farm's record (DataCell)
    struct Water {
        Places Waves, Glints, Ripples;
        friend void Describe(auto& f, Water& w) { f("waves", w.Waves)("glints", w.Glints)("ripples", w.Ripples); }
    };

    std::vector<float> Origin{0, 0};  // the world position of the grid's origin
    Valley::Picture Picture;
    Valley::Water Water;
    Places Hidden;  // cells of the player's land that rocks beside them cover

    friend void Describe(auto& f, Valley& v) {
        f("origin", v.Origin)("picture", v.Picture)("water", v.Water)("hidden", v.Hidden);
    }

    static Valley Load();
    Vec2 GridOrigin() const { return {Origin[0], Origin[1]}; }
    Vec2 Size() const;                     // of the picture, in world units; its middle is the origin of the world
    void LayGround(Object& parent) const;  // creates the pages of the picture and the moving water
};
