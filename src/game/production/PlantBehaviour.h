#pragma once

#include <functional>

#include "game/map/BuildingBehaviour.h"
#include "records/Consum.h"

// Something that grows in one place: a crop on a field, or fruit on a tree. It can be fertilized once for a larger harvest, and
// finished for rubies.
class PlantBehaviour : public BuildingBehaviour, public ICanFertilized, public ICanAxelerated {
 public:
    using Slot = std::shared_ptr<Net::AuthResponse::PlayerSlot>;
    using ProductData = Net::Static::ProductData;
    using BuildingBehaviour::BuildingBehaviour;

    bool IsCanHarvest() const;

    // `multiMove`: a tool is dragged over several plants. Then nothing is offered for sale: without fertilizer the drag ends.
    void Fertilize(bool multiMove) override;
    bool IsCanFertilized() const override;
    void Axelerate() override;

    void Start() override { OneSecondUpdate(); }
    void OneSecondUpdate() override;

 protected:
    virtual void ShowGrowth(const Net::AuthResponse::PlayerSlot& slot) = 0;
    virtual void Fertilized() {}  // the server has accepted it

    void ShowLook(std::string_view skin);
    Consums GetHarvest() const;  // the goods for which the storage must have room
    // Asks the server for the harvest, which then flies to the storage. Until the answer nothing else can be done here.
    void Reap(std::function<void(bool reaped)> answered);

    bool _harvesting = false;

 private:
    void ShowFertilized(bool fertilized);

    std::string _look;
    bool _fertilized = false;  // whether the view shows it as fertilized
};
