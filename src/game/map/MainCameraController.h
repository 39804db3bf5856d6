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
    float Zoom() const { return _size; }                    // the size it is going to
    float ZoomRatio() const;                                // 0 closest, 1 farthest
    float ZoomScaleStep() const { return _zoomScaleStep; }  // of a pinch, a pixel
    Camera& Eye() const { return *_camera; }
    const Box& View() const { return _bounds; }
    Signal<const Box&> OnChange;                       // each frame: the box that is seen now
    static inline std::function<bool()> IsUnderWater;  // the submarine's window is open: it sounds like that

    void ZoomIn();
    void ZoomOut();
    void SetZoomDelta(float delta, Vec2 screenPoint);  // wheel
    void SetZoom(float size, Vec2 screenPoint);        // pinch
    // A step of a pan in world units, or, with marginMove, the direction in which a dragged building pushes the view.
    void SetDirection(Vec2 direction, bool marginMove);
    void GoToZoomByStep(Vec2 position, float step, bool slow);  // step -1: back to the player's own zoom
    void GoToZoomBySize(Vec2 position, float size);             // never slow
    // Only as far as needed for what lies there on the screen to lie in that part of it. The zoom stays.
    void GoToShow(const Rect& thing, const Rect& part);
    void GoBack();  // to where the player had the view before that, unless he has moved it himself
    float SizeOfStep(float step) const { return step < 0 ? OwnZoom() : std::min(sizeMin + _zoomStep * step, sizeMax); }
    float OwnZoom() const { return _sizeBefore > 0 ? _sizeBefore : _size; }
    void ResetZoom();                              // to the player's own zoom
    void KeepZoom();                               // it becomes his own, also in the next run
    bool IsOwnView() const { return _isOwnView; }  // the player has moved it since it last flew anywhere
    bool IsFlying() const { return _target.has_value(); }

    void Awake() override;
    void Start() override;
    void LateUpdate() override;

 private:
    void GoTo(Vec2 position, float value, bool bySize, bool slow);
    void FitScreen();
    void StepZoom(float seconds);
    void StepPosition(float seconds);
    void ZoomAbout(float size, Vec2 screenPoint);
    void SetSize(float size);
    Vec2 Inside(Vec2 at) const;
    bool IsPushed() const;  // and still there
    void MixAmbience();
    void ApplyOptions();

    float _size = 30;        // that the view comes to
    float _sizeBefore = -1;  // the player's own, while something is shown from near; below 0: nothing is
    float _zoomStep = 0, _zoomScaleStep = 0, _zoomSpeed = 0;
    Camera* _camera = nullptr;
    Box _bounds;
    Vec2 _inertia, _resolution, _lastCamPos;
    float _lastCamSize = 0;
    std::optional<Vec2> _target, _zoomPoint;  // in the world; on the screen: what the zoom leaves in its place
    struct Push {
        Vec2 from, to;
    };
    std::optional<Push> _pushed;
    bool _isOwnView = false, _marginMove = false, _gotoSlow = false, _zoomSlow = false;
    AudioSource *_sea = nullptr, *_forest = nullptr, *_underWater = nullptr, *_music = nullptr;
};
