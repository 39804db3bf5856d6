#include "server/Playmate.h"

#include "base/CryptoUtils.h"

std::string Playmate::PackOf(const std::vector<std::string>& entries) {
    Requests::BaseData pack;
    for (const std::string& entry : entries) pack.Pack.push_back({entry});
    pack.Rid = ++_rid;
    pack.Sid = _sid;
    return ToJson(pack);
}

Playmate::Answer Playmate::PostText(const std::string& text) {
    lastText = text;
    request.Text = text;
    const GameServer::Reply reply = std::move(_server.Answer({&request, 1})[0]);
    _server.Tidy();
    Answer answer{reply.Status, {}, {}};
    lastReply = reply.Text;
    FromJson(reply.Text, answer.reply);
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

AppStore::Purchase Playmate::Pay(const std::string& product) {
    AppStore::Purchase purchase;
    const GameServer::Request payment{
        .IsPost = true, .Path = "/store/buy", .Text = ToJson(AppStore::Buy{.User = "", .Device = "phone", .ProductId = product})};
    FromJson(_server.Answer({&payment, 1})[0].Text, purchase);
    return purchase;
}
