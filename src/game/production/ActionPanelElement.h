#pragma once

#include "engine/Object.h"

// A cell of the action panel. It is one kind of entry at a time: a seed, a tool, a product (APElements.h).
class ActionPanelElement final : public Component {
 public:
    // Turns the cell into an entry of type T. Its Init then fills and shows it.
    template <class T>
    T& Become() {
        DisableAll();
        T& entry = Host().GetOrAdd<T>();
        entry.SetEnabled(true);
        return entry;
    }
    void DisableAll();
    void Redraw();
};
