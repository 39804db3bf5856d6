#include "game/ui/GetterController.h"

#include <map>
#include <string>

#include "engine/Object.h"
#include "game/core/Inventory.h"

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
    for (StorageType storage : {StorageType::Barn, StorageType::Silo})
        if (type == Inventory::StorageName(storage) && Inventory::Windows::ShowStorage) Inventory::Windows::ShowStorage(storage);
    return point;
}

}  // namespace GetterController
