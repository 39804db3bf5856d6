#pragma once

#include <string>

#include "game/map/ViewAddons.h"

// The picture of a yard and its animals. What they eat and give is in the ProductData.
class YardView final : public ViewAddon {
 public:
    Ref<Object> YardContent;  // the parent of the animals, which are hidden until they have a place
    float Spread = 1;         // factor for the distances between the cells in this picture
    // The ground, one word for each row from back to front: "." can be walked on, "#" is the house or a fence.
    std::string Cells;
    float CellHeight = 1;  // the edge of a cell, before the isometric projection
    Vec2 FirstCell;
    bool Rests = false;               // animals also rest while they produce, instead of always eating
    std::string Tool, Sound, Animal;  // the tool that collects the product, the yard's sound, and the animal's picture
    void Read(const AddonParts& parts) override;
};
