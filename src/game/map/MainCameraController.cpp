#include "game/map/MainCameraController.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/MathUtils.h"
#include "engine/Sound.h"
#include "engine/Time.h"
#include "engine/draw/Screen.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/Global.h"
#include "game/core/events/AppEvents.h"
#include "game/map/Game.h"
#include "game/map/MapGrid.h"

namespace {

constexpr float kGoSpeed = 20, kSlowGoSpeed = 5;  // units a second
constexpr float kZoomSpeed = 10, kSlowZoomSpeed = 0.8f;

bool Same(float a, float b) { return std::abs(a - b) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 1e-44f); }
float Towards(float from, float to, float step) {
    return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}

AudioSource* Ambience(Object& host, const char* clip, bool music = false) {
    auto& source = host.Add<AudioSource>();
    source.Clip = clip;
    source.Loop = true;
    source.Music = music;
    return &source;
}

}  // namespace

void MainCameraController::Awake() {
    _camera = &Host().GetOrAdd<Camera>();
    _sea = Ambience(Host(), "ambient_ocean");
    _forest = Ambience(Host(), "ambient_forest");
    _underWater = Ambience(Host(), "ambient_submarine");
    _music = Ambience(Host(), "music_farm", true);
    if (const Ref<Game> game = Game::Here()) game->CamController = this;
    FitScreen();
    const auto* data = DataStoreManager::Instance().Data();
    const float steps = _camera->Aspect() >= 1.9f ? 2 : 3;
    _size =
        data && data->CameraDefaultSize > 0 ? std::clamp(data->CameraDefaultSize, sizeMin, sizeMax) : sizeMin + _zoomStep * steps;
    _camera->Size = Camera::SharpSize(_size);
}

void MainCameraController::Start() {
    MixAmbience();
    ApplyOptions();
    for (AudioSource* source : {_sea, _forest, _underWater, _music}) source->Play();
    EventManager::AddListener<E_ChangeOptions, &MainCameraController::ApplyOptions>(this);
}

void MainCameraController::FitScreen() {
    _resolution = {float(Screen::Width()), float(Screen::Height())};
    if (const Ref<Game> game = Game::Here(); game && game->MapBg) {
        const Vec3 land = game->MapBg->Bounds.Extents;
        const float filled = std::min(land.x / _camera->Aspect(), land.y);  // the largest size at which the land fills the view
        sizeMax = std::clamp(Camera::SharpSizeWithin(filled), sizeMin + 1, kFarthest);
    }
    _zoomStep = (sizeMax - sizeMin) / 5;
    _zoomScaleStep = (sizeMax - sizeMin) / std::max(1.0f, _resolution.x) * 3 * 0.85f;
}

float MainCameraController::ZoomRatio() const { return std::clamp((_size - sizeMin) / (sizeMax - sizeMin), 0.0f, 1.0f); }

// ---- zoom ----------------------------------------------------------------------------------------

void MainCameraController::KeepZoom() {
    if (_sizeBefore > 0) _sizeBefore = _size;
    DataStoreManager::Remember([this](auto& data) { data.CameraDefaultSize = _size; });
}

void MainCameraController::ZoomTo(float size) {
    _size = size;
    _zoomSlow = false;  // otherwise things would go on shrinking for seconds while the player wants to tap them
    _zoomSpeed = kZoomSpeed;
    _zoomPoint.reset();
}

void MainCameraController::ZoomIn() {
    _gotoSlow = false;
    ZoomTo(std::clamp(_size - _zoomStep, sizeMin, sizeMax));
    KeepZoom();
}
void MainCameraController::ZoomOut() {
    ZoomTo(std::clamp(_size + _zoomStep, sizeMin, sizeMax));
    KeepZoom();
}

void MainCameraController::SetZoomDelta(float delta, Vec2 screenPoint) {
    constexpr float kNotch = 0.1f;  // a touchpad sends smaller steps, which add up
    _zoomSlow = false;
    if (delta == 0) return;
    float size = _size - 4 * delta;
    // Otherwise most single notches would change nothing: the zoom would return to the size at which it rested.
    if (std::abs(delta) >= kNotch && Camera::SharpSize(size) == Camera::SharpSize(_size))
        size = Camera::NextSharpSize(_size, delta > 0);
    ZoomAbout(std::clamp(size, sizeMin, sizeMax), screenPoint);
}
void MainCameraController::SetZoom(float size, Vec2 screenPoint) {
    _zoomSlow = false;
    _size = std::clamp(size, sizeMin, sizeMax);
    if (_camera->Size == _size) return;
    ZoomAbout(_size, screenPoint);
    _inertia = {};
}

// Zooms at once. What is under that point of the screen stays there.
void MainCameraController::ZoomAbout(float size, Vec2 screenPoint) {
    _zoomPoint = screenPoint;
    _size = size;
    SetSize(size);
    KeepZoom();
    _target.reset();
}
void MainCameraController::SetSize(float size) {
    // Does not use ToWorld: it rounds to whole pixels, and the errors would add up over the steps of a zoom.
    const Vec2 fromMiddle = _zoomPoint ? *_zoomPoint - _resolution / 2 : Vec2{};
    const float before = _camera->UnitsPerPixel();
    _camera->Size = size;
    Host().SetPosition(Host().Position().xy() + fromMiddle * (before - _camera->UnitsPerPixel()));
}

void MainCameraController::ResetZoom() {
    if (_sizeBefore > 0) ZoomTo(_sizeBefore);
}

// ---- moves ---------------------------------------------------------------------------------------

void MainCameraController::SetDirection(Vec2 direction, bool marginMove) {
    constexpr float kTremble = 0.3f;  // how far a finger may move the view during a tap
    if (!marginMove) _dragged += direction;
    _isOwnView = _isOwnView || _dragged.Length() > kTremble;
    _gotoSlow = false;
    _inertia = direction;
    _marginMove = marginMove;
    _isDragged = !marginMove;
    _target.reset();
}

void MainCameraController::GoToZoomByStep(Vec2 position, float step, bool slow) { GoTo(position, step, false, slow); }
void MainCameraController::GoToZoomBySize(Vec2 position, float size) { GoTo(position, size, true, false); }

void MainCameraController::GoToShow(const Rect& thing, const Rect& part) {
    const auto step = [](float low, float high, float from, float to) {
        return high - low > to - from ? (low + high - from - to) / 2 : std::max(high - to, 0.f) + std::min(low - from, 0.f);
    };
    const Vec2 pixels{step(thing.x, thing.Right(), part.x, part.Right()), step(thing.y, thing.Top(), part.y, part.Top())};
    const Vec2 here = Host().Position().xy(), to = here + pixels * _camera->UnitsPerPixel();
    _pushed = Push{IsPushed() ? _pushed->from : here, to};
    GoToZoomBySize(to, _size);
}

bool MainCameraController::IsPushed() const {
    constexpr float kNear = 0.3f;
    return _pushed && (_target.value_or(Host().Position().xy()) - _pushed->to).Length() < kNear;
}

void MainCameraController::GoBack() {
    if (IsPushed()) GoToZoomBySize(_pushed->from, _size);
    _pushed.reset();
}

void MainCameraController::GoTo(Vec2 position, float value, bool bySize, bool slow) {
    _isOwnView = false;
    _dragged = {};
    _gotoSlow = _zoomSlow = slow;
    _target = position;
    _zoomPoint.reset();
    _inertia = {};
    if (value > 0 && _sizeBefore <= 0) _sizeBefore = _size;
    if (auto* data = DataStoreManager::Instance().Data()) data->CameraDefaultSize = OwnZoom();
    if (value < 0)
        ResetZoom();
    else
        _size = bySize ? std::clamp(value, sizeMin, sizeMax) : SizeOfStep(value);
    // The zoom takes as long as the flight.
    const float seconds = (position - Host().Position().xy()).Length() / (slow ? kSlowGoSpeed : kGoSpeed);
    _zoomSpeed = seconds > 0 ? std::abs(_camera->Size - _size) / seconds : kZoomSpeed;
}

float MainCameraController::SecondsToFly() const {
    return _target ? (Inside(*_target) - Host().Position().xy()).Length() / (_gotoSlow ? kSlowGoSpeed : kGoSpeed) : 0;
}

void MainCameraController::StepZoom(float seconds) {
    const float fastest = _zoomSlow ? kSlowZoomSpeed : kZoomSpeed;
    const float speed = _target ? std::clamp(_zoomSpeed, 0.0f, fastest) : fastest;
    // The zoom ends at a size at which a cell is a whole number of pixels, because pictures are sharpest there.
    const Ref<Game> game = Game::Here();
    const bool pinched = game && game->TouchCount > 1;
    const float rest = pinched ? _size : Camera::SharpSize(std::min(_size, sizeMax));
    _camera->SizeToCome = Same(_camera->Size, rest) ? 0 : rest;
    if (_camera->SizeToCome > 0) SetSize(Towards(_camera->Size, rest, seconds * speed * 0.75f));
}

void MainCameraController::StepPosition(float seconds) {
    Vec2 at = Host().Position().xy();
    const float calm = 1 - std::clamp(5 * seconds, 0.0f, 1.0f);
    // A finger may move by two steps in one frame and by none in the next, which may be the last one before the release. So the
    // land glides on at the average speed of both.
    const bool isDragged = std::exchange(_isDragged, false);
    const Vec2 step = isDragged ? _inertia : Vec2{}, before = std::exchange(_lastStep, step);
    if (_target) {
        const Vec2 target = Inside(*_target), way = target - at;
        const float reach = seconds * (_gotoSlow ? kSlowGoSpeed : kGoSpeed);
        at = way.Length() <= reach ? target : at + way * (reach / way.Length());
        if ((target - at).Length() < 0.05f) {
            _zoomSpeed = kZoomSpeed;  // the land's edge may have shortened the flight, or the screen's size has changed
            if (_camera->SizeToCome == 0) _target.reset();
        }
    } else if (_marginMove) {
        const float speed = std::min(15 + 1.8f * _inertia.Length(), 24.0f);
        _inertia = _inertia * calm;
        at += _inertia * (speed * seconds);
    } else {
        at -= _inertia;
        if (isDragged) _inertia = (step + before) / 2;
        _inertia = _inertia.Length() < 1e-4f ? Vec2{} : _inertia * calm;
    }
    Host().SetPosition(Inside(at));
}

// The nearest position at which nothing outside the land's picture is in view. If the picture is narrower than the view, it is
// centred.
Vec2 MainCameraController::Inside(Vec2 at) const {
    const Ref<Game> game = Game::Here();
    if (!game || !game->MapBg) return at;
    const auto keep = [](float place, float half, float middle, float land) {
        return half >= land ? middle : std::clamp(place, middle - land + half, middle + land - half);
    };
    const Box& land = game->MapBg->Bounds;
    return {keep(at.x, _bounds.Extents.x, land.Center.x, land.Extents.x),
            keep(at.y, _bounds.Extents.y, land.Center.y, land.Extents.y)};
}

void MainCameraController::LateUpdate() {
    const float seconds = Time::Delta();
    if (_resolution.x != float(Screen::Width()) || _resolution.y != float(Screen::Height())) FitScreen();
    StepZoom(seconds);
    _bounds.Extents = {_camera->Size * _camera->Aspect(), _camera->Size, 5};
    StepPosition(seconds);
    MixAmbience();  // also while the view rests: the submarine's window may have opened or closed
    _bounds.Center = {Host().Position().xy(), 0};
    OnChange(_bounds);
}

// ---- sound ---------------------------------------------------------------------------------------

void MainCameraController::ApplyOptions() {
    const bool silent = Global::Instance()->Mute;
    _music->SetMuted(silent || !DataStoreManager::Instance().Options().Music);
    MixAmbience();
}

// Plays the sea near the edge of the land and the forest in its middle, both quieter when the camera is far away.
void MainCameraController::MixAmbience() {
    const Global& global = *Global::Instance();
    const bool silent = global.Mute || !DataStoreManager::Instance().Options().SoundFX,
               under = !silent && IsUnderWater && IsUnderWater();
    _sea->SetMuted(silent || under);
    _forest->SetMuted(silent || under);
    _underWater->SetMuted(!under);
    if (silent || under || !global.Game || !global.Game->MapBg) return;
    const float near = MathUtils::RemapWithLimit(_camera->Size, sizeMin, sizeMax, 1, 0.1f);
    const Box& land = global.Game->MapBg->Bounds;
    const Vec3 half = _bounds.Extents, at = Host().Position();
    constexpr float kMiddle = 8;
    const float reach = std::min(land.Center.x + land.Extents.x - half.x, land.Center.y + land.Extents.y + kMiddle - half.y);
    if (reach <= 0) return;
    const float b =
        std::max(std::clamp(std::abs(at.x) / reach, 0.0f, 1.0f), std::clamp(std::abs(at.y - kMiddle) / reach, 0.0f, 1.0f));
    const float ocean = std::clamp((((-22.38f * b + 41.75f) * b - 21.77f) * b + 3.421f) * b - 0.083f, 0.0f, 1.0f);
    _sea->SetVolume(ocean / 2 * near);
    _forest->SetVolume((1 - ocean) / 2 * near);
}
