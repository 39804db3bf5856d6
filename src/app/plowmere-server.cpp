// The game server as a program of its own.
#include <algorithm>
#include <charconv>
#include <csignal>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <map>
#include <memory>
#include <sstream>
#include <stdexcept>

#include "base/Json.h"
#include "base/Paths.h"
#include "content/Stock.h"
#include "rules/Purchases.h"
#include "server/GameServer.h"
#include "web/WebServer.h"

namespace {

constexpr int kRestartNotice = 65;  // seconds

// The game's settings. The server needs the same SKey as the game, to check the signatures of guests.
std::map<std::string, std::string> Settings(const std::string& folder) {
    const std::string file = folder + "/ProjectData.json";
    std::ifstream in(file);
    if (!in) throw std::runtime_error(file + " cannot be read");
    std::ostringstream text;
    text << in.rdbuf();
    std::map<std::string, std::string> settings;
    std::string error;
    if (!FromJson(text.str(), settings, &error)) throw std::runtime_error(file + ": " + error);
    return settings;
}

// False if the text is no number, or one that doesn't fit.
template <class N>
bool Read(N& number, std::string_view text) {
    const auto [end, code] = std::from_chars(text.data(), text.data() + text.size(), number);
    return code == std::errc() && end == text.data() + text.size();
}

std::unique_ptr<GameServer> Open(const ServerOptions& options) try {
    return std::make_unique<GameServer>(options);
} catch (const std::filesystem::filesystem_error& error) {
    throw std::runtime_error("cannot keep the farms in " + options.Data + ": " + error.code().message() +
                             ". Choose another folder with --data, or a database with --store");
}

// Handles signals until one ends the server: SIGUSR1 begins or ends maintenance, SIGUSR2 announces a restart.
void Serve(GameServer& server, const sigset_t& signals) {
    bool maintenance = false;
    for (int signal = 0; sigwait(&signals, &signal) == 0 && (signal == SIGUSR1 || signal == SIGUSR2);) {
        if (signal == SIGUSR1) {
            server.SetMaintenance(maintenance = !maintenance);
            std::puts(maintenance ? "Closed for maintenance" : "Open again");
        } else {
            server.AnnounceRestart(kRestartNotice);
            std::printf("All players are told that the server restarts in %d seconds\n", kRestartNotice);
        }
        std::fflush(stdout);
    }
}

}  // namespace

int main(int count, char** arguments) try {
    ServerOptions options{.Content = ContentFolder(), .Data = "server-data"};
    WebOptions web{.Proxy = "127.0.0.1"};
    std::uint16_t port = 8080;
    std::string start, publish, signIn;
    const auto text = [](std::string& into) { return [&into](const char* value) { return into = value, true; }; };
    const auto number = [](auto& into) { return [&into](const char* value) { return Read(into, value); }; };
    const struct Option {
        const char *name, *value, *does;
        std::function<bool(const char*)> set;  // false: the value is invalid
    } known[] = {
        {"--port", "N", "port to listen on (8080)", number(port)},
        {"--host", "ADDRESS", "address to listen on: 127.0.0.1 for this machine only (default), 0.0.0.0 for all", text(web.Host)},
        {"--proxy", "ADDRESS", "address of a proxy whose X-Forwarded-For is trusted (127.0.0.1)", text(web.Proxy)},
        {"--data", "DIR", "folder for the farms (server-data)", text(options.Data)},
        {"--store", "ADDRESS", "database for the farms instead of a folder, which servers may share: postgresql://...",
         text(options.Database)},
        {"--content", "DIR", "folder with the game's content (content/ beside the program)", text(options.Content)},
        {"--publish", "DIR", "writes the content that games can download as files for a web server, and ends", text(publish)},
        {"--start", "NAME", "new farms begin as in content/starts/NAME.json", text(start)},
        {"--developer", "ID", "login id of a developer, who may use the methods for developers", text(options.Developer)},
        {"--sign-in", "all", "lets other machines use the stand-in for the app store, too", text(signIn)},
        {"--speed", "N", "lets its clock run N times as fast", number(options.Speed)},
        {"--date", "YYYY-MM-DD", "sets its clock to a day in the future; it never goes back", text(options.Date)},
        {"--seed", "N", "uses the same random numbers each time", number(options.Seed)},
    };
    for (int i = 1; i < count; i += 2) {
        const std::string name = arguments[i];
        if (name == "--help") {
            std::puts("Usage: plowmere-server [OPTION VALUE]...");
            for (const Option& one : known) std::printf("  %-12s%-11s%s\n", one.name, one.value, one.does);
            return 0;
        }
        const auto* option = std::ranges::find(known, name, &Option::name);
        if (option == std::end(known) || i + 1 == count) {
            std::fprintf(stderr, "plowmere-server: %s %s\n", name.c_str(),
                         option == std::end(known) ? "is no option; --help lists them" : "needs a value");
            return 2;
        }
        if (!option->set(arguments[i + 1])) {
            std::fprintf(stderr, "plowmere-server: %s cannot be %s\n", name.c_str(), arguments[i + 1]);
            return 2;
        }
    }
    if (!signIn.empty() && signIn != "all") throw std::runtime_error("--sign-in allows only \"all\", not " + signIn);
    web.Port = port;
    web.StoreForAll = signIn == "all";
    auto settings = Settings(options.Content);
    const auto stock = std::make_shared<const Stock>(options.Content);
    if (!publish.empty()) {
        stock->WriteTo(publish);
        return 0;
    }
    web.Content = stock;
    options.Key = settings["SKey"];
    Purchases::Platform = settings["_releasePlatform_Android_GooglePlay"];
    if (!start.empty()) options.Start = options.Content + "/starts/" + start + ".json";
    if (!options.Start.empty() && !std::filesystem::exists(options.Start)) {
        std::fprintf(stderr, "plowmere-server: there is no %s\n", options.Start.c_str());
        return 2;
    }
    if (web.StoreForAll)
        std::fputs("Warning: in the stand-in for the app store anybody can sign in as anybody, and take over their farm\n",
                   stderr);

    // Blocks the signals here and in the server's threads, which inherit this. Serve waits for them.
    sigset_t signals;
    sigemptyset(&signals);
    for (int signal : {SIGINT, SIGTERM, SIGUSR1, SIGUSR2}) sigaddset(&signals, signal);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    signal(SIGPIPE, SIG_IGN);  // a client that disconnects must not end the server
    const auto server = Open(options);
    const WebServer door(*server, web);
    std::printf("Plowmere is open at http://%s:%d\n", web.Host.c_str(), door.Port());
    if (const std::time_t now = server->Now(); now > std::time(nullptr) + 60)
        std::printf("The farms' clock is ahead of the system's and never goes back. If that is a mistake, restore a backup: %s",
                    std::ctime(&now));
    std::fflush(stdout);
    Serve(*server, signals);
} catch (const std::exception& error) {
    std::fprintf(stderr, "plowmere-server: %s\n", error.what());
    return 1;
}
