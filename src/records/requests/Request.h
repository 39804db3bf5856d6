#pragma once

#include <optional>
#include <string_view>

#include "base/Json.h"
#include "records/Consum.h"

struct Farm;
struct OwnFarm;
struct Outcome;
struct Refusal;
class Dice;

// Every request is a struct with its parameters and a kMethod. The game sends it and the server reads it. If there is a reply,
// its type is declared as `using Reply = ...`. Requests that change the farm also declare how (rules/Action.h).
namespace Requests {

// How a request is sent.
struct Method {
    std::string_view Code;
    bool AtOnce = false;          // sent immediately instead of collecting more requests; always so for requests with a reply
    bool FromFriendFarm = false;  // can also be sent during a visit to a friend's farm
    bool Sent = true;             // false: an old method that the game doesn't send and the server doesn't answer
    bool Logged = true;
    bool ShortReplyLog = false;
    // If set, only one request with the same word can be pending; Alone() of a request overrides it. "boat/1" is a part of
    // "boat": these two wait for each other, but "boat/1" and "boat/2" don't.
    std::string_view Alone = {};
};

// The answer to a pack can contain only one reply, so such a request is always the last in its pack.
template <class Request>
concept HasReply = requires { typename Request::Reply; };

// The first members of each entry in a pack.
struct OpData {
    std::int64_t Cid = 0;  // position in the pack, from 1
    std::string Method;
    std::int64_t Now = 0;  // the server's time as the game knows it

    friend void Describe(auto& f, OpData& r) { f("cid", r.Cid)("method", r.Method)("now", r.Now); }
};

// An entry of a pack: the members of OpData, followed by the request's own parameters, which `keys` contains as JSON.
inline std::string PackEntry(const OpData& head, const std::string& keys) {
    std::string entry = ToJson(head);
    if (keys.size() > 2) entry.replace(entry.size() - 1, 1, "," + keys.substr(1));
    return entry;
}
template <class Request>
std::string PackEntry(const OpData& head, const Request& request) {
    return PackEntry(head, ToWholeJson(request));
}

// The body of a POST: a pack of requests.
struct BaseData {
    std::vector<RawJson> Pack;
    std::int32_t T = 0, E = 0, P = 0, A = 0;
    std::int64_t Rid = 0;  // the pack's number; a pack that is sent again because its answer was lost keeps its number
    std::string Sid;       // the session's id

    friend void Describe(auto& f, BaseData& r) {
        f("pack", r.Pack)("t", r.T)("e", r.E)("p", r.P)("a", r.A)("_rid", r.Rid)("_sid", r.Sid);
    }
};

// The error that ended the execution of a pack.
struct ResponseError {
    std::int32_t Code = -1;
    std::int64_t CommandId = -1;
    std::optional<std::vector<std::int64_t>> UnDone;  // positions of the entries that were not executed
    RawJson Data;

    friend void Describe(auto& f, ResponseError& r) { f("code", r.Code)("cid", r.CommandId)("undone", r.UnDone)("data", r.Data); }
};

}  // namespace Requests

namespace Net::BaseResponse {

// An event that the server sends along with an answer.
struct BaseServerEvent {
    std::string Type;
    RawJson Data;

    friend void Describe(auto& f, BaseServerEvent& r) { f("event", r.Type)("data", r.Data); }
};

// The answer to a pack. `Response` is the reply to its last request.
struct BaseResponse {
    RawJson Error;
    RawJson Response;
    std::int64_t Rid = 0;
    std::int64_t T = 0;
    std::optional<BaseServerEvent> Event;

    friend void Describe(auto& f, BaseResponse& r) {
        f("error", r.Error)("response", r.Response)("_rid", r.Rid)("t", r.T)("e", r.Event);
    }
};

}  // namespace Net::BaseResponse
