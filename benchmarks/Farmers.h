// Simulated players for the server's benchmarks: they send requests over plain sockets.
#pragma once

#include <netinet/in.h>
#include <poll.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <stdexcept>
#include <string>
#include <vector>

#include "base/CryptoUtils.h"
#include "base/Paths.h"
#include "records/Buildings.h"
#include "records/Slots.h"
#include "records/requests/Player.h"
#include "records/requests/Production.h"
#include "records/static/Farm.h"
#include "server/Content.h"

// Text of a newPlayer.json: a farm with that many ripe fields.
inline std::string Beginner(int fields) {
    std::string builds;
    for (int i = 0; i < fields; ++i)
        builds += (i ? "," : "") + std::string(R"({"type":"field","x":)") + std::to_string(i % 70) + R"(,"y":)" +
                  std::to_string(i / 70) + R"(,"produce":"wheat","secondsLeft":0})";
    // Some of every product, and as many finished steps of the guide as an old farm has.
    std::string goods, steps;
    static const Server::Content content(ContentFolder());
    for (const auto& product : content.Of({}).Config().ProductDatas)
        if (product.Id != "wheat") goods += ",\"" + product.Id + "\":1000";
    for (int i = 0; i < 300; ++i) steps += (i ? ",\"a_step_" : "\"a_step_") + std::to_string(i) + "\"";
    return R"({"name":"Ann","level":12,"custom":{"siloCapacity":9000000},"consums":{"wheat":100000)" + goods + R"(},"oneoff":[)" +
           steps + R"(],"builds":[)" + builds + "]}";
}

inline std::string Posted(const std::string& session, std::int64_t rid, const std::vector<std::string>& entries) {
    Requests::BaseData pack{.Rid = rid, .Sid = session};
    for (const std::string& entry : entries) pack.Pack.push_back({entry});
    const std::string body = "--x\r\nContent-Disposition: form-data; name=\"msg\"\r\n\r\n" + ToJson(pack) + "\r\n--x--\r\n";
    return "POST /api HTTP/1.1\r\nHost: x\r\nContent-Type: multipart/form-data; boundary=x\r\nContent-Length: " +
           std::to_string(body.size()) + "\r\n\r\n" + body;
}

inline std::string LogIn(const std::string& session, int player) {
    Requests::SessionAuth login;
    login.Uid = "gen_player_" + std::to_string(player);
    login.Auth.Sig = CryptoUtils::GetMD5Hash(login.Uid + "_key");
    return Posted(session, 1, {Requests::PackEntry({1, "session.auth", 0}, login)});
}

// A simulated player who harvests one field after the other and sows it again.
struct Farmer {
    int connection = -1;
    std::string session, answer;
    std::vector<std::int64_t> slots;
    std::size_t next = 0;
    std::int64_t rid = 1;

    void Ask(const std::string& request) {
        answer.clear();
        if (send(connection, request.data(), request.size(), MSG_NOSIGNAL) != ssize_t(request.size()))
            throw std::runtime_error("the server has closed the connection");
    }
    void Harvest(std::int64_t now) {
        const std::int64_t slot = slots[next++ % slots.size()];
        Ask(Posted(session, ++rid,
                   {Requests::PackEntry({1, "slots.collect", now}, Requests::SlotsCollect{slot}),
                    Requests::PackEntry({2, "slots.produce", now}, Requests::SlotsProduce{slot, "wheat"})}));
    }
    // Receives the next part of the answer. True once the answer is complete.
    bool Receive() {
        char bytes[65536];
        const ssize_t count = recv(connection, bytes, sizeof bytes, 0);
        if (count <= 0) throw std::runtime_error("the server has closed the connection");
        answer.append(bytes, std::size_t(count));
        const std::size_t head = answer.find("\r\n\r\n"), length = answer.find("Content-Length: ");
        return head != answer.npos && answer.size() >= head + 4 + std::strtoull(&answer[length + 16], nullptr, 10);
    }
};

// Waits until the server's port arrives on the pipe `orders`, then logs in all farmers as the players from number `first` on.
// Returns the server's time.
inline std::int64_t LogInAll(int orders, std::vector<Farmer>& farmers, std::vector<pollfd>& connections, int first = 0) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    int port = 0;
    if (read(orders, &port, sizeof port) != sizeof port) _exit(1);
    sockaddr_in address{
        .sin_family = AF_INET, .sin_port = htons(std::uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    std::int64_t now = 0;
    for (int i = 0; i < int(farmers.size()); ++i) {
        Farmer& one = farmers[std::size_t(i)];
        one.session = std::to_string(1'000'000'000 + first + i);
        one.connection = socket(AF_INET, SOCK_STREAM, 0);
        if (connect(one.connection, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0) _exit(1);
        one.Ask(LogIn(one.session, first + i));
        while (!one.Receive()) {
        }
        Net::BaseResponse::BaseResponse reply;
        Net::AuthResponse::AuthResponse login;
        if (!FromJson(one.answer.substr(one.answer.find("\r\n\r\n") + 4), reply) || !FromJson(reply.Response.Text, login))
            _exit(1);
        for (const auto& slot : login.Player->Slots) one.slots.push_back(slot->Id);
        now = login.Time;
        connections.push_back({one.connection, POLLIN, 0});
    }
    return now;
}
