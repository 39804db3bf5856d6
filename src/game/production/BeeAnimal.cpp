#include "game/production/BeeAnimal.h"

#include "base/EnumerableEx.h"
#include "base/MathUtils.h"
#include "engine/Time.h"
#include "engine/draw/Animator.h"
#include "game/core/EventManager.h"
#include "game/core/events/ProductionEvents.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/production/HiveBehaviour.h"
#include "game/production/HoneyBushBehaviour.h"

namespace {

double After(float low, float high) { return Time::Now() + low + EnumerableEx::SharedDice().Share() * (high - low); }

}  // namespace

BeeAnimal& BeeAnimal::Make(HiveBehaviour& hive, Object& place) {
    Object& object = Object::Make("bee", &place);
    Object& figure = Object::Make("figure", &object);
    auto& picture = figure.Add<SkeletonAnimator>();
    picture.Load("bee");
    picture.SetLayer(SortingLayer::Effects);
    figure.SetActive(false);
    BeeAnimal& bee = object.Add<BeeAnimal>();
    bee._hive = hive;
    bee._figure = figure;
    bee._picture = picture;
    bee._stayTimer = After(8.5f, 25.5f);
    EventManager::AddListener<&BeeAnimal::HoneyBushIsDry>(&bee);
    return bee;
}

void BeeAnimal::Update() {
    if (!_hive) return;
    if (_isRunBee) return Fly();
    if (Time::Now() < _stayTimer) return;
    _bush ? LeaveBush() : LeaveHome();
}

// ---- where it goes

// A bee stays at home while honey waits in the hive, or while no bush with nectar has a free place.
void BeeAnimal::LeaveHome() {
    _stayTimer = Time::Now() + 0.5;
    if (_hive->IsCanHarvest()) return;
    std::vector<HoneyBushBehaviour*> bushes;
    for (const Building* building : BuildingUtils::GetBuildingsByType("honey_bush"))
        if (auto* bush = building->As<HoneyBushBehaviour>(); bush && bush->IsBearing() && bush->GetFreePlace())
            bushes.push_back(bush);
    HoneyBushBehaviour* bush = EnumerableEx::PickRandom(bushes);
    if (!bush) return;
    _bush = bush;
    _bushPlace = *bush->GetFreePlace();
    bush->Places[_bushPlace].Reserved = true;
    Host().SetWorldPosition(Vec3(_hive->Entrance()));
    Depart("empty");
    _hive->UpdateBeeState();
}

void BeeAnimal::LeaveBush() {
    HoneyBushPlace& place = _bush->Places[_bushPlace];
    const bool sat = std::exchange(place.Busy, false);
    place.Reserved = false;
    if (sat && place.Point) Host().SetWorldPosition(Vec3(place.Point->WorldPosition().xy()));
    if (!_bush->IsDry()) _bush->UpdateBeeState();
    _bush = nullptr;
    Depart(sat ? "full" : "empty");
}

void BeeAnimal::HoneyBushIsDry(const E_HoneybushIsDry& event) {
    if (_hive && _bush && _bush->Building.Id() == event.DynamicBuildID) LeaveBush();
}

// ---- its flight

Vec2 BeeAnimal::Target() const {
    const Object* point = _bush ? _bush->Places[_bushPlace].Point.Get() : nullptr;
    return point ? point->WorldPosition().xy() : _hive->Entrance();
}

void BeeAnimal::Depart(std::string_view load) {
    _isRunBee = true;
    _distance = (Target() - Host().WorldPosition().xy()).Length();
    _figure->SetActive(true);
    _picture->SetAlpha(1);
    _figure->Get<SkeletonAnimator>()->Play(load);
    SpeedAndScaleCorrection(_distance);
}

// The target may have been moved or removed since the last frame: then the bee turns round.
void BeeAnimal::Fly() {
    const Vec2 way = Target() - Host().WorldPosition().xy();
    const float step = _speed * Time::Delta(), left = std::max(0.0f, way.Length() - step);
    Host().SetWorldPosition(Vec3(left <= 0 ? Target() : Target() - way * (left / way.Length())));
    SpeedAndScaleCorrection(left);
    if (way.x != 0) Host().SetScale({way.x > 0 ? 1.0f : -1.0f, 1});
    if (!_bush) _picture->SetAlpha(std::min(1.0f, left));
    if (left <= 0.05f) Arrive();
}

void BeeAnimal::Arrive() {
    _isRunBee = false;
    _figure->SetActive(false);
    if (_bush) {
        _stayTimer = After(8.5f, 25.5f);
        _bush->Places[_bushPlace].Busy = true;
        _bush->UpdateBeeState();
    } else {
        _stayTimer = After(15.5f, 35.5f);
        _hive->UpdateBeeState();
    }
}

// Near the start and the end of its flight the bee is slower, smaller and lower.
void BeeAnimal::SpeedAndScaleCorrection(float left) {
    const float end = std::min(left, std::max(0.0f, _distance - left));  // to the nearer end of the flight
    const auto ramp = [&](float length, float low, float high) {
        const float reach = std::min(_distance * 0.5f, length);
        return reach <= 0 ? low : MathUtils::RemapWithLimit(end, 0, reach, low, std::max(low, reach * high / length));
    };
    _speed = ramp(1.5f, 0.3f, 1.5f);
    _figure->SetScale(ramp(1, 0.85f, 1.1f));
    _figure->SetPosition({0, ramp(1, 0, 1.1f), 0});
}
