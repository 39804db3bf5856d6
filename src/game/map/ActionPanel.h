#pragma once

#include <functional>
#include <string_view>

class Building;

// A hook to the strip of what can be done to the selected object. One of its entries, a product or a tool, may be pointed out.
struct ActionPanel {
    static inline std::function<void(Building& building, std::string_view selected)> Open;
    static void Show(Building& building, std::string_view selected = {}) {
        if (Open) Open(building, selected);
    }
};
