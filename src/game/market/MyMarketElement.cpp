#include "game/market/MyMarketElement.h"

#include "base/StringUtils.h"
#include "engine/Tween.h"
#include "engine/draw/TextLayout.h"
#include "engine/ui/Button.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/Act.h"
#include "game/market/DialogMyMarket.h"
#include "game/market/SaleDialogs.h"
#include "game/market/TradeUtils.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/requests/Social.h"

using TradeUtils::SlotState;

void MyMarketElement::Awake() {
    const auto click = [this](std::string_view face, void (MyMarketElement::*method)()) {
        Host().Need<Button>(face).OnClick.Listen(*this, [this, method] { (this->*method)(); });
    };
    click("EmptyContent", &MyMarketElement::CreateSale);
    click("SaleContent", &MyMarketElement::CancelSale);
    click("SoldContent", &MyMarketElement::GetRevenue);
    click("BuyContent", &MyMarketElement::BuySaleSlot);
    EventManager::AddListener<E_ChangeMainRuby, &MyMarketElement::Redraw>(this);
}

void MyMarketElement::Init(std::shared_ptr<Net::AuthResponse::Market> market, DialogMyMarket& dialog, bool forFriends) {
    _market = std::move(market);
    _marketDialog = &dialog;
    _isFriendMarketSlot = forFriends;
    _isAsked = false;
    Redraw();
}

void MyMarketElement::Redraw() {
    if (!_marketDialog) return;
    const auto state = _market ? TradeUtils::GetState(*_market, MyFarm().now) : SlotState::Empty;
    Host().Need("EmptyContent").SetActive(_market && state == SlotState::Empty);
    Host().Need("SaleContent").SetActive(state == SlotState::OnSale);
    Host().Need("SoldContent").SetActive(TradeUtils::IsSold(state));
    Host().Need("BuyContent").SetActive(!_market);
    if (!_market) return RedrawNextSlot();
    if (state != SlotState::Empty) RedrawSlot();
}

void MyMarketElement::RedrawSlot() {
    constexpr int kLongest = 9;  // letters
    const std::string price = StringUtils::PrettyBigNumber(_market->Price->Amount);
    Host().Need<Image>("Product").SetSprite(ProjectUtils::GetProductIconById(_market->Consum->Type));
    Host().Need<Label>("ProductCount").SetText("x" + std::to_string(_market->Consum->Amount));
    Host().Need<Label>("ProductPrice").SetText(price);
    Host().Need<Label>("SoldPrice").SetText(price);
    const bool bot = _market->Name.empty();
    const std::string name = bot ? LocalizeManager::Get("order.gustav") : TradeUtils::Shorten(_market->Name, kLongest);
    const std::string face = bot ? "people/icon_gustav" : UIUtils::AvatarOf(_market->ShortUid);
    Host().Need<Image>("UserAvatar").SetSprite(face);
    Host().Need<Label>("UserName").SetText(EscapeTags(name));
    Host().Need("IconBattery").SetActive(TradeUtils::GetBatteries(MyFarm(), *_market, _isFriendMarketSlot) > 0);
}

void MyMarketElement::RedrawNextSlot() {
    Host().Need("BtnBuy").SetActive(!_isAsked);
    Host().Need("BtnConfirm").SetActive(_isAsked);
    if (const auto price = TradeUtils::GetSlotPrice(MyFarm(), _isFriendMarketSlot))
        UIUtils::ShowPrice(Host().Need("BtnBuy"), *price);
}

// ---- what a tap does

void MyMarketElement::CreateSale() {
    if (_market && !_market->Consum) OpenSellProduct(_market, _isFriendMarketSlot);
}

void MyMarketElement::CancelSale() {
    if (_market && _market->Consum) OpenCancelSellProduct(_market, _isFriendMarketSlot);
}

void MyMarketElement::GetRevenue() {
    if (_waitResponse || !_market) return;
    const auto collected = [this, id = _market->Id] {
        _waitResponse = false;
        _marketDialog->RemoveMarketFromUpdate(id);
        _marketDialog->TryUpdateMarkets();
    };
    _waitResponse = bool(Act(Requests::TradesGetReward{_market->Id, _isFriendMarketSlot},
                             {.From = {Host().Rect->OnScreen().Center(), 0}, .IsUI = true}, Alive(this, collected)));
}

void MyMarketElement::FadeBuyText(float to) {
    auto& group = Host().Need<CanvasGroup>("TextBuy");
    ValueTo(*this, group.Alpha, to, 0.5f, [&group](float alpha) { group.Alpha = alpha; });
}

// Takes two taps: after the first one the card asks for confirmation.
void MyMarketElement::BuySaleSlot() {
    const auto price = TradeUtils::GetSlotPrice(MyFarm(), _isFriendMarketSlot);
    if (!price) return;
    if (!ProjectUtils::CheckIsCanBuy(*price))
        return UIUtils::UseDialogBuyItem({*price}, Alive(this, [this](const Consums&) { BuySaleSlot(); }));
    if (!UIUtils::IsMeant(_isAsked)) {
        Redraw();
        Invoke("HideBuyText", 0.35f, [this] { FadeBuyText(0); });
        Invoke("ShowBuyText", 1.85f, [this] { FadeBuyText(1); });
        return;
    }
    CancelInvokes();
    Tweens::Kill(*this);
    Host().Need<CanvasGroup>("TextBuy").Alpha = 1;
    Act(Requests::TradesBuySlot{_isFriendMarketSlot},
        {.From = {Host().Rect->OnScreen().Center(), 0}, .IsUI = true, .PayLater = true},
        Alive(this, [this](const Outcome* outcome) {
            if (outcome) _marketDialog->ReInit();
        }));
}

template Component& AddNamed<MyMarketElement>(Object&);
