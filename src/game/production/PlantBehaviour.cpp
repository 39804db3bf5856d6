#include "game/production/PlantBehaviour.h"

#include "game/core/FlyingGoods.h"
#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TaskUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "game/production/SlotUtils.h"
#include "game/services/Resources.h"
#include "game/ui/UIUtils.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"

using ProjectUtils::Consums;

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

// What the statistics tell of it; taken before an action changes the slot.
ResourceDetails PlantBehaviour::Reported() const { return {.Building = Building, .Slot = *Building.FirstSlot()}; }

// ---- the harvest

Consums PlantBehaviour::GetHarvest() const {
    const Slot slot = Building.FirstSlot();
    const auto* product = slot ? ProjectUtils::GetProductDataById(slot->Pid) : nullptr;
    return product ? SlotUtils::GetHarvest(*product) : Consums();
}

void PlantBehaviour::Reap(std::function<void(bool reaped)> answered) {
    const Slot slot = Building.FirstSlot();
    const Callback<bool> done = Alive(this, [this, answered = std::move(answered)](bool reaped) {
        _harvesting = false;
        answered(reaped);
    });
    const auto ended = [done, at = Reported(), group = Statistics()](const Outcome* outcome) {
        for (std::size_t report = 0; outcome && report <= outcome->Extra.size(); ++report)
            ReportGained(group, ActionName::produce, outcome->Gained, at);
        done(outcome != nullptr);
    };
    _harvesting = SlotUtils::Collect(slot, Building, ended) != nullptr;
}

// ---- fertilizer

bool PlantBehaviour::IsCanFertilized() const {
    const Slot slot = Building.FirstSlot();
    return slot && !slot->NetworkWait && !SlotUtils::MayFertilize(MyFarm(), *slot, *Building.DynamicData);
}

void PlantBehaviour::Fertilize(bool multiMove) {
    if (!IsCanFertilized()) return;
    const Slot slot = Building.FirstSlot();
    const ProjectUtils::Consum price{std::string(SlotUtils::GetFertilizer(MyFarm().config, *Building.DynamicData)), 1};
    if (!ProjectUtils::CheckIsCanBuy(price)) {
        if (multiMove) {
            Global::Instance()->Game->SetGMNormal();
            return;
        }
        const auto bought = [this](const Consums& missing) {
            ReportBought(Statistics(), missing, Reported());
            Fertilize(false);
        };
        return UIUtils::UseDialogBuyItem({price}, Alive(this, bought));
    }
    const Callback<> answered = Alive(this, [this] {
        OneSecondUpdate();
        Fertilized();
    });
    const auto ended = [answered, price, at = Reported(), group = Statistics()](const Outcome* outcome) {
        if (outcome) ReportSpent(group, ActionName::produce_double_harvest, {price}, at);
        answered();
    };
    if (SlotUtils::Fertilize(slot, Building, ended)) ShowFertilized(true);
}

// ---- for rubies

void PlantBehaviour::Axelerate() {
    const Slot slot = Building.FirstSlot();
    if (!slot || SlotUtils::IsEmpty(*slot) || !SlotUtils::InProgress(*slot)) return;
    const auto ended = [this, price = SlotUtils::GetSkipPrice(Building, *slot), at = Reported()](bool finished) {
        OneSecondUpdate();
        if (!finished) return;
        Windows::ClosePanels();
        ReportSpent(Statistics(), ActionName::speed_up, {price}, at);
    };
    SlotUtils::Accelerate(slot, Building, Alive(this, ended));
}
