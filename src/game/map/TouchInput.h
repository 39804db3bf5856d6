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
    void Pinch(const Pointer& first, const Pointer& second);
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
    std::map<int, bool> _onLand;  // by the number of a finger: it came down there, and may move it
    int _finger = -1;             // drives the pointer
    Vec2 _fingerOffset;           // when another one takes over, the pointer goes on from where it is
    float _pinchDistance = 1, _pinchZoom = 0;
};
