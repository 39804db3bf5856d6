#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace MathUtils {

// The rounding for all numbers in the game: halves are rounded up, with a tolerance of 0.0001. Negative values are truncated
// towards zero.
inline std::int64_t TrueMathRoundToLong(double value) {
    auto whole = std::int64_t(value);
    return (value - double(whole)) + 0.0001 < 0.5 ? whole : whole + 1;
}
inline std::int32_t TrueMathRoundToInt(float value) { return std::int32_t(float(TrueMathRoundToLong(value))); }

inline double PowerOfTen(int digits) {
    std::int64_t power = 1;
    for (int i = 0; i < digits; ++i) power *= 10;
    return double(power);
}
inline double TrueMathRound(double value, int digits) {
    const double power = PowerOfTen(digits);
    return double(TrueMathRoundToLong(value * power)) / power;
}

inline std::int64_t FloorToLong(double value) { return std::int64_t(std::floor(value)); }

inline float Remap(float value, float fromMin, float fromMax, float toMin, float toMax) {
    return (value - fromMin) / (fromMax - fromMin) * (toMax - toMin) + toMin;
}
inline float RemapWithLimit(float value, float fromMin, float fromMax, float toMin, float toMax) {
    return std::clamp(Remap(value, fromMin, fromMax, toMin, toMax), std::min(toMin, toMax), std::max(toMin, toMax));
}

}  // namespace MathUtils

namespace FloatDoubleEx {

// Truncates towards zero to that many decimals.
inline double ToFixed(double value, int digits) {
    const double power = MathUtils::PowerOfTen(digits);
    return std::trunc(value * power) / power;
}

}  // namespace FloatDoubleEx
