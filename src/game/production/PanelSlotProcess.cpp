#include "game/production/PanelSlotProcess.h"

#include <algorithm>

#include "engine/Tween.h"
#include "game/adverts/AdvertisingManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ProductionEvents.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/production/SlotUtils.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/WindowClass.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/AdvertLimits.h"
#include "rules/Kinds.h"
#include "rules/Slots.h"

void PanelSlotProcess::Awake() {
    ProcessPanel::Awake();
    OnClick("ButtonAds", [this] { ShowAdv(); });
}

void PanelSlotProcess::OnEnable() {
    ProcessPanel::OnEnable();
    _isShowAds = false;
    SetActive("ButtonAds", false);
}

void PanelSlotProcess::Activate(const Slot& slot, ::Building& building, Object* owner) {
    if (!slot) return;
    _activeSlot = slot;
    OpenFor(building, owner);
}

// The goods that are still missing to finish the building: players who think of paying for the time want to know.
static std::string StillLacking(const std::string& kind) {
    std::string lacking;
    for (const auto& [type, amount] : BuildingUtils::GetSitePrices(kind))
        if (const std::int64_t stock = ProjectUtils::GetTotalConsumAmount(type); stock < amount)
            lacking += (lacking.empty() ? "\n" : ", ") + LocalizeManager::Get("products." + type + ".name") + " " +
                       std::to_string(stock) + "/" + std::to_string(amount);
    return lacking;
}

std::string PanelSlotProcess::Caption() const {
    const Farm farm = FarmOnScreen();
    const std::string& id = _activeSlot->Pid;
    if (!farm.config.FindProduct(id))
        return farm.config.FindBuild(id) ? LocalizeManager::Get("builds." + id) + StillLacking(id) : "";
    if (id != SlotUtils::kHoney) return LocalizeManager::Get("products." + id + ".name");
    const std::string hint = SlotUtils::DoesHoneyBushBear(farm) ? "" : LocalizeManager::Get("products.honey.noBushes");
    return LocalizeManager::Get("products." + id, {{"noBushes", hint}});
}

PanelSlotProcess::Look PanelSlotProcess::GetLook() const {
    if (!_activeSlot || _activeSlot->Pid.empty()) return {};
    const Farm farm = FarmOnScreen();
    const auto& slot = *_activeSlot;
    const auto share = [](std::int64_t part, std::int64_t whole) {
        return whole <= 0 ? 0 : std::clamp(float(part) / float(whole), 0.f, 1.f);
    };
    const auto count = [&](std::int64_t part, std::int64_t whole) -> Look {
        return {.waits = true, .done = share(part, whole), .time = std::to_string(part) + " / " + std::to_string(whole)};
    };
    if (slot.Pid == SlotUtils::kNectar) {
        const std::int64_t limit = SlotUtils::GetNectarLimit(farm.config);
        return limit - slot.Count < 1 ? Look{} : count(limit - slot.Count, limit);
    }
    if (slot.Pid == SlotUtils::kHoney) {
        const std::int64_t needed = SlotUtils::GetNectarNeeded(farm.config);
        Look look = slot.Count >= needed ? Look{} : count(slot.Count, needed);
        look.price = SlotUtils::GetSkipPrice(*_building, slot);
        return look;
    }
    const std::int64_t end = SlotUtils::GetEndTime(slot);
    if (end > 0 && end <= farm.now) return {};
    // The time that adverts have saved counts as done.
    const std::int64_t saved = ProjectUtils::GetConstLong(farm, "advSpeedupTimer") * slot.AdvCounter;
    return {.waits = true,
            .done = share(farm.now + saved - slot.StartTime, slot.Duration + saved),
            .time = ProjectUtils::ParseTimeGood(SlotUtils::GetTimeLeft(slot), true),
            .price = SlotUtils::GetSkipPrice(*_building, slot),
            .timeColors = slot.Accelerate ? "catalyst" : "whiteDefault"};
}

Vec2 PanelSlotProcess::Place() const {
    const BuildingView& view = _building->View;
    const Vec3 bottom = view.Host().WorldPosition() + view.CenterBottomObject;
    // The panel must not cover the other animals, which the player may want to feed.
    return {_owner ? _owner->WorldPosition().x : bottom.x, bottom.y};
}

float PanelSlotProcess::MoreOnTheRight() const {
    const Object& advert = Need("ButtonAds");
    return advert.ActiveSelf() ? advert.Rect->OnScreen().Right() - Host().Rect->OnScreen().Right() : 0;
}

void PanelSlotProcess::Redraw() {
    if (!_building || !_activeSlot) return;
    if (!_isShowAds && Host().Active() && CanShowAdv()) {
        _isShowAds = true;
        Object& button = Need("ButtonAds");
        button.SetActive(true);
        ScaleTo(button, 1, 0.5f).From(Vec2{0.3f, 0.3f}).SetEase(Ease::OutBack);
    }
    ProcessPanel::Redraw();
    EventManager::TriggerEvent(E_PanelSlotProcessRedraw{*this, _activeSlot});
}

// In a yard, another animal may still be working: the panel shows that one then.
void PanelSlotProcess::Ended() {
    auto* behaviour = _activeSlot->Pid.empty() ? nullptr : _building->As<ICanAxelerated>();
    if (!behaviour || !behaviour->TryInitProcessPanel()) Close();
}

void PanelSlotProcess::Skip() {
    if (auto* behaviour = _building->As<ICanAxelerated>()) behaviour->Axelerate();
}

bool PanelSlotProcess::CanShowAdv() const {
    const auto advert = Kinds::Of(*_building->StaticData).SpeedUpAdvert;
    return (advert == Advert::OpenChest || advert == Advert::Build) && AdvertisingManager::CanShowAdv() &&
           !SlotUtils::MayAdvAccelerate(MyFarm(), *_activeSlot, *_building->DynamicData);
}

void PanelSlotProcess::ShowAdv() {
    if (!_building || !_activeSlot || !CanShowAdv()) return;
    SetActive("ButtonAds", false);
    const bool chest = Kinds::Of(*_building->StaticData).SpeedUpAdvert == Advert::OpenChest;
    const auto* kind = chest ? _building->StaticData : MyFarm().config.FindBuild(_building->ReplacerID());
    AdvertisingManager::Instance()->TryShowRewardedIfReady(
        [chest, kind] {
            if (kind)
                AnalyticsManager::Advertising(ActionGroup::speed_up, chest ? ActionName::chest_open : ActionName::build, kind);
        },
        [self = Ref(*this), building = _building](bool watched) {
            if (!watched && self) self->_isShowAds = false;  // Redraw shows the button again
            if (auto* behaviour = watched && building ? building->As<ICanAxelerated>() : nullptr) behaviour->AdvAxelerate();
        });
}

template Component& AddNamed<PanelSlotProcess>(Object&);
