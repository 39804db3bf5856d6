#pragma once

#include "base/Owner.h"
#include "base/Vector.h"

class Building;

// Tells apart what a finger does on a building: a tap opens it, a long press begins to move it. There is one for the whole map.
class PressAndHold {
 public:
    // A touch that moves further than this (in screen pixels) is not a tap.
    static constexpr float kTapReach = 30;

    void Down(Building& building);
    void Drag(Building& building);
    void Exit();
    void Up(Building& building);
    void Frame();

    // For use while a release is handled: true when the touch was a tap on the building.
    bool IsTap() const { return _previouslyDown && !_movedTouch; }

 private:
    static constexpr float kDelay = 0.3f, kFill = 0.4f;  // seconds until the ring appears, and from then until it is full

    void Drop();

    Ref<Building> _held;  // the building that will be moved if the finger stays; null when there is none
    Vec2 _downPos;
    double _since = 0;
    float _shown = 0;
    bool _ring = false, _movedTouch = false, _previouslyDown = false;
};
