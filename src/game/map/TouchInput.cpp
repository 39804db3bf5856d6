#include "game/map/TouchInput.h"

#include "engine/Input.h"
#include "engine/Time.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Collider.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Pointer.h"
#include "game/core/Global.h"
#include "game/map/BuildingMover.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/PressAndHold.h"
#include "game/map/SelectorBuild.h"
#include "game/map/Windows.h"

void TouchInput::UpdateTouches() {
    if (!_game.CamController) return;
    const auto platform = Global::Instance()->InpPlatform;
    if (platform == Global::InputPlatform::Mouse || platform == Global::InputPlatform::Touch)
        Mouse();
    else
        Fingers();
    const float wheel = Input::Wheel();
    if (wheel != 0 && !EventSystem::IsOverInterface(Input::MousePosition()))
        _game.CamController->SetZoomDelta(wheel * 0.1f, Input::MousePosition());
}

void TouchInput::Publish(Vec2 screen) {
    _game.ScreenPointPosition = screen;
    _game.MapPointPosition = _game.CamController->Eye().ToWorld(screen);
}

void TouchInput::Press(Vec2 screen) {
    _pressed = true;
    _pressedAt = screen;
    _pressedSince = Time::UnscaledNow();
}
bool TouchInput::IsClick(Vec2 screen, float reach) const {
    return Time::UnscaledNow() - _pressedSince <= double(kClickSeconds) + 1e-4 && (screen - _pressedAt).Length() <= reach;
}

void TouchInput::Mouse() {
    const Vec2 screen = Input::MousePosition();
    Publish(screen);
    if (Input::MouseDown() && !Windows::IsPointerOver()) {
        Press(screen);
        OnTouchDown();
    }
    const bool isHeld = Input::MouseHeld() && _pressed;
    _game.TouchCount = isHeld ? 1 : 0;  // also ends a pinch: the mouse may move right after the fingers are lifted
    if (isHeld) OnTouchMove();
    if (!Input::MouseUp() || !_pressed) return;
    if (IsClick(screen, float(Screen::Width()) * 0.04f)) OnTouchClick();
    Release();
}

// ---- fingers -------------------------------------------------------------------------------------

void TouchInput::Fingers() {
    std::vector<Pointer> touches = Input::Touches();
    _game.TouchCount = int(touches.size());
    for (const Pointer& touch : touches) {
        if (touch.Pressed) _onLand[touch.Id] = !EventSystem::IsOverInterface(touch.Position);
        // Another finger or the palm must not move the land while a tool is dragged, nor afterwards.
        if (_game.GameMode == GameMode::UseTool) _onLand[touch.Id] = false;
    }
    std::erase_if(touches, [this](const Pointer& touch) { return !_onLand[touch.Id]; });
    if (touches.empty()) return;
    const Pointer& first = touches.front();
    if (first.Pressed)
        _fingerOffset = {};
    else if (_finger != first.Id)
        _fingerOffset = _game.ScreenPointPosition - first.Position;
    _finger = first.Id;
    const Vec2 screen = first.Position + _fingerOffset;
    Publish(screen);
    if (touches.size() > 1) return Pinch(first, touches[1]);
    if (first.Pressed) {
        Press(screen);
        OnTouchDown();
    } else if (first.Held && _pressed) {
        OnTouchMove();
    }
    if (!first.Released || !_pressed) return;
    if (first.Cancelled)
        _onGround = false;
    else if (IsClick(screen, 15))
        OnTouchClick();
    Release();
}

void TouchInput::Pinch(const Pointer& first, const Pointer& second) {
    const float distance = (first.Position - second.Position).Length();
    MainCameraController& camera = *_game.CamController;
    const Vec2 screen = _game.ScreenPointPosition;
    const bool begins = first.Pressed || second.Pressed;
    if (begins) {
        Press(screen);
        if (first.Pressed) OnTouchDown();
        _onGround = false;  // this is no tap
    }
    // The pair also changes when one of three fingers is lifted.
    const std::pair fingers{first.Id, second.Id};
    if (std::exchange(_pinching, fingers) != fingers || begins) {
        _pinchDistance = distance;
        _pinchZoom = camera.Eye().Size;
    }
    if (first.Released && second.Released) {
        _pressed = false;
        return OnTouchUp();
    }
    camera.SetZoom(_pinchZoom - (distance - _pinchDistance) * camera.ZoomScaleStep(), (first.Position + second.Position) / 2);
    Publish(screen);
    _anchor = _game.MapPointPosition;  // if one finger is lifted, the other drags the land from here
}

// ---- what touches do -------------------------------------------------------------------------------

void TouchInput::OnTouchDown() {
    _anchor = _game.MapPointPosition;
    _isStray = EventSystem::IsStray(_game.ScreenPointPosition);
    _onGround = Collider::NearestAt(_game.MapPointPosition).empty() && !_isStray;
    if (_game.GameMode != GameMode::Normal && _game.GameMode != GameMode::UseTool && _game.Mover)
        _game.Mover->Down(_game.ScreenPointPosition, _game.MapPointPosition);
}

void TouchInput::OnTouchMove() {
    const bool moving = _game.GameMode != GameMode::Normal && _game.GameMode != GameMode::UseTool;
    if (moving && _game.Mover && _game.Mover->Move(_game.ScreenPointPosition, _game.MapPointPosition)) return;
    // The second tap of a double tap must not stop the view on its way to what the first one has asked for.
    _isStray &= (_game.ScreenPointPosition - _pressedAt).Length() <= PressAndHold::kTapReach;
    if (_isStray) {
        _anchor = _game.MapPointPosition;
        return;
    }
    // The point of the land that was touched stays under the finger.
    _game.CamController->SetDirection(_game.MapPointPosition - _anchor, false);
}

namespace {
bool Places(GameMode mode) { return mode == GameMode::BuildingMove || mode == GameMode::ConstructionBuilding; }
}  // namespace

void TouchInput::OnTouchClick() {
    if (Places(_game.GameMode) && _game.Mover && !_isStray) _game.Mover->Click(_game.ScreenPointPosition, _game.MapPointPosition);
}

// Ends a touch. A tap on the ground closes all windows, and the view goes back to where it was before them.
void TouchInput::Release() {
    if (_onGround && !Places(_game.GameMode) && IsClick(_game.ScreenPointPosition, PressAndHold::kTapReach)) {
        Windows::CloseAll();
        if (_game.SelectorBuild) _game.SelectorBuild->Hide();
        _game.CamController->ResetZoom();
        _game.CamController->GoBack();
    }
    _pressed = false;
    OnTouchUp();
    // The tap has set the view moving, so the second one of a double tap would meet something else.
    if (_game.CamController->SecondsToFly() > 0) EventSystem::AwaitPause();
}

void TouchInput::OnTouchUp() {
    if (_game.GameMode != GameMode::Normal && _game.GameMode != GameMode::UseTool && _game.Mover) _game.Mover->Up();
}
