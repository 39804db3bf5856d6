#include "game/ui/Dialog.h"

#include "engine/Time.h"
#include "engine/ui/Pointer.h"
#include "game/core/EventManager.h"
#include "game/core/events/WindowEvents.h"
#include "game/ui/DialogSystem.h"

namespace {
// Continues with the queue of windows, however this one was closed.
void CallNext() {
    if (DialogSystem* system = DialogSystem::Here()) system->StartUpdateQueue();
}
}  // namespace

void Dialog::Open(Callback<> shown) {
    DialogSystem* system = DialogSystem::Here();
    ++Openings;
    if (!system || IsOpen() || IsOpenProcessing()) return;
    system->AddToShowed(*this);
    ShowTime = Time::RealNow();
    system->Sort();
    Show([this, system = Ref(system), shown = std::move(shown)] {
        if (system) system->OnDialogOpen(*this);
        shown();
    });
}

void Dialog::Show(Callback<> shown) {
    if (!IsOpen() && !IsOpenProcessing()) EventSystem::AwaitPause();
    BaseWindow::Show(std::move(shown));
}

void Dialog::Close() { Close(Callback<>()); }

void Dialog::Close(Callback<> hidden) {
    if (IsClose() || IsCloseProcessing()) return;
    Hide([this, hidden = std::move(hidden)] {
        if (DialogSystem* system = DialogSystem::Here()) system->OnDialogClose(*this);
        hidden();
    });
}

void Dialog::BackClose() {
    if (CanBackClose()) Leave();
}

void Dialog::Opened() { EventManager::TriggerEvent(E_DialogOpen{Name()}); }
void Dialog::Closed() {
    CallNext();
    EventManager::TriggerEvent(E_DialogClose{Name()});
}
void Dialog::SilentlyHidden() { CallNext(); }
