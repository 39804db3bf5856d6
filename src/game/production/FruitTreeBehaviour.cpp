#include "game/production/FruitTreeBehaviour.h"

#include "engine/draw/Camera.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Vibration.h"
#include "game/core/events/ProductionEvents.h"
#include "game/map/ActionPanel.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/GameUI.h"
#include "game/map/GoToRules.h"
#include "game/map/Windows.h"
#include "game/production/HarvestBurst.h"
#include "game/production/PanelSlotProcess.h"
#include "game/production/PlantRemoval.h"
#include "game/production/SlotUtils.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/UIUtils.h"
#include "records/Slots.h"
#include "records/static/Farm.h"

std::int64_t FruitTreeBehaviour::slotCount() const {
    const Slot slot = Building.FirstSlot();
    return slot ? slot->Count : 0;
}
bool FruitTreeBehaviour::IsDry() const {
    const Slot slot = Building.FirstSlot();
    return slot && SlotUtils::IsDry(*slot);
}

// Trees on land that is for sale begin to grow when the land is bought, so they start with flowers, not fruit.
void FruitTreeBehaviour::Start() {
    ShowLook("flowers");
    PlantBehaviour::Start();
}

void FruitTreeBehaviour::ShowGrowth(const Net::AuthResponse::PlayerSlot& slot) {
    if (_harvesting) return;
    const bool grows = SlotUtils::InProgressNotDry(slot, MyFarm().config), ripe = grows && SlotUtils::GetTimeLeft(slot) <= 0;
    ShowLook(!grows ? "dry" : ripe ? "fruits" : "flowers");
    if (std::exchange(_ripe, ripe) != ripe && ripe)
        EventManager::TriggerEvent(E_ProduceComplete{Building, ProjectUtils::GetProductDataById(slot.Pid)});
}

// ---- taps

void FruitTreeBehaviour::Activate() {
    Windows::CloseAll();
    Select();
    if (_harvesting) return;
    UIUtils::PlayOneShot("tree_bush");
    if (IsCanHarvest()) return Harvest();
    View().SetSkeletonPlayAnimation("touch", false);
    ActionPanel::Show(Building);
    OpenProcess();
    StayInView();
}

void FruitTreeBehaviour::Click(const ProductData*) {
    Select();
    Windows::CloseAll();
    CenterCamOnMe(Zoom::Near);
    OpenProcess();
    if (!IsDry()) return;
    ActionPanel::Show(Building);
    GoToRules::TellBelow("tree.last");
}

void FruitTreeBehaviour::OpenProcess() {
    if (IsDry() || IsCanHarvest()) return;
    if (auto* panel = PanelSystem::Get<PanelSlotProcess>()) panel->Activate(Building.FirstSlot(), Building);
}

// ---- harvest

void FruitTreeBehaviour::Harvest() {
    if (_harvesting || !IsCanHarvest() || !ProjectUtils::CheckIsCanGet(GetHarvest())) return;
    _harvesting = true;
    View().SetSkeletonPlayAnimation("collect", false);
    View().Invoke("HarvestEnd", View().GetSkeletonAnimationDuration("collect"), Alive(this, [this] { HarvestEnd(); }));
}

void FruitTreeBehaviour::HarvestEnd() {
    Vibration::VibrateShort();
    ShowLook("empty");
    HarvestBurst(View(), Building.FirstSlot()->Pid);
    Reap([this](bool reaped) {
        _ripe = false;
        OneSecondUpdate();
        if (!reaped) return;
        const auto* fruit = ProjectUtils::GetProductDataById(Building.FirstSlot()->Pid);
        const char* warning = IsDry() ? "tree.last" : fruit && slotCount() == fruit->CollectLimit - 1 ? "tree.once" : nullptr;
        const Vec3 middle = View().Host().WorldPosition() + View().CenterObject;
        // The text rises from the middle of the tree, where the fruit was.
        if (warning) GameUI::Tell(Camera::Main()->ToScreen(middle.xy()), LocalizeManager::Get(warning));
    });
}

// ---- clear it away

void FruitTreeBehaviour::Remove() {
    if (IsDry()) RemovePlant(Building);
}
