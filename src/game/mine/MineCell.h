#pragma once

#include "engine/Component.h"
#include "engine/Names.h"
#include "game/core/Callback.h"

// A cell of the mine's field: a stone, and what lies under it. Gunpowder stays in it while a bomb next to it may still go off.
class MineCell final : public Component {
 public:
    void Init(std::int64_t id, Callback<> click);
    std::int64_t Id() const { return _id; }

    void Refresh();              // as the field is now
    void Open(float delay = 0);  // the stone bursts. What the player has found goes to his list; what he has missed stays.
    void Shake();
    void Wait(bool waits);          // for the server; only to be seen when that takes a while
    void Reset(bool anotherStone);  // ends whatever moves

 private:
    void Burst();
    void Leave();

    std::int64_t _id = -1;
    Object *_powder = nullptr, *_reward = nullptr, *_waits = nullptr;
    Figure* _stone = nullptr;
    bool _bursting = false, _leaving = false;
};
