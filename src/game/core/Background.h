#pragma once

#include <atomic>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <thread>

#include "base/Clock.h"

// Work on another thread, for a routine to wait for: `co_await Done(work)`. It must not touch the world. Whoever lets go of it
// before it is done waits for its end.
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
    std::string Error;  // what was thrown
    std::atomic<bool> IsDone = false;

 private:
    std::optional<RealWork> _busy{std::in_place};  // from now on, not only once the thread runs
    std::thread _thread;
};

template <class Work>
auto InBackground(Work work) {
    return std::make_shared<Background<decltype(work())>>(std::move(work));
}
