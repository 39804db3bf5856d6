#pragma once

#include <optional>

#include "game/core/Callback.h"
#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"

struct Acting;

// Gustav's shop. It asks for new offers when their time has come; its bubble tells of them until the shop was visited.
class BotStoreBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    static BotStoreBehaviour* Here();

    std::int64_t SecondsLeft() const;  // until the next offers
    // Each ends with the request's answer; `done` hears only of success. Goods fly from that place of the screen.
    void BuySlot(std::int64_t slot, Vec3 place, Callback<> done);
    void RubyRefreshNyMarket();
    void ProduceAlertUpdate();

    void Activate() override;
    void Start() override;
    void OneSecondUpdate() override;

 private:
    void TimerRefreshNyMarket();
    void Refused();

    std::optional<AttentionSign> _sign;
    std::shared_ptr<const Acting> _renewal;
    std::int64_t _notBefore = 0, _pause = 0;  // after a renewal that failed
};
