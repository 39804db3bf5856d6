#pragma once

#include "engine/Object.h"

class Building;
class IndicatorField;
class MainGUI;
class UiInfoText;

// The main screen: everything that lies over the farm, from its template GameUI.xml. A feature puts its signs there.
class GameUI final : public Component {
 public:
    static GameUI* Here();                             // null outside the farm scene
    static void Tell(Vec2 at, std::string_view text);  // a short message that rises from there, over all windows

    Ref<::MainGUI> MainGUI;                // counters and buttons
    Ref<::IndicatorField> IndicatorField;  // where arrows may stand
    Ref<::UiInfoText> UiInfoText;          // one short message for all cells
    Ref<Object> MessageOverWindows;        // the place of the notice of a restart while a window is open
    Ref<Object> TopPanel;                  // above all of it: rewards in flight, pointing arrows
    Ref<Object> Indicators;                // below all of it: arrows to what is out of sight

    // An arrow (UiIndicator) that shows while the building, or a part of it, is out of sight; the caller keeps it and switches it
    // on and off. Null on a friend's farm.
    Object* AddUiIndicator(Building& building, Object* target = nullptr);
    // The same for who wants one now and then: it is made when it is needed first.
    static void ShowUiIndicator(Ref<Object>& arrow, Building& building, bool shown, Object* target = nullptr);
    static bool CanShowUiIndicator(const Building& building, int maxLevel);
    void UpdateChestIndicators();  // to the best chest that can be opened
    void ClearChestIndicator() { _chestIndicator = nullptr; }

    void Awake() override;
    void Start() override;

 private:
    void InitDroppedItemGetter();
    Ref<Object> _chestIndicator;
};
