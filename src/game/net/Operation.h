#pragma once

#include <memory>
#include <string>

#include "base/TypeName.h"
#include "game/core/Callback.h"
#include "game/core/DebugX.h"
#include "records/Bounds.h"
#include "records/requests/Reply.h"

namespace Operations {

// A request on its way into a pack, without its type.
struct Outgoing {
    std::string_view Name;  // of its type, for logs
    const Requests::Method* Method;
    std::string Text;     // its keys as JSON
    std::string LogText;  // the same without secrets; empty: Text
    bool HasReply = false;
    std::int64_t Now = 0;  // the second for which it was decided, if that is not this one
};
// The reply is the server's text.
void Send(Outgoing operation, Callback<const std::string&> done, Failure failed);

template <class Request>
Outgoing OutgoingOf(const Request& request) {
    static_assert(Request::kMethod.Sent, "The server does not answer this method.");
    Outgoing operation{TypeName<Request>(), &Request::kMethod, ToWholeJson(request)};
    if constexpr (!Request::kMethod.Logged) operation.LogText = "{}";
    if constexpr (requires { LogText(request); }) operation.LogText = LogText(request);
    operation.HasReply = Requests::HasReply<Request>;
    return operation;
}

template <class Request>
bool Read(const std::string& text, typename Request::Reply& reply) {
    std::string error;
    if (Requests::ReadReply<Request>(text, reply, &error)) return Bounds::Keep(reply, Request::kMethod.Code), true;
    DebugX::LogError("The reply to " + std::string(Request::kMethod.Code) + " cannot be read: " + error);
    return false;
}

// Who waits for the answer: with the reply, where the request has one, to look at or to take.
template <class Request>
struct DoneOf {
    using Type = Callback<>;
};
template <Requests::HasReply Request>
struct DoneOf<Request> {
    using Type = Callback<typename Request::Reply&>;
};

// The reply, for who keeps it.
template <class Request>
struct ReplyTo {};
template <Requests::HasReply Request>
struct ReplyTo<Request> {
    typename Request::Reply Reply = {};
};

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

// Asks the game server for something: the request's record tells how it travels and what comes back. One of the two is called,
// once. After that the game reacts by itself: it says that the connection is lost, or, after a refusal that nobody expected,
// restarts.
//
//     SendOperation(Requests::TradesGetMarkets{seq}, Alive(this, [this](const Net::Markets::Markets& stall) { ... }),
//                   Alive(this, [this](const OpError* error) { ... }));
template <class Request>
void SendOperation(const Request& request, typename Operations::DoneOf<Request>::Type done = {}, Failure failed = {}) {
    const auto answered = [done = std::move(done), failed](const std::string& text) {
        if constexpr (Requests::HasReply<Request>) {
            typename Request::Reply reply = {};
            const OpError unreadable;
            Operations::Read<Request>(text, reply) ? done(reply) : failed(&unreadable);
        } else {
            done();
        }
    };
    Operations::Send(Operations::OutgoingOf(request), answered, failed);
}

// What the server has sent along with its refusal.
template <class Record>
Record DataOf(const OpError& refusal, const Record& otherwise = {}) {
    Record data;
    if (std::string error; !FromJson(refusal.Data, data, &error)) {
        DebugX::LogError("What came with refusal " + std::to_string(refusal.Code) + " cannot be read: " + error);
        return otherwise;
    }
    Bounds::Keep(data);
    return data;
}

// The same for a routine:
//
//     auto answer = Ask(Requests::PlayerGetMyGift{});
//     co_await Done(answer);
//     if (answer->Ok) ...
struct Answered {
    bool IsDone = false, Ok = false;
    OpError Error;
};
template <class Request>
struct AnswerTo : Answered, Operations::ReplyTo<Request> {};

template <class Request>
std::shared_ptr<AnswerTo<Request>> Ask(const Request& request) {
    auto answer = std::make_shared<AnswerTo<Request>>();
    const auto done = [answer](auto&... reply) {
        if constexpr (Requests::HasReply<Request>) answer->Reply = std::move((reply, ...));
        answer->Ok = answer->IsDone = true;
    };
    SendOperation(request, done, [answer](const OpError* error) {
        if (error) answer->Error = *error;
        answer->IsDone = true;
    });
    return answer;
}
