#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/Json.h"
#include "records/requests/Player.h"

// A player without a game: sends packs to a server and keeps what it answers.
class Playmate {
 public:
    explicit Playmate(int port, std::string sid);
    ~Playmate();

    struct Answer {
        int status = 0;
        Net::BaseResponse::BaseResponse reply;
        Requests::ResponseError error;
    };

    template <class... Request>
    Answer Send(const Request&... requests) {
        std::int64_t cid = 0;
        return Post({Requests::PackEntry({++cid, std::string(Request::kMethod.Code), now}, requests)...});
    }
    Answer Post(const std::vector<std::string>& entries);
    Answer PostText(const std::string& text);
    Answer LogIn(const std::string& guest, const std::string& key);

    std::int64_t now = 0;
    std::string lastText, lastReply;

 private:
    struct Line;
    std::unique_ptr<Line> _line;
    std::string _sid;
    std::int64_t _rid = 0;
};
