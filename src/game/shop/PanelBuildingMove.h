#pragma once

#include "game/ui/Panel.h"
#include "game/ui/PanelSystem.h"

class Building;
struct E_DragProgressUpdate;

// The panel with OK and Cancel for the building on the cursor.
class PanelBuildingMove final : public Panel {
 public:
    void Activate();  // call it after the building has been put on the cursor
    void ButtonOK_Click();
    void ButtonCancel_Click();
    void Leave() override { ButtonCancel_Click(); }

    void Awake() override;
    void Update() override;
    void OnDisable() override;

 private:
    void Bought(const std::string& kind);
    void SelectLastFruitTree();

    bool _waitResponse = false;  // OK or Cancel is still being carried out
    std::string _lastBuilding;   // the kind of the last fruit tree that was planted from here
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
