#pragma once

#include <string>
#include <vector>

#include "engine/draw/Renderer.h"

// The wild grass over a region that is not bought: one thing to draw, however many tufts. It is the region's own picture, or
// where there is none, a tuft on each cell.
class GrassPatch final : public Renderer {
 public:
    GrassPatch();
    // A tuft for each place, relative to its object; from the farthest to the nearest.
    void SetPlaces(std::vector<Vec2> places);
    // One picture of the whole region; its front pixel lies at `front`.
    void SetPicture(const std::string& sprite, Vec2 front, float scale);

 private:
    void Compose(std::vector<DrawCommand>& commands, float pixelsPerUnit) override;
    std::vector<Vec2> _places;
    Sprite _picture;
    float _scale = 1;
};
