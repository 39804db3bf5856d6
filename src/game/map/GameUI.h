#pragma once

#include "engine/Object.h"

class Building;
class IndicatorField;
class MainGUI;
class UiInfoText;

// The main screen: everything that lies over the farm, from its template GameUI.xml. Features add their signs to it.
class GameUI final : public Component {
 public:
    static GameUI* Here();                             // null outside the farm scene
    static void Tell(Vec2 at, std::string_view text);  // shows a short message that rises from `at`, above all windows

    Ref<::MainGUI> MainGUI;                // counters and buttons
    Ref<::IndicatorField> IndicatorField;  // the area for arrows at the edge of the screen
    Ref<::UiInfoText> UiInfoText;          // the one short message that all parts of the game share
    Ref<Object> MessageOverWindows;        // the parent of the notice of a server restart while a window is open
    Ref<Object> TopPanel;                  // above all windows: rewards in flight, pointing arrows
    Ref<Object> Indicators;                // below everything else here: arrows to things out of view

    // Adds an arrow (UiIndicator) that shows while the building, or `target`, is out of view. The caller keeps it and switches
    // it on and off. Null on a friend's farm.
    Object* AddUiIndicator(Building& building, Object* target = nullptr);
    // Shows or hides such an arrow. It is made when it is first shown.
    static void ShowUiIndicator(Ref<Object>& arrow, Building& building, bool shown, Object* target = nullptr);
    static bool CanShowUiIndicator(const Building& building, int maxLevel);
    void UpdateChestIndicators();  // adds an arrow to the best chest that can be opened, unless there is one already
    void ClearChestIndicator() { _chestIndicator = nullptr; }

    void Awake() override;
    void Start() override;

 private:
    void InitDroppedItemGetter();
    Ref<Object> _chestIndicator;
};
