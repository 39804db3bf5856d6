#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/Object.h"

inline namespace Engine {

// A call that was delayed by Component::Invoke.
struct Delayed final : Bond {
    std::string name;
    double due = 0;
    std::function<void()> call;
    bool over = false;
    void OwnerGone() override { over = true; }
};

// The state behind World, Object and Component. Only for files of the engine.
struct WorldState {
    static WorldState& The();

    std::vector<Object*> roots;
    std::vector<Component*> starts;                        // waiting for their Start; null: destroyed before
    std::vector<Ref<Component>> asleep, doomedComponents;  // asleep: an Assembly delays their Awake
    std::vector<Ref<Object>> doomedObjects;
    std::vector<Component*> updates, lateUpdates;  // null: removed; CloseGaps takes these out at the end of the frame
    std::vector<std::unique_ptr<Delayed>> calls;
    int assemblies = 0;  // how many exist now
    bool gaps = false;   // there are nulls in updates or lateUpdates

    void RunStarts();
    static void RunUpdates(std::vector<Component*>& list, void (Component::*step)());
    void CloseGaps(std::vector<Component*>& list, int Component::* index);
    void RunCalls();
    void DestroyDoomed();
    static void EndComponent(Component& component);
};

}  // namespace Engine
