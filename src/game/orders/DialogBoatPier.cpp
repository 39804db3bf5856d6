#include <algorithm>

#include "engine/Tween.h"
#include "engine/ui/Templates.h"
#include "game/adverts/AdvertisingManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TimeTexts.h"
#include "game/core/events/ProductionEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/orders/BoatPierBehaviour.h"
#include "game/orders/OrderActions.h"
#include "game/orders/PierOrders.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/CustomerSays.h"
#include "game/ui/DefaultElement.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/ProductCells.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buffs.h"
#include "rules/Constants.h"
#include "rules/Orders.h"

using PierOrders::OrderPtr;

static bool IsReady(const Net::AuthResponse::Order& order) {
    const Farm farm = MyFarm();
    return OrderUtils::IsAdvert(farm.player, order) || OrderUtils::IsCovered(farm, order);
}

// An order's card in the pier's window: empty, open, under way or skipped.
class PierElement final : public Component {
 public:
    void Show(const OrderPtr& order, bool selected) {
        _order = order;
        Object& card = Host();
        const Farm farm = MyFarm();
        const bool skipped = order && OrderUtils::IsSkipped(*order), open = order && OrderUtils::IsOpen(*order);
        card.Need("NullContent").SetActive(!order);
        card.Need("Content").SetActive(order && !skipped);
        card.Need("SkippedContent").SetActive(skipped);
        card.Need("Selected").SetActive(selected);
        card.Get<CanvasGroup>()->Alpha = !order || open || skipped || selected ? 1 : 0.5f;
        if (!order) return;
        const bool advert = OrderUtils::IsAdvert(farm.player, *order);
        const bool ready = open && IsReady(*order);
        // A card is green if the order can be completed, otherwise slightly tinted in the customer's colour.
        constexpr float kHint = 0.12f;
        const Color hint = PierOrders::ColorOf(*order) * kHint + Color{1, 1, 1, 1} * (1 - kHint);
        card.Need<Image>("Bg").SetSprite(ready ? "ui/cell_green" : "ui/cell");
        card.Need<Image>("Bg").Tint = ready ? Color{1, 1, 1, 1} : hint;
        card.Need<Image>("SkippedBg").Tint = hint;
        card.Need<Image>("Face").SetSprite("people/icon_" + order->Customer);
        card.Need("Advert").SetActive(advert);
        card.Need("Mark").SetActive(ready);
        // An order may bring rubies and coins, but the card has room for one of them: coins go first.
        const auto& rewards = advert ? farm.player.AdvGifts.front().Rewards : order->Rewards;
        for (const auto& [type, label] : {std::pair{"xp", "Experience"}, {"ruby", "Currency"}, {"coins", "Currency"}})
            for (const auto& reward : rewards)
                if (reward.Type == type) UIUtils::ShowConsum(card.Need(label), reward);
        ShowTime();
    }
    void ShowTime() {
        if (_order && OrderUtils::IsSkipped(*_order))
            Host()
                .Need<Label>("SkipTimer")
                .SetText(ProjectUtils::ParseTimeGood(OrderUtils::GetTimeLeft(*_order, GameClock::Now()), true));
    }
    const OrderPtr& Order() const { return _order; }

 private:
    OrderPtr _order;
};

// The orders of the pier's customers. While the boat is away or has a reward on board, it can't be loaded.
class DialogBoatPier final : public Dialog {
 public:
    void Awake() override {
        for (int i = 0; i < PierOrders::kPlaces; ++i) {
            Object& card = *Templates::Make("PierCard", &Need("Orders"));
            card.Name = "Order" + std::to_string(i + 1);
            _cards.push_back(card.Get<PierElement>());
            card.Get<Button>()->OnClick.Listen(*this, [this, i] { Choose(_cards[std::size_t(i)]->Order()); });
        }
        for (int i = 0; i < kProducts; ++i)
            _needs.push_back(Templates::Make("PierNeed", &Need("NeedElementsContent"))->Get<OrderElement>());
        for (int i = 0; i < kProducts; ++i) {
            _pay.push_back(Templates::Make("PierPay", &Need("NeedElementsContent"))->Get<DefaultElement>());
            _pay.back()->SetGoToProduceProduct(false);
        }
        OnClick("ButtonComplete", [this] { CompleteClick(); });
        OnClick("ButtonSkip", [this] { SkipClick(); });
        OnClick("ButtonGetReward", [this] { GetRewardClick(); });
    }
    void OnEnable() override {
        EventManager::AddListener<E_OrdersUpdate, &DialogBoatPier::Redraw>(this, WhileShown);
        EventManager::AddListener<E_ChangeStorageCapacity, &DialogBoatPier::Redraw>(this, WhileShown);
        EventManager::AddListener<E_ChangeMainConsum, &DialogBoatPier::Redraw>(this, WhileShown);
        EventManager::AddListener<E_BuffUpdate, &DialogBoatPier::Redraw>(this, WhileShown);
        _looksAround = false;
        RefreshContent();
    }
    void OnDisable() override { Tweens::Kill(Need("Gift")); }
    void Update() override {
        const std::int64_t now = GameClock::Now();
        if (std::exchange(_shownTime, now) != now) {
            const auto* pier = BoatPierBehaviour::Here();
            const bool isBack = pier && pier->IsReward();
            if (std::exchange(_isBack, isBack) != isBack) _dirty = true, _looksAround &= isBack;
            ShowTimes();
        }
        if (_dirty) RefreshContent();
    }

 private:
    static constexpr int kProducts = 6;

    void Redraw() { _dirty = true; }  // at most once per frame: many goods may change at once
    void RefreshContent();
    void ShowOrder(const Net::AuthResponse::Order& order);
    void ShowPay(const Net::AuthResponse::Order& order);
    void ShowGift(const std::string& customer);
    void ShowTimes();
    void Choose(const OrderPtr& order);
    void CompleteClick();
    void SkipClick();
    void GetRewardClick();
    void ShowAds(const OrderPtr& order);

    std::vector<PierElement*> _cards;
    std::vector<OrderElement*> _needs;
    std::vector<DefaultElement*> _pay;
    OrderPtr _active;
    std::int64_t _shownTime = 0;
    bool _dirty = false, _isBack = false;
    bool _looksAround = false;  // the player has selected another order while the boat waits with its reward
};

void DialogBoatPier::RefreshContent() {
    _dirty = false;
    const auto orders = PierOrders::ByPlace();
    const auto holds = [&](const OrderPtr& order) { return order && std::count(orders.begin(), orders.end(), order) > 0; };
    if (!holds(_active) || !OrderUtils::IsToDo(_active)) _active = nullptr;
    // The one that has waited longest.
    for (const OrderPtr& order : OrderUtils::OrdersOf(MyFarm().player, OrderUtils::kPier))
        if (!_active && holds(order) && OrderUtils::IsToDo(order)) _active = order;

    // While the boat waits with a reward, the window shows that customer first.
    const auto* pier = BoatPierBehaviour::Here();
    const bool busy = pier && pier->Current();
    const OrderPtr paying = pier && pier->IsReward() && !_looksAround ? pier->Current() : nullptr,
                   shown = paying ? paying : _active;
    for (std::size_t i = 0; i < _cards.size(); ++i) _cards[i]->Show(orders[i], orders[i] && orders[i] == shown);
    SetActive("OrderData", bool(shown));
    SetActive("Orderinfo", !shown);
    SetActive("Customer", bool(shown));
    SetActive("ButtonSkip", _active && !paying && MyFarm().player.Level >= OrderUtils::kSkipsFrom);
    SetActive("ButtonComplete", _active && !busy);
    SetActive("ButtonGetReward", busy);
    if (paying)
        ShowPay(*paying);
    else if (_active)
        ShowOrder(*_active);
    ShowTimes();
}

void DialogBoatPier::ShowPay(const Net::AuthResponse::Order& order) {
    Need<CustomerSays>("Customer").Say(order.Customer, "customer.replic.pays");
    SetActive("BoxContainer", true);
    for (const char* hidden : {"AdsContainer", "ExperienceElement", "MoneyElement", "Regulars"}) SetActive(hidden, false);
    for (OrderElement* need : _needs) need->Host().SetActive(false);
    for (std::size_t i = 0; i < _pay.size(); ++i)
        if (i < order.Rewards.size())
            _pay[i]->Init(order.Rewards[i]);
        else
            _pay[i]->Host().SetActive(false);
}

void DialogBoatPier::ShowOrder(const Net::AuthResponse::Order& order) {
    const Farm farm = MyFarm();
    for (DefaultElement* pay : _pay) pay->Host().SetActive(false);
    SetActive("Regulars", true);
    const bool advert = OrderUtils::IsAdvert(farm.player, order);
    const bool hasNoAdverts = BuffUtils::ExistPlayerAdsBuff(farm);  // then the reward comes without one
    Need<CustomerSays>("Customer")
        .Say(order.Customer, !advert        ? OrderUtils::GetWords(order)
                             : hasNoAdverts ? "customer.replic.present"
                                            : "customer.replic.advert");
    SetKey("AdsHint", hasNoAdverts ? "window.DialogBoatPier.present" : "window.DialogBoatPier.advert");
    if (advert) Need<CustomerSays>("Customer").StandBefore("ads");
    SetActive("BoxContainer", !advert);
    SetActive("AdsContainer", advert);
    for (std::size_t i = 0; i < _needs.size(); ++i)
        if (i < order.Products.size())
            _needs[i]->Init(order.Products[i]);
        else
            _needs[i]->Host().SetActive(false);
    for (const auto& reward : advert ? farm.player.AdvGifts.front().Rewards : order.Rewards)
        if (reward.Type == "xp")
            Need<DefaultElement>("ExperienceElement").Init(reward);
        else if (reward.Type == "coins" || (advert && reward.Type == "ruby"))
            Need<DefaultElement>("MoneyElement").Init(reward);
    SetKey("ButtonComplete", !advert ? "ui.load" : hasNoAdverts ? "ui.take" : "ui.watch");
    UIUtils::ShowReady(Need("ButtonComplete"), IsReady(order));
    Object& icon = Need("ButtonComplete").Need("Icon");
    icon.SetActive(advert);
    icon.Get<Image>()->SetSprite(hasNoAdverts ? "icons/gift" : "icons/advert");
    ShowGift(order.Customer);
}

void DialogBoatPier::ShowGift(const std::string& customer) {
    const Farm farm = MyFarm();
    const std::int64_t every = ProjectUtils::GetConstLong(farm, "giftEveryOrder"),
                       done = ProjectUtils::GetPlayerCustomLong(farm.player, CustomKey::CounterOf(customer));
    const bool next = done >= every - 1;
    Need<Image>("CustomerSlider").Fill.amount = next ? 1 : std::clamp(float(done) / float(every - 1), 0.f, 1.f);
    if (next)
        SetKey("GiftCount", "window.DialogBoatPier.giftNow");
    else
        SetText("GiftCount", std::to_string(done) + "/" + std::to_string(every - 1));
    // Every customer gives presents of their own.
    SetText("GiftFrom", [customer] {
        return LocalizeManager::Get("window.DialogBoatPier.gift", {{"name", LocalizeManager::Get("dialogs." + customer)}});
    });
    const auto gift = OrderUtils::GetGift(farm, customer);
    const auto* special = gift.empty() ? nullptr : farm.config.FindProduct(gift[0].Type);
    SetSprite("Gift", special && special->IsSpecial ? "icons/" + special->Id : "icons/gift");
    Object& picture = Need("Gift");
    Tweens::Kill(picture);
    picture.SetScale(Vec2{1, 1});
    if (next) ScaleTo(picture, 1.15f, 1).SetEase(Ease::InOutSine).SetLoops(-1, LoopType::Yoyo);
}

void DialogBoatPier::ShowTimes() {
    for (PierElement* card : _cards) card->ShowTime();
    const auto* pier = BoatPierBehaviour::Here();
    const OrderPtr current = pier ? pier->Current() : nullptr;
    SetActive("BoatNews", current != nullptr);
    if (!current && _active) OrderUtils::TellOfSkipping(Need<Label>("BoatNews"), *_active);
    if (!current) return;
    const bool away = OrderUtils::IsAway(*current, GameClock::Now());
    SetKey("BoatNews", away ? "window.DialogBoatPier.away" : "window.DialogBoatPier.back");
    Object& button = Need("ButtonGetReward");
    button.Get<Button>()->Interactable = !away;
    button.Get<UIEffect>()->Factor = away ? 1 : 0;
    button.Need("Icon").SetActive(!away);
    if (away)
        SetText("ButtonGetReward", ProjectUtils::ParseTimeGood(OrderUtils::GetTimeLeft(*current, GameClock::Now()), true));
    else
        SetKey("ButtonGetReward", "ui.take");
}

void DialogBoatPier::Choose(const OrderPtr& order) {
    if (!OrderUtils::IsToDo(order)) return;
    _active = order;
    _looksAround = true;
    RefreshContent();
}

void DialogBoatPier::CompleteClick() {
    auto* pier = BoatPierBehaviour::Here();
    if (!pier || !_active) return;
    if (OrderUtils::IsAdvert(MyFarm().player, *_active)) return ShowAds(_active);
    // If the player lacks goods and doesn't buy them, the order stays selected.
    pier->Complete(_active, StillOpen(this, [] { DialogSystem::CloseAll(true); }));
}

void DialogBoatPier::SkipClick() {
    auto* pier = BoatPierBehaviour::Here();
    if (!pier || !_active || !pier->Skip(_active)) return;
    _active = nullptr;
    RefreshContent();
}

void DialogBoatPier::GetRewardClick() {
    const Object& goods = Need(_looksAround ? "ButtonGetReward" : "BoxContainer");
    if (auto* pier = BoatPierBehaviour::Here()) pier->Recreate({}, goods.WorldPosition());
}

void DialogBoatPier::ShowAds(const OrderPtr& order) {
    auto* adverts = AdvertisingManager::Instance();
    if (!adverts) return;
    if (!adverts->IsRewardedReady()) return AdvertisingManager::TellNotReady();
    const Ref<BoatPierBehaviour> pier = BoatPierBehaviour::Here();
    if (!pier) return;
    adverts->TryShowRewardedIfReady(
        [kind = pier->StaticData()] { AnalyticsManager::Advertising(ActionGroup::pier, ActionName::pier_reward, kind); },
        [pier, order, window = Ref(*this)](bool watched) {
            if (!watched) return;
            if (window) window->_active = nullptr;  // the order stays open, but now it is the next customer's turn
            if (pier) pier->CompleteAdv(order);
        });
}

template Component& AddNamed<DialogBoatPier>(Object&);
template Component& AddNamed<PierElement>(Object&);
