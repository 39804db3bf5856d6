#pragma once

#include <atomic>
#include <exception>
#include <functional>
#include <memory>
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
            RealWork busy;
            try {
                Value = work();
            } catch (const std::exception& error) {
                Error = error.what();
            }
            IsDone = true;
        });
    }
    ~Background() { _thread.join(); }
    Background(const Background&) = delete;

    T Value{};
    std::string Error;   // what was thrown
    std::atomic<bool> IsDone = false;

 private:
    std::thread _thread;
};

template <class Work>
auto InBackground(Work work) {
    return std::make_shared<Background<decltype(work())>>(std::move(work));
}
