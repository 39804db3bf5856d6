#include "game/production/PanelSlots.h"

#include <algorithm>
#include <limits>

#include "engine/Tween.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Templates.h"
#include "game/adverts/AdvertisingManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ProductionEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/MainCameraController.h"
#include "game/production/ProduceBehaviour.h"
#include "game/production/SlotElement.h"
#include "game/production/SlotUtils.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "rules/Buffs.h"
#include "rules/Tickets.h"

namespace {
constexpr std::string_view kTicket = TicketUtils::TicketProduceAccelerate;
}  // namespace

void PanelSlots::Awake() {
    OnClick("ButtonAds", [this] { ShowAdv(); });
    OnClick("ButtonTicket", [this] { OnAccelerateButtonTicket_Click(); });
    _timerRedraw.Add<&PanelSlots::Redraw>(this);
    _timerRedrawWaitResponses.Add<&PanelSlots::RedrawWaitResponses>(this);
    EventManager::AddListener<&PanelSlots::OnStartStopProduce>(this);
    EventManager::AddListener<&PanelSlots::OnResetSlot>(this);
    EventManager::AddListener<&PanelSlots::OnChangeTotalConsum>(this);
    EventManager::AddListener<&PanelSlots::OnBuffUpdate>(this);
}

void PanelSlots::OnEnable() {
    _timerRedraw.Start();
    _timerRedrawWaitResponses.Start();
    const std::string saved = ProjectUtils::ParseTimeGood(ProjectUtils::GetConstLong("advSpeedupTimer"));
    SetText("AdvTimerBonus", saved);
    SetText("TicketTimerBonus", saved);
    UpdateAdsBg();
}

void PanelSlots::OnDisable() {
    _isShowAdsProcess = false;
    _timerRedraw.Stop();
    _timerRedrawWaitResponses.Stop();
    for (const char* button : {"ButtonAds", "ButtonTicket"}) ShowBoost(button, false, false);
}

void PanelSlots::Activate(::Building& building) {
    _building = building;
    Open();
    ResetSlots();
    LateUpdate();
}

void PanelSlots::LateUpdate() {
    _timerRedraw.Tick();
    _timerRedrawWaitResponses.Tick();
    const Ref<Game> game = Game::Here();
    if (!_building || !game || !game->CamController) return;
    const BuildingView& view = _building->View;
    const float unit = Host().GetInParents<Canvas>() ? Host().GetInParents<Canvas>()->ScaleFactor() : 1;
    const Vec2 below = game->CamController->Eye().ToScreen((view.Host().WorldPosition() + view.CenterBottomObject).xy());
    const bool boosts = Need("ButtonTicket").ActiveSelf() || Need("ButtonAds").ActiveSelf();
    const float beside = boosts ? Need("Boosts").Rect->OnScreen().Right() - Host().Rect->OnScreen().Right() : 0;
    PutAt(below - Vec2{0, game->CamController->ZoomRatio() * 120 * unit}, beside);
}

// ---- cards

void PanelSlots::ResetSlots() {
    if (!_building) return;
    auto queue = _building->Slots;
    const auto end = [](const auto& slot) {
        const std::int64_t time = SlotUtils::GetEndTime(*slot);
        return time > 0 ? time : std::numeric_limits<std::int64_t>::max();
    };
    std::stable_sort(queue.begin(), queue.end(), [&](const auto& a, const auto& b) { return end(a) < end(b); });
    while (_slots.size() < queue.size() + 2) {  // with the two that are for sale
        Object* card = Templates::Make("SlotCard", &Need("Content"));
        _slots.emplace_back(*card->Get<SlotElement>());
        card->Name = "slot" + std::to_string(_slots.size());
    }
    int shown = 0;
    for (std::size_t i = 0; i < _slots.size(); ++i) {
        SlotElement& card = *_slots[i];
        const bool forSale =
            i <= queue.size() + 1 && SlotUtils::GetSlotPrice(MyFarm().config, *_building->DynamicData, std::int64_t(i));
        if (i < queue.size())
            card.Init(*_building, queue[i]);
        else if (forSale)
            card.Init(*_building, nullptr, i > queue.size());
        else
            card.Clear();
        shown += card.Host().ActiveSelf();
    }
    constexpr int kOneRow = 6;
    Need<GridLayout>("Content").Columns = shown <= kOneRow ? shown : (shown + 1) / 2;
    UpdateLayout(Host());
    UpdateBoosts();
}

void PanelSlots::Redraw() {
    for (const auto& card : _slots) card->Redraw();
    UpdateBoosts();
}

void PanelSlots::RedrawWaitResponses() {
    for (const auto& card : _slots)
        if (card->PlayerSlot()) card->RedrawWaitResponse();
}

void PanelSlots::HideCancelButton(const SlotElement& but) {
    for (const auto& card : _slots)
        if (card.Get() != &but) card->BtnCancel_Hide();
}

void PanelSlots::ShowInfo(std::string_view key, Vec2 screenPoint) { GameUI::Tell(screenPoint, LocalizeManager::Get(key)); }

void PanelSlots::TellAllBusy() {
    if (!IsOpen() || _slots.empty()) return;
    UIUtils::PlayOneShot("error");
    const bool ready = std::ranges::any_of(
        _slots, [](const auto& card) { return card->PlayerSlot() && SlotUtils::IsComplete(*card->PlayerSlot()); });
    ShowInfo(ready ? "produceSlot.fetchFirst" : "produceSlot.allBusy", Need("Content").WorldPosition().xy());
}

// ---- adverts and tickets

bool PanelSlots::CanShowTicket() const {
    return _firstProduceSlot && ProjectUtils::GetTotalConsumAmount(kTicket) > 0 &&
           SlotUtils::GetTimeLeft(*_firstProduceSlot) > ProjectUtils::GetConstInt("advProduceTimeLimit");
}

bool PanelSlots::CanShowAdv() const {
    const Farm farm = MyFarm();
    const auto* adverts = AdvertisingManager::Instance();
    return adverts && _building && _firstProduceSlot && ProjectUtils::GetTotalConsumAmount(kTicket) <= 0 &&
           SlotUtils::GetTimeLeft(*_firstProduceSlot) > ProjectUtils::GetConstInt(farm, "advProduceTimeLimit") &&
           farm.player.Level >= ProjectUtils::GetConstInt(farm, "advProduceMinLevel") &&
           ProjectUtils::GetPlayerCustomLong(farm.player, Custom::AdvCounter) <
               ProjectUtils::GetConstInt(farm, farm.player.Paying ? "advVipCount" : "advCount") &&
           !SlotUtils::MayAdvAccelerate(farm, *_firstProduceSlot, *_building->DynamicData) && adverts->IsRewardedReady();
}

void PanelSlots::UpdateBoosts(bool slide) {
    _firstProduceSlot = _building ? SlotUtils::GetFirstProduceSlot(*_building) : nullptr;
    ShowBoost("ButtonTicket", CanShowTicket(), slide);
    ShowBoost("ButtonAds", !_isShowAdsProcess && CanShowAdv(), slide);
}

// The buttons slide in from below, so that the player notices them.
void PanelSlots::ShowBoost(std::string_view name, bool shown, bool slide) {
    Object& button = Need(name);
    if (button.ActiveSelf() == shown) return;
    Tweens::Kill(button);
    button.SetActive(shown);
    if (!shown || !slide) return;
    button.Rect->SetAnchoredPosition({button.Rect->AnchoredPosition().x, -200});
    Tweens::To<float>(
        button, [] { return -200.f; },
        [&button](const float& y) { button.Rect->SetAnchoredPosition({button.Rect->AnchoredPosition().x, y}); }, 0.f, 0.5f);
}

void PanelSlots::ShowAdv() {
    auto* adverts = AdvertisingManager::Instance();
    if (!adverts || !CanShowAdv()) return;
    _isShowAdsProcess = true;
    ShowBoost("ButtonAds", false, false);
    adverts->TryShowRewardedIfReady(
        [kind = _building->StaticData, pid = _firstProduceSlot->Pid] {
            AnalyticsManager::Advertising(ActionGroup::speed_up, ActionName::produce, kind, pid);
        },
        [self = Ref(*this), building = _building, slot = _firstProduceSlot](bool watched) {
            const auto ended = [self] {
                if (!self) return;
                self->_isShowAdsProcess = false;
                self->Redraw();
            };
            auto* workshop = watched && building ? building->As<ProduceBehaviour>() : nullptr;
            workshop ? workshop->AdvAxelerate(slot, ended) : ended();
        });
}

void PanelSlots::OnAccelerateButtonTicket_Click() {
    if (ProjectUtils::GetTotalConsumAmount(kTicket) <= 0) return ResetSlots();
    if (auto* workshop = _building ? _building->As<ProduceBehaviour>() : nullptr)
        workshop->AxelerateSlot(_firstProduceSlot, true);
}

void PanelSlots::UpdateAdsBg() {
    const bool free = BuffUtils::ExistPlayerAdsBuff(MyFarm());
    SetActive("BgAds", !free);
    SetActive("BgNoAds", free);
}

// ---- events

void PanelSlots::OnStartStopProduce(const E_StartStopProduce& event) {
    if (Host().Active() && event.Building == _building) ResetSlots();
}
void PanelSlots::OnResetSlot(const E_ResetSlot& event) {
    if (Host().Active() && std::any_of(_slots.begin(), _slots.end(), [&](const auto& card) {
            return card->PlayerSlot() && card->PlayerSlot()->Id == event.id;
        }))
        ResetSlots();
}
void PanelSlots::OnChangeTotalConsum(const E_ChangeTotalConsum& event) {
    if (Host().Active() && event.Consum.Type == kTicket) UpdateBoosts();
}
void PanelSlots::OnBuffUpdate(const E_BuffUpdate& event) {
    if (event.Buff && event.Buff->BuffInfoId.starts_with("noads_offer")) UpdateAdsBg();
}

template Component& AddNamed<PanelSlots>(Object&);
