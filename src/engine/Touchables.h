#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Owner.h"
#include "base/Vector.h"

inline namespace Engine {

// Something on the screen that a player sees and may touch.
struct Touchable {
    std::string Name;       // readable and lasting: "ButtonShop", "DialogShop/wheat", "barn"
    std::string Text;       // what is written on it
    Rect Place;             // in pixels of the picture, y upwards
    Vec2 Point;             // where a finger meets it and nothing else
    bool Reachable = true;  // false: covered, switched off or outside the picture
    bool Button = true;     // false: only to be read
};

// Whatever puts things on the screen tells here what they are; played sessions and tests find them by name.
class Touchables {
 public:
    using Provider = std::function<void(std::vector<Touchable>& found)>;
    using Finder = std::function<bool(std::string_view name, Touchable& found)>;

    // Topmost first. Asked only when somebody wants to know. What would be too many to list has a finder: "cell 10,5".
    // Higher layers lie above: the map 0, the interface 100.
    static void Provide(Owner& owner, Provider provider, Finder finder = {}, int layer = 0);
    static std::vector<Touchable> All();
    // By name, or by text when no name fits; "DialogSale/ButtonBuy" where a name alone is not enough. What can be reached comes
    // first.
    static bool Find(std::string_view name, Touchable& found);
};

}  // namespace Engine
