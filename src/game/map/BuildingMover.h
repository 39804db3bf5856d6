#pragma once

#include "base/Owner.h"
#include "base/Vector.h"

class Building;

// Buildings on the finger: placing new ones and moving those that stand. Whoever does that hangs itself into Game::Mover; without
// it buildings stay where they are.
class BuildingMover : public Owner {
 public:
    // A finger rests on a building that can be moved. E_DragProgressUpdate tells how far the hold has come.
    virtual void HoldBegins(Building& building) = 0;
    virtual void HoldEnds() = 0;
    virtual void Grab(Building& building) = 0;          // held long enough: it follows the finger from now on

    // Touches on the map while the game mode is one of those that move buildings. Down and Move answer whether a building is
    // dragged; otherwise the touch drags the map.
    virtual bool Down(Vec2 screen, Vec2 map) = 0;
    virtual bool Move(Vec2 screen, Vec2 map) = 0;
    virtual void Click(Vec2 screen, Vec2 map) = 0;
    virtual void Up() = 0;
    virtual void Cancel() = 0;                          // everything back to its place; a new building vanishes
    virtual void MapChanged() {}                        // which cells are free may differ now
};
