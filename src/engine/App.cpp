#include "engine/App.h"

#include <SDL.h>
#include <time.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <memory>
#include <stdexcept>
#include <utility>
#include <vector>

#include "base/Clock.h"
#include "base/Fault.h"
#include "engine/Http.h"
#include "engine/Input.h"
#include "engine/Moments.h"
#include "engine/Presenter.h"
#include "engine/Sound.h"
#include "engine/World.h"
#include "engine/draw/MapPointer.h"
#include "engine/draw/PixelCache.h"
#include "engine/draw/Screen.h"
#include "engine/draw/SpriteData.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Pointer.h"

inline namespace Engine {

Signal<> App::FrameBegins, App::Quitting, App::Resized;
Signal<bool> App::Focused, App::Paused;
Signal<bool&> App::WantsToQuit;

namespace {
constexpr int kWidestPicture = 1440, kUsualHeight = 810;
constexpr int kHiddenFrame = 250;  // milliseconds

struct State {
    SDL_Window* window = nullptr;
    bool open = false, offscreen = false, ending = false, ended = false;
    std::unique_ptr<Presenter> presenter;  // null offscreen
    bool hidden = false;                   // hidden or minimised
    int status = 0, frameRate = 50;
    double lastClock = 0, nextFrame = 0, lastDraw = 0;
    App::FrameCost lastFrame;
} state;

double SecondsOf(clockid_t clock) {
    timespec now;
    clock_gettime(clock, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}
double RealSeconds() { return SecondsOf(CLOCK_MONOTONIC); }

void SleepUntil(double seconds) {
    timespec until{time_t(seconds), long((seconds - double(time_t(seconds))) * 1e9)};
    while (clock_nanosleep(CLOCK_MONOTONIC, TIMER_ABSTIME, &until, nullptr) == EINTR) {
    }
}

void SetPictureSize(int width, int height) {
    if (width <= 0 || height <= 0) return;
    if (width > kWidestPicture) height = std::max(1, height * kWidestPicture / width), width = kWidestPicture;
    if (state.presenter) state.presenter->ShowAll();
    if (width == Screen::Width() && height == Screen::Height()) return;
    Screen::Resize(width, height);
    App::Resized();
}

void Draw() {
    Guarded("draw", [] {
        UpdateLayouts();
        if (state.presenter) state.presenter->BeforeDrawing();
        Screen::Draw();
    });
}

void HandleEvents() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
            case SDL_QUIT: App::Quit(); break;
            case SDL_APP_WILLENTERBACKGROUND:
                Input::CancelFingers();
                App::Paused(true);
                break;
            case SDL_APP_DIDENTERFOREGROUND: App::Paused(false); break;
            case SDL_WINDOWEVENT:
                switch (event.window.event) {
                    case SDL_WINDOWEVENT_FOCUS_GAINED: App::Focused(true); break;
                    case SDL_WINDOWEVENT_FOCUS_LOST: App::Focused(false); break;
                    case SDL_WINDOWEVENT_SIZE_CHANGED: SetPictureSize(event.window.data1, event.window.data2); break;
                    case SDL_WINDOWEVENT_EXPOSED: state.presenter->ShowAll(); break;
                    case SDL_WINDOWEVENT_LEAVE: Input::Arrive(event); break;
                }
                break;
            default: Input::Arrive(event);
        }
    }
    const bool hidden = state.window && SDL_GetWindowFlags(state.window) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED);
    if (std::exchange(state.hidden, hidden) != hidden) Sound::Pause(hidden);
}

// Waits for the frame's time and returns the seconds of the game since the last one.
float NextFrameTime() {
    if (IsClockStepped()) {
        RealWork::Wait(0.02);
        AdvanceClock(0.02);
    } else if (state.hidden) {
        SDL_WaitEventTimeout(nullptr, kHiddenFrame);  // draws nothing, but the farm's clocks and requests must go on
    } else if (state.frameRate > 0) {
        // On a faster clock there are more frames, not longer ones, as far as the machine keeps up.
        double length = 1 / (state.frameRate * std::max(1.0, ClockSpeed())), now = RealSeconds();
        state.nextFrame = std::max(state.nextFrame + length, now - length);
        if (state.nextFrame > now) SleepUntil(state.nextFrame);
    }
    double now = ClockSeconds(), seconds = now - state.lastClock;
    state.lastClock = now;
    return float(std::clamp(seconds, 0.0, std::max(1.0, ClockSpeed()) / 3));  // so that nothing jumps after a long pause
}
}  // namespace

void App::Open(const Settings& settings) {
    Assert(!state.open, "one window at a time");
    state = {};
    state.offscreen = settings.Offscreen;
    // Without the first, a window that is drawn by the CPU takes three times as long to open. Without the next two, each touch
    // would arrive twice: as a finger and as a mouse.
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "0");
    bool whole = settings.Width <= 0 || settings.Height <= 0;
    int width = whole ? kWidestPicture : settings.Width, height = whole ? kUsualHeight : settings.Height;
    if (SDL_Init(settings.Offscreen ? SDL_INIT_EVENTS : SDL_INIT_VIDEO) != 0) throw std::runtime_error(SDL_GetError());
    if (!settings.Offscreen) {
        // Without a display SDL silently picks a driver that shows nothing. Accept that only if SDL_VIDEODRIVER asks for it.
        if (std::string_view driver = SDL_GetCurrentVideoDriver();
            (driver == "offscreen" || driver == "dummy") && !SDL_getenv("SDL_VIDEODRIVER")) {
            SDL_QuitSubSystem(SDL_INIT_VIDEO);
            throw std::runtime_error("there is no display; --offscreen plays without one");
        }
        // Create the window as large as the screen: not every window manager enlarges a fullscreen window.
        if (SDL_DisplayMode desktop; whole && SDL_GetDesktopDisplayMode(0, &desktop) == 0) width = desktop.w, height = desktop.h;
        state.window = SDL_CreateWindow(settings.Title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                        whole ? SDL_WINDOW_FULLSCREEN_DESKTOP : SDL_WINDOW_RESIZABLE);
        if (!state.window) {
            std::string error = SDL_GetError();
            SDL_QuitSubSystem(SDL_INIT_VIDEO);
            throw std::runtime_error(error);
        }
        SDL_GetWindowSize(state.window, &width, &height);
        state.presenter = std::make_unique<Presenter>(state.window);
        PixelCache::Prefetch();  // otherwise the first frames take twice as long, because new memory is slow
    }
    state.open = true;
    Moments::Clear();
    state.lastClock = ClockSeconds();
    SetPictureSize(width, height);
    Screen::AddLayer(100, Canvas::DrawAll);
    Sound::Open(settings.Offscreen);
}

void App::SetIcon(std::string_view sprite) {
    const SpriteData* picture = state.window ? Sprites::Get(sprite).Data() : nullptr;
    if (!picture) return;
    const Pixels pixels = picture->pixels.All();
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint32_t*>(pixels.data), pixels.width, pixels.height,
                                                           32, pixels.stride * 4, SDL_PIXELFORMAT_ARGB8888);
    SDL_SetWindowIcon(state.window, icon);
    SDL_FreeSurface(icon);
}

void App::Close() {
    if (!state.open) return;
    Sound::Close();
    Screen::ClearLayers();
    EventSystem::Clear();
    Input::Clear();
    state.presenter.reset();
    if (state.window) SDL_DestroyWindow(state.window);
    SDL_QuitSubSystem(state.offscreen ? SDL_INIT_EVENTS : SDL_INIT_VIDEO);
    state = {};
}

bool App::IsOpen() { return state.open; }
int App::Width() { return Screen::Width(); }
int App::Height() { return Screen::Height(); }
SDL_Window* App::Window() { return state.window; }

float App::Dpi() {
    float dpi = 0;
    if (!state.window || SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(state.window), nullptr, &dpi, nullptr) != 0 || dpi <= 0)
        return 96;
    return dpi;
}

bool App::Step() {
    if (state.ended) return false;
    float seconds = NextFrameTime();
    const double start = RealSeconds(), worked = SecondsOf(CLOCK_THREAD_CPUTIME_ID);
    HandleEvents();
    Input::BeginFrame();
    FrameBegins();
    Guarded("answers", [] { Http::Step(); });
    Guarded("pointers", [] { EventSystem::Step(); });
    Guarded("map pointer", [] {
        if (Input::Touches().size() > 1) MapPointer::Cancel();  // several fingers zoom the map, and must not open anything
        MapPointer::Step(Input::MousePosition(), Input::MouseHeld());
    });

    // On a fast clock at most 50 frames per real second are drawn. Layouts are updated in every frame: taps rely on them.
    const bool hurried = IsClockStepped() || ClockSpeed() > 1,
               drawn = !state.hidden && (!hurried || start - state.lastDraw >= 0.02);
    World::Frame(seconds, drawn ? Draw : [] { Guarded("layouts", UpdateLayouts); });
    if (drawn) {
        state.lastDraw = start;
        if (state.presenter) state.presenter->Show();
    }
    state.lastFrame = {RealSeconds() - start, SecondsOf(CLOCK_THREAD_CPUTIME_ID) - worked};
    if (!state.ending) return true;
    Quitting();
    state.ended = true;
    return false;
}

int App::Run() {
    while (Step()) {
    }
    return state.status;
}

App::FrameCost App::LastFrame() { return state.lastFrame; }
void App::SetFrameRate(int frames) { state.frameRate = frames; }

bool App::SavePicture(const std::string& file) {
    Draw();
    if (state.presenter) state.presenter->ShowAll();
    return Screen::Shown().SavePng(file);
}

void App::Quit() {
    bool allowed = true;
    WantsToQuit(allowed);
    if (allowed) End(0);
}

void App::End(int status) {
    if (state.ending) return;
    state.ending = true;
    state.status = status;
}

bool App::IsEnding() { return state.ending; }
bool App::IsToEnd() { return state.ending || SDL_QuitRequested(); }
int App::Status() { return state.status; }

}  // namespace Engine
