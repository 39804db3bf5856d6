#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "records/Consum.h"
#include "rules/Farm.h"
#include "rules/Refusal.h"
#include "rules/TaskType.h"

// What a player does on the farm is written once, for both sides. The request is the action: beside its keys it declares
//
//     Refusal May(const Farm& farm) const;                      greys the button; the server refuses by it
//     Consums Price(const Farm& farm) const;                    what it costs, if it costs something
//     using Reply = ...;
//     Reply Draw(const Farm& farm, Dice& dice) const;           what only the server decides, if there is something
//     Refusal May(const Reply& reply) const;                    of a reply that agrees and still says no
//     Outcome Do(OwnFarm& farm) const;                          changes the record, but for amounts
//     Outcome Do(OwnFarm& farm, const Reply& reply) const;      the same with a reply
//
// and its code stands in rules/actions/. The server's handler is the row Does<Request>; the game calls Act (game/map/Act.h).
struct Outcome {
    struct Step {
        TaskType Type;
        std::int64_t Amount = 1;
        std::string Payload = {};
        bool Unique = false;  // a season counts each payload once
    };
    std::vector<Net::AuthResponse::Consum> Gained = {};  // is paid out
    std::vector<Net::AuthResponse::Consum> Extra = {};   // the same, but no task counts it
    std::vector<Step> Steps = {};                        // of the player's tasks
    std::vector<std::shared_ptr<Net::AuthResponse::Build>> Built = {};
};

namespace Actions {

template <class Request>
Refusal MayOf(const Request& request, const Farm& farm) {
    if constexpr (requires { request.May(farm); })
        return request.May(farm);
    else
        return {};
}
template <class Request>
Consums PriceOf(const Request& request, const Farm& farm) {
    if constexpr (requires { request.Price(farm); })
        return request.Price(farm);
    else
        return {};
}

// Tells the tasks what was spent, done and gained.
void Count(OwnFarm& farm, const Consums& price, const Outcome& outcome);
// And pays the gains out.
void PayOut(OwnFarm& farm, const Consums& price, const Outcome& outcome);

}  // namespace Actions
