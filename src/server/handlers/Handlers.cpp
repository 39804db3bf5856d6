#include "server/handlers/Handlers.h"

#include <map>

namespace Server {

const Handler* FindHandler(std::string_view method) {
    static const std::map<std::string_view, const Handler*> all = [] {
        std::map<std::string_view, const Handler*> handlers;
        for (const auto& table : {
                 PlayerHandlers(), ProductionHandlers(), InventoryHandlers(),        BuildingHandlers(), ChestHandlers(),
                 DailyHandlers(),  DeliveryHandlers(),   ExpeditionHandlers(),       BotStoreHandlers(), TradeHandlers(),
                 FriendHandlers(), GreenhouseHandlers(), GreenhouseRatingHandlers(), LandHandlers(),     MessageHandlers(),
                 MineHandlers(),   OrderHandlers(),      ProgressHandlers(),         PaymentHandlers(),  SaleHandlers(),
                 SeasonHandlers(), LighthouseHandlers(),
             })
            for (const Handler& handler : table) handlers.emplace(handler.method, &handler);
        return handlers;
    }();
    const auto found = all.find(method);
    return found == all.end() ? nullptr : found->second;
}

}  // namespace Server
