#pragma once

#include <memory>
#include <string>

#include "base/TypeName.h"
#include "game/core/Callback.h"
#include "game/core/DebugX.h"
#include "records/Bounds.h"
#include "records/requests/Reply.h"

namespace Operations {

// A request as text, independent of its type.
struct Outgoing {
    std::string_view Name;  // the name of the request's type, for logs
    const Requests::Method* Method;
    std::string Text;     // its fields as JSON
    std::string LogText;  // the same without secrets; empty: Text
    bool HasReply = false;
    std::int64_t Now = 0;  // the second for which the game has checked the action; 0: now
};
// `done` gets the text of the reply.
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

// The type of the callback for success. If the request has a reply, the callback gets it and may move it.
template <class Request>
struct DoneOf {
    using Type = Callback<>;
};
template <Requests::HasReply Request>
struct DoneOf<Request> {
    using Type = Callback<typename Request::Reply&>;
};

// Has the member Reply if the request has a reply.
template <class Request>
struct ReplyTo {};
template <Requests::HasReply Request>
struct ReplyTo<Request> {
    typename Request::Reply Reply = {};
};

// For errors after which the game can't go on. Tells the player, once, and restarts at the loading screen.
void AlfredError(std::int32_t code);
// Returns to the loading screen. First it waits up to three seconds for replies, because their callbacks need the present scene.
void Restart();

}  // namespace Operations

namespace Requests {

struct PlayerChangeID;
struct SessionAuth;

// The texts for the log of requests that contain secrets.
std::string LogText(const SessionAuth& request);
std::string LogText(const PlayerChangeID& request);

}  // namespace Requests

// Sends a request to the game server. Its record says how it is sent and what the reply is. One of the two callbacks is called,
// once. After an error, the game then tells the player and restarts, unless kSilent in Operation.cpp contains the error.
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

// Reads the data that the server has sent with an error. Returns `otherwise` if it can't be read.
template <class Record>
Record DataOf(const OpError& refusal, const Record& otherwise = {}) {
    Record data;
    if (std::string error; !FromJson(refusal.Data, data, &error)) {
        DebugX::LogError("The data of error " + std::to_string(refusal.Code) + " cannot be read: " + error);
        return otherwise;
    }
    Bounds::Keep(data);
    return data;
}

// SendOperation for a routine:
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
