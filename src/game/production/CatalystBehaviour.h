#pragma once

#include <optional>

#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"

// The catalyst makes one product at a time quicker for a while. Its sign shows while an offer waits for a choice.
class CatalystBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    void Activate() override;
    void Start() override;

 private:
    void UpdateAlert();
    std::optional<AttentionSign> _sign;
};

void OpenCatalyst(Building& catalyst);
