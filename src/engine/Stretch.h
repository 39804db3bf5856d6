#pragma once

#include "engine/draw/Picture.h"

// Copies the part of a small picture that changed into a larger one of the same shape, smoothly. The target's rows lie
// `stride` pixels apart. Answers the rectangle of the target that it wrote.
PixelRect Stretch(const Pixels& from, const PixelRect& changed, std::uint32_t* to, int width, int height, int stride);
