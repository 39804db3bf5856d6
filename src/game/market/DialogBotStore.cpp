#include "engine/Tween.h"
#include "engine/ui/Templates.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/TimeTexts.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SocialEvents.h"
#include "game/market/BotStoreBehaviour.h"
#include "game/market/OfferElement.h"
#include "game/ui/CustomerSays.h"
#include "game/ui/Dialog.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Social.h"
#include "rules/BotStore.h"
#include "rules/Tickets.h"

// The card of one of Gustav's offers. Buying for rubies takes a second tap.
class BotStoreElement final : public OfferElement {
 public:
    std::function<void(BotStoreElement&)> OnClickSlot, OnRefresh;

    void Init(std::shared_ptr<const Net::AuthResponse::NyMarket> offer, const BotStoreElement* asking) {
        MarketItem = std::move(offer);
        if (asking != this) _isConfirm = false;
        Show(MarketItem->Consum, MarketItem->Price, MarketItem->Uid.empty() ? Look::Offered : Look::Sold);
        Host().Need("Confirm").SetActive(false);
    }
    std::int64_t Slot() const { return MarketItem->Id; }
    Vec3 Center() const { return Place(); }

    void OnClick() override {
        if (!MarketItem || !MarketItem->Uid.empty()) return;
        OnRefresh(*this);
        const bool asks = MarketItem->Price.Type == "ruby" && !UIUtils::IsMeant(_isConfirm);
        Host().Need("Confirm").SetActive(asks);
        Host().Need("PriceBar").SetActive(!asks);
        _isConfirm = asks;
        if (!asks) OnClickSlot(*this);
    }

 private:
    std::shared_ptr<const Net::AuthResponse::NyMarket> MarketItem;
    bool _isConfirm = false;
};

// The window of Gustav's shop. Each offer can be bought once. New ones come after some time or for a price.
class DialogBotStore final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonRefresh", [this] { ShowConfirm(true); });
        OnClick("ButtonConfirm", [this] {
            ShowConfirm(false);
            if (auto* store = BotStoreBehaviour::Here()) store->RubyRefreshNyMarket();
        });
    }
    void OnEnable() override {
        EventManager::AddListener<E_BotStoreUpdate, &DialogBotStore::UpdateStore>(this, WhileShown);
        EventManager::AddListener<E_ChangeTotalConsum, &DialogBotStore::ShowPrices>(this, WhileShown);
        Need<CustomerSays>("Gustav").Say("gustav", "window.DialogBotStore.gustav");
        TurnTo(Need("Arrow"), -360, 2).From(0).SetEase(Ease::Linear).SetLoops(-1, LoopType::Restart);
        UpdateStore();
    }
    void OnDisable() override {
        Tweens::Kill(Need("Arrow"));
        if (auto* data = DataStoreManager::Instance().Data()) data->IsBotStoreVisit = true;
        DataStoreManager::Instance().DataSave(true);
        if (auto* store = BotStoreBehaviour::Here()) store->ProduceAlertUpdate();
    }
    void Update() override {
        const std::int64_t now = GameClock::Now();
        const auto* store = BotStoreBehaviour::Here();
        if (store && std::exchange(_shownTime, now) != now)
            SetText("Info", ProjectUtils::ParseTimeGood(store->SecondsLeft(), true));
    }

 private:
    void ShowConfirm(bool confirm) {
        SetActive("ButtonRefresh", !confirm);
        SetActive("ButtonConfirm", confirm);
    }
    void UpdateStore() { Redraw(nullptr); }
    void ShowPrices() {
        const bool ticket = ProjectUtils::IsEnough(TicketUtils::TicketNyMarket, 1);
        UIUtils::ShowPrice(Need("RefreshPrice"), BotStoreUtils::GetRefreshPrice(MyFarm(), ticket));
    }
    void Redraw(const BotStoreElement* asking) {
        ShowPrices();
        ShowConfirm(false);
        const auto& offers = MyFarm().player.NyMarket;
        while (_elements.size() < offers.size()) {
            _elements.push_back(Templates::Make("StoreCard", &Need("Offers"))->Get<BotStoreElement>());
            _elements.back()->OnRefresh = [this](BotStoreElement& card) { Redraw(&card); };
            _elements.back()->OnClickSlot = [this](BotStoreElement& card) {
                if (auto* store = BotStoreBehaviour::Here())
                    store->BuySlot(card.Slot(), card.Center(), Alive(this, [this] { Redraw(nullptr); }));
            };
        }
        for (std::size_t i = 0; i < _elements.size(); ++i) {
            _elements[i]->Host().SetActive(i < offers.size());
            _elements[i]->Host().Name = "Offer" + std::to_string(i + 1);  // so that it can be found by name
            if (i < offers.size()) _elements[i]->Init(offers[i], asking);
        }
        SetActive("Empty", offers.empty());
    }

    std::vector<BotStoreElement*> _elements;
    std::int64_t _shownTime = 0;
};

template Component& AddNamed<BotStoreElement>(Object&);
template Component& AddNamed<DialogBotStore>(Object&);
