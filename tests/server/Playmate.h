#pragma once

#include <string>
#include <vector>

#include "base/Json.h"
#include "records/AppStore.h"
#include "records/requests/Player.h"
#include "server/GameServer.h"

// A player without a game, who sends packs to a server.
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
    // Prepares the same pack without sending it, so that it can be sent together with others.
    template <class... Request>
    GameServer::Request Ready(const Request&... requests) {
        std::int64_t cid = 0;
        request.Text = PackOf({Requests::PackEntry({++cid, std::string(Request::kMethod.Code), now}, requests)...});
        return request;
    }
    Answer PostText(const std::string& text);
    Answer LogIn(const std::string& guest, const std::string& key);
    AppStore::Purchase Pay(const std::string& product);  // pays in the store, without telling the game server

    std::int64_t now = 0;
    std::string lastText, lastReply;
    // The template for all requests: the sender's address, the session's secret and so on.
    GameServer::Request request{.IsPost = true, .Path = "/api", .Secret = {}, .From = {}};

 private:
    std::string PackOf(const std::vector<std::string>& entries);

    GameServer& _server;
    std::string _sid;
    // Shared by all, because a session's request numbers must grow also when another Playmate continues it.
    static inline std::int64_t _rid = 0;
};
