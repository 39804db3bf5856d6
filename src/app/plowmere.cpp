// The game.
#include <signal.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <memory>
#include <stdexcept>
#include <thread>

#include "app/InsideServer.h"
#include "base/Clock.h"
#include "base/Log.h"
#include "base/Paths.h"
#include "engine/App.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "engine/Moments.h"
#include "engine/Options.h"
#include "engine/Play.h"
#include "engine/World.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Templates.h"
#include "game/core/LocalServer.h"
#include "game/core/ProjectData.h"
#include "game/core/SupportManager.h"
#include "game/farm/StartGame.h"
#include "rules/Purchases.h"

namespace {
std::unique_ptr<GameServer> server;

std::string StartServer(const std::string& folder) {
    const std::string& start = Options::Current().Start;
    server = std::make_unique<GameServer>(ServerOptions{.Content = Files::Content(),
                                                        .Start = start.empty() ? "" : Files::Content("starts/" + start + ".json"),
                                                        .Data = folder,
                                                        .Date = Options::Current().Date});
    return server->Key();
}

// Ends the program when the moment of --until has come and all actions of --play are done, or when the time of --timeout is
// over.
struct Watch : Owner {
    static constexpr double kFadeIn = 1.6;  // seconds until a new scene is visible, for --shot
    double reached = 0;
    bool playing = false;

    explicit Watch(const Options& options) {
        App::FrameBegins.Listen(*this, [this, &options, start = ClockSeconds()] {
            if (reached == 0 && !options.Until.empty() && Moments::WasReached(options.Until)) reached = ClockSeconds();
            if (reached > 0 && !playing && (options.Shot.empty() || ClockSeconds() - reached >= kFadeIn)) return App::End(0);
            if (options.Timeout <= 0 || (ClockSeconds() - start) / options.Speed < options.Timeout) return;
            if (options.Until.empty())
                std::fprintf(stderr, "plowmere: the time is up\n");
            else
                std::fprintf(stderr, "plowmere: '%s' was not reached in %g s\n", options.Until.c_str(), options.Timeout);
            App::End(1);
        });
    }
};

// With --step the game may run faster than real time. A server on another machine refuses requests from the future, so the
// game then waits for the real time.
struct RealTimeLimit : Owner {
    RealTimeLimit() {
        App::FrameBegins.Listen(*this, [begin = std::chrono::steady_clock::now(), first = ClockSeconds()] {
            if (IsClockStepped() && !LocalServer::IsPlayedAt)
                std::this_thread::sleep_until(begin + std::chrono::duration<double>(ClockSeconds() - first));
        });
    }
};

// Ends the program when a frame never ends.
void TimeIsUp(int) {
    constexpr char kText[] = "plowmere: hangs\n";
    (void)!write(2, kText, sizeof kText - 1);
    _exit(1);
}

// Saves the log, whose last lines may explain the crash. Saving may hang after a crash, so an alarm ends it.
void Crashed(int number) {
    signal(number, SIG_DFL);
    signal(SIGALRM, SIG_DFL);
    alarm(2);
    if (SupportManager* support = SupportManager::Existing()) support->SaveLogs();
    raise(number);
}

int Run(const Options& options) {
    for (int number : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) signal(number, Crashed);
    AddLogSink([](LogLevel level, std::string_view text) {
        if (level != LogLevel::Info)
            std::fprintf(stderr, "%s: %.*s\n", level == LogLevel::Error ? "error" : "warning", int(text.size()), text.data());
    });
    SetClockSpeed(options.Speed);
    StepClock(options.Step);
    Files::SetDataFolder(options.Data);
    Purchases::Platform = ProjectData::Instance().Platform();
    LocalServer::Start = StartServer;
    Http::AnswerInside(kInside, [](const HttpRequest& request) { return AnswerInside(*server, request); });
    LocalServer::LastGuest = [] { return server->LastGuest(); };
    App::Open({.Offscreen = options.Offscreen, .Width = options.Width, .Height = options.Height});
    Sprites::Open(BuildFolder("/sprites"));
    App::SetIcon("icons/cow");
    Templates::Open(Files::Content("templates"));
    Watch watch(options);
    RealTimeLimit limit;
    if (options.Timeout > 0) {
        signal(SIGALRM, TimeIsUp);
        alarm(unsigned(options.Timeout) + 30);
    }
    StartGame();

    if (!options.Play.empty()) {
        watch.playing = true;
        try {
            Play().DoAll(options.Play);
            watch.playing = false;
            if (options.Offscreen && options.Until.empty()) App::End(0);
        } catch (const PlayError& error) {
            if (!App::IsEnding()) std::fprintf(stderr, "plowmere: %s\n", error.what());
            App::End(1);
        }
    }
    int status = App::Run();
    if (!options.Shot.empty() && !App::SavePicture(options.Shot)) status = 1;
    Http::Flush(2);
    World::Clear();
    Http::Close();
    App::Close();
    LocalServer::Starting.reset();  // waits until the server has started
    server.reset();
    return status;
}
}  // namespace

int main(int count, char** words) {
    std::string error;
    Options::Current() = Options::Parse(count - 1, words + 1, error);
    const Options& options = Options::Current();
    if (!error.empty()) {
        std::fprintf(stderr, "plowmere: %s\n", error.c_str());
        return 1;
    }
    if (!options.Start.empty() && !std::filesystem::exists(ContentFolder() + "/starts/" + options.Start + ".json")) {
        std::fprintf(stderr, "plowmere: there is no start called %s\n", options.Start.c_str());
        return 1;
    }
    if (options.Help) {
        std::fputs(Options::Usage().c_str(), stdout);
        return 0;
    }
    try {
        int status = Run(options);
        // Everything is closed and saved, so the destructors of global objects can be skipped.
        std::fflush(nullptr);
        _exit(status);
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "plowmere: %s\n", failure.what());
        if (SupportManager* support = SupportManager::Existing()) support->SaveLogs();
        return 1;
    }
}
