#pragma once

#include <map>
#include <utility>

#include "base/Vector.h"
#include "engine/Names.h"

class Game;

// Handles the mouse and the fingers on the farm: drags and zooms the map, and passes touches on to Game::Mover while buildings
// are moved. It ignores touches that begin over the interface.
class TouchInput {
 public:
    explicit TouchInput(Game& game) : _game(game) {}
    void UpdateTouches();

 private:
    static constexpr float kClickSeconds = 0.3f;

    void Mouse();
    void Fingers();
    void Pinch(const Pointer& first, const Pointer& second);
    void Publish(Vec2 screen);
    void Press(Vec2 screen);
    bool IsClick(Vec2 screen, float reach) const;  // `reach` in pixels
    void OnTouchDown();
    void OnTouchMove();
    void OnTouchClick();
    void Release();
    void OnTouchUp();

    Game& _game;
    Vec2 _pressedAt, _anchor;  // on the screen; on the map
    double _pressedSince = 0;
    bool _pressed = false, _onGround = false;
    bool _isStray = false;                     // the second tap of a double tap, which was meant for what lay there before
    std::map<int, bool> _onLand;               // by the id of a finger: whether it came down on the land and may move it
    int _finger = -1;                          // id of the one that moves the pointer
    Vec2 _fingerOffset;                        // keeps the pointer where it is when another finger takes over
    std::pair<int, int> _pinching{-1, -1};     // ids of the two fingers that zoom
    float _pinchDistance = 1, _pinchZoom = 0;  // their distance, and the camera's size, when they began
};
