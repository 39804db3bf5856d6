#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/TickTimer.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/Act.h"
#include "game/market/DialogMyMarket.h"
#include "game/market/SaleDialogs.h"
#include "game/ui/CommonDialogs.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Errors.h"
#include "records/requests/Social.h"
#include "rules/Trades.h"

// The window to take back, for some rubies, something that nobody has bought yet. It closes if somebody buys it meanwhile.
class DialogCancelSellProduct final : public Dialog {
 public:
    void Activate(std::shared_ptr<Net::AuthResponse::Market> item, bool isFriendMarketSlot) {
        _marketItem = std::move(item);
        _isFriendMarketSlot = isFriendMarketSlot;
        SetSprite("Product", ProjectUtils::GetProductIconById(_marketItem->Consum->Type));
        SetText("ProductCount", "x" + std::to_string(_marketItem->Consum->Amount));
        UIUtils::ShowConsum(Need("ProductPrice"), *_marketItem->Price);
        Open();
    }
    void Awake() override {
        OnClick("ButtonCancelSell", [this] { CancelSellClick(); });
        _timer.Add<&DialogCancelSellProduct::CloseWhenSold>(this);
    }
    void OnEnable() override {
        EventManager::AddListener<E_ChangeMainRuby, &DialogCancelSellProduct::ShowPrice>(this, WhileShown);
        ShowPrice();
        _timer.Start();
    }
    void OnDisable() override { _timer.Stop(); }
    void Update() override { _timer.Tick(); }

 private:
    Requests::TradesCancelSell Request() const { return {_marketItem->Id, _isFriendMarketSlot}; }
    void ShowPrice() { UIUtils::ShowPrice(Need("ButtonCancelSell"), Requests::TradesCancelSell{}.Price(MyFarm()).front()); }

    void CloseWhenSold() {
        const Farm farm = MyFarm();
        const auto slot = _marketItem ? TradeUtils::FindSlot(farm.player, _marketItem->Id, _isFriendMarketSlot) : nullptr;
        if (_waitResponse || !slot || !TradeUtils::IsSold(TradeUtils::GetState(*slot, farm.now))) return;
        if (auto* market = DialogSystem::Get<DialogMyMarket>()) market->TryUpdateMarkets();
        Close();
    }

    void CancelSellClick() {
        if (!_marketItem || _waitResponse || IsProcessing()) return;
        _acting = Act(Request(), {.From = {Need("Product").Rect->OnScreen().Center(), 0}, .IsUI = true},
                      Alive(this, [this, item = _marketItem](const Outcome* outcome) { Ended(item, outcome != nullptr); }));
        _waitResponse = bool(_acting);
    }

    void Ended(const std::shared_ptr<Net::AuthResponse::Market>& item, bool done) {
        _waitResponse = false;
        auto* market = DialogSystem::Get<DialogMyMarket>();
        if (done) {
            if (market) market->RemoveMarketFromUpdate(item->Id), market->TryUpdateMarkets();
            if (item == _marketItem) Close();  // otherwise the window already shows another slot
            return;
        }
        constexpr int kSold = ErrorConsts::Trades::IMPOSSIBLE_RETURN_PURCHASED_PRODUCT;
        auto* alfred = DialogSystem::Get<DialogAlfredError>();
        if (!alfred || !_acting || _acting->Error.Code != kSold) return;
        const auto text = [] { return LocalizeManager::Get("error.alfred." + std::to_string(kSold)); };
        alfred->Activate(text, "confirm.ok",
                         Alive(this,
                               [this, item, market = Ref(market)] {
                                   if (market && market->IsOpen()) market->ReInit();
                                   if (item == _marketItem) Close();
                               }),
                         kSold);
    }

    std::shared_ptr<Net::AuthResponse::Market> _marketItem;
    std::shared_ptr<const Acting> _acting;
    bool _isFriendMarketSlot = false, _waitResponse = false;
    TickTimer _timer{1000};
};

void OpenCancelSellProduct(std::shared_ptr<Net::AuthResponse::Market> slot, bool forFriends) {
    if (auto* dialog = DialogSystem::Get<DialogCancelSellProduct>()) dialog->Activate(std::move(slot), forFriends);
}

template Component& AddNamed<DialogCancelSellProduct>(Object&);
