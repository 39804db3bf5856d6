#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"

// The guest house keeps the player's cups. It tells of each level of an achievement that he reaches, and waves while a reward
// waits there.
class GuestHouseBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    void Activate() override;
    void Start() override;
    void OneSecondUpdate() override;

 private:
    void OnAchievsUpdate();
    void OnExpeditionChangeState();

    std::optional<AttentionSign> _sign;
    std::vector<std::string> _new;  // ids that are yet to be told
};
