#include "game/production/HiveBehaviour.h"

#include <algorithm>

#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Vibration.h"
#include "game/map/ActionPanel.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/GoToRules.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "game/production/BeeAnimal.h"
#include "game/production/PanelSlotProcess.h"
#include "game/production/SlotUtils.h"
#include "game/production/YardView.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Slots.h"

class HiveView final : public ViewAddon {
 public:
    Ref<Object> Bee;  // part of the picture: visible while a bee is at home
    void Read(const AddonParts& parts) override { Bee = parts.Find("Bee"); }
};

template Component& AddNamed<HiveView>(Object&);

HiveBehaviour::Slot HiveBehaviour::Honey() const {
    const std::int64_t needed = SlotUtils::GetNectarNeeded(MyFarm().config);
    for (const Slot& slot : Building.Slots)
        if (!slot->NetworkWait && slot->Count >= needed) return slot;
    return nullptr;
}

Vec2 HiveBehaviour::Entrance() const { return (View().Host().WorldPosition() + View().CenterObject).xy(); }

// ---- what it shows

void HiveBehaviour::Start() {
    _alert = ProduceAlert::Make(AlertsView::Of(View()).AlertsContent.Get(), 1);
    OneSecondUpdate();
}

// Called every second, because hives on land that is for sale have no bees until the player buys the land.
void HiveBehaviour::MakeBees() {
    const Ref<Game> game = Game::Here();
    if (!_bees.empty() || !game || !game->BeePlace) return;
    constexpr int kMost = 20;
    const int count = std::min(ProjectUtils::GetConstInt("hiveBeeCount"), kMost);
    for (int bee = 0; bee < count; ++bee) _bees.emplace_back(BeeAnimal::Make(*this, *game->BeePlace));
}

void HiveBehaviour::Destroy() {
    for (const Ref<BeeAnimal>& bee : _bees)
        if (bee) bee->Host().Destroy();
}

void HiveBehaviour::OneSecondUpdate() {
    const auto slot = Building.FirstSlot();
    if (!slot) return;
    MakeBees();
    UpdateProduceAlerts();
    UpdateBeeState();
    const std::int64_t needed = SlotUtils::GetNectarNeeded(MyFarm().config);
    const int stage = slot->Count >= needed ? 3 : 2 * slot->Count >= needed ? 2 : 1;
    if (stage <= _stage) return;  // the hive only gets fuller until the honey is taken
    _stage = stage;
    const std::string look = "st" + std::to_string(stage);
    View().SetSkeletonSkin(look, {"bee"});
    View().SetSkeletonPlayAnimation(look, true);
}

void HiveBehaviour::UpdateProduceAlerts() {
    if (!_alert) return;
    const bool ready = IsCanHarvest();
    if (AlertItem* item = ready ? _alert->Get(0) : nullptr) {
        item->SetIconSprite(Sprites::Get("icons/honey"), true).Enable();
        if (!Session::OnFriendFarm()) item->SetOnClickHandler(Alive(this, [this] { Collect(); }));
    }
    _alert->Show(ready ? 1 : 0);
}

void HiveBehaviour::UpdateBeeState() {
    const auto* look = View().Get<HiveView>();
    const bool atHome = std::any_of(_bees.begin(), _bees.end(), [](const Ref<BeeAnimal>& bee) { return bee && bee->IsInHome(); });
    if (look && look->Bee) look->Bee->SetActive(atHome);
}

// ---- taps

void HiveBehaviour::Activate() {
    Windows::CloseAll();
    if (IsCanHarvest()) return Collect();
    const auto slot = Building.FirstSlot();
    if (!slot || (slot->Count <= 0 && !SlotUtils::DoesHoneyBushBear(MyFarm())))
        return ShowText(LocalizeManager::Get("produce.needHoneyBush"));
    Select();
    UIUtils::PlayOneShot("bees");
    ActionPanel::Show(Building);
    if (auto* panel = PanelSystem::Get<PanelSlotProcess>()) panel->Activate(slot, Building);
    StayInView(Zoom::Near);
}

void HiveBehaviour::Click(const ProductData*) {
    Select();
    Windows::CloseAll();
    CenterCamOnMe(Zoom::Near);
    if (!IsCanHarvest() && !SlotUtils::DoesHoneyBushBear(MyFarm())) GoToRules::TellBelow("produce.needHoneyBush");
}

// ---- honey

void HiveBehaviour::Collect() {
    const Slot slot = Honey();
    const auto* product = slot ? ProjectUtils::GetProductDataById(slot->Pid) : nullptr;
    if (!product) return;
    const Consums goods = SlotUtils::GetHarvest(*product);
    if (!ProjectUtils::CheckIsCanGet(goods)) return;

    Vibration::VibrateShort();
    UIUtils::PlayOneShot("honey");
    const auto emptied = [this] {
        _stage = 0;
        OneSecondUpdate();
    };
    SlotUtils::Collect(slot, Building, Alive(this, emptied));
    UpdateProduceAlerts();
}

void HiveBehaviour::Axelerate() {
    const auto slot = Building.FirstSlot();
    if (!slot) return;
    const auto ended = [this] {
        OneSecondUpdate();
        if (IsSelected()) Windows::ClosePanels();
    };
    SlotUtils::Accelerate(slot, Building, Alive(this, ended));
}
