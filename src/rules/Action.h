#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "records/Consum.h"
#include "rules/Farm.h"
#include "rules/Refusal.h"
#include "rules/TaskType.h"

namespace Net::AuthResponse {
struct Order;
}

// An action of the player on the farm is written once, for the game and for the server. It is a request record, which declares
// these functions beside its fields:
//
//     Refusal May(const Farm& farm) const;                      whether it is allowed, for the game's button and the server
//     Consums Price(const Farm& farm) const;                    optional: what it costs
//     using Reply = ...;
//     Reply Draw(const Farm& farm, Dice& dice) const;           optional: what only the server decides, by chance
//     Refusal May(const Reply& reply) const;                    optional: an error inside a successful reply
//     Outcome Do(OwnFarm& farm) const;                          changes the player's record, except for the price and the gains
//     Outcome Do(OwnFarm& farm, const Reply& reply) const;      the same, for requests with a Reply
//
// Their code is in rules/actions/. The server's handler is the row Does<Request> in its table; the game calls Act
// (game/map/Act.h).
struct Outcome {
    struct Step {
        TaskType Type;
        std::int64_t Amount = 1;
        std::string Payload = {};
        bool Unique = false;  // a season's task counts each payload only once
    };
    std::vector<Net::AuthResponse::Consum> Gained = {};     // given to the player, and counted by the player's tasks
    std::vector<Net::AuthResponse::Consum> Uncounted = {};  // given to the player, but not counted by any task
    std::vector<Step> Steps = {};                           // progress of the player's tasks
    std::vector<std::shared_ptr<Net::AuthResponse::Build>> Built = {};
    std::vector<std::shared_ptr<Net::AuthResponse::Order>> Ordered = {};  // new orders of customers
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

// Counts what was spent, done and gained for the player's tasks.
void Count(OwnFarm& farm, const Consums& price, const Outcome& outcome);
// Gives the player Gained and Uncounted, and then does what Count does.
void PayOut(OwnFarm& farm, const Consums& price, const Outcome& outcome);

}  // namespace Actions
