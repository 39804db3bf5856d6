#pragma once

#include <string_view>

#include "engine/Names.h"

// Where gains fly to, by the kind of storage of the goods: "coins", "barn", "tickets" ... Signs of the main screen and
// buildings of the map register themselves when they start.
namespace GetterController {

// Does nothing while there is another one for this type.
void AddDroppedItemGetter(std::string_view type, Object* point);
// For the barn and the silo it also makes their sign slide onto the screen. A type without a place of its own gets that of the
// experience, or null when there is none.
Object* GetDroppedItemGetterPointByType(std::string_view type);

}  // namespace GetterController
