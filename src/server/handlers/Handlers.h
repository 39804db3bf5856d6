#pragma once

#include <algorithm>
#include <concepts>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "records/Errors.h"
#include "records/requests/Reply.h"
#include "rules/Action.h"
#include "rules/Inventory.h"
#include "rules/Timers.h"
#include "server/World.h"

namespace Server {

// A request of a player, as its handler gets it.
struct Call {
    World& world;
    Account& account;
    OwnFarm& farm;           // the caller's
    std::string_view token;  // proves who is signed in to the app store
};

template <class T>
concept IsCode = std::is_enum_v<T>;  // of records/Errors.h

// A reply, or the refusal if there is none. An error code always becomes the refusal, also if the reply is a number.
template <class T>
struct RefusalOr : Refusal {
    RefusalOr(Refusal refusal) : Refusal(std::move(refusal)) {}
    RefusalOr(IsCode auto code) : Refusal(code) {}
    template <std::convertible_to<T> V>
        requires(!IsCode<V>)
    RefusalOr(V reply) : Reply(std::move(reply)) {}

    T Reply = {};
};

// The return type of a request's handler.
template <class Request>
struct AnswerOf {
    using Type = Refusal;
};
template <Requests::HasReply Request>
struct AnswerOf<Request> {
    using Type = RefusalOr<typename Request::Reply>;
};
template <class Request>
using Answer = typename AnswerOf<Request>::Type;

enum class Access {
    Changes,     // the caller's farm is saved
    Owner,       // the same, but only if the sender has proven to own the farm (Sessions::IsOwner)
    Reads,       // nothing changes
    Developers,  // only developer accounts may call it
};

// A method of the server. Its function refuses before it changes anything, or does all of its work, and returns the reply that
// the request declares:
//
//     Refusal ChangeName(Call& call, const Requests::PlayerChangeName& request);
//     RefusalOr<Net::Markets::Markets> GetMarkets(Call& call, const Requests::TradesGetMarkets& request);
//
struct Handler {
    std::string_view method;
    Refusal (*run)(Call& call, std::string_view request, std::string& reply);
    Access access;
};

template <class Request, Answer<Request> (*Function)(Call&, const Request&)>
constexpr Handler HandlerOf(Access access) {
    static_assert(Request::kMethod.Sent, "The game does not send this method.");
    return {Request::kMethod.Code,
            [](Call& call, std::string_view text, std::string& reply) -> Refusal {
                Request request;
                if (!FromJson(text, request)) return ErrorConsts::REFUSED;
                Answer<Request> answer = Function(call, request);
                if constexpr (Requests::HasReply<Request>)
                    if (!answer) reply = Requests::WriteReply<Request>(answer.Reply);
                return answer;
            },
            access};
}

// A row for a table of handlers: On<Produce>.
template <auto Function, Access access = Access::Changes>
inline constexpr Handler On =
    []<class Request>(Answer<Request> (*)(Call&, const Request&)) { return HandlerOf<Request, Function>(access); }(Function);

// Allows for clocks that differ by a few seconds: if the request isn't allowed at farm.now, sets farm.now to the nearest
// second at which it is allowed. That second is at most kClockGrace away from farm.now, at most kClockGrace ahead of the
// server's clock, and not before the player's last request.
template <class Request>
Refusal FindSecond(Call& call, const Request& request) {
    OwnFarm& farm = call.farm;
    const Refusal refusal = Actions::MayOf(request, farm);
    const std::int64_t told = farm.now, latest = call.world.clock.Now() + Timers::kClockGrace;
    for (std::int64_t off = 1; refusal && off <= Timers::kClockGrace; ++off)
        for (const std::int64_t second : {told + off, told - off}) {
            if (second < call.account.LastNow || second > latest) continue;
            farm.now = second;
            if (!Actions::MayOf(request, farm)) return {};
        }
    farm.now = told;
    return refusal;
}

// Does an action (rules/Action.h) on the caller's farm, if it is allowed and the caller can pay for it. Only then `draw` is
// called for the reply.
template <class Request, class Draw>
Answer<Request> Perform(Call& call, const Request& request, Draw draw) {
    OwnFarm& farm = call.farm;
    if (Refusal refusal = FindSecond(call, request)) return refusal;
    const auto price = Actions::PriceOf(request, farm);
    if (!ProjectUtils::CheckIsCanBuy(farm, price)) return ErrorConsts::NOT_ENOUGH;
    if constexpr (Requests::HasReply<Request>) {
        typename Request::Reply reply = draw();
        const Outcome outcome = request.Do(farm, reply);
        Inventory::Take(farm, price);
        Actions::PayOut(farm, price, outcome);
        return reply;
    } else {
        const Outcome outcome = request.Do(farm);
        Inventory::Take(farm, price);
        Actions::PayOut(farm, price, outcome);
        return {};
    }
}

template <class Request>
Answer<Request> Perform(Call& call, const Request& request) {
    return Perform(call, request, [&] {
        if constexpr (Requests::HasReply<Request>) return request.Draw(call.farm, call.world.dice);
    });
}

// The row of an action that needs nothing else on the server: Does<Requests::SlotsCollect>, in Actions.cpp.
template <class Request>
inline constexpr Handler Does = HandlerOf<Request, Perform<Request>>(Access::Changes);

// Null for an unknown method.
const Handler* FindHandler(std::string_view method);
const std::map<std::string_view, const Handler*>& AllHandlers();  // by method

// The tables of handlers. Actions.cpp has all actions that need no function of their own. The other handlers are next to
// their functions, with one table for each domain.
std::span<const Handler> ActionHandlers();
std::span<const Handler> PlayerHandlers();
std::span<const Handler> DailyHandlers();
std::span<const Handler> TradeHandlers();
std::span<const Handler> FriendHandlers();
std::span<const Handler> GreenhouseHandlers();
std::span<const Handler> GreenhouseRatingHandlers();
std::span<const Handler> MessageHandlers();
std::span<const Handler> PaymentHandlers();
std::span<const Handler> SaleHandlers();

}  // namespace Server
