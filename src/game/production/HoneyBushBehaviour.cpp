#include "game/production/HoneyBushBehaviour.h"

#include "base/EnumerableEx.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/events/ProductionEvents.h"
#include "game/map/ActionPanel.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingView.h"
#include "game/map/RegionGate.h"
#include "game/map/Windows.h"
#include "game/production/PanelSlotProcess.h"
#include "game/production/PlantRemoval.h"
#include "game/production/YardView.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "rules/Slots.h"

class HoneyBushView final : public ViewAddon {
 public:
    Ref<Object> Point1, Point2, Point3;  // where bees land
    void Read(const AddonParts& parts) override {
        Point1 = parts.Find("Point1"), Point2 = parts.Find("Point2"), Point3 = parts.Find("Point3");
    }
};

template Component& AddNamed<HoneyBushView>(Object&);

HoneyBushBehaviour::HoneyBushBehaviour(::Building& building) : BuildingBehaviour(building) {
    if (const auto* look = View().Get<HoneyBushView>())
        for (const Ref<Object>& point : {look->Point1, look->Point2, look->Point3})
            if (point) Places.push_back({point});
}

bool HoneyBushBehaviour::IsDry() const {
    const auto slot = Building.FirstSlot();
    return slot && slot->Count >= SlotUtils::GetNectarLimit(MyFarm().config);
}
bool HoneyBushBehaviour::IsBearing() const { return Building.FirstSlot() && !IsDry(); }

// ---- bees

std::optional<std::size_t> HoneyBushBehaviour::GetFreePlace() const {
    std::vector<std::size_t> free;
    for (std::size_t i = 0; i < Places.size(); ++i)
        if (Places[i].IsFree()) free.push_back(i);
    if (free.empty()) return {};
    return EnumerableEx::PickRandom(free);
}

void HoneyBushBehaviour::UpdateBeeState() {
    std::string taken;
    for (std::size_t i = 0; i < Places.size(); ++i)
        if (Places[i].Busy) taken += (taken.empty() ? "bee_" : ".") + std::to_string(i + 1);
    View().SetSkeletonSkin(taken.empty() ? "empty" : taken);
}

void HoneyBushBehaviour::OneSecondUpdate() {
    const bool dry = IsDry();
    if (std::exchange(_lastStatusDry, dry) == dry) return;
    if (!dry) return UpdateBeeState();
    EventManager::TriggerEvent(E_HoneybushIsDry{Building.Id()});
    View().SetSkeletonSkin("dead");
    EventManager::TriggerEvent(E_ProduceComplete{Building, ProjectUtils::GetProductDataById(SlotUtils::kNectar)});
}

// ---- taps

void HoneyBushBehaviour::Activate() {
    UIUtils::PlayOneShot("tree_bush");
    View().SetSkeletonPlayAnimation("touch", false);
    Windows::CloseAll();
    if (!RegionGate{.Region = View().RegionId}.Passes(View())) return;
    Select();
    ActionPanel::Show(Building);
    if (auto* panel = PanelSystem::Get<PanelSlotProcess>()) panel->Activate(Building.FirstSlot(), Building);
    StayInView(Zoom::Near);
}

void HoneyBushBehaviour::Remove() {
    if (IsDry()) RemovePlant(Building);
}
