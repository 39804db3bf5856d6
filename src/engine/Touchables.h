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
    std::string Name;       // readable, the same in every run: "ButtonShop", "DialogShop/wheat", "barn"
    std::string Text;       // what is written on it
    Rect Place;             // in pixels of the picture, y upwards
    Vec2 Point;             // where a tap hits it and nothing else
    bool Reachable = true;  // false: covered, switched off or outside the picture
    bool Button = true;     // false: only text
};

// Lists what is on the screen. The interface and the map register a provider; scripts and tests find things by name.
class Touchables {
 public:
    using Provider = std::function<void(std::vector<Touchable>& found)>;
    using Finder = std::function<bool(std::string_view name, Touchable& found)>;

    // The provider lists things, topmost first. The finder looks up names that are too many to list, such as "cell 10,5". Both
    // are called only by All and Find. Higher layers lie above: the map 0, the interface 100.
    static void Provide(Owner& owner, Provider provider, Finder finder = {}, int layer = 0);
    static std::vector<Touchable> All();
    // Finds by name, or by text when no name fits. A name may include the window, such as "DialogSale/ButtonBuy", in case several
    // windows have such a button. Prefers what can be touched.
    static bool Find(std::string_view name, Touchable& found);
};

}  // namespace Engine
