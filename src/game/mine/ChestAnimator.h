#pragma once

#include <string_view>

#include "engine/Component.h"
#include "game/core/Callback.h"

class BuildingView;

// Plays the animations of a chest's lid.
class ChestAnimator final : public Component {
 public:
    static ChestAnimator* Of(const BuildingView& view);  // null for a chest without one

    void SetStateStand() { PlayAnimation("stand"); }
    void SetStateOpened() { PlayAnimation("stand_opened"); }
    void PlayOpen(Callback<> afterPlay = {}) { PlayAnimation("open", std::move(afterPlay)); }
    void PlayWait() { PlayAnimation("wait"); }
    void PlayOver() { PlayAnimation("over"); }

    // Replaces the running animation, whose `afterPlay` is then never called.
    void PlayAnimation(std::string_view anim, Callback<> afterPlay = {}, float normalTime = 0);

 private:
    void Watch();
    Callback<> _actionAnimationOver;
};

// The effects of opening a chest. The first two return how many seconds to wait until the next step.
float ChestKey(const BuildingView& view);    // a golden key turns in its lock
float ChestShake(const BuildingView& view);  // the chest shakes, also for a while after the returned time
void ChestBurst(const BuildingView& view);   // the lid is open: light, sparks and stars
