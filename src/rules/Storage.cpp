#include "rules/Storage.h"

#include <algorithm>
#include <string>

#include "records/Consum.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Constants.h"

namespace ProjectUtils {

std::optional<StorageUpgrade> GetStorageUpgrade(const Farm& farm, StorageType storage) {
    const std::int64_t level = GetPlayerCustomLong(farm.player, std::string(StorageName(storage)) + "Level");
    const auto* row = farm.config.FindLevel(std::min(level, GetConstLong(farm, "storageCapLevel")));
    if (!row) return {};
    return storage == StorageType::Barn ? StorageUpgrade{row->BarnPrice, row->BarnDelta}
                                        : StorageUpgrade{row->SiloPrice, row->SiloDelta};
}

void GrowStorage(OwnFarm& farm, StorageType storage, std::int64_t delta) {
    const std::string name(StorageName(storage));
    IncPlayerCustomLong(farm, name + "Level");
    IncPlayerCustomLong(farm, name + "Capacity", delta);
}

}  // namespace ProjectUtils
