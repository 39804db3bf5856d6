#pragma once

#include <functional>

#include "game/map/BuildingBehaviour.h"
#include "records/Consum.h"

// What grows in one place: the crop of a field, the fruit of a tree. It can be fertilized once for more of it, and finished for
// rubies.
class PlantBehaviour : public BuildingBehaviour, public ICanFertilized, public ICanAxelerated {
 public:
    using Slot = std::shared_ptr<Net::AuthResponse::PlayerSlot>;
    using ProductData = Net::Static::ProductData;
    using BuildingBehaviour::BuildingBehaviour;

    bool IsCanHarvest() const;

    // While a tool passes over several (`multiMove`) nothing is offered for sale: without fertilizer the stroke ends.
    void Fertilize(bool multiMove) override;
    bool IsCanFertilized() const override;
    void Axelerate() override;

    void Start() override { OneSecondUpdate(); }
    void OneSecondUpdate() override;

 protected:
    virtual void ShowGrowth(const Net::AuthResponse::PlayerSlot& slot) = 0;
    virtual void Fertilized() {}  // the server has agreed

    void ShowLook(std::string_view skin);
    Consums GetHarvest() const;  // what the storage must have room for
    // Asks for the harvest and lets it fly. Until the answer nothing else can be done here.
    void Reap(std::function<void(bool reaped)> answered);

    bool _harvesting = false;

 private:
    void ShowFertilized(bool fertilized);

    std::string _look;
    bool _fertilized = false;  // so it looks
};
