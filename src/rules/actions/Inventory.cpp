#include "rules/Inventory.h"

#include "records/Errors.h"
#include "records/requests/Production.h"
#include "rules/Action.h"
#include "rules/Storage.h"

// Upgrades of the storages, and buying missing goods.
namespace Requests {

using namespace ProjectUtils;

// ---- upgrading the barn or the silo

namespace {
std::optional<StorageType> StorageNamed(std::string_view name) {
    for (StorageType storage : {StorageType::Barn, StorageType::Silo})
        if (name == Inventory::StorageName(storage)) return storage;
    return {};
}
}  // namespace

Refusal ConsumsUpgradeStorage::May(const Farm& farm) const {
    const auto storage = StorageNamed(Type);
    const auto upgrade = storage ? Storage::NextUpgrade(farm, *storage) : std::nullopt;
    return upgrade && upgrade->Delta > 0 ? Refusal() : ErrorConsts::REFUSED;
}
Consums ConsumsUpgradeStorage::Price(const Farm& farm) const { return Storage::NextUpgrade(farm, *StorageNamed(Type))->Price; }
Outcome ConsumsUpgradeStorage::Do(OwnFarm& farm) const {
    const StorageType storage = *StorageNamed(Type);
    Storage::Grow(farm, storage, Storage::NextUpgrade(farm, storage)->Delta);
    return {.Steps = {{TaskType::BUILDS_UPGRADE, 1, Type}}};
}

// ---- buying missing goods for rubies

Refusal ConsumsBuy::May(const Farm& farm) const { return Inventory::MayBuy(farm, Consums); }
::Consums ConsumsBuy::Price(const Farm& farm) const { return {{"ruby", Inventory::RubyPrice(farm.config, Consums)}}; }
Outcome ConsumsBuy::Do(OwnFarm&) const { return {.Gained = Consums}; }

}  // namespace Requests
