#include "server/handlers/Handlers.h"

#include "base/Lookup.h"

namespace Server {

const std::map<std::string_view, const Handler*>& AllHandlers() {
    static const std::map<std::string_view, const Handler*> all = [] {
        std::map<std::string_view, const Handler*> handlers;
        for (const auto& table : {
                 ActionHandlers(),
                 PlayerHandlers(),
                 DailyHandlers(),
                 TradeHandlers(),
                 FriendHandlers(),
                 GreenhouseHandlers(),
                 GreenhouseRatingHandlers(),
                 MessageHandlers(),
                 PaymentHandlers(),
                 SaleHandlers(),
             })
            for (const Handler& handler : table) handlers.emplace(handler.method, &handler);
        return handlers;
    }();
    return all;
}

const Handler* FindHandler(std::string_view method) { return ValueOf(AllHandlers(), method); }

}  // namespace Server
