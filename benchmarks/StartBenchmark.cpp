#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <stdexcept>
#include <string>

#include "Figure.h"
#include "engine/App.h"
#include "engine/Files.h"
#include "engine/Options.h"
#include "engine/World.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Templates.h"
#include "game/farm/StartGame.h"

extern char** environ;

// This program as the game, up to the first picture of the first scene.
void ShowFirstPicture() {
    Options::Current().Server = "127.0.0.1:1";
    Files::SetDataFolder("/tmp/plowmere-benchmark");
    App::Open({.Width = 1440, .Height = 810});
    Sprites::Open(PLOWMERE_BUILD "/sprites");
    Templates::Open(Files::Content("templates"));
    StartGame();
    App::SetFrameRate(0);
    while (Scenes::ActiveName().empty()) App::Step();
    App::Step();
    _exit(0);
}

namespace {
double SecondsOf(const char* program, const char* word) {
    auto start = std::chrono::steady_clock::now();
    char* const words[] = {const_cast<char*>(program), const_cast<char*>(word), nullptr};
    pid_t child;
    int status = 0;
    if (posix_spawn(&child, program, nullptr, nullptr, words, environ) != 0 || waitpid(child, &status, 0) < 0 || status != 0)
        throw std::runtime_error(std::string(program) + " opens no window");
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// A display for this run, where there is none.
class Display {
 public:
    Display() {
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

Figure start{"process start to the first picture / a bare window", 2, [] {
                 Display display;
                 double game = 1e9, bare = 1e9;
                 for (int i = 0; i < 10; ++i) {
                     game = std::min(game, SecondsOf("/proc/self/exe", "--first-picture"));
                     bare = std::min(bare, SecondsOf(PLOWMERE_BUILD "/bare_window", ""));
                 }
                 return game / bare;
             }};
}  // namespace
