#pragma once

#include "game/production/PlantBehaviour.h"

// A field: sown, grown in three steps that can be seen, and reaped. Taps go on to the next empty field; tools pass over many.
class FieldBehaviour final : public PlantBehaviour, public ICanSowed, public ICanHarvested {
 public:
    using PlantBehaviour::PlantBehaviour;

    void Activate() override { Activate(false); }
    void Activate(bool nextField);  // after another one was sown: its seeds stay at hand
    void Click(const ProductData* product = nullptr) override;

    bool IsCanPlant() const;
    void RunProduce(const ProductData& product);
    void Sow(const ProductData& product) override { RunProduce(product); }
    bool IsCanSowed() const override { return IsCanPlant(); }
    void Harvest() override;
    bool IsCanHarvested() const override { return IsCanHarvest(); }

 private:
    void PanelOpen(const ProductData* product, bool needAnim);
    void SelectNextField();
    void SelectInBlock();  // with a frame that other fields do not hide
    void ShowGrowth(const Net::AuthResponse::PlayerSlot& slot) override;
    void Fertilized() override;

    bool _ripe = false;   // and everybody knows
    bool _seeds = false;  // lie in the earth until the server has agreed
};
