#pragma once

inline namespace Engine {

enum class Ease {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InBack,
    OutBack,
    InOutBack,
    InElastic,
    OutElastic,
    InOutElastic,
    InBounce,
    OutBounce,
    InOutBounce,
};

// Maps the elapsed part of the time (0 to 1) to the covered part of the way (0 to 1; Back and Elastic also go beyond).
float Eased(Ease ease, float t);
constexpr int kEaseCount = int(Ease::InOutBounce) + 1;

}  // namespace Engine
