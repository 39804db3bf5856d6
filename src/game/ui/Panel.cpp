#include "game/ui/Panel.h"

#include "engine/Time.h"
#include "game/core/EventManager.h"
#include "game/core/events/WindowEvents.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/Placement.h"

void Panel::Open(Callback<> shown) {
    PanelSystem* system = PanelSystem::Here();
    ++Openings;
    if (!system || IsOpen() || IsOpenProcessing()) return;
    system->AddToShowed(*this);
    ShowTime = Time::RealNow();
    Show([this, system = Ref(system), shown = std::move(shown)] {
        if (system) system->OnPanelOpen(*this);
        shown();
    });
}

void Panel::Close() { Close(Callback<>()); }

void Panel::Close(Callback<> hidden) {
    if (IsClose() || IsCloseProcessing()) return;
    Hide([this, hidden = std::move(hidden)] {
        if (PanelSystem* system = PanelSystem::Here()) system->OnPanelClose(*this);
        hidden();
    });
}

void Panel::PutAt(Vec2 screenPoint, float moreOnTheRight) { _unclampedArea = PlaceAt(*Host().Rect, screenPoint, moreOnTheRight); }

void Panel::Opened() { EventManager::TriggerEvent(E_PanelOpen{Name()}); }
void Panel::Closed() { EventManager::TriggerEvent(E_PanelClose{Name()}); }
void Panel::SilentlyHidden() {
    OnSilentHide.Name = "Error in Panel [" + Name() + "] OnSilentHide event";
    OnSilentHide();
}
