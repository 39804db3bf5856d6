// The game server by itself.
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

// The settings of the game, which has to prove its guests by the same SKey.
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

template <class N>
void Set(N& number, std::string_view text) {
    const auto [end, code] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (code != std::errc() || end != text.data() + text.size())
        throw std::runtime_error(std::string(text) + " is no number that fits");
}

std::unique_ptr<GameServer> Open(const ServerOptions& options) try {
    return std::make_unique<GameServer>(options);
} catch (const std::filesystem::filesystem_error& error) {
    throw std::runtime_error("no farms can be kept in " + options.Data + ": " + error.code().message() +
                             ". --data names another folder, --store a database");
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

int main(int count, char** arguments) try {
    ServerOptions options{.Content = ContentFolder(), .Data = "server-data"};
    WebOptions web{.Proxy = "127.0.0.1"};
    std::uint16_t port = 8080;
    std::string start, publish, signIn;
    const auto text = [](std::string& into) { return [&into](const char* value) { into = value; }; };
    const auto number = [](auto& into) { return [&into](const char* value) { Set(into, value); }; };
    const struct Option {
        const char *name, *value, *does;
        std::function<void(const char*)> set;
    } known[] = {
        {"--port", "N", "the port to listen at; 8080", number(port)},
        {"--host", "ADDRESS", "who may reach it: 127.0.0.1 this machine, 0.0.0.0 all", text(web.Host)},
        {"--proxy", "ADDRESS", "of a proxy in front, whose X-Forwarded-For is believed; 127.0.0.1", text(web.Proxy)},
        {"--data", "DIR", "where it keeps the farms; server-data", text(options.Data)},
        {"--store", "ADDRESS", "keeps them in a database instead, which several servers may share: postgresql://...",
         text(options.Database)},
        {"--content", "DIR", "the game's content; content/ beside the program", text(options.Content)},
        {"--publish", "DIR", "writes what games may lack of the content as plain files for a web server, and ends",
         text(publish)},
        {"--start", "NAME", "new farms begin as in content/starts/NAME.json", text(start)},
        {"--developer", "ID", "who logs in with this id may use the developers' methods", text(options.Developer)},
        {"--sign-in", "all", "opens the stand-in for the app store to others than this machine", text(signIn)},
        {"--speed", "N", "lets its clock run N times as fast", number(options.Speed)},
        {"--date", "YYYY-MM-DD", "begins on a day to come; it never goes back", text(options.Date)},
        {"--seed", "N", "throws the same dice each time", number(options.Seed)},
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
        option->set(arguments[i + 1]);
    }
    if (!signIn.empty() && signIn != "all") throw std::runtime_error("--sign-in knows only all, not " + signIn);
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
        std::fprintf(stderr, "plowmere-server: there is no start called %s\n", start.c_str());
        return 2;
    }
    if (web.StoreForAll)
        std::fputs("Warning: in the stand-in for the app store anybody signs in as anybody, and so takes his farm\n", stderr);

    // The threads of the server inherit this, so the signal arrives here.
    sigset_t signals;
    sigemptyset(&signals);
    for (int signal : {SIGINT, SIGTERM, SIGUSR1, SIGUSR2}) sigaddset(&signals, signal);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    signal(SIGPIPE, SIG_IGN);  // a player who hangs up must not end the server
    const auto server = Open(options);
    const WebServer door(*server, web);
    std::printf("Plowmere is open at http://%s:%d\n", web.Host.c_str(), door.Port());
    if (const std::time_t now = server->Now(); now > std::time(nullptr) + 60)
        std::printf("Its clock is ahead, and never goes back: %s", std::ctime(&now));
    std::fflush(stdout);
    Serve(*server, signals);
} catch (const std::exception& error) {
    std::fprintf(stderr, "plowmere-server: %s\n", error.what());
    return 1;
}
