// The game server by itself.
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <functional>
#include <map>
#include <sstream>
#include <stdexcept>

#include "base/Json.h"
#include "base/Paths.h"
#include "server/GameServer.h"

namespace {

constexpr int kRestartNotice = 65;  // seconds

// The one that the game of this build has.
std::string BuildKey() {
    std::ostringstream text;
    text << std::ifstream(BuildFolder("/ProjectData.json")).rdbuf();
    std::map<std::string, std::string> settings;
    return FromJson(text.str(), settings) ? settings["SKey"] : "";
}

// What the server does until somebody ends it: USR1 begins and ends maintenance, USR2 announces a restart.
void Serve(GameServer& server, const sigset_t& signals) {
    bool maintenance = false;
    for (int signal = 0; sigwait(&signals, &signal) == 0 && (signal == SIGUSR1 || signal == SIGUSR2);) {
        if (signal == SIGUSR1) {
            server.SetMaintenance(maintenance = !maintenance);
            std::puts(maintenance ? "Closed for maintenance" : "Open again");
        } else {
            server.AnnounceRestart(kRestartNotice);
            std::printf("The players know that a restart comes in %d seconds\n", kRestartNotice);
        }
        std::fflush(stdout);
    }
}

}  // namespace

int main(int count, char** arguments) {
    ServerOptions options{.Content = ContentFolder(), .Data = "server-data", .Key = BuildKey(), .Port = 8080};
    const std::map<std::string, std::function<void(const char*)>> known = {
        {"--port", [&](const char* value) { options.Port = std::atoi(value); }},
        {"--host", [&](const char* value) { options.Host = value; }},
        {"--data", [&](const char* value) { options.Data = value; }},
        {"--key", [&](const char* value) { options.Key = value; }},
        {"--speed", [&](const char* value) { options.Speed = std::atof(value); }},
        {"--seed", [&](const char* value) { options.Seed = std::strtoull(value, nullptr, 10); }},
        {"--developer", [&](const char* value) { options.Developer = value; }},
        {"--content", [&](const char* value) { options.Content = value; }},
    };
    for (int i = 1; i < count; i += 2) {
        const auto option = known.find(arguments[i]);
        if (option == known.end() || i + 1 == count) {
            std::fprintf(stderr,
                         "usage: plowmere-server [--port N] [--host ADDRESS] [--data DIR] [--key TEXT] [--speed N] [--seed N] "
                         "[--developer ID] "
                         "[--content DIR]\n");
            return 2;
        }
        option->second(arguments[i + 1]);
    }

    // The threads of the server inherit this, so the signal arrives here.
    sigset_t signals;
    sigemptyset(&signals);
    for (int signal : {SIGINT, SIGTERM, SIGUSR1, SIGUSR2}) sigaddset(&signals, signal);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    try {
        GameServer server(options);
        std::printf("Plowmere is open at http://%s:%d\n", options.Host.c_str(), server.Port());
        std::fflush(stdout);
        Serve(server, signals);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "plowmere-server: %s\n", error.what());
        return 1;
    }
}
