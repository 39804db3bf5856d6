// How much the game server does, for ./benchmark.
#include <fcntl.h>
#include <netinet/in.h>
#include <poll.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <thread>

#include "../tests/FarmContent.h"
#include "base/CryptoUtils.h"
#include "base/Paths.h"
#include "records/Buildings.h"
#include "records/requests/Player.h"
#include "records/requests/Production.h"
#include "records/static/Farm.h"
#include "server/Content.h"
#include "server/GameServer.h"
#include "web/WebServer.h"

// How long a disk needs to have something for good, in microseconds. Every fdatasync of this program takes so long, and nothing
// else.
static std::atomic<int> syncTakes = 0;
extern "C" int fdatasync(int) {
    if (syncTakes > 0) std::this_thread::sleep_for(std::chrono::microseconds(syncTakes));
    return 0;
}

namespace {

using Clock = std::chrono::steady_clock;

// A farm with so many ripe fields.
std::string Beginner(int fields) {
    std::string builds;
    for (int i = 0; i < fields; ++i)
        builds += (i ? "," : "") + std::string(R"({"type":"field","x":)") + std::to_string(i % 70) + R"(,"y":)" +
                  std::to_string(i / 70) + R"(,"produce":"wheat","secondsLeft":0})";
    // Some of everything, and a long way behind.
    std::string goods, steps;
    static const Server::Content content(ContentFolder());
    for (const auto& product : content.Of({}).Config().ProductDatas)
        if (product.Id != "wheat") goods += ",\"" + product.Id + "\":1000";
    for (int i = 0; i < 300; ++i) steps += (i ? ",\"a_step_" : "\"a_step_") + std::to_string(i) + "\"";
    return R"({"name":"Ann","level":12,"custom":{"siloCapacity":9000000},"consums":{"wheat":100000)" + goods + R"(},"oneoff":[)" +
           steps + R"(],"builds":[)" + builds + "]}";
}

std::string Posted(const std::string& session, std::int64_t rid, const std::vector<std::string>& entries) {
    Requests::BaseData pack{.Rid = rid, .Sid = session};
    for (const std::string& entry : entries) pack.Pack.push_back({entry});
    const std::string body = "--x\r\nContent-Disposition: form-data; name=\"msg\"\r\n\r\n" + ToJson(pack) + "\r\n--x--\r\n";
    return "POST /api HTTP/1.1\r\nHost: x\r\nContent-Type: multipart/form-data; boundary=x\r\nContent-Length: " +
           std::to_string(body.size()) + "\r\n\r\n" + body;
}

std::string LogIn(const std::string& session, int player) {
    Requests::SessionAuth login;
    login.Uid = "gen_player_" + std::to_string(player);
    login.Auth.Sig = CryptoUtils::GetMD5Hash(login.Uid + "_key");
    return Posted(session, 1, {Requests::PackEntry({1, "session.auth", 0}, login)});
}

// Reaps one field after the other and sows it again.
struct Farmer {
    int line = -1;
    std::string session, answer;
    std::vector<std::int64_t> slots;
    std::size_t next = 0;
    std::int64_t rid = 1;

    void Ask(const std::string& request) {
        answer.clear();
        if (send(line, request.data(), request.size(), MSG_NOSIGNAL) != ssize_t(request.size()))
            throw std::runtime_error("hung up");
    }
    void Harvest(std::int64_t now) {
        const std::int64_t slot = slots[next++ % slots.size()];
        Ask(Posted(session, ++rid,
                   {Requests::PackEntry({1, "slots.collect", now}, Requests::SlotsCollect{slot}),
                    Requests::PackEntry({2, "slots.produce", now}, Requests::SlotsProduce{slot, "wheat"})}));
    }
    // Whether all of it is there.
    bool Hear() {
        char bytes[65536];
        const ssize_t count = recv(line, bytes, sizeof bytes, 0);
        if (count <= 0) throw std::runtime_error("hung up");
        answer.append(bytes, std::size_t(count));
        const std::size_t head = answer.find("\r\n\r\n"), length = answer.find("Content-Length: ");
        return head != answer.npos && answer.size() >= head + 4 + std::strtoull(&answer[length + 16], nullptr, 10);
    }
};

// Comes when the server listens. Returns its time.
std::int64_t Arrive(int orders, std::vector<Farmer>& farmers, std::vector<pollfd>& lines) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    int port = 0;
    if (read(orders, &port, sizeof port) != sizeof port) _exit(1);
    sockaddr_in address{
        .sin_family = AF_INET, .sin_port = htons(std::uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    std::int64_t now = 0;
    for (int i = 0; i < int(farmers.size()); ++i) {
        Farmer& one = farmers[std::size_t(i)];
        one.session = std::to_string(1'000'000'000 + i);
        one.line = socket(AF_INET, SOCK_STREAM, 0);
        if (connect(one.line, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0) _exit(1);
        one.Ask(LogIn(one.session, i));
        while (!one.Hear()) {
        }
        Net::BaseResponse::BaseResponse reply;
        Net::AuthResponse::AuthResponse login;
        if (!FromJson(one.answer.substr(one.answer.find("\r\n\r\n") + 4), reply) || !FromJson(reply.Response.Text, login))
            _exit(1);
        for (const auto& slot : login.Player->Slots) one.slots.push_back(slot->Id);
        now = login.Time;
        lines.push_back({one.line, POLLIN, 0});
    }
    return now;
}

// In a process of its own, so that its work is not the server's. Tells the packs that were answered in a second.
[[noreturn]] void Crowd(int orders, int results, int count) {
    std::vector<Farmer> farmers(std::size_t(count), Farmer{});
    std::vector<pollfd> lines;
    const std::int64_t now = Arrive(orders, farmers, lines);
    const auto begin = Clock::now();
    const std::size_t most = farmers[0].slots.size();
    for (Farmer& one : farmers) one.Harvest(now);
    double answered = 0;
    std::size_t busy = farmers.size();
    while (busy > 0 && poll(lines.data(), lines.size(), 1000) > 0)
        for (std::size_t i = 0; i < lines.size(); ++i) {
            if (!lines[i].revents || !farmers[i].Hear()) continue;
            if (farmers[i].answer.find("\"error\":null") == std::string::npos &&
                farmers[i].answer.find("\"error\"") != std::string::npos)
                _exit(2);
            ++answered;
            if (farmers[i].next < most && Clock::now() < begin + std::chrono::seconds(3))
                farmers[i].Harvest(now);
            else
                lines[i].fd = -1, --busy;
        }
    const double rate = answered / std::chrono::duration<double>(Clock::now() - begin).count();
    _exit(write(results, &rate, sizeof rate) == sizeof rate ? 0 : 1);
}

// A hundred play at one address, a pack a second each. From the third second on others beside them send as heavy packs as they
// can, on as many lines. Tells the milliseconds of the slowest answer to a player.
[[noreturn]] void School(int orders, int results, int heavy) {
    constexpr int kPlayers = 100;
    std::vector<Farmer> farmers(std::size_t(kPlayers + heavy), Farmer{});
    std::vector<pollfd> lines;
    const std::int64_t now = Arrive(orders, farmers, lines);
    const std::vector<std::string> questions(
        250, R"({"method":"vegetablesRating.getSeasonPlaces","vegetableType":"giant_carrot","now":)" + std::to_string(now) + "}");
    const auto begin = Clock::now(), end = begin + std::chrono::seconds(8);
    std::vector<Clock::time_point> asked(farmers.size()), next(farmers.size());
    for (std::size_t i = 0; i < next.size(); ++i)
        next[i] = i < kPlayers ? begin + std::chrono::milliseconds(10 * i) : begin + std::chrono::seconds(3);
    double slowest = 0;
    while (Clock::now() < end) {
        for (std::size_t i = 0; i < farmers.size(); ++i) {
            if (asked[i] != Clock::time_point() || Clock::now() < next[i]) continue;
            asked[i] = Clock::now();
            if (i < kPlayers)
                farmers[i].Harvest(now);
            else
                farmers[i].Ask(Posted(farmers[i].session, ++farmers[i].rid, questions));
        }
        poll(lines.data(), lines.size(), 5);
        for (std::size_t i = 0; i < farmers.size(); ++i) {
            if (!lines[i].revents || !farmers[i].Hear()) continue;
            if (i < kPlayers) {
                slowest = std::max(slowest, std::chrono::duration<double, std::milli>(Clock::now() - asked[i]).count());
                next[i] = asked[i] + std::chrono::seconds(1);
            }
            asked[i] = {};
        }
    }
    _exit(write(results, &slowest, sizeof slowest) == sizeof slowest ? 0 : 1);
}

double Ask(void (*players)(int orders, int results, int count), int lines, int sync) {
    int orders[2], results[2];
    if (pipe(orders) != 0 || pipe(results) != 0) throw std::runtime_error("no pipe");
    const pid_t crowd = fork();
    if (crowd == 0) players(orders[0], results[1], lines);
    close(results[1]);
    syncTakes = sync;
    const FarmContent content(Beginner(400));
    const TempFolder data;
    GameServer server({.Content = content.Path, .Data = data.Path, .Key = "key"});
    const WebServer web(server, {.LinesOfOne = 1000});
    const int port = web.Port();
    double rate = 0;
    if (write(orders[1], &port, sizeof port) != sizeof port || read(results[0], &rate, sizeof rate) != sizeof rate)
        throw std::runtime_error("the players gave up");
    waitpid(crowd, nullptr, 0);
    return rate;
}

std::int64_t BytesWritten() {
    std::ifstream file("/proc/self/io");
    for (std::string name; file >> name;) {
        std::int64_t count = 0;
        file >> count;
        if (name == "wchar:") return count;
    }
    return 0;
}

double KilobytesAHarvest(int fields) {
    constexpr int kTimes = 200;
    const FarmContent content(Beginner(fields));
    const TempFolder data;
    GameServer server({.Content = content.Path, .Data = data.Path, .Key = "key"});
    const auto ask = [&](std::int64_t rid, const std::string& entry) {
        const GameServer::Request request{.IsPost = true,
                                          .Path = "/api",
                                          .Text = ToJson(Requests::BaseData{.Pack = {{entry}}, .Rid = rid, .Sid = "1234567890"})};
        return server.Answer({&request, 1})[0];
    };
    Requests::SessionAuth login;
    login.Uid = "gen_player_1";
    login.Auth.Sig = CryptoUtils::GetMD5Hash(login.Uid + "_key");
    ask(1, Requests::PackEntry({1, "session.auth", 0}, login));
    const auto player = server.PlayerOf();
    const std::int64_t before = BytesWritten();
    for (int i = 0; i < kTimes; ++i) {
        const auto reply = ask(i + 2, Requests::PackEntry({1, "slots.collect", server.Now()},
                                                          Requests::SlotsCollect{player->Slots[std::size_t(i)]->Id}));
        if (reply.Status != 200 || reply.Text.find("error") != std::string::npos) throw std::runtime_error(reply.Text);
    }
    return double(BytesWritten() - before) / 1024 / kTimes;
}

}  // namespace

// Prints a line for each figure: name, unit, goal, value.
int main() {
    const auto print = [](const char* name, const char* unit, int goal, double value) {
        std::printf("%s\t%s\t%d\t%.1f\n", name, unit, goal, value);
        std::fflush(stdout);
    };
    print("server, 64 players, disk of 0.3 ms: at least", "/s", 8700, Ask(Crowd, 64, 300));
    print("server, 64 players, disk of 5 ms: at least", "/s", 5000, Ask(Crowd, 64, 5000));
    print("slowest answer to 100 players at one address", "ms", 50, Ask(School, 0, 300));
    print("the same beside 90 lines with heavy packs", "ms", 100, Ask(School, 90, 300));
    print("written for a harvest, 300 fields", "kB", 20, KilobytesAHarvest(300));
    print("written for a harvest, 5,000 fields", "kB", 20, KilobytesAHarvest(5000));
}
