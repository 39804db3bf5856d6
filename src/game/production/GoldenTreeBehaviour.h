#pragma once

#include "game/map/DefaultBehaviour.h"

class ProduceAlert;

// The golden tree bears coins once a day.
class GoldenTreeBehaviour final : public DefaultBehaviour {
 public:
    using DefaultBehaviour::DefaultBehaviour;

    void Activate() override;
    void Start() override;
    void OneSecondUpdate() override;
    bool IsAvailableReward() const;

 private:
    void GetReward();

    Ref<ProduceAlert> _alert;
    bool _waitResponse = false;
};
