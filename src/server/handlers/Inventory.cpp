#include "rules/Inventory.h"

#include "records/requests/Production.h"
#include "rules/Storage.h"
#include "rules/TaskType.h"
#include "rules/Tasks.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

using namespace ProjectUtils;

// What a player lacks for something, for rubies.
Refusal Buy(Call& call, const Requests::ConsumsBuy& request) {
    OwnFarm& farm = call.farm;
    if (Refusal refusal = MayBuyConsums(farm, request.Consums)) return refusal;
    const std::vector<Net::AuthResponse::Consum> price{{"ruby", GetConsumsRubyPrice(farm.config, request.Consums)}};
    Take(farm, price);
    TaskUtils::RemoveConsum(farm, price);
    Give(farm, request.Consums);
    TaskUtils::AddConsum(farm, request.Consums);
    return {};
}

// More room in the barn or the silo.
Refusal UpgradeStorage(Call& call, const Requests::ConsumsUpgradeStorage& request) {
    OwnFarm& farm = call.farm;
    for (StorageType storage : {StorageType::Barn, StorageType::Silo}) {
        if (request.Type != StorageName(storage)) continue;
        const auto upgrade = GetStorageUpgrade(farm, storage);
        if (!upgrade || upgrade->Delta <= 0) return ErrorConsts::REFUSED;
        if (!Take(farm, upgrade->Price)) return ErrorConsts::NOT_ENOUGH;
        GrowStorage(farm, storage, upgrade->Delta);
        TaskUtils::RemoveConsum(farm, upgrade->Price);
        farm.effects.Progress(farm, TaskType::BUILDS_UPGRADE, 1, request.Type);
        return {};
    }
    return ErrorConsts::REFUSED;
}

constexpr Handler kHandlers[] = {
    On<Buy>,
    On<UpgradeStorage>,
};

}  // namespace

std::span<const Handler> InventoryHandlers() { return kHandlers; }

}  // namespace Server
