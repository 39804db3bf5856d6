#include "game/map/CursorBuild.h"

#include <algorithm>

#include "engine/Tween.h"
#include "game/core/GameFarm.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/MapGrid.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Growth.h"
#include "rules/Placing.h"

namespace {

constexpr float kNear = -2000;  // z in front of everything on the map
// How high the building hangs, and the seconds in which it follows to another cell.
constexpr float kLift = 0.3f, kGlide = 0.1f;
constexpr float kDelay = 0.5f;  // seconds until the spinner shows

Building* Moved() {
    const Ref<Game> game = Game::Here();
    return game ? game->MovedBuilding.Get() : nullptr;
}

}  // namespace

CursorBuild& CursorBuild::Make(Object* parent) {
    Object& object = Object::Make("CursorBuild", parent);
    object.SetActive(false);
    CursorBuild& cursor = object.Add<CursorBuild>();
    cursor._contentArea = Object::Make("area", &object);
    cursor._contentShadows = Object::Make("shadows", &object);
    cursor._contentObject = Object::Make("building", &object);
    cursor._contentArea->SetPosition({0, 0, 2});
    cursor._waitResponse = Spinner::Make(&Object::Make("wait", &object), "icons/refresh", Spinner::kWaitResponse);
    return cursor;
}

void CursorBuild::Init(const Net::Static::BuildData& kind, BuildingView& view) {
    const int width = std::max(1, int(kind.Width)), height = std::max(1, int(kind.Height));
    _shadows.Lay(*_contentShadows, width, height);
    LayArea(kind);
    _lastCanBuilding = true;
    _fresh = true;
    _mapDeltaCursor = view.GetCursorDelta();

    CancelInvoke("ShowWaitResponse");
    Object& wait = *_waitResponse->Host().Parent();
    wait.SetActive(false);
    wait.SetPosition(Vec2{view.CenterObject.x, view.CenterObject.y - 1.3f});

    Host().SetWorldPosition({view.Host().WorldPosition().xy(), kNear});
    Raise(view);
    view.Host().SetParent(_contentObject.Get());
    view.Host().SetPosition({});
    Tweens::Kill(*_contentObject);
    _contentObject->SetPosition({0, 0, -100});
    ::MoveTo(*_contentObject, {0, kLift}, 0.16f).SetEase(Ease::OutBack);
    Host().SetActive(true);
    ShowLand(true);
}

// Shows lines around the land on which the player may build.
void CursorBuild::ShowLand(bool shown) {
    const Ref<Game> game = Game::Here();
    const Farm farm = FarmOnScreen();
    std::size_t count = 0;
    for (const auto& region : farm.config.RegionDatas) {
        if (!shown || !game || !game->Map || !Placing::IsUsable(farm, region)) continue;
        for (const auto& area : region.Areas) {
            if (count == _land.size()) _land.push_back({.Place = Object::Make("land", Host().Parent())});
            Land& land = _land[count++];
            land.Rim.Lay(*land.Place, int(area.Width), int(area.Height));
            for (int row = 0; row < land.Rim.Height(); ++row)
                for (int column = 0; column < land.Rim.Width(); ++column) land.Rim.At(row, column).SetAlpha(0.7f);
            land.Place->SetWorldPosition(game->Map->GetCellCoordinates(CoordUtils::DataToGrid(area.X, area.Y))->Map);
        }
    }
    for (std::size_t i = 0; i < _land.size(); ++i) _land[i].Place->SetActive(i < count);
}

// Draws flat parts in the layer of the buildings, because the building is carried over others, which would hide them.
void CursorBuild::Raise(BuildingView& view) {
    for (const Raised& one : _raised)
        if (one.Part) one.Part->SetLayer(one.Layer);
    _raised.clear();
    for (Renderer* part : view.Host().AllInChildren<Renderer>()) {
        if (part->Layer() != SortingLayer::Field && part->Layer() != SortingLayer::Ground) continue;
        _raised.push_back({part, part->Layer()});
        part->SetLayer(SortingLayer::Building);
    }
}

// Shows the area that a sprinkler waters; nothing for other kinds.
void CursorBuild::LayArea(const Net::Static::BuildData& kind) {
    const bool shown = kind.Id == "sprinkle";
    _contentArea->SetActive(shown);
    if (!shown) return;
    const int radius = GrowthUtils::GetSprinkleRadius(MyFarm()), side = 2 * radius;
    _area.Lay(*_contentArea, side, side);
    for (int row = 0; row < side; ++row)
        for (int column = 0; column < side; ++column) _area.At(row, column).SetTint({0.45f, 0.85f, 1, 0.8f});
    const float step = IsometricUtils::kTileHeight * float(radius);
    _contentArea->SetPosition({IsometricUtils::CartesianToIsometric(-step, step), 2});
}

void CursorBuild::Hide() {
    for (const Raised& one : _raised)
        if (one.Part) one.Part->SetLayer(one.Layer);
    _raised.clear();
    CancelInvoke("ShowWaitResponse");
    Host().SetActive(false);
    ShowLand(false);
}

void CursorBuild::MoveTo(const CellCoordinates& cell) {
    SetPosition(cell.Iso);
    if (!Host().ActiveSelf()) return;
    const Vec2 before = Host().WorldPosition().xy();
    Host().SetWorldPosition({cell.Map, kNear});
    if (std::exchange(_fresh, false) || before == cell.Map) return;
    Tweens::Kill(*_contentObject);
    const Vec2 late = _contentObject->Position().xy() + before - cell.Map;
    _contentObject->SetPosition({late, -100});
    ::MoveTo(*_contentObject, {0, kLift}, kGlide);
}

void CursorBuild::UpdatePosition() {
    ShowLand(Host().ActiveSelf());
    SetPosition(_cell);
}

void CursorBuild::PutDown() {
    Tweens::Kill(*_contentObject);
    ::MoveTo(*_contentObject, {}, 0.08f).SetEase(Ease::InQuad);
}

void CursorBuild::SetPosition(Cell cell) {
    const Ref<Game> game = Game::Here();
    Building* moved = Moved();
    if (!moved || !game->Map) return Hide();
    _cell = cell;
    _canBuilding = true;
    for (int row = 0; row < _shadows.Height(); ++row)
        for (int column = 0; column < _shadows.Width(); ++column) {
            const bool free = game->Map->CheckTileAvailability(cell + Cell{row, -column}, moved);
            _shadows.At(row, column).SetTint(free ? AvailableBuilding : LockBuilding);
            _canBuilding = _canBuilding && free;
        }
    if (std::exchange(_lastCanBuilding, _canBuilding) == _canBuilding) return;
    _canBuilding ? moved->View.SetCanBuild() : moved->View.SetCanNotBuild();
}

void CursorBuild::StartWaitResponseTimer() {
    Invoke("ShowWaitResponse", kDelay, [this] { _waitResponse->Host().Parent()->SetActive(true); });
}
