#pragma once

#include "game/map/BuildingBehaviour.h"
#include "rules/Mine.h"

// The mine on the map. A tap opens its window, which digs through here; each call hears once whether it happened.
class MineBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    void AddTry(const MineUtils::Tool& tool, Callback<bool> ended);  // begins a dig; sells the tool to who has none
    void AddAdvTry(Callback<bool> ended);                            // after the advert
    void OpenCell(std::int64_t cell, Callback<bool> ended);
    void Complete(Callback<bool> ended);

    void Activate() override;
    void Click(const Net::Static::ProductData* product = nullptr) override;
};
