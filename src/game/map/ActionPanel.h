#pragma once

#include <functional>
#include <string_view>

class Building;

// Shows the tools and products that can be used on the selected object. `selected` is the one to point out. The hook is set by
// game/production/.
struct ActionPanel {
    static inline std::function<void(Building& building, std::string_view selected)> Open;
    static void Show(Building& building, std::string_view selected = {}) {
        if (Open) Open(building, selected);
    }
};
