#pragma once

#include "base/Vector.h"
#include "engine/draw/StoredPixels.h"

inline namespace Engine {

// Pictures in the sizes in which they are shown, so that drawing one again is copying pixels.
class ScaledCopies {
 public:
    struct Wanted {
        const void* what = nullptr;  // whose pixels; with `version` they tell one picture from another
        unsigned version = 0;
        Rect part;  // in its pixels
        int width = 0, height = 0;
        bool flipX = false, flipY = false;
        friend bool operator==(const Wanted&, const Wanted&) = default;
    };
    // How much a part is sharpened that is shown in that size; 0 when it is hardly enlarged.
    static float Sharper(const Rect& part, int width, int height);

    // Valid until the next picture is asked for. A piece of a frame comes one pixel wide or high where all its columns or rows
    // are the same.
    static Pixels Get(const Wanted& wanted, const StoredPixels& from);
    // Whether nobody has asked for it before. What is painted only once needs no copy.
    static bool IsFirst(const Wanted& wanted);
    static void Clear();
};

}  // namespace Engine
