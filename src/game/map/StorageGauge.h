#pragma once

#include "engine/Object.h"
#include "rules/Inventory.h"

// Shows how full the barn or the silo is. Its template is <StorageGauge/>; the main screen has its own.
class StorageGauge final : public Component {
 public:
    void Show(StorageType storage);
};
