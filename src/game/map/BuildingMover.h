#pragma once

#include "engine/Component.h"
#include "game/core/Callback.h"
#include "game/map/Cell.h"
#include "records/Consum.h"

class Building;

// Buildings on the finger: placing new ones and moving those that stand. Game::Mover is shop/BuildingPlacer; without one,
// buildings stay where they are.
class BuildingMover : public Component {
 public:
    // ---- new buildings
    // Lets the player place one more of the kind, from storage or for its price; false when it did not come to that. Who cannot
    // pay is first asked to buy what is missing, but not for the next of a series.
    virtual bool TryBuyBuilding(const Net::Static::BuildData& kind, bool repeatTry = false) { return false; }
    virtual void SuggestAgain() {}  // puts the one that is being placed back where there is room
    // Buildings that came with a purchase are placed one after the other.
    virtual void AddBuildingToBuildList(const Consums& rewards) {}
    virtual bool BuildBuildingFromBuildList() { return false; }
    virtual void BuildingMoveStateClear() {}  // a series of placements is over

    // ---- what is on the cursor
    virtual void ApplyMoveBuilding(Callback<bool> after = {}) {}  // asks the server; the answer comes when it is in
    virtual void Cancel() = 0;                                    // everything back to its place; a new building vanishes

    // A finger rests on a building that can be moved. E_DragProgressUpdate tells how far the hold has come.
    virtual void HoldBegins(Building& building) = 0;
    virtual void HoldEnds() = 0;
    virtual void Grab(Building& building) = 0;  // held long enough: it follows the finger from now on

    // Touches on the map while the game mode is one of those that move buildings. Down and Move return whether a building is
    // dragged; otherwise the touch drags the map.
    virtual bool Down(Vec2 screen, Vec2 map) = 0;
    virtual bool Move(Vec2 screen, Vec2 map) = 0;
    virtual void Click(Vec2 screen, Vec2 map) = 0;
    virtual void Up() = 0;
    virtual void MapChanged() {}  // which cells are free may differ now
};
