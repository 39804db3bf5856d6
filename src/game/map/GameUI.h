#pragma once

#include "engine/Object.h"

class Building;
class MainGUI;

// The main screen: everything that lies over the farm, from its template GameUI.xml. A feature puts its signs there.
class GameUI final : public Component {
 public:
    static GameUI* Here();                     // none outside the farm scene

    Ref<::MainGUI> MainGUI;                    // counters and buttons
    Ref<Object> TopPanel;                      // above all of it: rewards in flight, pointing arrows
    Ref<Object> Indicators;                    // below all of it: arrows to what is out of sight

    // The number on the shop button: kinds that the player may build now, or "!" for new flags and decorations.
    void UpdateInfoShortcut();

    void Awake() override;
    void Start() override;

 private:
    void InitDroppedItemGetter();
};
