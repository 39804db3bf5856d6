#pragma once

#include "game/map/FootprintTiles.h"

class BuildingView;

// The frame around the footprint of the building that is selected. It goes with the windows that tell about the building.
class SelectorBuild final : public Component {
 public:
    static SelectorBuild& Make(Object* parent);
    void Init(int width, int height);  // lays it out and shows it; its place is the anchor's
    void LieOnNeighbours();            // until the next Init: flat things side by side would hide all of it
    void Hide() { Host().SetActive(false); }
    bool LiesAround(const BuildingView& view) const;
    bool LiesAroundAnother(const BuildingView& view) const { return Host().ActiveSelf() && !LiesAround(view); }
    void Update() override;

 private:
    double _windowSeen = 0;  // when one was open last, 0 while none was
    FootprintTiles _tiles{FootprintTiles::Look::Frame, SortingLayer::Shadow};
};
