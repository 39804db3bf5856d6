#pragma once

#include "base/Vector.h"
#include "engine/draw/StoredPixels.h"

inline namespace Engine {

// A cache of pictures in the sizes in which they are shown, so that drawing one again only copies pixels.
class ScaledCopies {
 public:
    struct Wanted {
        const void* what = nullptr;  // the owner of the pixels; together with `version` it identifies them
        unsigned version = 0;
        Rect part;  // in its pixels
        int width = 0, height = 0;
        bool flipX = false, flipY = false;
        friend bool operator==(const Wanted&, const Wanted&) = default;
    };
    // How much to sharpen a part after scaling it to that size; 0 when it is hardly enlarged.
    static float Sharper(const Rect& part, int width, int height);

    // Returns the scaled picture, which is valid until other pixels are requested. If it is enlarged a lot and all its columns
    // or rows are equal, as in the edges of a window, it is only one pixel wide or high.
    static Pixels Get(const Wanted& wanted, const StoredPixels& from);
    // Whether this picture is requested for the first time. Something that is painted only once needs no copy.
    static bool IsFirst(const Wanted& wanted);
    static void Clear();
};

}  // namespace Engine
