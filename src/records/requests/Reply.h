#pragma once

#include <concepts>
#include <string>
#include <string_view>

#include "records/requests/Request.h"

// Replies are sent as JSON. An empty optional or a null shared_ptr is sent as an empty text. Other servers may also send that for
// an empty list, and for a record whose request declares kMayBeEmpty. Some requests send a record with a true flag instead,
// which means that the player is unknown. They declare the flag:
//
//     static constexpr auto kUnknown = &FriendsAddRequestResponse::Notfound;
namespace Requests {

template <class Record>
std::string Flagged(bool Record::* flag) {
    Record record;
    record.*flag = true;
    return ToJson(record);
}
template <class Record>
bool IsFlagged(std::string_view text, bool Record::* flag) {
    Record record;
    return FromJson(text, record) && record.*flag;
}

template <HasReply Request>
std::string WriteReply(const typename Request::Reply& reply) {
    if constexpr (requires { Request::kUnknown; }) {
        if (!reply) return Flagged(Request::kUnknown);
    }
    if constexpr (requires { *reply; })
        return reply ? ToJson(*reply) : "";
    else
        return ToJson(reply);
}

template <HasReply Request>
bool ReadReply(const std::string& text, typename Request::Reply& reply, std::string* error = nullptr) {
    if constexpr (std::same_as<typename Request::Reply, RawJson>) {
        reply.Text = text;  // the caller parses it
        return true;
    } else {
        if constexpr (requires { Request::kUnknown; }) {
            if (IsFlagged(text, Request::kUnknown)) return true;
        } else if constexpr (
            requires { *reply; } || Shapes::IsList<typename Request::Reply> || requires { Request::kMayBeEmpty; }) {
            if (text.empty()) return true;
        }
        return FromJson(text, reply, error);
    }
}

}  // namespace Requests
