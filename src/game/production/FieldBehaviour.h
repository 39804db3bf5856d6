#pragma once

#include "game/production/PlantBehaviour.h"

// A field: crops are sown, grow in three visible steps and are harvested. After a tap that sows, the next empty field is
// selected. Tools can be dragged over many fields.
class FieldBehaviour final : public PlantBehaviour, public ICanSowed, public ICanHarvested {
 public:
    using PlantBehaviour::PlantBehaviour;

    void Activate() override { Activate(false); }
    // `nextField`: selected automatically after another field was sown; the panel with the seeds stays open.
    void Activate(bool nextField);
    void Click(const ProductData* product = nullptr) override;

    bool IsCanPlant() const;
    void RunProduce(const ProductData& product);
    void Sow(const ProductData& product) override { RunProduce(product); }
    bool IsCanSowed() const override { return IsCanPlant(); }
    void Harvest() override;
    bool IsCanHarvested() const override { return IsCanHarvest(); }

 private:
    void ActivateAgain();  // after the answer to a tap; not if the player has turned to something else or moved the view away
    void PanelOpen(const ProductData* product, bool needAnim);
    void SelectNextField();
    void SelectInBlock();  // draws the frame above the neighbouring fields, which would hide it
    void ShowGrowth(const Net::AuthResponse::PlayerSlot& slot) override;
    void Fertilized() override;

    bool _ripe = false;   // E_ProduceComplete has been sent
    bool _seeds = false;  // shows fresh seeds until the server has answered
};
