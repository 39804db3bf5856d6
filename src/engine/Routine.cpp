#include "engine/Routine.h"

#include <vector>

#include "base/Log.h"
#include "engine/Time.h"

std::coroutine_handle<> Routine::await_suspend(Handle outer) {
    _handle.promise().task = outer.promise().task;
    _handle.promise().outer = outer;
    return _handle;
}

void Routine::await_resume() {
    if (_handle && _handle.promise().error) std::rethrow_exception(_handle.promise().error);
}

std::coroutine_handle<> Routine::promise_type::Finish::await_suspend(Handle ended) noexcept {
    Handle outer = ended.promise().outer;
    return outer ? std::coroutine_handle<>(outer) : std::noop_coroutine();
}

void RoutinePause::await_suspend(Routine::Handle waiting) {
    RoutineTask& task = *waiting.promise().task;
    task._inner = waiting;
    task.Kind = kind;
    if (kind == RoutineTask::Waits::GameSeconds) task.Due = Time::Now() + seconds;
    if (kind == RoutineTask::Waits::RealSeconds) task.Due = Time::RealNow() + seconds;
    if (kind == RoutineTask::Waits::Until) task.Ready = std::move(ready);
}

namespace {
std::vector<std::unique_ptr<RoutineTask>> tasks;
}

RoutineTask::RoutineTask(Routine routine) : _routine(std::move(routine)) {
    _routine._handle.promise().task = this;
    _inner = _routine._handle;
}

void RoutineTask::Resume() {
    _running = true;
    _inner.resume();
    _running = false;
    if (!_over && !_routine._handle.done()) return;
    std::exception_ptr error = _routine._handle.done() ? _routine._handle.promise().error : nullptr;
    Stop();
    if (!error) return;
    Guarded("routine", [&] { std::rethrow_exception(error); });
}

void RoutineTask::Stop() {
    _over = true;
    Unbind();
    if (_running || !_routine._handle) return;   // a running one ends when it next waits
    std::exchange(_routine._handle, nullptr).destroy();
}

Ref<RoutineTask> StartRoutine(Owner& owner, Routine routine) {
    auto made = std::make_unique<RoutineTask>(std::move(routine));
    RoutineTask& task = *made;
    task.BindTo(owner);
    tasks.push_back(std::move(made));
    Ref<RoutineTask> ref = task;
    task.Resume();
    return ref;
}

void Routines::Step(bool endOfFrame) {
    using Waits = RoutineTask::Waits;
    bool anyOver = false;
    for (std::size_t i = 0, count = tasks.size(); i < count; ++i) {
        RoutineTask& task = *tasks[i];
        if (!task._over) {
            if (endOfFrame != (task.Kind == Waits::EndOfFrame)) continue;
            if (task.Kind == Waits::GameSeconds && Time::Now() < task.Due) continue;
            if (task.Kind == Waits::RealSeconds && Time::RealNow() < task.Due) continue;
            if (task.Kind == Waits::Until) {
                bool ready = false;
                if (!Guarded("routine", [&] { ready = task.Ready(); })) task.Stop();
                if (!ready && !task._over) continue;
            }
            if (!task._over) task.Resume();
        }
        anyOver |= task._over;
    }
    if (anyOver) std::erase_if(tasks, [](auto& task) { return task->_over; });
}

void Routines::Clear() {
    for (std::size_t i = 0; i < tasks.size(); ++i) tasks[i]->Stop();
    tasks.clear();
}
