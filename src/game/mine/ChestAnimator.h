#pragma once

#include <string_view>

#include "engine/Component.h"
#include "game/core/Callback.h"

class BuildingView;

// The lid of a chest.
class ChestAnimator final : public Component {
 public:
    static ChestAnimator* Of(const BuildingView& view);  // null for a chest without one

    void SetStateStand() { PlayAnimation("stand"); }
    void SetStateOpened() { PlayAnimation("stand_opened"); }
    void PlayOpen(Callback<> afterPlay = {}) { PlayAnimation("open", std::move(afterPlay)); }
    void PlayWait(Callback<> afterPlay = {}) { PlayAnimation("wait", std::move(afterPlay)); }
    void PlayOver(Callback<> afterPlay = {}) { PlayAnimation("over", std::move(afterPlay)); }

    // It takes the place of another movement, whose end then never comes.
    void PlayAnimation(std::string_view anim, Callback<> afterPlay = {}, float normalTime = 0);

 private:
    void Watch();
    Callback<> _actionAnimationOver;
};

// How a chest opens, all within a second. The first two tell after how many seconds it goes on.
float ChestKey(const BuildingView& view);    // a golden key turns in its lock
float ChestShake(const BuildingView& view);  // something in it wants out; it goes on shaking for a while
void ChestBurst(const BuildingView& view);   // the lid has sprung: light, sparks and stars
