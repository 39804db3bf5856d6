#pragma once

#include <optional>

#include "game/map/AttentionSign.h"
#include "game/map/StorableBehaviour.h"

// The golden tree bears coins once a day.
class GoldenTreeBehaviour final : public StorableBehaviour {
 public:
    using StorableBehaviour::StorableBehaviour;

    void Activate() override;
    void Start() override;
    void OneSecondUpdate() override;
    bool IsAvailableReward() const;

 private:
    void GetReward();

    std::optional<AttentionSign> _sign;
};
