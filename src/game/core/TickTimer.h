#pragma once

#include <cstdint>
#include <type_traits>
#include <vector>

#include "engine/Time.h"

// Calls its handlers once per interval. Its owner calls Tick every frame:
//
//     TickTimer _oneSecondTimer{1000};                              // a member
//     _oneSecondTimer.Add<&PanelSlots::OneSecondUpdate>(this);      // once
//     _oneSecondTimer.Start();                                      // when the work begins
//     void Update() override { _oneSecondTimer.Tick(); }
//
// After a long frame the handlers are called only once, with the whole time. Add only methods of the object that owns the timer:
// handlers are not removed when their object is destroyed.
class TickTimer {
 public:
    explicit TickTimer(double milliseconds) : _interval(milliseconds) {}

    // The method takes the milliseconds since the last call, or nothing.
    template <auto Method, class T>
    void Add(T* object) {
        _handlers.push_back({object, &Pass<Method, T>});
    }
    template <auto Method, class T>
    void Remove(T* object) {
        for (auto at = _handlers.begin(); at != _handlers.end(); ++at)
            if (at->object == object && at->call == &Pass<Method, T>) return void(_handlers.erase(at));
    }

    // Starts a new interval when the timer is already running.
    void Start() {
        _running = true;
        _last = Clock();
    }
    void Stop() { _running = false; }
    void Reset() { Start(); }
    void Tick() {
        if (!_running) return;
        const std::int64_t now = Clock(), elapsed = now - _last;
        if (double(elapsed) >= _interval) Fire(now, elapsed);
    }

 private:
    struct Handler {
        void* object;
        void (*call)(void* object, std::int64_t elapsed);
    };
    template <auto Method, class T>
    static void Pass(void* object, std::int64_t elapsed) {
        if constexpr (std::is_invocable_v<decltype(Method), T*, std::int64_t>)
            (static_cast<T*>(object)->*Method)(elapsed);
        else
            (static_cast<T*>(object)->*Method)();
    }
    // Whole milliseconds of the frame's clock, so that all timers see the same time during a frame.
    static std::int64_t Clock() { return std::int64_t(Time::UnscaledNow() * 1000 + 0.01); }
    void Fire(std::int64_t now, std::int64_t elapsed) {
        const auto handlers = _handlers;
        for (const Handler& handler : handlers) handler.call(handler.object, elapsed);
        _last = now;
    }

    double _interval;
    std::int64_t _last = 0;
    bool _running = false;
    std::vector<Handler> _handlers;
};
