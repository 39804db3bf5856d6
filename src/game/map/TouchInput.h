#pragma once

#include <map>

#include "base/Vector.h"
#include "engine/Names.h"

class Game;

// The farm's own reading of mouse and fingers: drags the map, zooms it, and hands touches on while buildings are moved. What
// begins over the interface is not for it.
class TouchInput {
 public:
    explicit TouchInput(Game& game) : _game(game) {}
    void Frame();

 private:
    static constexpr float kClickSeconds = 0.3f;

    void Mouse();
    void Fingers();
    void Pinch(Pointer& first, Pointer& second);
    void Publish(Vec2 screen);
    void Press(Vec2 screen);
    bool IsClick(Vec2 screen, float reach) const;  // `reach` in pixels
    void Down();
    void Move();
    void Click();
    void Release();
    void Up();

    Game& _game;
    Vec2 _pressedAt, _anchor;  // on the screen; on the map
    double _pressedSince = 0;
    bool _pressed = false, _onGround = false;
    // Where the pointer is when the finger that drives it changes: it goes on from there.
    std::map<int, Vec2> _fingerOffsets;
    int _finger = -1, _fingersBefore = 0;
    Vec2 _fingerAt;
    float _pinchDistance = 1, _pinchZoom = 0;
};
