#pragma once

#include "engine/Component.h"
#include "engine/Names.h"
#include "game/core/Callback.h"

// A cell of the mine's field: a stone, and what lies under it. During a dig, an open cell next to a bomb shows gunpowder.
class MineCell final : public Component {
 public:
    void Init(std::int64_t id, Callback<> click);
    std::int64_t Id() const { return _id; }

    void Refresh();  // redraws the cell from the field's record
    // Lets the stone burst. A reward that the player has found shrinks away, because it is in their list now. A missed one stays.
    void Open(float delay = 0);
    void Shake();
    void Wait(bool waits);          // shows a waiting sign if the server needs a while to answer
    void Reset(bool anotherStone);  // stops all animations

 private:
    void Burst();
    void Leave();

    std::int64_t _id = -1;
    Object *_powder = nullptr, *_reward = nullptr, *_waitingSign = nullptr;
    Figure* _stone = nullptr;
    bool _bursting = false, _leaving = false;
};
