#pragma once

#include "game/map/BuildingBehaviour.h"
#include "rules/Inventory.h"

class ProduceAlert;
struct E_ChangeStorageLevel;
struct E_ChangeTotalConsum;

// The barn or the silo. A tap shows its contents, and a bubble shows when the player can pay for more room.
class StorageBehaviour : public BuildingBehaviour {
 public:
    StorageBehaviour(::Building& building, StorageType storage) : BuildingBehaviour(building), _storage(storage) {}
    void SetAlertUpgradeAvailability();

    void Activate() override;
    void Click(const Net::Static::ProductData* product = nullptr) override { Activate(); }
    void Start() override;

 private:
    void OnChangeTotalConsum(const E_ChangeTotalConsum& change);
    void OnChangeStorageLevel(const E_ChangeStorageLevel& change);

    const StorageType _storage;
    Ref<ProduceAlert> _alert;
};

class BarnBehaviour final : public StorageBehaviour {
 public:
    explicit BarnBehaviour(::Building& building) : StorageBehaviour(building, StorageType::Barn) {}
};
class WarehouseBehaviour final : public StorageBehaviour {
 public:
    explicit WarehouseBehaviour(::Building& building) : StorageBehaviour(building, StorageType::Silo) {}
};
