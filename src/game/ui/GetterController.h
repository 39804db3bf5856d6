#pragma once

#include <string_view>

#include "engine/Names.h"

// Where gains fly to, by the kind of storage of what was gained: "coins", "barn", "tickets" ... Signs of the main screen and
// buildings of the map enter themselves when they start.
namespace GetterController {

// The first one that exists stays.
void AddDroppedItemGetter(std::string_view type, Object* point);
// The barn and the silo slide out to be flown to. What has no point of its own flies to the experience; null without that.
Object* GetDroppedItemGetterPointByType(std::string_view type);

}  // namespace GetterController
