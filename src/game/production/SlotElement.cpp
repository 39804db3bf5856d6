#include "game/production/SlotElement.h"

#include "engine/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ProductionEvents.h"
#include "game/production/PanelSlots.h"
#include "game/production/ProduceBehaviour.h"
#include "game/production/SlotUtils.h"
#include "game/ui/UIUtils.h"
#include "game/ui/Widgets.h"
#include "game/ui/WindowClass.h"
#include "records/Slots.h"

void SlotElement::Awake() {
    Host().Need<Button>("BuySlotContent").OnClick.Listen(*this, [this] { BtnBuy_Click(); });
    Host().Need<Button>("SlotContent").OnClick.Listen(*this, [this] { BtnCollect_Click(); });
    Host().Need<Button>("ButtonSkip").OnClick.Listen(*this, [this] { BtnSkip_Click(); });
    Host().Need<Button>("ButtonCancel").OnClick.Listen(*this, [this] { BtnCancel_Click(); });
}

void SlotElement::OnDisable() { _skipedNowOK = _cancelNowOK = false; }

void SlotElement::Init(::Building& building, Slot slot, bool isNextSlot) {
    _building = building;
    _slot = std::move(slot);
    _isNextSlot = isNextSlot;
    _skipedNowOK = _cancelNowOK = _isBuyNow = false;
    Host().SetActive(true);
    Host().Need<CanvasGroup>("BuySlotContent").Alpha = isNextSlot ? 0.5f : 1;
    Host().Need<AnimationButton>("BuySlotContent").SetEnabled(!isNextSlot);
    Redraw();
}

void SlotElement::Clear() {
    _building = nullptr;
    _slot = nullptr;
    Host().SetActive(false);
}

void SlotElement::Show(std::string_view name, bool shown) { Host().Need(name).SetActive(shown); }
Label& SlotElement::Text(std::string_view name) { return Host().Need<Label>(name); }

void SlotElement::Price(std::string_view label, const Net::AuthResponse::Consum& price) {
    Text(label).SetText(price.Amount);
    Text(label).SetColors(ProjectUtils::CheckIsCanBuy(price) ? "priceOk" : "priceBad");
}

// ---- drawing

void SlotElement::Redraw() {
    if (!_building) return;
    Show("BuySlotContent", !_slot);
    Show("SlotContent", bool(_slot));
    if (!_slot) return RedrawBuy();
    if (_slot->Pid.empty()) return ShowFace(Face::Empty);

    Host().Need<Image>("Icon").SetSprite(ProjectUtils::GetProductIconById(_slot->Pid));
    const Slot first = SlotUtils::GetFirstProduceSlot(*_building);
    const bool done = SlotUtils::IsComplete(*_slot), works = first && first->Id == _slot->Id;
    ShowFace(done ? Face::Success : works ? Face::Working : Face::Waiting);
    if (works) {
        const auto price = SlotUtils::GetSkipPrice(*_building, *_slot);
        Price("SkipPrice", price);
        if (price.Amount <= 0) Text("SkipPrice").SetKey("ui.free");
        Show("SkipRuby", price.Amount > 0);
        Text("Timer").SetText(ProjectUtils::ParseTimeGood(SlotUtils::GetTimeLeft(*_slot), true));
        Host().Need<Image>("Fill").Fill.amount = SlotUtils::GetProgressInverted(*_slot);
    }
    if (works || done) EventManager::TriggerEvent(E_SlotElementRedraw{*this, _slot, done});
}

void SlotElement::ShowFace(Face face) {
    const bool works = face == Face::Working, waits = face == Face::Waiting;
    Show("Empty", face == Face::Empty);
    Show("Icon", face != Face::Empty);
    for (const char* part : {"Success", "Glow"}) Show(part, face == Face::Success);
    for (const char* part : {"Timer", "TimerBack"}) Show(part, works);
    Show("Fill", works);
    Show("ButtonSkip", works);
    Show("WaitingText", waits);
    Show("ButtonCancel", waits && SlotUtils::CanProduceCancel(*_slot));
    Show("Catalyst", (works || waits) && _slot->Accelerate);
    for (const char* label : {"Timer", "WaitingText"}) Text(label).SetColors(_slot->Accelerate ? "catalyst" : "whiteDefault");
    if (!works) _skipedNowOK = false;
    if (!waits) _cancelNowOK = false;
    ShowConfirm();
}

void SlotElement::RedrawBuy() {
    Show("ButtonSkip", false);
    Show("ButtonCancel", false);
    const auto slots = std::int64_t(_building->Slots.size()) + (_isNextSlot ? 1 : 0);
    if (const auto* price = SlotUtils::GetSlotPrice(MyFarm().config, *_building->DynamicData, slots)) {
        Host().Need<Image>("BuyIcon").SetSprite(ProjectUtils::GetProductIconById(price->Type));
        Price("BuyPrice", *price);
    }
    ShowConfirm();
}

void SlotElement::ShowConfirm() {
    Show("Price", !_skipedNowOK);
    Show("BuyOk", _skipedNowOK);
    Show("BgConfirm", _skipedNowOK);
    Show("ButtonSkipSkip_part", !_skipedNowOK);
    Show("ButtonSkipOK_part", _skipedNowOK);
    Show("ButtonCancelSkip_part", !_cancelNowOK);
    Show("ButtonCancelOK_part", _cancelNowOK);
}

void SlotElement::RedrawWaitResponse() {
    constexpr double kDelay = 0.5;
    const bool waits = _slot && !_slot->Pid.empty() && _slot->NetworkWait;
    if (!waits)
        _waitsSince = -1;
    else if (_waitsSince < 0)
        _waitsSince = Time::UnscaledNow();
    Host().Need("WaitResponse").SetActive(waits && Time::UnscaledNow() - _waitsSince >= kDelay);
}

// ---- taps

void SlotElement::BtnBuy_Click() {
    auto* workshop = _building ? _building->As<ProduceBehaviour>() : nullptr;
    if (!workshop || _slot || _isBuyNow) return;
    if (_isNextSlot) {
        if (auto* panel = GetInParents<PanelSlots>()) panel->ShowInfo("produceSlot.needPrevSlot", Host().WorldPosition().xy());
        return;
    }
    if (!UIUtils::IsMeant(_skipedNowOK)) return ShowConfirm();
    _isBuyNow = true;
    workshop->BuySlot(Alive(this, [this] {
        _isBuyNow = _skipedNowOK = false;
        ShowConfirm();
    }));
}

void SlotElement::BtnSkip_Click() {
    auto* workshop = _building && _slot ? _building->As<ProduceBehaviour>() : nullptr;
    if (!workshop) return;
    const bool free = SlotUtils::GetSkipPrice(*_building, *_slot).Amount <= 0;
    if (!free && !UIUtils::IsMeant(_skipedNowOK)) return ShowConfirm();
    workshop->AxelerateSlot(_slot, false);
}

void SlotElement::BtnCollect_Click() {
    auto* workshop = _building && _slot ? _building->As<ProduceBehaviour>() : nullptr;
    if (workshop && SlotUtils::IsComplete(*_slot)) workshop->CollectSlot(_slot);
}

void SlotElement::BtnCancel_Click() {
    auto* workshop = _building && _slot ? _building->As<ProduceBehaviour>() : nullptr;
    if (!workshop || !SlotUtils::CanProduceCancel(*_slot)) return;
    if (auto* panel = GetInParents<PanelSlots>()) panel->HideCancelButton(*this);
    if (!UIUtils::IsMeant(_cancelNowOK)) return ShowConfirm();
    workshop->ProduceCancel(_slot, Host().WorldPosition());
}

void SlotElement::BtnCancel_Hide() {
    if (std::exchange(_cancelNowOK, false)) ShowConfirm();
}

template Component& AddNamed<SlotElement>(Object&);
