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

// The game's side of an action (rules/Action.h): Act checks whether it is allowed, pays, asks the server, changes the record and
// lets the gains fly. After a refusal it takes everything back. This says how.
struct How {
    Vec3 From = {};                 // where gains and signs of progress begin to fly
    bool IsUI = false;              // `From` is a place of the screen, not of the map
    bool AtOnce = false;            // change the slot before the answer; only for actions that change nothing but their own slot
    bool PayLater = false;          // take the price with the answer; until then it only counts as promised
    bool CanDropLuckyCoin = false;  // one may lie among the gains
    bool Shown = false;             // a window shows the gains first, and lets them fly by AnimateReward
    Ref<Building> Leaves = {};      // the building that the action may remove; until the answer nobody can touch it
    bool Stays = false;             // that building is to be seen until its contents have left it
    // Goods that the action will bring, where that is known: until the answer nothing else takes their room.
    Consums Coming = {};
    // A ticket that the player may use instead of what is missing.
    UIUtils::Ticket Instead = {};
    // Called once the price is paid and the server is asked: at once, or when the player has bought what was missing.
    Callback<> Sent = {};
};

// Reports an action to the makers, so no feature has to (game/services/ActionReports.cpp).
class Witness {
 public:
    virtual ~Witness() = default;
    virtual void Bought(const Consums& missing) = 0;  // what the player lacked for it
    virtual void Done(const Consums& price, const Outcome& outcome) = 0;
};
// An action is about to begin. A listener may give it a witness, who notes now what the action will change.
struct E_Acts {
    const std::any& Request;  // one of Requests::
    std::unique_ptr<::Witness>& Witness;
};

// An action under way.
struct Acting : Answered {
    float Flight = 0;  // seconds until all gains have left
};
template <class Request>
struct ActingOn : Acting, Operations::ReplyTo<Request> {};

// The request without its type.
struct ActionCalls {
    Operations::Outgoing Operation;
    std::any Request;
    std::int64_t Slot = 0;  // that it is about
    std::string Alone;      // see Requests::Method
    std::function<Refusal(const Farm&)> May;
    std::function<Consums(const Farm&)> Price;
    std::function<bool(const std::string& reply)> Read;
    std::function<Outcome(OwnFarm&)> Do;
};
bool StartAction(ActionCalls calls, How how, std::shared_ptr<Acting> acting, Callback<const Outcome*> ended);

// Null when it may not be done now: then nothing has happened, and `ended` is not called. Else `ended` is called once, also when
// whoever asked is gone: with what it came to, or with null when it did not happen. It may also take the `ActingOn<Request>`, for
// the reply or the error.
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

// A request with that word (ActionCalls::Alone) waits for its answer.
bool IsAsked(std::string_view word);

// For a routine that goes on when the action has ended; at once when there is none.
inline ConditionPause Answered(std::shared_ptr<const Acting> acting) {
    return Until([acting = std::move(acting)] { return !acting || acting->IsDone; });
}
