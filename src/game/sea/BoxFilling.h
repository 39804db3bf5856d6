#pragma once

#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/map/Act.h"
#include "game/production/SlotUtils.h"
#include "game/sea/BoxCell.h"
#include "game/services/Resources.h"

// Fills a box of the submarine or of the lighthouse's truck: with goods, with goods that the player buys now, or with a ticket.
namespace BoxFilling {

struct Kind {
    std::string_view Ticket;
    ActionGroup Group;
    ActionName Name;  // of a report about goods
};

// The request has the keys `Order` and `UseTicket`. The end is told only when it has happened.
template <class Request>
void Fill(Building& building, std::int64_t order, const Kind& kind, Callback<> filled) {
    const ResourceDetails details{.Building = building, .Name = std::to_string(order), .Number = order};
    const auto pay = [building = Ref(building), order, kind, details, filled](BoxPayment payment, const auto& missing) {
        if (payment == BoxPayment::None || !building) return;
        if (payment == BoxPayment::Bought) ReportBought(kind.Group, missing, details);
        const bool ticket = payment == BoxPayment::Ticket;
        const Request request{order, ticket};
        if (request.May(MyFarm())) return;  // it may have left meanwhile
        const auto price = request.Price(MyFarm());
        Act(request, {.From = SlotUtils::GetCenter(*building)}, [=](const Outcome* outcome) {
            if (!outcome) return;
            ReportSpent(kind.Group, ticket ? ActionName::add_res : kind.Name, price, details);
            filled();
        });
    };
    AskForBox(Request{order}.Price(MyFarm()).front(), kind.Ticket, pay);
}

}  // namespace BoxFilling
