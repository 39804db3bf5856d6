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

// Every request is a struct of its own with its keys and its kMethod; the client sends it, the server reads it. What comes back,
// if something does, is its `using Reply = ...`; what it does to the farm it declares, too (rules/Action.h).
namespace Requests {

// How a request travels.
struct Method {
    std::string_view Code;
    bool AtOnce = false;          // closes the open pack, as every request with a reply does
    bool FromFriendFarm = false;  // is also sent during a visit
    bool Sent = true;             // the game sends it; the server answers only such methods
    bool Logged = true;
    bool ShortReplyLog = false;
    std::string_view Alone = {};  // of the requests with the same word one waits at a time; a request may also have an Alone()
};

// A pack has room for one reply, so it ends with such a request.
template <class Request>
concept HasReply = requires { typename Request::Reply; };

// What each entry of a pack begins with.
struct OpData {
    std::int64_t Cid = 0;  // place in the pack, from 1
    std::string Method;
    std::int64_t Now = 0;  // the client's server clock

    friend void Describe(auto& f, OpData& r) { f("cid", r.Cid)("method", r.Method)("now", r.Now); }
};

// A request as it stands in a pack: its own keys, given as JSON, follow those of every entry.
inline std::string PackEntry(const OpData& head, const std::string& keys) {
    std::string entry = ToJson(head);
    if (keys.size() > 2) entry.replace(entry.size() - 1, 1, "," + keys.substr(1));
    return entry;
}
template <class Request>
std::string PackEntry(const OpData& head, const Request& request) {
    return PackEntry(head, ToWholeJson(request));
}

// What is posted: a pack of requests.
struct BaseData {
    std::vector<RawJson> Pack;
    std::int32_t T = 0, E = 0, P = 0, A = 0;
    std::int64_t Rid = 0;  // counts requests; repeated only when a reply was lost
    std::string Sid;       // the session

    friend void Describe(auto& f, BaseData& r) {
        f("pack", r.Pack)("t", r.T)("e", r.E)("p", r.P)("a", r.A)("_rid", r.Rid)("_sid", r.Sid);
    }
};

// Why the pack stopped.
struct ResponseError {
    std::int32_t Code = -1;
    std::int64_t CommandId = -1;
    std::optional<std::vector<std::int64_t>> UnDone;  // places of the entries that were not run
    RawJson Data;

    friend void Describe(auto& f, ResponseError& r) { f("code", r.Code)("cid", r.CommandId)("undone", r.UnDone)("data", r.Data); }
};

}  // namespace Requests

namespace Net::BaseResponse {

// News that the server sends along with a reply.
struct BaseServerEvent {
    std::string Type;
    RawJson Data;

    friend void Describe(auto& f, BaseServerEvent& r) { f("event", r.Type)("data", r.Data); }
};

// The answer to a pack. `Response` is the result of its last operation that has one.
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
