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

void TouchInput::Frame() {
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
        _game.TouchCount = 1;
        Press(screen);
        Down();
    }
    if (Input::MouseHeld() && _pressed) Move();
    if (!Input::MouseUp()) return;
    _game.TouchCount = 0;
    if (!_pressed) return;
    if (IsClick(screen, float(Screen::Width()) * 0.04f)) Click();
    Release();
}

// ---- fingers -------------------------------------------------------------------------------------

void TouchInput::Fingers() {
    std::vector<Pointer> touches = Input::Touches();
    _game.TouchCount = int(touches.size());
    std::erase_if(_fingerOffsets, [&](const auto& entry) {
        return std::none_of(touches.begin(), touches.end(), [&](const Pointer& touch) { return touch.Id == entry.first; });
    });
    if (touches.empty()) {
        _finger = -1;
        _fingerAt = {};
        _fingersBefore = 0;
        return;
    }
    const Pointer first = touches.front();
    if (_finger != first.Id) {
        _fingerOffsets[first.Id] = _finger < 0 ? Vec2{} : _fingerAt - first.Position;
        _finger = first.Id;
    }
    _fingerAt = first.Position + _fingerOffsets[first.Id];
    Publish(_fingerAt);
    if (touches.size() > 1) {
        Pinch(touches[0], touches[1]);
    } else {
        if (first.Pressed && !EventSystem::IsOverInterface(first.Position)) {
            Press(_fingerAt);
            Down();
        } else if (first.Held && _pressed) {
            Move();
        }
        if (first.Released && _pressed) {
            if (first.Cancelled)
                _onGround = false;
            else if (IsClick(_fingerAt, 15))
                Click();
            Release();
        }
    }
    _fingersBefore = int(touches.size());
}

void TouchInput::Pinch(Pointer& first, Pointer& second) {
    const float distance = (first.Position - second.Position).Length();
    MainCameraController& camera = *_game.CamController;
    if ((first.Pressed || second.Pressed || _fingersBefore < 2) && !EventSystem::IsOverInterface(first.Position) &&
        !EventSystem::IsOverInterface(second.Position)) {
        Press(_fingerAt);
        if (_fingersBefore < 1) Down();
        _onGround = false;  // this is no tap
        _pinchDistance = distance;
        _pinchZoom = camera.Eye().Size;
    }
    if ((first.Held || second.Held) && _pressed) {
        camera.SetZoom(_pinchZoom - (distance - _pinchDistance) * camera.ZoomScaleStep(), (first.Position + second.Position) / 2);
        Publish(_fingerAt);
        _anchor = _game.MapPointPosition;  // a finger that stays drags on from here
    }
    if (first.Released && second.Released) {
        const bool wasOne = _fingersBefore == 1;
        if (wasOne && IsClick(_fingerAt, 20)) Click();
        _pressed = false;
        if (wasOne) Up();
    }
}

// ---- what touches do -------------------------------------------------------------------------------

void TouchInput::Down() {
    _anchor = _game.MapPointPosition;
    _onGround = Collider::NearestAt(_game.MapPointPosition).empty();
    if (_game.GameMode != GameMode::Normal && _game.GameMode != GameMode::UseTool && _game.Mover)
        _game.Mover->Down(_game.ScreenPointPosition, _game.MapPointPosition);
}

void TouchInput::Move() {
    const bool moving = _game.GameMode != GameMode::Normal && _game.GameMode != GameMode::UseTool;
    if (moving && _game.Mover && _game.Mover->Move(_game.ScreenPointPosition, _game.MapPointPosition)) return;
    // The point of the land that was touched stays under the finger.
    _game.CamController->SetDirection(_game.MapPointPosition - _anchor, false);
}

namespace {
bool Places(GameMode mode) { return mode == GameMode::BuildingMove || mode == GameMode::ConstructionBuilding; }
}  // namespace

void TouchInput::Click() {
    if (Places(_game.GameMode) && _game.Mover) _game.Mover->Click(_game.ScreenPointPosition, _game.MapPointPosition);
}

// A tap on the ground closes what is open, and gives the view back that it took.
void TouchInput::Release() {
    if (_onGround && !Places(_game.GameMode) && IsClick(_game.ScreenPointPosition, PressAndHold::kTapReach)) {
        Windows::CloseAll();
        if (_game.SelectorBuild) _game.SelectorBuild->Hide();
        _game.CamController->ResetZoom();
        _game.CamController->GoBack();
    }
    _pressed = false;
    Up();
}

void TouchInput::Up() {
    if (_game.GameMode != GameMode::Normal && _game.GameMode != GameMode::UseTool && _game.Mover) _game.Mover->Up();
}
