#include <signal.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <stdexcept>
#include <string>

#include "Figure.h"
#include "base/Paths.h"
#include "engine/App.h"
#include "engine/Files.h"
#include "engine/Moments.h"
#include "engine/Options.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Templates.h"
#include "game/core/LocalServer.h"
#include "game/farm/StartGame.h"
#include "server/GameServer.h"

extern char** environ;

// This program as the game, up to the first picture after that moment.
void PlayUntil(const std::string& moment) {
    Options::Current().SkipIntro = moment == "farm";
    Files::SetDataFolder("/tmp/plowmere-benchmark");
    LocalServer::Start = [](const std::string& folder, std::string& key) {
        auto* server = new GameServer({.Content = Files::Content(), .Data = folder});
        key = server->Key();
        return server->Port();
    };
    App::Open({.Width = 1440, .Height = 810});
    Sprites::Open(BuildFolder("/sprites"));
    Templates::Open(Files::Content("templates"));
    StartGame();
    while (!Moments::WasReached(moment)) App::Step();
    App::Step();
    _exit(0);
}

namespace {
struct Cost {
    double seconds = 1e9, bytes = 1e18;
};

Cost CostOf(const char* program, const char* first, const char* second) {
    auto start = std::chrono::steady_clock::now();
    char* const words[] = {const_cast<char*>(program), const_cast<char*>(first), const_cast<char*>(second), nullptr};
    pid_t child;
    int status = 0;
    rusage used;
    if (posix_spawn(&child, program, nullptr, nullptr, words, environ) != 0 || wait4(child, &status, 0, &used) < 0 || status != 0)
        throw std::runtime_error(std::string(program) + " opens no window");
    return {std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count(), double(used.ru_maxrss) * 1024};
}

// A display for this run, where there is none.
class Display {
 public:
    Display() {
        setenv("SDL_AUDIODRIVER", "dummy", 0);  // many machines that measure have no ears
        if (std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY")) return;
        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("no pipe");
        std::string number = std::to_string(ends[1]);
        const char* words[] = {"Xvfb", "-displayfd", number.c_str(), "-screen", "0", "1920x1080x24", "-nolisten", "tcp", nullptr};
        if (posix_spawnp(&_server, "Xvfb", nullptr, nullptr, const_cast<char* const*>(words), environ) != 0) _server = 0;
        close(ends[1]);
        char text[16] = "";
        bool open = _server && read(ends[0], text, sizeof text - 1) > 0;
        close(ends[0]);
        if (!open) throw std::runtime_error("needs a display, or the package xvfb");
        setenv("DISPLAY", (":" + std::to_string(std::atoi(text))).c_str(), 1);
    }
    ~Display() {
        if (!_server) return;
        kill(_server, SIGTERM);
        waitpid(_server, nullptr, 0);
        unsetenv("DISPLAY");
    }

 private:
    pid_t _server = 0;
};

double Compare(const char* moment, double Cost::* what) {
    Display display;
    Cost game, bare;
    for (int i = 0; i < 8; ++i) {
        game.*what = std::min(game.*what, CostOf("/proc/self/exe", "--until", moment).*what);
        bare.*what = std::min(bare.*what, CostOf(BuildFolder("/barewindow").c_str(), nullptr, nullptr).*what);
    }
    return game.*what / (bare.*what);
}

Figure picture{"process start to the first picture / a bare window", 2, [] { return Compare("logo", &Cost::seconds); }};
Figure farm{"process start to the playable farm / a bare window", 2.5, [] { return Compare("farm", &Cost::seconds); }};
Figure memory{"memory of the farm / of a bare window", 2.5, [] { return Compare("farm", &Cost::bytes); }};
}  // namespace
