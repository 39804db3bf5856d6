#pragma once

#include "game/ui/Panel.h"
#include "game/ui/PanelSystem.h"

class Building;
struct E_DragProgressUpdate;

// OK and cancel for the building on the cursor.
class PanelBuildingMove final : public Panel {
 public:
    void Activate();  // after the building has been hung on the cursor
    void ButtonOK_Click();
    void ButtonCancel_Click();
    void Leave() override { ButtonCancel_Click(); }

    void Awake() override;
    void Update() override;
    void OnDisable() override;

 private:
    void Bought(const std::string& kind);
    void SelectLastFruitTree();

    bool _waitResponse = false;  // the last press is still at work
    double _lastOK = -1;
    std::string _lastBuilding;  // the kind of the last fruit tree that was planted from here
};

// The ring that fills while a building is held, until it can be moved.
class PanelDragProcess final : public Panel {
 public:
    void Activate(Building& building);
    void Awake() override;
    void Update() override;

 private:
    void DragProgressUpdate(const E_DragProgressUpdate& event);
    Ref<Building> _activeBuilding;
};
