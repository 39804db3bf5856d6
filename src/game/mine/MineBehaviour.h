#pragma once

#include "game/map/BuildingBehaviour.h"
#include "rules/Mine.h"

// The mine on the map. A tap opens its window, which calls the methods below. They call `ended` once, with true on success.
class MineBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    // Begins a dig. Offers to buy the tool if the player has none.
    void AddTry(const MineUtils::Tool& tool, Callback<bool> ended);
    void AddAdvTry(Callback<bool> ended);  // more strikes, after an advert
    void OpenCell(std::int64_t cell, Callback<bool> ended);
    void Complete(Callback<bool> ended);

    void Activate() override;
    void Click(const Net::Static::ProductData* product = nullptr) override;
};
