#include <algorithm>

#include "engine/Tween.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/PlayerUtils.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Vibration.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/land/GrassBehaviour.h"
#include "game/land/MyGiftBehaviour.h"
#include "game/land/SellPlateBehaviour.h"
#include "game/land/WildPlantBehaviour.h"
#include "game/map/ActionPanel.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/RegionGate.h"
#include "game/map/Removal.h"
#include "game/map/Replacement.h"
#include "game/map/Windows.h"
#include "game/services/AnalyticsManager.h"
#include "game/services/Resources.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "rules/Buildings.h"
#include "rules/Obstacles.h"

// What stands in the player's way and goes for a reward.

namespace {

using ProjectUtils::Consums;

// The player's level and the land.
bool PassesGate(const Building& building) {
    const RegionGate gate{.Region = building.View.RegionId,
                          .Level = building.StaticData ? ProjectUtils::NeededLevel(*building.StaticData) : 0};
    return gate.Passes(building.View);
}

}  // namespace

// ---- the sign

void SellPlateBehaviour::Activate() {
    Windows::CloseAll();
    Deselect();
    View().SetSkeletonPlayAnimation("touch", false);
    PassesGate(Building);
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

void GrassBehaviour::Remove(Callback<> endRemove, Callback<> failRemove) {
    const Consums price = StaticData()->RemovePrices;
    RequestRemoval(
        Building, {.Price = price},
        [this, price, endRemove](const std::string& reply) {
            const Consums rewards = ConsumeUtils::GetConsumList(reply);
            ReportGained(ActionGroup::buildings_produce, ActionName::produce, rewards, {.Building = Building});
            Windows::ClosePanels();
            CompleteRemoval(Building, {.Price = price, .Rewards = rewards, .CanDropLuckyCoin = CanDropLuckyCoin()});
            endRemove();
        },
        failRemove);
}

// ---- bushes, trees, stones, fences

bool WildPlantBehaviour::AvailableForUse() const { return RegionGate::IsOwned(View().RegionId); }

bool WildPlantBehaviour::HasToolBubble() const {
    return Building.Group() != "decor_fence" && !StaticData()->RemovePrices.empty();
}

void WildPlantBehaviour::Start() {
    if (!HasToolBubble() || Global::Instance()->IsFriendFarm) return;
    EventManager::AddListener<&WildPlantBehaviour::OnConsumUpdate>(this);
    EventManager::AddListener<E_InfoRemoveItemDisable, &WildPlantBehaviour::OnDisableInfoRemoveItem>(this);
}

// Hundreds of them hear of every change.
void WildPlantBehaviour::OnConsumUpdate(const E_ChangeMainConsum& change) {
    if (change.Consum.Type == StaticData()->RemovePrices.front().Type) RemoveItemTryShow();
}

void WildPlantBehaviour::OnDisableInfoRemoveItem() {
    if (_remove_item) _remove_item->Host().SetActive(false);
}

void WildPlantBehaviour::RemoveItemTryShow() {
    const std::string& tool = StaticData()->RemovePrices.front().Type;
    const bool canBeCleared = AvailableForUse() && FarmOnScreen().player.Level >= ProjectUtils::NeededLevel(*StaticData());
    if (_isRemoveItemAlreadyShown || !canBeCleared || ProjectUtils::GetTotalConsumAmount(tool) <= 0)
        return OnDisableInfoRemoveItem();
    _isRemoveItemAlreadyShown = true;
    const BuildingView& view = View();
    InfoRemoveItem& bubble = InfoRemoveItem::Make(&view.Host(), ProjectUtils::GetProductIconById(tool));
    bubble.Host().SetPosition({view.CenterObject.x, (view.CenterTopObject.y + view.CenterBottomObject.y) / 2, 0});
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
    CenterCamOnMe(false, true);
}

void WildPlantBehaviour::Remove(Callback<> endRemove, Callback<> failRemove) {
    if (!AvailableForUse() || Building.IsRemoveNow) return failRemove();
    Vibration::VibrateShort();
    const Consums price = StaticData()->RemovePrices;
    const auto bought = [at = ReportedBuilding(Building)](const Consums& goods) {
        ReportBought(ActionGroup::area, goods, {.Building = at});
    };
    const auto removed = [this, price, endRemove](const std::string& reply) {
        const Consums rewards = ConsumeUtils::GetConsumList(reply);
        Vibration::VibrateShort();
        ReportSpent(ActionGroup::area, ActionName::area_clean, price, {.Building = Building});
        if (HasToolBubble()) ReportGained(ActionGroup::area, ActionName::area_clean, rewards, {.Building = Building});
        CompleteRemoval(Building, {.Price = price,
                                   .Rewards = rewards,
                                   .Replacer = Building.ReplacerID(),
                                   .Created = [this](::Building& chest) { ReportChest(chest); },
                                   .CanDropLuckyCoin = CanDropLuckyCoin()});
        endRemove();
    };
    RequestRemoval(Building, {.Price = price, .Bought = bought}, removed, failRemove);
}

void WildPlantBehaviour::ReportChest(const ::Building& chest) const {
    if (chest.Group() != "chest" || !AnalyticsManager::Instance()) return;
    const std::string& group = Building.Group();
    const ChestSource source = group == "stone"        ? ChestSource::stone
                               : group == "decor_tree" ? ChestSource::tree
                                                       : ChestSource::area;
    AnalyticsManager::Instance()->Events_Chests(ChestActionType::get, ActionName::chest_get, chest.Type(), ChestType::area,
                                                source);
}

// ---- the present

void MyGiftBehaviour::Start() { ScaleTo(View().Content(), 1, 1).From({}).SetEase(Ease::OutBack); }

void MyGiftBehaviour::Activate() {
    Windows::CloseAll();
    Deselect();
    if (Building.IsRemoveNow) return;
    Vibration::VibrateShort();
    Remove();
}

void MyGiftBehaviour::Remove(Callback<> endRemove, Callback<> failRemove) {
    const auto send = [](::Building*, Reply done, Failure failed) { PlayerUtils::GetMyGift(std::move(done), std::move(failed)); };
    const auto removed = [this, endRemove, asked = Global::Instance()->Time()](const std::string& reply) {
        const Consums gifts = ConsumeUtils::GetConsumList(reply);
        ProjectUtils::SetPlayerCustomLong("giftTimer", asked);
        for (const auto& gift : gifts) ProjectUtils::IncPlayerDrops(MyFarm().player, gift.Type, gift.Amount);
        ReportGained(ActionGroup::gift_map, ActionName::gift_map, gifts, {.Building = Building});
        CompleteRemoval(Building, {.Rewards = gifts, .CanDropLuckyCoin = true, .Task = TaskType::GIFT_GET_MY});
        endRemove();
    };
    RequestRemoval(Building, {.Send = send}, removed, failRemove);
}
