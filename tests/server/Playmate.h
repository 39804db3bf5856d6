#pragma once

#include <string>
#include <vector>

#include "base/Json.h"
#include "records/AppStore.h"
#include "records/requests/Player.h"
#include "server/GameServer.h"

// A player without a game: sends packs to a server and keeps what it answers.
class Playmate {
 public:
    Playmate(GameServer& server, std::string sid) : _server(server), _sid(std::move(sid)) {}

    struct Answer {
        int status = 0;
        Net::BaseResponse::BaseResponse reply;
        Requests::ResponseError error;
    };

    template <class... Request>
    Answer Send(const Request&... requests) {
        return PostText(Ready(requests...).Text);
    }
    // The same, for sending together with others'.
    template <class... Request>
    GameServer::Request Ready(const Request&... requests) {
        std::int64_t cid = 0;
        way.Text = PackOf({Requests::PackEntry({++cid, std::string(Request::kMethod.Code), now}, requests)...});
        return way;
    }
    Answer PostText(const std::string& text);
    Answer LogIn(const std::string& guest, const std::string& key);
    AppStore::Purchase Pay(const std::string& product);  // to the store; the game server hears nothing of it

    std::int64_t now = 0;
    std::string lastText, lastReply;
    GameServer::Request way{.IsPost = true, .Path = "/api", .Secret = {}, .From = {}};  // how its requests come

 private:
    std::string PackOf(const std::vector<std::string>& entries);

    GameServer& _server;
    std::string _sid;
    static inline std::int64_t _rid = 0;  // a session's only grows, whoever goes on with it
};
