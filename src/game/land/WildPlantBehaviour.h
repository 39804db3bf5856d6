#pragma once

#include "game/map/BuildingBehaviour.h"

class InfoRemoveItem;
struct E_ChangeMainConsum;

// A stone, tree, bush or old fence that a tool clears away. When the player gets that tool, a bubble above the object shows it,
// once.
class WildPlantBehaviour final : public BuildingBehaviour, public ICanRemoved {
 public:
    using BuildingBehaviour::BuildingBehaviour;
    bool AvailableForUse() const;  // whether it stands on the player's land
    void Start() override;
    void Activate() override;
    void ActivateOnLandForSale() override { Activate(); }
    void Remove() override;

 private:
    bool HasToolBubble() const;  // old fences have none
    void OnConsumUpdate(const E_ChangeMainConsum& change);
    void OnDisableInfoRemoveItem();
    void RemoveItemTryShow();

    Ref<InfoRemoveItem> _remove_item;  // made when it is first shown
    bool _isRemoveItemAlreadyShown = false;
};
