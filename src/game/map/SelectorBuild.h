#pragma once

#include "game/map/FootprintTiles.h"

class BuildingView;

// The frame around the footprint of the selected building. It disappears soon after the last window or panel has closed.
class SelectorBuild final : public Component {
 public:
    static SelectorBuild& Make(Object* parent);
    void Init(int width, int height);  // lays out the frame and shows it; the caller moves it to the building's position
    void LieOnNeighbours();            // draws it over neighbouring objects until the next Init: flat ones would hide it
    void Hide() { Host().SetActive(false); }
    bool LiesAround(const BuildingView& view) const;
    bool LiesAroundAnother(const BuildingView& view) const { return Host().ActiveSelf() && !LiesAround(view); }
    void Update() override;

 private:
    double _windowSeen = 0;  // when a window was last open; 0 until the first one opens
    FootprintTiles _tiles{FootprintTiles::Look::Frame, SortingLayer::Shadow};
};
