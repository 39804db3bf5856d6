#include "game/production/PlantBehaviour.h"

#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "game/production/SlotUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Slots.h"

// Shows whether the plant is fertilized.
class FertilizedView : public ViewAddon {
 public:
    void SetFertilized(bool fertilized) { _looks.Show(fertilized); }
    void Read(const AddonParts& parts) override { _looks.Read(parts); }
    void AfterInit() override { SetFertilized(false); }

 private:
    TwoLooks _looks;
};
class FruitTreeView final : public FertilizedView {};
class FieldView final : public FertilizedView {};

template Component& AddNamed<FruitTreeView>(Object&);
template Component& AddNamed<FieldView>(Object&);

bool PlantBehaviour::IsCanHarvest() const {
    const Slot slot = Building.FirstSlot();
    return slot && SlotUtils::IsComplete(*slot);
}

// ---- what it looks like

void PlantBehaviour::OneSecondUpdate() {
    const Slot slot = Building.FirstSlot();
    if (!slot) return;
    ShowGrowth(*slot);
    ShowFertilized(slot->Fertilized && !_harvesting);
}

void PlantBehaviour::ShowLook(std::string_view skin) {
    if (_look == skin) return;
    _look = skin;
    View().SetSkeletonSkin(skin);
}

void PlantBehaviour::ShowFertilized(bool fertilized) {
    if (std::exchange(_fertilized, fertilized) == fertilized) return;
    if (auto* look = View().Get<FertilizedView>()) look->SetFertilized(fertilized);
}

// ---- the harvest

Consums PlantBehaviour::GetHarvest() const {
    const Slot slot = Building.FirstSlot();
    const auto* product = slot ? ProjectUtils::GetProductDataById(slot->Pid) : nullptr;
    return product ? SlotUtils::GetHarvest(*product) : Consums();
}

void PlantBehaviour::Reap(std::function<void(bool reaped)> answered) {
    const auto ended = [this, answered = std::move(answered)](const Outcome* outcome) {
        _harvesting = false;
        answered(outcome != nullptr);
    };
    _harvesting = SlotUtils::Collect(Building.FirstSlot(), Building, Alive(this, ended)) != nullptr;
}

// ---- fertilizer

bool PlantBehaviour::IsCanFertilized() const {
    const Slot slot = Building.FirstSlot();
    return slot && !slot->NetworkWait && !SlotUtils::MayFertilize(MyFarm(), *slot, *Building.DynamicData);
}

void PlantBehaviour::Fertilize(bool multiMove) {
    if (!IsCanFertilized()) return;
    const auto fertilizer = SlotUtils::GetFertilizer(MyFarm().config, *Building.DynamicData);
    if (multiMove && !ProjectUtils::IsEnough(fertilizer, 1)) return Game::Here()->SetGMNormal();
    const auto ended = [this](const Outcome* outcome) {
        OneSecondUpdate();
        if (outcome) Fertilized();
    };
    SlotUtils::Fertilize(Building.FirstSlot(), Building, Alive(this, ended), Alive(this, [this] { ShowFertilized(true); }));
}

// ---- finishing for rubies

void PlantBehaviour::Axelerate() {
    const Slot slot = Building.FirstSlot();
    if (!slot || SlotUtils::IsEmpty(*slot) || !SlotUtils::InProgress(*slot)) return;
    const auto ended = [this](bool finished) {
        OneSecondUpdate();
        if (finished && IsSelected()) Windows::ClosePanels();
    };
    SlotUtils::Accelerate(slot, Building, Alive(this, ended));
}
