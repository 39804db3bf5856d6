#pragma once

#include "engine/Http.h"
#include "game/core/LocalServer.h"
#include "server/GameServer.h"

// Answers a request of the game from the server in the same program. For Http::AnswerInside.
inline HttpAnswer AnswerInside(GameServer& server, const HttpRequest& asked) {
    const std::size_t path = asked.Url.find('/', asked.Url.find("://") + 3), query = asked.Url.find('?');
    GameServer::Request request{
        .IsPost = !asked.Fields.empty() || !asked.Body.empty(), .Path = asked.Url.substr(path, query - path), .Text = asked.Body};
    if (query != asked.Url.npos) request.Query = asked.Url.substr(query + 1);
    for (const auto& [name, value] : asked.Fields)
        if (name == "msg") request.Text = value;
    for (const auto& [name, value] : asked.Headers) {
        if (name == "X-Session") request.Secret = value;
        if (name == "X-Account") request.Token = value;
        if (name == "If-None-Match") request.KnownTag = value;
    }
    GameServer::Reply reply = std::move(server.Answer({&request, 1})[0]);
    server.Tidy();
    for (const std::string_view piece : reply.Pieces) reply.Text += piece;
    return {.Status = reply.Status, .Body = std::move(reply.Text)};
}

inline const std::string kInside = "http://" + std::string(LocalServer::kAddress) + "/";
