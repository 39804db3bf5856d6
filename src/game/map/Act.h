#pragma once

#include <any>
#include <functional>
#include <memory>
#include <string>

#include "base/Vector.h"
#include "engine/Routine.h"
#include "game/core/Callback.h"
#include "game/net/Operation.h"
#include "game/ui/UIUtils.h"
#include "records/Consum.h"
#include "rules/Action.h"

class Building;

// Options for `Act` (below), the game's side of an action (rules/Action.h). Act checks whether the action is allowed, pays,
// asks the server, changes the record and lets the gains fly. When the server refuses, Act undoes what it has done.
struct How {
    Vec3 From = {};                 // where the gains and the season's experience begin to fly
    bool IsUI = false;              // `From` is a point on the screen, not on the map
    bool Ahead = false;             // change the slot before the answer; the action must have no reply, and change only its slot
    bool PayLater = false;          // take the price when the server has agreed; until then it is only reserved
    bool CanDropLuckyCoin = false;  // a lucky coin may be among the gains
    bool Shown = false;             // a window shows the gains first, and lets them fly by AnimateReward
    std::string Alone = {};         // a further word besides the request's own (see Requests::Method::Alone)
    Ref<Building> Leaves = {};      // the building that the action may remove; until the answer nobody can touch it
    bool Stays = false;             // that building stays visible until its contents have flown away
    // Goods that the action will bring, if known: storage room is reserved for them until the answer.
    Consums Coming = {};
    // A ticket that the player may use instead of what is missing.
    UIUtils::Ticket Instead = {};
    // Called once the price is paid and the server is asked: at once, or when the player has bought what was missing.
    Callback<> Sent = {};
};

// Reports an action to the analytics, so that features don't have to (game/services/AnalyticsActions.cpp).
class Witness {
 public:
    virtual ~Witness() = default;
    virtual void Bought(const Consums& missing) = 0;  // the player has bought what was missing for the action
    virtual void Done(const Consums& price, const Outcome& outcome) = 0;
};
// An action is about to begin. A listener may set a witness, which notes the state before the action changes it.
struct E_Acts {
    const std::any& Request;  // one of the types in Requests::
    std::unique_ptr<::Witness>& Witness;
};

// An action under way.
struct Acting : Answered {
    float Flight = 0;  // seconds until the last of the gains has started to fly
};
template <class Request>
struct ActingOn : Acting, Operations::ReplyTo<Request> {};

// A request with its type erased, for StartAction.
struct ActionCalls {
    Operations::Outgoing Operation;
    std::any Request;
    std::int64_t Slot = 0;  // id of the slot that the request is about, or 0
    std::string Alone;      // see Requests::Method
    std::function<Refusal(const Farm&)> May;
    std::function<Consums(const Farm&)> Price;
    std::function<bool(const std::string& reply)> Read;
    std::function<Outcome(OwnFarm&)> Do;
};
bool StartAction(ActionCalls calls, How how, std::shared_ptr<Acting> acting, Callback<const Outcome*> ended);

// Starts an action. Returns null when it isn't allowed now: then nothing has happened, and `ended` is not called. Otherwise
// `ended` is called once, even when the object that asked is gone: with the outcome, or with null when the action did not
// happen. It may take the `ActingOn<Request>` as a second parameter, for the reply or the error.
template <class Request, class Ended = Callback<const Outcome*>>
std::shared_ptr<ActingOn<Request>> Act(const Request& request, How how = {}, Ended ended = {}) {
    const auto acting = std::make_shared<ActingOn<Request>>();
    Callback<const Outcome*> told;
    if constexpr (std::invocable<Ended&, const Outcome*, const ActingOn<Request>&>)
        told = [acting, ended = std::move(ended)](const Outcome* outcome) mutable { ended(outcome, *acting); };
    else
        told = std::move(ended);
    ActionCalls calls{Operations::OutgoingOf(request), request};
    if constexpr (requires { request.Alone(); })
        calls.Alone = request.Alone();
    else
        calls.Alone = Request::kMethod.Alone;
    if constexpr (requires { request.Sid; })
        if (Request::kMethod.Code.starts_with("slots.")) calls.Slot = request.Sid;
    calls.May = [request](const Farm& farm) { return Actions::MayOf(request, farm); };
    calls.Price = [request](const Farm& farm) { return Actions::PriceOf(request, farm); };
    if constexpr (Requests::HasReply<Request>) {
        calls.Read = [=](const std::string& text) {
            if (!Operations::Read<Request>(text, acting->Reply)) return false;
            if constexpr (requires { request.May(acting->Reply); }) acting->Error.Code = request.May(acting->Reply).Code;
            return true;
        };
        calls.Do = [request, acting](OwnFarm& farm) { return request.Do(farm, acting->Reply); };
    } else {
        calls.Do = [request](OwnFarm& farm) { return request.Do(farm); };
    }
    return StartAction(std::move(calls), std::move(how), acting, std::move(told)) ? acting : nullptr;
}

// True while a request waits for its answer and blocks those with this word (see Requests::Method::Alone).
bool IsAsked(std::string_view word);

// Lets a routine wait until the action has ended. Doesn't wait when `acting` is null.
inline ConditionPause Answered(std::shared_ptr<const Acting> acting) {
    return Until([acting = std::move(acting)] { return !acting || acting->IsDone; });
}
