#pragma once

#include "game/production/PlantBehaviour.h"

// A fruit tree: it blossoms, bears fruit, and starts again after the player has picked it with a tap. After the last harvest it
// is dry and can only be cleared away.
class FruitTreeBehaviour final : public PlantBehaviour, public ICanRemoved {
 public:
    using PlantBehaviour::PlantBehaviour;

    void Start() override;
    void Activate() override;
    void Click(const ProductData* product = nullptr) override;
    void Harvest();
    void Remove() override;

    std::int64_t slotCount() const;  // harvests so far
    bool IsDry() const;

 private:
    void HarvestEnd();
    void OpenProcess();
    void ShowGrowth(const Net::AuthResponse::PlayerSlot& slot) override;

    bool _ripe = false;  // E_ProduceComplete has been sent
};
