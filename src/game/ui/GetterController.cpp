#include "game/ui/GetterController.h"

#include <map>
#include <string>

#include "engine/Object.h"
#include "game/map/GameUI.h"
#include "game/map/MainGUI.h"

namespace GetterController {

namespace {
std::map<std::string, Ref<Object>, std::less<>> points;

Object* Find(std::string_view type) {
    const auto found = points.find(type);
    return found == points.end() ? nullptr : found->second.Get();
}
}  // namespace

void AddDroppedItemGetter(std::string_view type, Object* point) {
    if (point && !Find(type)) points[std::string(type)] = point;
}

Object* GetDroppedItemGetterPointByType(std::string_view type) {
    Object* point = Find(type);
    if (!point) return Find("xp");
    if (GameUI* screen = GameUI::Here(); screen && screen->MainGUI) {
        if (type == "silo") screen->MainGUI->SiloShow();
        if (type == "barn") screen->MainGUI->BarnShow();
    }
    return point;
}

}  // namespace GetterController
