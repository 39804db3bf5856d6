#include "game/production/PanelSlotProcess.h"

#include <algorithm>

#include "engine/Tween.h"
#include "engine/draw/Camera.h"
#include "game/adverts/AdvertisingManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ProductionEvents.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/production/SlotUtils.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/Placement.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/static/Static.h"

void PanelSlotProcess::Awake() {
    OnClick("ButtonSkip", [this] { Axelerate(); });
    OnClick("ButtonOK", [this] { Axelerate(); });
    OnClick("ButtonAds", [this] { ShowAdv(); });
    m_timerRedraw.Add<&PanelSlotProcess::Redraw>(this);
}

void PanelSlotProcess::OnEnable() {
    m_timerRedraw.Start();
    m_skipedNowOK = _isShowAds = false;
    SetActive("ButtonAds", false);
    RedrawButtons();
}

void PanelSlotProcess::OnDisable() { m_timerRedraw.Stop(); }

void PanelSlotProcess::Activate(const Slot& slot, ::Building& building, Object* owner) {
    m_activeSlot = slot;
    m_building = building;
    m_owner = owner;
    m_skipedNowOK = false;
    if (!slot || !GetLook().waits) return;
    RedrawButtons();
    SetText("Text", [this] { return m_building && m_activeSlot ? Caption() : ""; });
    TextOf("Timer").SetColors(slot->Accelerate ? "catalyst" : "whiteDefault");
    ShowPrice();
    Redraw();
    Open();
    Follow();
}

// ---- drawing

std::string PanelSlotProcess::Caption() const {
    const Farm farm = FarmOnScreen();
    const std::string& id = m_activeSlot->Pid;
    if (!farm.config.FindProduct(id)) return farm.config.FindBuild(id) ? LocalizeManager::Get("builds." + id) : "";
    if (m_building->Type() != "hive") return LocalizeManager::Get("products." + id + ".name");
    const std::string hint = SlotUtils::DoesHoneyBushBear(farm) ? "" : LocalizeManager::Get("products.honey.noBushes");
    return LocalizeManager::Get("products." + id, {{"noBushes", hint}});
}

PanelSlotProcess::Look PanelSlotProcess::GetLook() const {
    if (!m_building || !m_activeSlot || m_activeSlot->Pid.empty()) return {};
    const Farm farm = FarmOnScreen();
    const auto& slot = *m_activeSlot;
    const auto share = [](std::int64_t part, std::int64_t whole) {
        return whole <= 0 ? 0 : std::clamp(float(part) / float(whole), 0.f, 1.f);
    };
    const auto count = [&](std::int64_t part, std::int64_t whole) -> Look {
        return {true, share(part, whole), std::to_string(part) + " / " + std::to_string(whole)};
    };
    if (m_building->Type() == "honey_bush") {
        const auto* nectar = farm.config.FindProduct("nectar");
        const std::int64_t limit = nectar ? nectar->CollectLimit : 0;
        return limit - slot.Count < 1 ? Look{} : count(limit - slot.Count, limit);
    }
    if (m_building->Type() == "hive") {
        const std::int64_t needed = SlotUtils::GetNectarNeeded(farm.config);
        return slot.Count >= needed ? Look{} : count(slot.Count, needed);
    }
    const std::int64_t end = SlotUtils::GetEndTime(slot);
    if (end > 0 && end <= farm.now) return {};
    // What adverts have cut off counts as done.
    const std::int64_t saved = ProjectUtils::GetConstLong(farm, "advSpeedupTimer") * slot.AdvCounter;
    return {true, share(farm.now + saved - slot.StartTime, slot.Duration + saved),
            ProjectUtils::ParseTimeGood(SlotUtils::GetTimeLeft(slot), true)};
}

void PanelSlotProcess::ShowPrice() {
    m_priceAxelerate = SlotUtils::GetSkipPrice(*m_building, *m_activeSlot);
    const bool free = m_priceAxelerate.Amount <= 0;
    Need("ButtonSkip").Need("Icon").SetActive(!free);
    for (const char* label : {"SkipPrice", "OKPrice"}) {
        free ? SetKey(label, "ui.free") : SetText(label, std::to_string(m_priceAxelerate.Amount));
        TextOf(label).SetColors(ProjectUtils::CheckIsCanBuy(m_priceAxelerate) ? "priceOk" : "priceBad");
    }
}

void PanelSlotProcess::Redraw() {
    if (!m_building || !m_activeSlot) return;
    if (!_isShowAds && Host().Active() && CanShowAdv()) {
        _isShowAds = true;
        Object& button = Need("ButtonAds");
        button.SetActive(true);
        ScaleTo(button, 1, 0.5f).From(Vec2{0.3f, 0.3f}).SetEase(Ease::OutBack);
    }
    const Look look = GetLook();
    if (look.waits) {
        if (m_building->Group() != "hive") ShowPrice();
        Need<Image>("FillImage").Fill.amount = look.done;
        SetText("Timer", look.time);
    } else {
        auto* behaviour = m_activeSlot->Pid.empty() ? nullptr : m_building->As<ICanAxelerated>();
        if (!behaviour || !behaviour->TryInitProcessPanel()) Close();
    }
    EventManager::TriggerEvent(E_PanelSlotProcessRedraw{*this, m_activeSlot});
}

void PanelSlotProcess::RedrawButtons() {
    SetActive("ButtonsContent", m_building && m_building->Type() != "honey_bush");
    SetActive("ButtonSkip", !m_skipedNowOK);
    SetActive("ButtonOK", m_skipedNowOK);
}

void PanelSlotProcess::LateUpdate() {
    m_timerRedraw.Tick();
    Follow();
}

void PanelSlotProcess::Follow() {
    const Ref<Game> game = Global::Instance()->Game;
    if (!m_building || !game || !game->CamController) return;
    const BuildingView& view = m_building->View;
    Vec3 at = view.Host().WorldPosition() + view.CenterBottomObject;
    if (m_owner) at.x = m_owner->WorldPosition().x;  // not over the other animals, which want to be fed
    PlaceAt(*Host().Rect, game->CamController->Eye().ToScreen(at.xy()));
}

// ---- quicker work

void PanelSlotProcess::Axelerate() {
    auto* behaviour = m_building && m_activeSlot ? m_building->As<ICanAxelerated>() : nullptr;
    if (!behaviour) return;
    if (!ProjectUtils::CheckIsCanBuy(m_priceAxelerate)) return UIUtils::UseDialogBuyItem({m_priceAxelerate}, {});
    const bool free =
        m_priceAxelerate.Amount <= 0 || SlotUtils::GetTimeLeft(*m_activeSlot) <= ProjectUtils::GetConstDouble("freeAxelTime");
    if (!free && !std::exchange(m_skipedNowOK, true)) return RedrawButtons();
    behaviour->Axelerate();
}

bool PanelSlotProcess::CanShowAdv() const {
    const std::string& group = m_building->Group();
    return (group == "chest" || group == "site") && AdvertisingManager::CanShowAdv() &&
           !SlotUtils::MayAdvAccelerate(MyFarm(), *m_activeSlot, *m_building->DynamicData);
}

void PanelSlotProcess::ShowAdv() {
    if (!m_building || !m_activeSlot || !CanShowAdv()) return;
    SetActive("ButtonAds", false);
    const bool chest = m_building->Group() == "chest";
    const auto* kind = chest ? m_building->StaticData : MyFarm().config.FindBuild(m_building->ReplacerID());
    AdvertisingManager::Instance()->TryShowRewardedIfReady(
        [chest, kind] {
            auto* analytics = AnalyticsManager::Instance();
            if (analytics && kind)
                analytics->Advertising(ActionType::advertising, ActionGroup::speed_up,
                                       chest ? ActionName::chest_open : ActionName::build, AdvertisingStatus::started, kind);
        },
        [building = m_building](bool watched) {
            if (auto* behaviour = watched && building ? building->As<ICanAxelerated>() : nullptr) behaviour->AdvAxelerate();
        });
}

template Component& AddNamed<PanelSlotProcess>(Object&);
