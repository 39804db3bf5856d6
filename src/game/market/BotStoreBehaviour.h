#pragma once

#include <optional>

#include "game/core/Callback.h"
#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"

// Gustav's shop. It requests new offers when they are due, and shows a bubble until the player has seen them.
class BotStoreBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    static BotStoreBehaviour* Here();

    std::int64_t SecondsLeft() const;  // until new offers are due
    // Buys an offer. `done` is called only on success. The goods fly from `place` on the screen.
    void BuySlot(std::int64_t slot, Vec3 place, Callback<> done);
    void RubyRefreshNyMarket();
    void ProduceAlertUpdate();

    void Activate() override;
    void Start() override;
    void OneSecondUpdate() override;

 private:
    void TimerRefreshNyMarket();
    void Refused(const OpError& error);

    std::optional<AttentionSign> _sign;
    std::int64_t _notBefore = 0, _pause = 0;  // after a failed request: time of the next attempt, and seconds to wait
};
