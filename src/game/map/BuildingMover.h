#pragma once

#include "engine/Component.h"
#include "game/core/Callback.h"
#include "game/map/Cell.h"
#include "records/Consum.h"

class Building;

// Places new buildings and moves those that stand on the map. Game::Mover is a BuildingPlacer (game/shop/); without one,
// buildings can't be moved.
class BuildingMover : public Component {
 public:
    // ---- new buildings
    // Hangs one more building of the kind on the cursor, from storage or for its price. False when that isn't possible now.
    // If the player lacks something for the price, a window first offers to buy it, but not with `repeatTry`, which places the
    // next building of a series.
    virtual bool TryBuyBuilding(const Net::Static::BuildData& kind, bool repeatTry = false) { return false; }
    virtual void SuggestAgain() {}  // moves the building that is being placed to another free place
    // Buildings that came with a purchase: the player places them one after the other.
    virtual void AddBuildingToBuildList(const Consums& rewards) {}
    virtual bool BuildBuildingFromBuildList() { return false; }
    virtual void BuildingMoveStateClear() {}  // ends a series of placements

    // ---- what is on the cursor
    virtual void ApplyMoveBuilding(Callback<bool> after = {}) {}  // asks the server; `after` is called with its answer
    virtual void CancelMoveBuilding() = 0;                        // puts a moved building back, removes one that is not built yet

    // A finger rests on a building that can be moved. E_DragProgressUpdate tells how much of the time has passed.
    virtual void HoldBegins(Building& building) = 0;
    virtual void HoldEnds() = 0;
    virtual void Grab(Building& building) = 0;  // held long enough: it follows the finger from now on

    // Touches on the map while the game mode is one of those that move buildings. Down and Move return whether a building is
    // dragged; otherwise the touch drags the map.
    virtual bool Down(Vec2 screen, Vec2 map) = 0;
    virtual bool Move(Vec2 screen, Vec2 map) = 0;
    virtual void Click(Vec2 screen, Vec2 map) = 0;
    virtual void Up() = 0;
    virtual void MapChanged() {}  // call it when other cells may have become free
};
