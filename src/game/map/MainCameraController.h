#pragma once

#include <algorithm>
#include <functional>
#include <optional>

#include "base/Signal.h"
#include "engine/Names.h"
#include "engine/Object.h"
#include "engine/draw/Camera.h"

// The farm's camera: pans with the finger and glides out, zooms about a point, flies to places, and never leaves the land's
// picture. Sizes are half the height of the view in world units: the larger, the farther away.
class MainCameraController final : public Component {
 public:
    static constexpr float kFarthest = 18.68f;
    float sizeMin = 5;                                      // closer, the pictures would blur
    float sizeMax = kFarthest;                              // less on a screen so wide that the land would not fill it
    float Zoom() const { return _size; }                    // the size to which it is zooming
    float ZoomRatio() const;                                // 0 closest, 1 farthest
    float ZoomScaleStep() const { return _zoomScaleStep; }  // change of size per pixel of a pinch
    Camera& Eye() const { return *_camera; }
    const Box& View() const { return _bounds; }
    Signal<const Box&> OnChange;  // each frame, with the part of the world that is in view
    // True while the submarine's window is open: then underwater sounds replace those of the farm.
    static inline std::function<bool()> IsUnderWater;

    void ZoomIn();
    void ZoomOut();
    void SetZoomDelta(float delta, Vec2 screenPoint);  // wheel
    void SetZoom(float size, Vec2 screenPoint);        // pinch
    // A step of a pan in world units, or, with marginMove, the direction in which a dragged building pushes the view.
    void SetDirection(Vec2 direction, bool marginMove);
    void GoToZoomByStep(Vec2 position, float step, bool slow);  // step -1: back to the player's own zoom
    void GoToZoomBySize(Vec2 position, float size);             // always at full speed
    // Moves the view only as far as needed to bring `thing` into `part`, both in screen pixels. The zoom stays.
    void GoToShow(const Rect& thing, const Rect& part);
    void GoBack();  // undoes GoToShow, unless the player has moved the view since
    float SizeOfStep(float step) const { return step < 0 ? OwnZoom() : std::min(sizeMin + _zoomStep * step, sizeMax); }
    float OwnZoom() const { return _sizeBefore > 0 ? _sizeBefore : _size; }
    void ResetZoom();                              // to the player's own zoom
    void KeepZoom();                               // makes the zoom the player's own, also for the next start of the game
    bool IsOwnView() const { return _isOwnView; }  // the player has moved the view since it last flew anywhere
    bool IsFlying() const { return _target.has_value(); }
    float SecondsToFly() const;  // until it arrives; 0 when it isn't flying

    void Awake() override;
    void Start() override;
    void LateUpdate() override;

 private:
    void GoTo(Vec2 position, float value, bool bySize, bool slow);
    void FitScreen();
    void StepZoom(float seconds);
    void StepPosition(float seconds);
    void ZoomTo(float size);  // gradually, and at full speed also during a flight
    void ZoomAbout(float size, Vec2 screenPoint);
    void SetSize(float size);
    Vec2 Inside(Vec2 at) const;
    bool IsPushed() const;  // GoToShow has moved the view, and it is still there
    void MixAmbience();
    void ApplyOptions();

    float _size = 30;        // to which it is zooming
    float _sizeBefore = -1;  // the player's own size while something is shown from near, else below 0
    float _zoomStep = 0, _zoomScaleStep = 0, _zoomSpeed = 0;
    Camera* _camera = nullptr;
    Box _bounds;
    Vec2 _inertia, _lastStep, _resolution;
    Vec2 _dragged;  // by the player, since the view last flew anywhere
    // `_target` is a point in the world. `_zoomPoint` is one on the screen: what is there stays there during a zoom.
    std::optional<Vec2> _target, _zoomPoint;
    struct Push {
        Vec2 from, to;
    };
    std::optional<Push> _pushed;
    bool _isOwnView = false, _isDragged = false, _marginMove = false, _gotoSlow = false, _zoomSlow = false;
    AudioSource *_sea = nullptr, *_forest = nullptr, *_underWater = nullptr, *_music = nullptr;
};
