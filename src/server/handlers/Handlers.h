#pragma once

#include <map>
#include <span>
#include <string>
#include <string_view>

#include "base/Json.h"
#include "records/Errors.h"
#include "rules/Action.h"
#include "rules/Inventory.h"
#include "rules/Rewards.h"
#include "server/World.h"

namespace Server {

// One request of a player, as its handler sees it.
struct Call {
    World& world;
    Account& account;
    OwnFarm& farm;           // the caller's
    std::string_view token;  // that the app store gave him
    std::string result;      // JSON for the game, or nothing

    template <class T>
    void Reply(const T& value) {
        result = ToJson(value);
    }
};

// A method of the server. Its function refuses before it changes anything, or does all of its work:
//
//     Refusal Produce(Call& call, const Requests::SlotsProduce& request);
//
enum class Access {
    Changes,     // the caller's farm is saved
    Owner,       // the same, and only for whoever has proven just now that the farm is his
    Reads,       // nothing changes
    Developers,  // only developer accounts may call it
};

struct Handler {
    std::string_view method;
    Refusal (*run)(Call& call, std::string_view request);
    Access access;
};

template <class Request, Refusal (*Function)(Call&, const Request&)>
constexpr Handler HandlerOf(Access access) {
    return {Request::kMethod.Code,
            [](Call& call, std::string_view text) -> Refusal {
                Request request;
                if (!FromJson(text, request)) return ErrorConsts::REFUSED;
                return Function(call, request);
            },
            access};
}

// A row of the tables: On<Produce>.
template <auto Function, Access access = Access::Changes>
inline constexpr Handler On =
    []<class Request>(Refusal (*)(Call&, const Request&)) { return HandlerOf<Request, Function>(access); }(Function);

// The caller's side of an action (rules/Action.h). Who is a few seconds early or late is not refused. `draw` finds the reply,
// once it is sure that the caller may act and can pay.
template <class Request, class Draw>
Refusal Perform(Call& call, const Request& request, Draw draw) {
    OwnFarm& farm = call.farm;
    const auto mayAt = [&](std::int64_t second) {
        Farm then = farm;
        then.now = second;
        return Actions::MayOf(request, then);
    };
    if (Refusal refusal = mayAt(farm.now))
        if (mayAt(farm.now + Rewards::kClockGrace) && mayAt(farm.now - Rewards::kClockGrace)) return refusal;
    const auto price = Actions::PriceOf(request, farm);
    if (!ProjectUtils::CheckIsCanBuy(farm, price)) return ErrorConsts::NOT_ENOUGH;
    if constexpr (Actions::Draws<Request>) {
        const auto reply = draw();
        const Outcome outcome = request.Do(farm, reply);
        Inventory::Take(farm, price);
        Actions::PayOut(farm, price, outcome);
        if constexpr (requires { *reply; }) {
            if (reply) call.Reply(*reply);
        } else {
            call.Reply(reply);
        }
    } else {
        const Outcome outcome = request.Do(farm);
        Inventory::Take(farm, price);
        Actions::PayOut(farm, price, outcome);
    }
    return {};
}

template <class Request>
Refusal Perform(Call& call, const Request& request) {
    return Perform(call, request, [&] {
        if constexpr (Actions::Draws<Request>) return request.Draw(call.farm, call.world.dice);
    });
}

// The row of an action that concerns nobody else: Does<Requests::SlotsCollect>.
template <class Request>
inline constexpr Handler Does = HandlerOf<Request, Perform<Request>>(Access::Changes);

// Null for a method that nobody knows.
const Handler* FindHandler(std::string_view method);
const std::map<std::string_view, const Handler*>& AllHandlers();  // by their methods

// One table a domain, each in its own file.
std::span<const Handler> ActionHandlers();
std::span<const Handler> PlayerHandlers();
std::span<const Handler> ProductionHandlers();
std::span<const Handler> DailyHandlers();
std::span<const Handler> TradeHandlers();
std::span<const Handler> FriendHandlers();
std::span<const Handler> GreenhouseHandlers();
std::span<const Handler> GreenhouseRatingHandlers();
std::span<const Handler> MessageHandlers();
std::span<const Handler> PaymentHandlers();
std::span<const Handler> SaleHandlers();

}  // namespace Server
