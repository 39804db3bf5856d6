#pragma once

#include <string>
#include <vector>

#include "engine/draw/Renderer.h"

// The wild grass over a region that is not bought, drawn by a single renderer. It shows the region's own picture, or a tuft on
// each cell when there is none.
class GrassPatch final : public Renderer {
 public:
    GrassPatch();
    // Shows a tuft at each place. The places are relative to this object.
    void SetPlaces(std::vector<Vec2> places);
    // One picture of the whole region; its front pixel lies at `front`.
    void SetPicture(const std::string& sprite, Vec2 front, float scale);

 private:
    void Compose(std::vector<DrawCommand>& commands, float pixelsPerUnit) override;
    std::vector<Vec2> _places;
    Sprite _picture;
    float _scale = 1;
};
