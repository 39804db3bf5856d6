#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"

// The guest house with the player's achievements. It announces each new level of an achievement, and shows a bubble while there
// is a reward to take.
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
    std::vector<std::string> _new;  // ids of the achievements that are still to be announced
};
