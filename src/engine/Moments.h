#pragma once

#include <string>
#include <string_view>

inline namespace Engine {

// Named moments of a run that somebody may wait for: every scene by its name in lower case, "farm" once it can be played.
class Moments {
 public:
    // Reaching a moment again takes back all that came after it, so that the next "farm" after a new login is a new one.
    static void Reached(std::string_view name);
    static bool WasReached(std::string_view name);
    static void Clear();
};

}  // namespace Engine
