#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "base/Owner.h"

inline namespace Engine {

class RoutineTask;

// A coroutine, for something that takes several frames. StartRoutine runs it at once up to its first wait. When its owner is
// destroyed, it ends where it waits: put all clean-up into destructors of its local objects. Build arguments before `co_await`,
// not inside it: GCC 12 destroys some temporaries in such an expression twice.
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

    // For `co_await OtherRoutine()` inside a routine.
    bool await_ready() const { return !_handle || _handle.done(); }
    std::coroutine_handle<> await_suspend(Handle outer);
    void await_resume();

 private:
    friend class RoutineTask;
    friend class Routines;
    Handle _handle;
};

// A running routine. Keep a Ref to stop it or to see whether it still runs.
class RoutineTask final : public Owner, public Bond {
 public:
    explicit RoutineTask(Routine routine) : _routine(std::move(routine)) {}
    void Stop();

 private:
    friend class Routines;
    void OwnerGone() override { Stop(); }

    Routine _routine;
    std::function<bool()> _ready;  // the condition that it waits for, with Waits::Until
    std::size_t _place = 0;        // its index in Routines::_all
};

// All running routines in the order in which they began. Step reads only a small entry for each, all in one array: resuming ten
// thousand routines costs little more than ten thousand function calls.
class Routines {
 public:
    enum class Waits : unsigned char { Frame, EndOfFrame, GameSeconds, RealSeconds, Until, Nothing };  // Nothing: it has ended

    static Ref<RoutineTask> Start(Owner& owner, Routine routine);
    static void Step(bool endOfFrame);
    static void Clear();

    // For awaitables: notes that the running routine is suspended at `here`, and until when.
    static void Wait(std::coroutine_handle<> here, Waits kind, double due = 0) {
        Entry& entry = _all[_running];
        entry.here = here;
        entry.kind = kind;
        entry.due = due;
    }
    static void WaitUntil(std::coroutine_handle<> here, std::function<bool()> ready);

 private:
    friend class RoutineTask;
    friend struct Routine::promise_type;
    struct Entry {
        std::coroutine_handle<> here;  // where to resume: the innermost of the nested coroutines
        RoutineTask* task;             // owned
        double due;
        Waits kind;
        bool running = false, stopped = false;
    };
    static void Resume(std::size_t place);
    static void End(std::size_t place);
    static bool IsDue(const Entry& entry);

    static inline std::vector<Entry> _all;
    static inline std::size_t _running = 0;
    static inline bool _gaps = false;  // some entries have ended; Step removes them
};

struct Routine::promise_type {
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

// Runs the routine up to its first wait. It ends when the owner is destroyed.
inline Ref<RoutineTask> StartRoutine(Owner& owner, Routine routine) { return Routines::Start(owner, std::move(routine)); }

struct FramePause {
    Routines::Waits kind;

    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<> here) const { Routines::Wait(here, kind); }
    void await_resume() const {}
};
struct TimePause {
    Routines::Waits kind;
    float seconds;

    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<> here) const;
    void await_resume() const {}
};
struct ConditionPause {
    std::function<bool()> ready;

    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<> here) { Routines::WaitUntil(here, std::move(ready)); }
    void await_resume() const {}
};

// Waits until World::Frame runs the routines again. For a routine that an Update has just started, that is still in this frame.
inline FramePause NextFrame() { return {Routines::Waits::Frame}; }
inline FramePause EndOfFrame() { return {Routines::Waits::EndOfFrame}; }
inline TimePause Seconds(float seconds) { return {Routines::Waits::GameSeconds, seconds}; }
inline TimePause RealSeconds(float seconds) { return {Routines::Waits::RealSeconds, seconds}; }
// Waits until `ready` returns true. World::Frame calls it, once a frame.
inline ConditionPause Until(std::function<bool()> ready) { return {std::move(ready)}; }
// Waits until the IsDone member of the shared object is true: until a load or a request is done.
template <class T>
ConditionPause Done(std::shared_ptr<T> work) {
    return Until([work] { return bool(work->IsDone); });
}

}  // namespace Engine
