#include "engine/Routine.h"

#include "base/Log.h"
#include "engine/Time.h"

inline namespace Engine {

std::coroutine_handle<> Routine::await_suspend(Handle outer) {
    _handle.promise().outer = outer;
    return _handle;
}

void Routine::await_resume() {
    if (_handle && _handle.promise().error) std::rethrow_exception(_handle.promise().error);
}

std::coroutine_handle<> Routine::promise_type::Finish::await_suspend(Handle ended) noexcept {
    if (Handle outer = ended.promise().outer) return outer;
    Routines::_all[Routines::_running].kind = Routines::Waits::Nothing;
    return std::noop_coroutine();
}

void TimePause::await_suspend(std::coroutine_handle<> here) const {
    Routines::Wait(here, kind, (kind == Routines::Waits::GameSeconds ? Time::Now() : Time::RealNow()) + double(seconds));
}

void Routines::WaitUntil(std::coroutine_handle<> here, std::function<bool()> ready) {
    _all[_running].task->_ready = std::move(ready);
    Wait(here, Waits::Until);
}

Ref<RoutineTask> Routines::Start(Owner& owner, Routine routine) {
    auto* task = new RoutineTask(std::move(routine));
    task->BindTo(owner);
    task->_place = _all.size();
    _all.push_back({task->_routine._handle, task, 0, Waits::Frame});
    Ref<RoutineTask> ref = task;
    Resume(task->_place);
    return ref;
}

void RoutineTask::Stop() {
    Unbind();
    auto& entry = Routines::_all[_place];
    if (entry.running)
        entry.stopped = true;  // it ends when it next waits
    else
        Routines::End(_place);
}

void Routines::Resume(std::size_t place) {
    std::size_t outer = std::exchange(_running, place);
    _all[place].running = true;
    _all[place].here.resume();
    _running = outer;
    Entry& entry = _all[place];
    entry.running = false;
    if (entry.stopped || entry.kind == Waits::Nothing) [[unlikely]]
        End(place);
}

// Destroys the coroutine with its local objects now. The task is deleted at the end of Step, when no loop runs over the list.
void Routines::End(std::size_t place) {
    Entry& entry = _all[place];
    RoutineTask& task = *entry.task;
    entry.kind = Waits::Nothing;
    _gaps = true;
    task.Unbind();
    if (!task._routine._handle) return;
    std::exception_ptr error = entry.stopped ? nullptr : task._routine._handle.promise().error;
    std::exchange(task._routine._handle, nullptr).destroy();
    if (error) Guarded("routine", [&] { std::rethrow_exception(error); });
}

bool Routines::IsDue(const Entry& entry) {
    switch (entry.kind) {
        case Waits::GameSeconds: return Time::Now() >= entry.due;
        case Waits::RealSeconds: return Time::RealNow() >= entry.due;
        case Waits::Until: {
            RoutineTask& task = *entry.task;
            bool ready = false;
            if (!Guarded("routine", [&] { ready = task._ready(); })) task.Stop();
            return ready && task._routine._handle;  // the condition itself may have stopped the routine
        }
        default: return false;
    }
}

void Routines::Step(bool endOfFrame) {
    for (std::size_t i = 0, count = _all.size(); i < count; ++i) {
        Waits kind = _all[i].kind;
        if (endOfFrame ? kind == Waits::EndOfFrame : kind == Waits::Frame || (kind != Waits::EndOfFrame && IsDue(_all[i])))
            Resume(i);
    }
    if (!_gaps) return;
    _gaps = false;
    std::size_t kept = 0;
    std::vector<RoutineTask*> ended;
    for (Entry& entry : _all) {
        if (entry.kind == Waits::Nothing) {
            ended.push_back(entry.task);
        } else {
            entry.task->_place = kept;
            _all[kept++] = entry;
        }
    }
    _all.resize(kept);
    for (RoutineTask* task : ended) delete task;
}

void Routines::Clear() {
    for (std::size_t i = 0; i < _all.size(); ++i)
        if (_all[i].kind != Waits::Nothing) _all[i].task->Stop();
    for (Entry& entry : _all) delete entry.task;
    _all.clear();
    _gaps = false;
}

}  // namespace Engine
