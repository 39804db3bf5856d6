#include "rules/Storage.h"

#include <algorithm>

#include "records/Consum.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Constants.h"

using namespace ProjectUtils;

namespace Storage {

std::optional<Upgrade> NextUpgrade(const Farm& farm, StorageType storage) {
    const std::int64_t level = GetPlayerCustomLong(farm.player, Inventory::LevelKey(storage));
    const auto* row = farm.config.FindLevel(std::min(level, GetConstLong(farm, "storageCapLevel")));
    if (!row) return {};
    return storage == StorageType::Barn ? Upgrade{row->BarnPrice, row->BarnDelta} : Upgrade{row->SiloPrice, row->SiloDelta};
}

void Grow(OwnFarm& farm, StorageType storage, std::int64_t delta) {
    IncPlayerCustomLong(farm, Inventory::LevelKey(storage));
    IncPlayerCustomLong(farm, Inventory::CapacityKey(storage), delta);
}

}  // namespace Storage
