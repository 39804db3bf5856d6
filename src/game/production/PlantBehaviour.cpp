#include "game/production/PlantBehaviour.h"

#include "game/core/FlyingGoods.h"
#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TaskUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "game/production/Report.h"
#include "game/production/SlotUtils.h"
#include "game/ui/UIUtils.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"

using ProjectUtils::Consums;

bool PlantBehaviour::IsCanHarvest() const {
    const Slot slot = Building.FirstSlot();
    return slot && SlotUtils::IsComplete(*slot);
}

std::int64_t PlantBehaviour::HarvestTime() const {
    const Slot slot = Building.FirstSlot();
    return slot ? SlotUtils::GetTimeLeft(*slot) : 0;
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
    const Slot slot = Building.FirstSlot();
    const auto* product = ProjectUtils::GetProductDataById(slot->Pid);
    const std::int64_t bonus = SlotUtils::GetFertilizedBonus(MyFarm(), *slot, *Building.DynamicData);
    const auto pack = ProjectUtils::AddWaitableIncomingConsumPack(GetHarvest());
    const Vec3 center = SlotUtils::GetCenter(Building);
    const Callback<bool> done = Alive(this, [this, answered = std::move(answered)](bool reaped) {
        _harvesting = false;
        answered(reaped);
    });
    _harvesting = true;
    SlotUtils::Collect(
        slot, Building, center,
        // The goods are the player's also when he has left for another farm meanwhile.
        [done, product, bonus, pack, center, kind = Building.Type(), group = Statistics()] {
            ProjectUtils::RemoveWaitableConsumPack(pack);
            if (product) {
                const Consums gained = AnimateReward(*product, center);
                TaskUtils::AddConsum(gained, center);
                if (bonus > 0) AnimateReward(Consums{{product->Id, bonus}}, center);
                for (int reports = bonus > 0 ? 2 : 1; reports > 0; --reports)
                    Report(ActionType::get, group, ActionName::produce, kind, gained, product->Id);
            }
            done(true);
        },
        [done, pack] {
            ProjectUtils::RemoveWaitableConsumPack(pack);
            done(false);
        });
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
    if (!ProjectUtils::RemoveConsum(price)) {
        if (multiMove) {
            Global::Instance()->Game->SetGMNormal();
            return;
        }
        const auto bought = [this](const Consums& missing) {
            ReportBought(Statistics(), Building.Type(), missing);
            Fertilize(false);
        };
        return UIUtils::UseDialogBuyItem({price}, Alive(this, bought));
    }
    const auto show = [this](bool fertilized) {
        Building.FirstSlot()->Fertilized = fertilized;
        ShowFertilized(fertilized);
    };
    const Callback<> answered = Alive(this, [this] { Fertilized(); });
    const Vec3 center = SlotUtils::GetCenter(Building);
    show(true);
    SlotUtils::Fertilize(
        slot, Building, center,
        [answered, price, center, kind = Building.Type(), group = Statistics(), pid = slot->Pid] {
            TaskUtils::RemoveConsum({price}, center);
            Report(ActionType::spent, group, ActionName::produce_double_harvest, kind, {price}, pid);
            answered();
        },
        [answered, price, slot, update = Callback<>(Alive(this, [this] { OneSecondUpdate(); }))] {
            ProjectUtils::AddConsum(price);
            slot->Fertilized = false;
            update();
            answered();
        });
}

// ---- for rubies

void PlantBehaviour::Axelerate() {
    const Slot slot = Building.FirstSlot();
    if (!slot || SlotUtils::IsEmpty(*slot) || !SlotUtils::InProgress(*slot)) return;
    const auto ended = [this, price = SlotUtils::GetSkipPrice(Building, *slot), pid = slot->Pid](bool finished) {
        OneSecondUpdate();
        if (!finished) return;
        Windows::ClosePanels();
        Report(ActionType::spent, Statistics(), ActionName::speed_up, Building.Type(), {price}, pid);
    };
    SlotUtils::Accelerate(slot, Building, Alive(this, ended));
}
