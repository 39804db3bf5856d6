#include "rules/Sales.h"

#include "records/Shop.h"
#include "records/requests/Shop.h"
#include "rules/LuckyCoin.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

// The game replaces its whole record of sales, with the lucky coin, by the reply.
RefusalOr<Net::AuthResponse::Sales> UpdateSales(Call& call, const Requests::SalesUpdateSales&) {
    SaleUtils::Renew(call.farm, call.world.dice);
    LuckyCoinUtils::Renew(call.farm, call.world.dice);
    return *call.farm.player.Sales;
}

// Sent whenever the window opens.
Refusal MarkSaleAsShown(Call& call, const Requests::SalesMarkSaleAsShown& request) {
    auto& sales = *call.farm.player.Sales;
    if (request.IsLastChance) {
        if (sales.LastChance && sales.LastChance->Id == request.SaleId) sales.LastChance.reset();
        return {};
    }
    for (auto& [type, slot] : sales.Slots)
        if (slot.Id == request.SaleId) slot.IsNew = false;
    return {};
}

constexpr Handler kHandlers[] = {
    On<UpdateSales>,
    On<MarkSaleAsShown>,
};

}  // namespace

std::span<const Handler> SaleHandlers() { return kHandlers; }

}  // namespace Server
