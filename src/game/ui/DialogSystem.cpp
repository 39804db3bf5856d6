#include "game/ui/DialogSystem.h"

#include <algorithm>

#include "base/Lookup.h"
#include "engine/Input.h"
#include "engine/Time.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Stage.h"

template class Sceneton<DialogSystem>;

namespace {
constexpr float kShortDelay = 0.1f;
}  // namespace

void DialogSystem::Awake() {
    WindowSystemOf::Awake();
    _begun = Time::UnscaledNow();
    OnDialogClose.Listen(*this, [this](Dialog&) { _closedAt = Time::UnscaledNow(); });
    MakeContainers("Dialogs", CanvasOrder::kDialogs, CanvasOrder::kDialogsTop);
}

int DialogSystem::Count(bool alsoNotifying) const {
    return int(std::count_if(_showed.begin(), _showed.end(), [&](auto& window) {
        return window && window->Host().ActiveSelf() && (window->IsOpen() || window->IsOpenProcessing()) &&
               (alsoNotifying || !window->Row().Notifies);
    }));
}

int DialogSystem::CountOpened() const { return Count(true); }
int DialogSystem::OpenedCountWoNotify() { return Here() ? Here()->Count(false) : 0; }
bool DialogSystem::IsTalking() {
    const auto talks = [](const auto& window) { return window && window->Row().Talks && window->IsOpen(); };
    return Here() && std::ranges::any_of(Here()->_showed, talks);
}

void DialogSystem::Raise(BaseWindow& window, bool opened) {
    (opened ? OnDialogOpen : OnDialogClose)(static_cast<Dialog&>(window));
}

void DialogSystem::BackCloseLast() {
    DialogSystem* system = Here();
    if (!system) return;
    system->Purge();
    if (system->_showed.empty()) return system->OnApplicationTryExit();
    static_cast<Dialog&>(*system->_showed.back()).BackClose();
}

void DialogSystem::ToQueue(std::string_view name, std::function<void(Dialog&)> activate, int order) {
    Dialog* dialog = Get(name);
    if (!dialog) return;
    auto& queue = Here()->_dialogQueue;
    const float longDelay = ProjectUtils::GetConstFloat("dialogQueueShowDelay");
    const WindowRow& row = dialog->Row();
    queue.push_back({dialog, std::move(activate), row.Order >= 0 ? row.Order : order,
                     queue.empty() || row.Talks ? kShortDelay : longDelay, ++Here()->_lastNumber});
    std::stable_sort(queue.begin(), queue.end(), [](auto& a, auto& b) { return a.Order < b.Order; });
    Here()->StartUpdateQueue();
}

bool DialogSystem::IsQueued(std::string_view name) {
    const auto isIt = [name](const DialogQueue& queued) { return queued.Dialog && queued.Dialog->Name() == name; };
    return Here() && std::ranges::any_of(Here()->_dialogQueue, isIt);
}

void DialogSystem::StartUpdateQueue() {
    CancelInvoke("UpdateQueue");
    if (!_dialogQueue.empty()) Invoke("UpdateQueue", _dialogQueue.front().Delay, [this] { UpdateQueue(); });
}

// Returns the next window that may open now. A window that is marked as news waits for a pause: for 2.5 seconds the player has
// touched nothing, for 10 seconds no window has closed, and the guide isn't leading. Until the first window has closed, only
// the first of these counts, and just after the start of the farm it is enough to have touched nothing since then.
const DialogSystem::DialogQueue* DialogSystem::Next() const {
    constexpr double kBreath = 10, kPause = 2.5;  // seconds
    const double now = Time::UnscaledNow();
    const bool rests = Input::IdleSeconds() >= std::min(kPause, now - _begun);
    const bool isPause = now - _closedAt >= kBreath && rests && !(IsPlayerLed && IsPlayerLed());
    for (const DialogQueue& queued : _dialogQueue)
        if (isPause || (_closedAt < 0 && rests) || !queued.Dialog || !queued.Dialog->Row().IsNews) return &queued;
    return nullptr;
}

void DialogSystem::UpdateQueue() {
    if (_dialogQueue.empty() || !IsFarmAtRest) return;
    const DialogQueue* next = Next();
    // The next line of a conversation comes at once. Everything else waits until no window is open.
    Purge();
    const bool talks = next && next->Dialog && next->Dialog->Row().Talks && Contains(_showed, next->Dialog.Get());
    if (CountOpened() > 0 && !talks) return;
    if (!next || !IsFarmAtRest() || (!talks && !Stage::IsQuiet()))
        return Invoke("UpdateQueue", kShortDelay, [this] { UpdateQueue(); });
    const DialogQueue head = *next;
    if (head.Dialog)
        Guarded("Error in Dialog [" + head.Dialog->Name() + "] Activate", [&] {
            if (head.Activate)
                head.Activate(*head.Dialog);
            else
                head.Dialog->Open();
        });
    // By number, as Activate may have put other windows in front of it.
    std::erase_if(_dialogQueue, [&](auto& queued) { return queued.Number == head.Number; });
    if (CountOpened() == 0) StartUpdateQueue();  // it had nothing to show, so the next one follows
}
