#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

#include "base/Owner.h"

// What takes several frames and reads from top to bottom. It begins when it is given to StartRoutine, at once, and ends with its
// owner; what it must undo stands in objects of its own scope. Build arguments before `co_await`, not inside it.
//
//     Routine Welcome(Game& game) {
//         InputLock lock{game};
//         co_await Seconds(0.5f);
//     }
class Routine {
 public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    explicit Routine(Handle handle) : _handle(handle) {}
    Routine(Routine&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
    ~Routine() {
        if (_handle) _handle.destroy();
    }

    // Waits for another routine inside this one.
    bool await_ready() const { return !_handle || _handle.done(); }
    std::coroutine_handle<> await_suspend(Handle outer);
    void await_resume();

 private:
    friend class RoutineTask;
    friend Ref<class RoutineTask> StartRoutine(Owner& owner, Routine routine);
    Handle _handle;
};

// A running routine: what it waits for. Keep a Ref to stop it or to see whether it still runs.
class RoutineTask final : public Owner, public Bond {
 public:
    enum class Waits { Frame, EndOfFrame, GameSeconds, RealSeconds, Until };

    explicit RoutineTask(Routine routine);
    void Stop();

    Waits Kind = Waits::Frame;
    double Due = 0;
    std::function<bool()> Ready;

 private:
    friend class Routine;
    friend class Routines;
    friend struct RoutinePause;
    friend Ref<RoutineTask> StartRoutine(Owner& owner, Routine routine);
    void OwnerGone() override { Stop(); }
    void Resume();

    Routine _routine;
    std::coroutine_handle<> _inner;   // the innermost routine that is waiting
    bool _running = false, _over = false;
};

struct Routine::promise_type {
    RoutineTask* task = nullptr;
    std::coroutine_handle<promise_type> outer;
    std::exception_ptr error;

    struct Finish {
        bool await_ready() const noexcept { return false; }
        std::coroutine_handle<> await_suspend(Handle ended) noexcept;
        void await_resume() const noexcept {}
    };
    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    Finish final_suspend() const noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }
};

struct RoutinePause {
    RoutineTask::Waits kind;
    double seconds = 0;
    std::function<bool()> ready;

    bool await_ready() const { return false; }
    void await_suspend(Routine::Handle waiting);
    void await_resume() const {}
};

inline RoutinePause NextFrame() { return {RoutineTask::Waits::Frame}; }
inline RoutinePause EndOfFrame() { return {RoutineTask::Waits::EndOfFrame}; }
inline RoutinePause Seconds(float seconds) { return {RoutineTask::Waits::GameSeconds, seconds}; }
inline RoutinePause RealSeconds(float seconds) { return {RoutineTask::Waits::RealSeconds, seconds}; }
// Asked once a frame, first in the next one.
inline RoutinePause Until(std::function<bool()> ready) { return {RoutineTask::Waits::Until, 0, std::move(ready)}; }
// Waits for anything with an IsDone member that a shared pointer holds: a load, a request.
template <class T>
RoutinePause Done(std::shared_ptr<T> work) {
    return Until([work]() -> bool { return work->IsDone; });
}

// Begins the routine now, for this owner.
Ref<RoutineTask> StartRoutine(Owner& owner, Routine routine);

class Routines {
 public:
    static void Step(bool endOfFrame);
    static void Clear();
};
