// Measures how much the game server can do. ./benchmark runs it.
#include <fcntl.h>
#include <poll.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <fstream>
#include <sstream>
#include <thread>

#include "../tests/FarmContent.h"
#include "Farmers.h"
#include "base/Log.h"
#include "server/GameServer.h"
#include "web/WebServer.h"

// Microseconds that the disk takes to store data durably. Every fdatasync of this program takes exactly that long, so the
// figures don't depend on the machine's disk.
static std::atomic<int> syncTakes = 0;
extern "C" int fdatasync(int) {
    if (syncTakes > 0) std::this_thread::sleep_for(std::chrono::microseconds(syncTakes));
    return 0;
}

namespace {

using Clock = std::chrono::steady_clock;

// Players who harvest without a pause. Reports how many packs were answered per second. Runs in a process of its own, so that its
// work isn't measured as the server's.
[[noreturn]] void Crowd(int orders, int results, int count) {
    std::vector<Farmer> farmers(std::size_t(count), Farmer{});
    std::vector<pollfd> connections;
    const std::int64_t now = LogInAll(orders, farmers, connections);
    const auto begin = Clock::now();
    const std::size_t most = farmers[0].slots.size();
    for (Farmer& one : farmers) one.Harvest(now);
    double answered = 0;
    std::size_t busy = farmers.size();
    while (busy > 0 && poll(connections.data(), connections.size(), 1000) > 0)
        for (std::size_t i = 0; i < connections.size(); ++i) {
            if (!connections[i].revents || !farmers[i].Receive()) continue;
            if (farmers[i].answer.find("\"error\":null") == std::string::npos &&
                farmers[i].answer.find("\"error\"") != std::string::npos)
                _exit(2);
            ++answered;
            if (farmers[i].next < most && Clock::now() < begin + std::chrono::seconds(3))
                farmers[i].Harvest(now);
            else
                connections[i].fd = -1, --busy;
        }
    const double rate = answered / std::chrono::duration<double>(Clock::now() - begin).count();
    _exit(write(results, &rate, sizeof rate) == sizeof rate ? 0 : 1);
}

// A hundred players at one address send a pack a second each. From the third second on, `heavy` attackers, each on a connection
// of their own, log in again and again or send the most expensive packs they can. Reports the slowest answer to a player, in
// milliseconds.
[[noreturn]] void OneAddress(int orders, int results, int heavy) {
    constexpr int kPlayers = 100;
    std::vector<Farmer> farmers(std::size_t(kPlayers + heavy), Farmer{});
    std::vector<pollfd> connections;
    const std::int64_t now = LogInAll(orders, farmers, connections);
    const std::vector<std::string> questions(
        250, R"({"method":"vegetablesRating.getSeasonPlaces","vegetableType":"giant_carrot","now":)" + std::to_string(now) + "}");
    const auto begin = Clock::now(), end = begin + std::chrono::seconds(8);
    std::vector<Clock::time_point> asked(farmers.size()), next(farmers.size());
    for (std::size_t i = 0; i < next.size(); ++i)
        next[i] = i < kPlayers ? begin + std::chrono::milliseconds(10 * i) : begin + std::chrono::seconds(3);
    double slowest = 0;
    const auto waited = [&](std::size_t i) {
        slowest = std::max(slowest, std::chrono::duration<double, std::milli>(Clock::now() - asked[i]).count());
    };
    while (Clock::now() < end) {
        for (std::size_t i = 0; i < farmers.size(); ++i) {
            if (asked[i] != Clock::time_point() || Clock::now() < next[i]) continue;
            asked[i] = Clock::now();
            if (i < kPlayers)
                farmers[i].Harvest(now);
            else
                farmers[i].Ask(i % 2 ? LogIn(farmers[i].session, int(i))
                                     : Posted(farmers[i].session, ++farmers[i].rid, questions));
        }
        poll(connections.data(), connections.size(), 5);
        for (std::size_t i = 0; i < farmers.size(); ++i) {
            if (!connections[i].revents || !farmers[i].Receive()) continue;
            if (i < kPlayers) {
                waited(i);
                next[i] = asked[i] + std::chrono::seconds(1);
            }
            asked[i] = {};
        }
    }
    for (std::size_t i = 0; i < kPlayers; ++i)
        if (asked[i] != Clock::time_point()) waited(i);  // still waiting for an answer
    _exit(write(results, &slowest, sizeof slowest) == sizeof slowest ? 0 : 1);
}

// Starts a server and, in another process, its players. Returns what the players report.
double ReportOf(void (*players)(int orders, int results, int count), int count, int syncMicroseconds) {
    int orders[2], results[2];
    if (pipe(orders) != 0 || pipe(results) != 0) throw std::runtime_error("no pipe");
    const pid_t crowd = fork();
    if (crowd == 0) players(orders[0], results[1], count);
    close(results[1]);
    syncTakes = syncMicroseconds;
    const FarmContent content(Beginner(400));
    const TempFolder data;
    GameServer server({.Content = content.Path, .Data = data.Path, .Key = "key"});
    const WebServer web(server, {.ConnectionsPerAddress = 1000});
    const int port = web.Port();
    double report = 0;
    if (write(orders[1], &port, sizeof port) != sizeof port || read(results[0], &report, sizeof report) != sizeof report)
        throw std::runtime_error("the simulated players failed");
    waitpid(crowd, nullptr, 0);
    return report;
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

double MillisecondsForEmptyRequests() {
    const FarmContent content(Beginner(1));
    GameServer server({.Content = content.Path, .Key = "key"});
    std::string text = R"({"pack":[{})";
    for (int i = 1; i < 80'000; ++i) text += ",{}";
    const GameServer::Request request{.IsPost = true, .Path = "/api", .Text = text + "]}"};
    const auto begin = Clock::now();
    for (int i = 0; i < 10; ++i) server.Answer({&request, 1});
    return std::chrono::duration<double, std::milli>(Clock::now() - begin).count() / 10;
}

}  // namespace

// Prints a line for each figure: name, unit, goal, value.
int main() {
    AddLogSink([](LogLevel level, std::string_view text) {  // hides the warnings about the attacker's requests
        if (level == LogLevel::Error) WriteLogLine(stderr, level, text);
    });
    const auto print = [](const char* name, const char* unit, int goal, double value) {
        std::printf("%s\t%s\t%d\t%.1f\n", name, unit, goal, value);
        std::fflush(stdout);
    };
    print("server, 64 players, disk of 0.3 ms: at least", "/s", 8700, ReportOf(Crowd, 64, 300));
    print("server, 64 players, disk of 5 ms: at least", "/s", 5000, ReportOf(Crowd, 64, 5000));
    print("slowest answer to 100 players at one address", "ms", 50, ReportOf(OneAddress, 0, 300));
    print("the same with an attacker on 90 connections", "ms", 100, ReportOf(OneAddress, 90, 300));
    print("a pack of 80,000 empty requests", "ms", 1, MillisecondsForEmptyRequests());
    print("written for a harvest, 300 fields", "kB", 20, KilobytesAHarvest(300));
    print("written for a harvest, 5,000 fields", "kB", 20, KilobytesAHarvest(5000));
}
