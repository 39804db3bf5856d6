#pragma once

#include "game/map/StorableBehaviour.h"

class Object;
class ProduceAlert;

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

    Ref<ProduceAlert> _alert;
    Ref<Object> _indicator;  // made when it is needed
    bool _waitResponse = false;
};
