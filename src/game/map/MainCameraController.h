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
    float sizeMin = 5;                                       // closer, the pictures would blur
    float sizeMax = kFarthest;                               // less on a screen so wide that the land would not fill it
    float Zoom() const { return defaultSize; }               // the size it is going to
    float ZoomRatio() const;                                 // 0 closest, 1 farthest
    float ZoomScaleStep() const { return m_zoomScaleStep; }  // of a pinch, a pixel
    Camera& Eye() const { return *m_camera; }
    const Box& View() const { return m_bounds; }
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
    float SizeOfStep(float step) const { return step < 0 ? OwnZoom() : std::min(sizeMin + m_zoomStep * step, sizeMax); }
    float OwnZoom() const { return _defaultSizeBeforeBuildingZoom > 0 ? _defaultSizeBeforeBuildingZoom : defaultSize; }
    void ResetZoom();                              // to the player's own zoom
    void KeepZoom();                               // it becomes his own, also in the next run
    bool IsOwnView() const { return _isOwnView; }  // the player has moved it since it last flew anywhere
    bool IsFlying() const { return m_camTarget.has_value(); }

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

    float defaultSize = 30, m_zoomStep = 0, m_zoomScaleStep = 0, m_zoomSpeed = 0, _defaultSizeBeforeBuildingZoom = -1;
    Camera* m_camera = nullptr;
    Box m_bounds;
    Vec2 m_inretia, m_resolution, m_lastCamPos;
    float m_lastCamSize = 0;
    std::optional<Vec2> m_camTarget, m_zoomPoint;  // in the world; on the screen: what the zoom leaves in its place
    struct Push {
        Vec2 from, to;
    };
    std::optional<Push> _pushed;
    bool _isOwnView = false, m_marginMove = false, m_gotoSlow = false, m_zoomSlow = false;
    AudioSource *AudioBGAmbientOcean = nullptr, *AudioBGAmbientForest = nullptr, *AudioBGSubmarine = nullptr,
                *AudioBGAmbientMusic = nullptr;
};
