#pragma once

#include <vector>

#include "game/map/BuildingBehaviour.h"

class BeeAnimal;
class ProduceAlert;

// A hive fills with the nectar that the farm's bees collect. Once there is enough for honey, its own bees stay at home until
// the player takes it.
class HiveBehaviour final : public BuildingBehaviour, public ICanAxelerated {
 public:
    using ProductData = Net::Static::ProductData;
    using Slot = std::shared_ptr<Net::AuthResponse::PlayerSlot>;
    using BuildingBehaviour::BuildingBehaviour;

    bool IsCanHarvest() const { return Honey() != nullptr; }
    Vec2 Entrance() const;  // where bees fly in and out, on the map
    void UpdateBeeState();  // the picture shows a bee while at least one is at home

    void Activate() override;
    void Click(const ProductData* product = nullptr) override;
    void Collect();
    void Axelerate() override;

    void Start() override;
    void OneSecondUpdate() override;
    void Destroy() override;

 private:
    Slot Honey() const;  // the first that can be taken; null when there is none
    void MakeBees();
    void UpdateProduceAlerts();

    std::vector<Ref<BeeAnimal>> _bees;
    Ref<ProduceAlert> _alert;
    int _stage = 0;  // how full it looks, from 1 to 3
};
