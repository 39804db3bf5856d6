#pragma once

#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/map/Act.h"
#include "game/production/SlotUtils.h"

// Fills a box of the submarine or of the lighthouse's truck: with goods, with goods that the player buys now, or with a ticket.
// Asks the player before the last seed of a crop is used.
namespace BoxFilling {

// `Request` has the members `Order` and `UseTicket`. `filled` is called only on success.
template <class Request>
void Fill(const Building& building, std::int64_t order, std::string_view ticket, Callback<> filled) {
    const auto ended = [filled](const Outcome* outcome) {
        if (outcome) filled();
    };
    How how{.From = SlotUtils::GetCenter(building)};
    const auto withTicket = [=] { Act(Request{order, true}, how, ended); };
    if (ProjectUtils::IsEnough(ticket, 1)) how.Instead = {std::string(ticket), withTicket};
    ProjectUtils::IsSpentLastProduct(Request{order}.Price(MyFarm()), [=](bool goOn) {
        if (goOn) Act(Request{order}, how, ended);
    });
}

}  // namespace BoxFilling
