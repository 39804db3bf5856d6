#pragma once

#include <vector>

#include "engine/draw/Renderer.h"

// The wild grass over a region that is not bought: one thing to draw, however many tufts.
class GrassPatch final : public Renderer {
 public:
    GrassPatch();
    // A tuft for each place, relative to its object; from the farthest to the nearest.
    void SetPlaces(std::vector<Vec2> places);

 private:
    void Compose(std::vector<DrawCommand>& commands, float pixelsPerUnit) override;
    std::vector<Vec2> _places;
};
