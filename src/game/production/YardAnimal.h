#pragma once

#include "engine/Names.h"
#include "engine/Object.h"
#include "engine/draw/MapPointer.h"
#include "game/core/TickTimer.h"
#include "game/map/Cell.h"
#include "game/production/ToolTargets.h"
#include "records/Buildings.h"
#include "records/Slots.h"

class YardBehaviour;

// One animal of a yard; it shows the state of one slot. It is hungry while the slot is empty, then it eats and walks about,
// then it waits until its product is collected. Touches are passed on to the yard.
class YardAnimal final : public Component, public IMapPointer, public IYardAnimal {
 public:
    using Slot = std::shared_ptr<Net::AuthResponse::PlayerSlot>;
    enum class AnimalState { NEEDFEED, PRODUCE, HARVEST };

    void Init(YardBehaviour& yard, const Slot& slot);
    bool Inited() const { return _slot != nullptr; }
    std::int64_t SlotID() const { return _slot ? _slot->Id : 0; }
    AnimalState State() const { return _state; }
    bool IsMoved() const { return _moved; }
    void ReState();  // updates its state from the slot

    Building& Yard() const override;
    bool IsHungry() const override;
    bool IsCanCollect() const override;
    void Collect() override;
    void RunProduce() override;

    void Update() override;
    void PointerDown() override;
    void PointerDrag() override;
    void PointerUp() override;
    void PointerExit() override;

 private:
    void Show(AnimalState state);
    void PlayAnimation(std::string_view movement);
    void PlayHungry();
    void PlayProduce();
    void Face();
    void TickBehavior();
    void GoTo(Cell cell);
    void Walk();
    void OnStateTimer();

    Ref<YardBehaviour> _yard;
    Slot _slot;
    Ref<Object> _nest;
    Ref<CircleCollider> _collider;
    AnimalState _state = AnimalState::NEEDFEED;
    TickTimer _stateTimer{250};
    float _behaviourTimer = 0, _behaviourTick = 0;
    bool _rightDirection = false, _moved = false;
    Cell _currentPosInYard, _gotoPosInYard;
    Vec2 _moveTo;
    float _moveDistance = 0;
};
