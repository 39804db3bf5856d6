#include "game/production/YardAnimal.h"

#include "base/EnumerableEx.h"
#include "engine/Time.h"
#include "engine/draw/Animator.h"
#include "engine/draw/Collider.h"
#include "game/core/Session.h"
#include "game/map/BuildingView.h"
#include "game/production/SlotUtils.h"
#include "game/production/YardBehaviour.h"
#include "game/production/YardView.h"
#include "records/Slots.h"

namespace {

// True in `percent` of 100 cases.
bool Chance(int percent) { return EnumerableEx::SharedDice().Below(0, 100) < percent; }
float Between(float low, float high) { return low + float(EnumerableEx::SharedDice().Share()) * (high - low); }

}  // namespace

void YardAnimal::Init(YardBehaviour& yard, const Slot& slot) {
    _yard = yard;
    _slot = slot;
    _nest = Host().Find("nest");
    constexpr float kMiddle = 0.8f, kReach = 0.7f;  // covers the animal and the sign above it, but not what grows behind it
    _collider = Host().Add<CircleCollider>();
    _collider->Layer = TouchLayer::Building;
    _collider->Set({0, kMiddle}, kReach);
    _stateTimer.Add<&YardAnimal::OnStateTimer>(this);
    _stateTimer.Start();

    _currentPosInYard = yard.Cells.GetFreeCellID();
    YardCells::YardCell& cell = *yard.Cells.At(_currentPosInYard);
    cell.Available = false;
    cell.Busy = true;
    Host().SetPosition(Vec3(cell.LocalPosition));
    _behaviourTick = Between(0.5f, 2);
    _rightDirection = Chance(50);
    if (_nest) _nest->SetActive(false);
    Host().SetActive(true);
    PlayHungry();
    ReState();
    OnStateTimer();
    yard.UpdateAnimalsZPos();
}

// ---- the state of its slot

void YardAnimal::ReState() {
    if (!_slot || _moved) return;  // a walking animal has to arrive first
    Face();
    Show(SlotUtils::IsEmpty(*_slot)      ? AnimalState::NEEDFEED
         : SlotUtils::IsComplete(*_slot) ? AnimalState::HARVEST
                                         : AnimalState::PRODUCE);
}

void YardAnimal::Show(AnimalState state) {
    if (std::exchange(_state, state) == state) return;
    if (_nest) _nest->SetActive(state == AnimalState::HARVEST);
    if (state == AnimalState::PRODUCE) return PlayProduce();
    if (state == AnimalState::NEEDFEED) return PlayHungry();
    PlayAnimation(Chance(10) ? "ready_proud" : "ready");
}

void YardAnimal::PlayAnimation(std::string_view movement) {
    auto* figure = Get<Animator>();
    if (figure && figure->State() != movement) figure->Play(movement);
}

// On a friend's farm the player can't feed it, so it doesn't look hungry.
void YardAnimal::PlayHungry() { PlayAnimation(Session::OnFriendFarm() ? "rest" : "hungry"); }
void YardAnimal::PlayProduce() { PlayAnimation(_yard->Look()->Rests && !Chance(25) ? "rest" : "eat"); }

// The figure is drawn facing left.
void YardAnimal::Face() { Host().SetScale({_rightDirection ? -1.0f : 1.0f, 1}); }

// While the animal produces, no tool works on it, so it can't be touched.
void YardAnimal::OnStateTimer() {
    if (!_moved) _collider->SetEnabled(!SlotUtils::InProgress(*_slot));
}

// ---- eating and walking

void YardAnimal::Update() {
    if (!_slot || !_yard) return;
    if (_moved) Walk();
    _behaviourTimer += Time::Delta();
    if (_behaviourTimer >= _behaviourTick) TickBehavior();
    _stateTimer.Tick();
}

void YardAnimal::TickBehavior() {
    _behaviourTick = Between(1.5f, 3);
    _behaviourTimer = 0;
    if (_moved) return;
    if (_state == AnimalState::NEEDFEED) return PlayHungry();
    if (_state == AnimalState::HARVEST) return PlayAnimation(Chance(25) ? "ready_proud" : "ready");
    const auto near = Chance(21) ? _yard->Cells.GetFreeCellIDNearThis(_currentPosInYard) : std::nullopt;
    near ? GoTo(*near) : PlayProduce();
}

void YardAnimal::GoTo(Cell cell) {
    _gotoPosInYard = cell;
    _yard->Cells.At(cell)->Busy = true;
    _yard->Cells.At(_currentPosInYard)->Busy = false;
    _moveTo = _yard->Cells.At(cell)->LocalPosition;
    const Vec2 way = _moveTo - Host().Position().xy();
    _moveDistance = way.Length();
    const bool up = way.y > 0;
    _rightDirection = way.x > 0;
    PlayAnimation(up ? "walk_up" : "walk_down");
    // "walk_up" is drawn to the right, "walk_down" to the left.
    Host().SetScale({_rightDirection == up ? 1.0f : -1.0f, 1});
    _moved = true;
}

// Every walk takes a second.
void YardAnimal::Walk() {
    const Vec2 left = _moveTo - Host().Position().xy();
    const float step = _moveDistance * Time::Delta();
    const bool arrives = left.Length() <= std::max(step, 0.01f);
    const Vec2 at = arrives ? _moveTo : Host().Position().xy() + left * (step / left.Length());
    Host().SetPosition({at, Host().Position().z});
    if (arrives) {
        _moved = false;
        _currentPosInYard = _gotoPosInYard;
        PlayProduce();
        ReState();
    }
    _yard->UpdateAnimalsZPos();
}

// ---- tools and touches

Building& YardAnimal::Yard() const { return _yard->Building; }
bool YardAnimal::IsHungry() const { return _yard && _slot && !_slot->NetworkWait && SlotUtils::IsEmpty(*_slot); }
bool YardAnimal::IsCanCollect() const { return _yard && _slot && !_slot->NetworkWait && SlotUtils::IsComplete(*_slot); }
void YardAnimal::Collect() {
    if (_yard && _slot) _yard->CollectSlot(_slot);
}
void YardAnimal::RunProduce() {
    const auto* product = _yard && _slot ? _yard->Product() : nullptr;
    if (product) _yard->RunProduce(*product, _slot);
}

void YardAnimal::PointerDown() {
    if (_yard) _yard->View().PointerDown();
}
void YardAnimal::PointerDrag() {
    if (_yard) _yard->View().PointerDrag();
}
void YardAnimal::PointerUp() {
    if (_yard) _yard->View().PointerUp();
}
void YardAnimal::PointerExit() {
    if (_yard) _yard->View().PointerExit();
}
