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

// The chest bursts open, with light, sparks and stars.
void ChestBurst(const BuildingView& view);
