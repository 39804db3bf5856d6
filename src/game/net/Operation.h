#pragma once

#include <memory>
#include <string>

#include "base/TypeName.h"
#include "game/core/Callback.h"
#include "records/requests/Request.h"

namespace Operations {

// A request on its way into a pack, without its type.
struct Outgoing {
    std::string_view Name;  // of its type, for logs
    const Requests::Method* Method;
    std::string Text;     // its keys as JSON
    std::string LogText;  // the same without secrets; empty: Text
    bool ClosesPack = false;
    std::int64_t Now = 0;  // the second for which it was decided, if that is not this one
};
void Send(Outgoing operation, Reply done, Failure failed);

template <class Request>
Outgoing OutgoingOf(const Request& request) {
    static_assert(Request::kMethod.Sent, "The server does not answer this method.");
    Outgoing operation{TypeName<Request>(), &Request::kMethod, ToJson(request)};
    if constexpr (!Request::kMethod.Logged) operation.LogText = "{}";
    if constexpr (requires { LogText(request); }) operation.LogText = LogText(request);
    if constexpr (requires { typename Request::Reply; }) operation.ClosesPack = true;  // the pack has one reply
    return operation;
}

// The game can't go on as it is: says so, once, and restarts at the loading screen.
void AlfredError(std::int32_t code);
// Goes back to the loading screen. The answers to what was asked come first, while everything that they concern still stands.
void Restart();

}  // namespace Operations

namespace Requests {

struct PlayerChangeID;
struct SessionAuth;

// Requests with secrets, as a log may show them.
std::string LogText(const SessionAuth& request);
std::string LogText(const PlayerChangeID& request);

}  // namespace Requests

// Asks the game server for something: the request's record tells how it travels. One of the two is called, once. After that the
// game reacts by itself: it says that the connection is lost, or, after a refusal that nobody expected, restarts.
//
//     SendOperation(Requests::SlotsProduce{.Sid = slot->Id, .Pid = product.Id},
//                   Alive(this, [this](const std::string& reply) { ... }), Alive(this, [this](const OpError* error) { ... }));
template <class Request>
void SendOperation(const Request& request, Reply done = {}, Failure failed = {}) {
    Operations::Send(Operations::OutgoingOf(request), std::move(done), std::move(failed));
}

// The same for a routine:
//
//     auto answer = Ask(Requests::PlayerGetMyGift{});
//     co_await Done(answer);
//     if (answer->Ok) ...
struct Answered {
    bool IsDone = false, Ok = false;
    std::string Text;  // the reply
    OpError Error;
};
template <class Request>
std::shared_ptr<Answered> Ask(const Request& request) {
    auto answer = std::make_shared<Answered>();
    SendOperation(
        request, [answer](const std::string& reply) { answer->Text = reply, answer->Ok = answer->IsDone = true; },
        [answer](const OpError* error) {
            if (error) answer->Error = *error;
            answer->IsDone = true;
        });
    return answer;
}
