#include "rules/Inventory.h"

#include "records/requests/Production.h"
#include "rules/Tasks.h"
#include "server/handlers/Handlers.h"

namespace {

using namespace ProjectUtils;

// What a player lacks for something, for rubies.
Refusal Buy(Call& call, const Requests::ConsumsBuy& request) {
    Farm& farm = call.farm;
    if (Refusal refusal = MayBuyConsums(farm, request.Consums)) return refusal;
    const std::vector<Net::AuthResponse::Consum> price{{"ruby", GetConsumsRubyPrice(farm.config, request.Consums)}};
    Take(farm, price);
    TaskUtils::RemoveConsum(farm, price);
    Give(farm, request.Consums);
    TaskUtils::AddConsum(farm, request.Consums);
    return {};
}

constexpr Handler kHandlers[] = {
    On<Buy>,
};

}  // namespace

std::span<const Handler> InventoryHandlers() { return kHandlers; }
