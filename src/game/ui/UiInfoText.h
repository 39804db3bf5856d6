#pragma once

#include <string_view>

#include "engine/Object.h"

// A short message that rises from a point of the screen and then fades out: GameUI::Here()->UiInfoText.
class UiInfoText final : public Component {
 public:
    // `deltaY` is how far it rises, in pixels at 1440 x 810. All of it stays on the screen.
    void Init(Vec2 startPos, std::string_view text, float deltaY, float moveActionTime);
    void Start() override;

 private:
    void Hush();

    double _toldAt = 0;
};
