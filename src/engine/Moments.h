#pragma once

#include <string>
#include <string_view>

inline namespace Engine {

// Named moments of a run, for --until and for scripts (Play.h): each scene that has been entered, by its name in lower case, and
// "farm" once the farm can be played.
class Moments {
 public:
    // If a moment is reached again, those after it are forgotten, so that one can wait for "farm" again after a new login.
    static void Reached(std::string_view name);
    static bool WasReached(std::string_view name);
    static void Clear();
};

}  // namespace Engine
