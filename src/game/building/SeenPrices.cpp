#include "game/building/SeenPrices.h"

#include "base/Lookup.h"
#include "game/core/DataStoreManager.h"

namespace SeenPrices {

bool Has(std::int64_t building) {
    const auto* data = DataStoreManager::Instance().Data();
    return data && Contains(data->BuildsiteNoBaloons, building);
}

void Add(std::int64_t building) {
    auto* data = DataStoreManager::Instance().Data();
    if (!data || Has(building)) return;
    data->BuildsiteNoBaloons.push_back(building);
    DataStoreManager::Instance().DataSave();
}

void Remove(std::int64_t building) {
    auto* data = DataStoreManager::Instance().Data();
    if (data && std::erase(data->BuildsiteNoBaloons, building)) DataStoreManager::Instance().DataSave();
}

}  // namespace SeenPrices
