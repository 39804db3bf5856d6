#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/Object.h"

inline namespace Engine {

// What the world's steps work on. Only the engine's own files include this.
struct Delayed final : Bond {
    std::string name;
    double due = 0;
    std::function<void()> call;
    bool over = false;
    void OwnerGone() override { over = true; }
};

struct WorldState {
    static WorldState& The();

    std::vector<Object*> roots;
    std::vector<Component*> starts;  // null where one left before its first frame
    std::vector<Ref<Component>> asleep, doomedComponents;
    std::vector<Ref<Object>> doomedObjects;
    std::vector<Component*> updates, lateUpdates;  // null where one left; closed at the frame's end
    std::vector<std::unique_ptr<Delayed>> calls;
    int assemblies = 0;
    bool gaps = false;

    void RunStarts();
    static void RunUpdates(std::vector<Component*>& list, void (Component::*step)());
    void CloseGaps(std::vector<Component*>& list, int Component::* index);
    void RunCalls();
    void DestroyDoomed();
    static void EndComponent(Component& component);
};

}  // namespace Engine
