#include "server/Playmate.h"

#include <httplib.h>

#include "base/CryptoUtils.h"

struct Playmate::Line {
    httplib::Client http;
};

Playmate::Playmate(int port, std::string sid) : _line(new Line{httplib::Client("127.0.0.1", port)}), _sid(std::move(sid)) {
    _line->http.set_keep_alive(true);
    _line->http.set_tcp_nodelay(true);
}

Playmate::~Playmate() = default;

Playmate::Answer Playmate::Post(const std::vector<std::string>& entries) {
    Requests::BaseData pack;
    for (const std::string& entry : entries) pack.Pack.push_back({entry});
    pack.Rid = ++_rid;
    pack.Sid = _sid;
    return PostText(ToJson(pack));
}

Playmate::Answer Playmate::PostText(const std::string& text) {
    lastText = text;
    Answer answer;
    const auto result = _line->http.Post("/api", httplib::MultipartFormDataItems{{"msg", text, "", ""}});
    if (!result) return answer;
    answer.status = result->status;
    lastReply = result->body;
    FromJson(result->body, answer.reply);
    FromJson(answer.reply.Error.Text, answer.error);
    return answer;
}

Playmate::Answer Playmate::LogIn(const std::string& guest, const std::string& key) {
    Requests::SessionAuth login;
    login.Uid = guest;
    login.Auth.Sig = CryptoUtils::GetMD5Hash(guest + "_" + key);
    login.Name = "Guest";
    return Send(login);
}
