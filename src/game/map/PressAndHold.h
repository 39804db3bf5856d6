#pragma once

#include "base/Owner.h"
#include "base/Vector.h"

class Building;

// What the finger does on a building: a tap opens it, a long hold begins to move it. There is one for the whole map.
class PressAndHold {
 public:
    // Whoever moves further over the map, in pixels of the screen, does not tap.
    static constexpr float kTapReach = 30;

    void Down(Building& building);
    void Drag(Building& building);
    void Exit();
    void Up(Building& building);
    void Frame();

    // The release under way is a tap on what was pressed.
    bool IsTap() const { return _previouslyDown && !_movedTouch; }

 private:
    static constexpr float kDelay = 0.3f, kFill = 0.4f;  // seconds until the ring shows, and until it is full

    void Drop();

    Ref<Building> _held;  // null unless a hold is pending
    Vec2 _downPos;
    double _since = 0;
    float _shown = 0;
    int _touches = 0;
    bool _ring = false, _movedTouch = false, _previouslyDown = false;
};
