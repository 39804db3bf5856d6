#pragma once

#include <vector>

#include "game/map/BuildingBehaviour.h"
#include "game/production/ToolTargets.h"
#include "game/production/YardCells.h"

class ProduceAlert;
class YardAnimal;

// A yard with animals. Each of its slots is an animal, and the feed is the price of the product.
class YardBehaviour final : public BuildingBehaviour, public IYard, public ICanAxelerated {
 public:
    using Slot = std::shared_ptr<Net::AuthResponse::PlayerSlot>;
    using ProductData = Net::Static::ProductData;
    explicit YardBehaviour(::Building& building);

    YardCells Cells;
    const YardView* Look() const override { return _look; }
    const ProductData* Product() const;                                       // the same for all of its animals
    const std::vector<Ref<YardAnimal>>& Animals() const { return _animals; }  // also those that aren't bought yet

    void Activate() override;
    void Click(const ProductData* product = nullptr) override;

    bool IsCanHarvest() const override;
    bool AnyHungry() const override;
    void CollectSlot() override;
    void CollectSlot(const Slot& slot);
    void RunProduce(const ProductData& product) override;
    void RunProduce(const ProductData& product, const Slot& slot);
    void BuySlot() override;
    std::int64_t CountPlaces() const override;
    void TryBuySlotNear(Vec2 world) override;

    void Axelerate() override;  // for the animal that was fed first
    bool TryInitProcessPanel() override;

    void Start() override;
    void OneSecondUpdate() override;
    void UpdateAnimalsZPos();  // animals that stand lower on the screen are drawn in front

 private:
    void ReInitSlots();
    void UpdateProduceAlerts();
    YardAnimal* AnimalOf(const Slot& slot) const;
    void ReState(const Slot& slot);
    void ShowProcess();

    const YardView* _look = nullptr;  // owned by the building's view, which lives as long
    std::vector<Ref<YardAnimal>> _animals;
    Ref<ProduceAlert> _alert;
    Vec2 _lastPos;  // where the last animal was put down
};
