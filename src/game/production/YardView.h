#pragma once

#include <string>

#include "game/map/ViewAddons.h"

// A yard and its animals. What they eat and give stands in the kind's product.
class YardView final : public ViewAddon {
 public:
    Ref<Object> YardContent;  // the animals live here: its children, hidden until they have a place
    float Spread = 1;         // how far apart the places lie where they stand, for this picture
    std::string Cells;  // the ground, a word a row from the back to the front: "." can be walked on, "#" is the house or a fence
    float CellHeight = 1;  // the edge of a cell, before it is seen at an angle
    Vec2 FirstCell;
    bool Rests = false;               // while it eats it also looks around
    std::string Tool, Sound, Animal;  // what gathers the product, how that sounds, and the animal's picture
    void Read(const AddonParts& parts) override;
};
