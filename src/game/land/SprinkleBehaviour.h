#pragma once

#include "game/map/StorableBehaviour.h"

// The sprinkler shows what it waters while its panel is open.
class SprinkleBehaviour final : public StorableBehaviour {
 public:
    using StorableBehaviour::StorableBehaviour;
    void Activate() override;

 private:
    void AreaSetVisible(bool visible);
};
