#include <algorithm>

#include "base/EnumerableEx.h"
#include "base/Lookup.h"
#include "engine/Tween.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Vibration.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/land/GrassBehaviour.h"
#include "game/land/MyGiftBehaviour.h"
#include "game/land/SellPlateBehaviour.h"
#include "game/land/WildPlantBehaviour.h"
#include "game/map/Act.h"
#include "game/map/ActionPanel.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingView.h"
#include "game/map/Celebration.h"
#include "game/map/RegionGate.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "game/production/SlotUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/requests/Buildings.h"
#include "records/requests/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Regions.h"

// Shows one of several pictures of grass, at random.
class GrassView final : public ViewAddon {
 public:
    void SetRandomGrass() {
        if (_grasses.empty()) return;
        for (const Ref<Object>& grass : _grasses) grass->SetActive(false);
        EnumerableEx::PickRandom(_grasses)->SetActive(true);
    }
    void Read(const AddonParts& parts) override { _grasses = parts.All("grasses"); }
    void Start() override { SetRandomGrass(); }

 private:
    std::vector<Ref<Object>> _grasses;
};

template Component& AddNamed<GrassView>(Object&);

// The objects in the player's way: signs of land for sale, grass, plants and stones, and the gift box.

namespace {

// True when the player has the level and the land that the building needs. Otherwise tells them what is missing.
bool PassesGate(const Building& building) {
    const RegionGate gate{.Region = building.View.RegionId,
                          .Level = building.StaticData ? Buildings::NeededLevel(*building.StaticData) : 0};
    return gate.Passes(building.View);
}

}  // namespace

// ---- the sign on land for sale

void SellPlateBehaviour::Activate() {
    Windows::CloseAll();
    Deselect();
    View().SetSkeletonPlayAnimation("touch", false);
    PassesGate(Building);
}

void SellPlateBehaviour::OneSecondUpdate() {
    if (Session::OnFriendFarm()) return;
    const Farm farm = MyFarm();
    const auto* region = farm.config.FindRegion(View().RegionId);
    const auto paid = RegionUtils::GetPrepaid(farm.player, View().RegionId);
    const RegionUtils::Parts open{.Price = !paid.PricePaid, .PriceProduct = !paid.PriceProductPaid};
    const bool can =
        region && !RegionUtils::MayPay(farm, region, open) && ProjectUtils::CheckIsCanBuy(RegionUtils::GetPrice(*region, open));
    if (can && !_sign) _sign.emplace(Building, "icons/deed", Alive(this, [this] { Activate(); }));
    if (_sign) _sign->Show(can, false);
}

// ---- grass

void GrassBehaviour::Activate() {
    if (!PassesGate(Building)) return;
    Select();
    Consums expected;
    for (const auto& row : StaticData()->RemoveRewards) expected.push_back({row.Type, std::max(row.Min, row.Max)});
    if (!ProjectUtils::CheckIsCanGet(expected)) return;
    Vibration::VibrateShort();
    Remove();
}

void GrassBehaviour::Remove() {
    Act(Requests::BuildsRemoveEnvironmentObject{{.Bid = Building.Id(), .T = Building.Type()}},
        {.From = SlotUtils::GetCenter(Building),
         .CanDropLuckyCoin = CanDropLuckyCoin(),
         .Leaves = Building,
         .Sent = Windows::ClosePanels});
}

// ---- bushes, trees, stones, fences

bool WildPlantBehaviour::AvailableForUse() const { return RegionGate::IsOwned(View().RegionId); }

bool WildPlantBehaviour::HasToolBubble() const {
    return Building.Group() != "decor_fence" && !StaticData()->RemovePrices.empty();
}

void WildPlantBehaviour::Start() {
    if (!HasToolBubble() || Session::OnFriendFarm()) return;
    EventManager::AddListener<&WildPlantBehaviour::OnConsumUpdate>(this);
    EventManager::AddListener<E_InfoRemoveItemDisable, &WildPlantBehaviour::OnDisableInfoRemoveItem>(this);
}

// Checks the type first, because hundreds of plants listen to this event.
void WildPlantBehaviour::OnConsumUpdate(const E_ChangeMainConsum& change) {
    if (change.Consum.Type == FirstOf(StaticData()->RemovePrices).Type) RemoveItemTryShow();
}

void WildPlantBehaviour::OnDisableInfoRemoveItem() {
    if (_remove_item) _remove_item->Host().SetActive(false);
}

void WildPlantBehaviour::RemoveItemTryShow() {
    const std::string& tool = FirstOf(StaticData()->RemovePrices).Type;
    const bool canBeCleared = AvailableForUse() && FarmOnScreen().player.Level >= Buildings::NeededLevel(*StaticData());
    const BuildingView& view = View();
    const Vec2 middle{view.CenterObject.x, (view.CenterTopObject.y + view.CenterBottomObject.y) / 2};
    if (_isRemoveItemAlreadyShown || !canBeCleared || ProjectUtils::GetTotalConsumAmount(tool) <= 0 || !view.IsTouchedAt(middle))
        return OnDisableInfoRemoveItem();
    _isRemoveItemAlreadyShown = true;
    InfoRemoveItem& bubble = InfoRemoveItem::Make(&view.Host(), ProjectUtils::GetProductIconById(tool));
    bubble.Host().SetPosition({middle.x, middle.y, 0});
    bubble.SetVisibility(true);
    bubble.Invoke("hide", float(ProjectUtils::GetConstLong("displayTimeIndicatorOnDecor")),
                  [&bubble] { bubble.Host().SetActive(false); });
    _remove_item = bubble;
}

void WildPlantBehaviour::Activate() {
    if (HasToolBubble()) EventManager::TriggerEvent(E_InfoRemoveItemDisable{});
    Windows::CloseAll();
    Deselect();
    View().SetSkeletonPlayAnimation("touch", false, Alive(this, [this] { View().SetSkeletonPlayAnimation("idle", true); }));
    if (!PassesGate(Building)) return;
    Select();
    ActionPanel::Show(Building);
    StayInView();
}

void WildPlantBehaviour::Remove() {
    if (!AvailableForUse()) return;
    Vibration::VibrateShort();
    const How how{.From = SlotUtils::GetCenter(Building), .CanDropLuckyCoin = CanDropLuckyCoin(), .Leaves = Building};
    Act(Requests::BuildsRemoveEnvironmentObject{{.Bid = Building.Id(), .T = Building.Type()}}, how, [](const Outcome* outcome) {
        if (outcome) Vibration::VibrateShort();
    });
}

// ---- the gift box

void MyGiftBehaviour::Start() { ScaleTo(View().Content(), 1, 1).From({}).SetEase(Ease::OutBack); }

void MyGiftBehaviour::Activate() {
    Windows::CloseAll();
    Deselect();
    if (Building.IsRemoveNow) return;
    Vibration::VibrateShort();
    Remove();
}

void MyGiftBehaviour::Remove() {
    const How how{.From = SlotUtils::GetCenter(Building), .CanDropLuckyCoin = true, .Leaves = Building, .Stays = true};
    if (Act(Requests::PlayerGetMyGift{}, how)) Celebration::OfOpening(View());
}
