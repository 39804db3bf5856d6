// The game server by itself.
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <map>
#include <stdexcept>

#include "base/Paths.h"
#include "server/GameServer.h"

int main(int count, char** arguments) {
    ServerOptions options{.Content = ContentFolder(), .Data = "server-data", .Port = 8080, .Players = 64};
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
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);
    try {
        const GameServer server(options);
        std::printf("Plowmere is open at http://%s:%d\n", options.Host.c_str(), server.Port());
        std::fflush(stdout);
        int signal = 0;
        sigwait(&ends, &signal);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "plowmere-server: %s\n", error.what());
        return 1;
    }
}
