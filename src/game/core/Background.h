#pragma once

#include <atomic>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <thread>

#include "base/Clock.h"

// Runs a function on another thread. A routine waits for it with `co_await Done(work)`. The function must not touch the world.
// The destructor waits until the function has returned.
template <class T>
class Background {
 public:
    explicit Background(std::function<T()> work) {
        _thread = std::thread([this, work = std::move(work)] {
            try {
                Value = work();
            } catch (const std::exception& error) {
                Error = error.what();
            }
            IsDone = true;
            _busy.reset();
        });
    }
    ~Background() { _thread.join(); }
    Background(const Background&) = delete;

    T Value{};
    std::string Error;  // the message of the exception that the function has thrown; empty: none
    std::atomic<bool> IsDone = false;

 private:
    std::optional<RealWork> _busy{std::in_place};  // counts as work from here on, before the thread runs
    std::thread _thread;
};

template <class Work>
auto InBackground(Work work) {
    return std::make_shared<Background<decltype(work())>>(std::move(work));
}
