#include "game/market/DialogRadioMarket.h"

#include <algorithm>

#include "engine/draw/TextLayout.h"
#include "engine/ui/Templates.h"
#include "game/core/ErrorWindows.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SocialEvents.h"
#include "game/map/Act.h"
#include "game/map/BuildingUtils.h"
#include "game/market/OfferElement.h"
#include "game/market/RadioBehaviour.h"
#include "game/market/TradeUtils.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "rules/PlayerIds.h"

namespace {

constexpr std::string_view kBot = "1";

RadioBehaviour* Radio() { return BuildingUtils::GetBehaviourByBuildingType<RadioBehaviour>("radio"); }

}  // namespace

// An offer on the radio. A tap buys it.
class RadioMarketElement final : public OfferElement {
 public:
    void Init(std::shared_ptr<Net::Trade::Trade> item, bool isWaiting) {
        TradeItem = std::move(item);
        const auto& trade = *TradeItem;
        const bool bot = trade.Owner == kBot;
        Host().Need<Image>("UserAvatar").SetSprite(bot ? std::string("people/icon_gustav") : AvatarOf(trade));
        Host().Need<Label>("UserName").SetText(EscapeTags(bot ? LocalizeManager::Get("order.gustav") : GetPlayerName(trade)));
        Show(trade.Consum, trade.Price, !IsOffered() ? Look::Sold : isWaiting ? Look::Waiting : Look::Offered);
    }

    static std::string AvatarOf(const Net::Trade::Trade& trade) {
        const std::int64_t seller = PlayerIds::ShortUidOf(trade.Owner);
        return seller < 0 ? "people/user_ava" : UIUtils::AvatarOf(seller);
    }
    static std::string GetPlayerName(const Net::Trade::Trade& trade) {
        if (!trade.Name.empty()) return TradeUtils::Shorten(trade.Name, 13);
        if (trade.Owner.empty()) return "User";
        return "User[" + (trade.Owner.size() <= 8 ? trade.Owner : trade.Owner.substr(0, 5) + "...") + "]";
    }

    void OnClick() override {
        const auto* radio = Radio();
        const std::string& me = MyFarm().player.Uid;
        if (!radio || !IsOffered() || TradeItem->Owner == me) return;
        if (_waitResponse) return Tell(LocalizeManager::Get("market.coming"));
        if (radio->BlockBuyItems) return Tell(LocalizeManager::Get("radio.refreshLimit"));
        const auto trade = TradeItem;
        if (!ProjectUtils::CheckIsCanGet(trade->Consum)) return;
        _waitResponse = true;
        const Callback<> ended = Alive(this, [this] { _waitResponse = false; });
        TradeUtils::Buy({trade->Id, trade->Owner, true, false, 0, trade->Consum, trade->Price}, Place(),
                        [ended, trade](TradeUtils::Deal deal) {
                            if (deal != TradeUtils::Deal::Failed) trade->InActive = true;  // until the offers are loaded again
                            ended();
                            EventManager::TriggerEvent(E_RadioMarketUpdate{});
                        });
    }

 private:
    bool IsOffered() const { return ProjectUtils::IsInProgress(*TradeItem) && TradeItem->Uid.empty() && !TradeItem->InActive; }

    std::shared_ptr<Net::Trade::Trade> TradeItem;
    bool _waitResponse = false;
};

void DialogRadioMarket::Awake() {
    OnClick("ButtonRefresh", [this] { Refresh(); });
}

void DialogRadioMarket::OnEnable() {
    EventManager::AddListener<E_RadioMarketUpdate, &DialogRadioMarket::OnBought>(this, WhileShown);
    EventManager::AddListener<E_ChangeMainConsum, &DialogRadioMarket::Redraw>(this, WhileShown);
}

// Offers end while the window is open.
void DialogRadioMarket::Update() {
    const std::int64_t now = GameClock::Now();
    if (std::exchange(_shownTime, now) != now) Redraw();
}

void DialogRadioMarket::Activate(SharedList<Net::Trade::Trade> trades) {
    _trades = std::move(trades);
    std::ranges::stable_sort(_trades, {}, [](const auto& trade) { return trade->Id; });
    Redraw();
    if (!Host().ActiveSelf()) Open();
}

void DialogRadioMarket::Redraw() {
    SetText("Info", std::to_string(ProjectUtils::GetTotalConsumAmount("battery")));
    UIUtils::ShowPrice(Need("RefreshPrice"), {"battery", 1});
    while (_elements.size() < _trades.size())
        _elements.push_back(Templates::Make("RadioCard", &Need("Offers"))->Get<RadioMarketElement>());
    for (std::size_t i = 0; i < _elements.size(); ++i) {
        _elements[i]->Host().SetActive(i < _trades.size());
        _elements[i]->Host().Name = "Trade" + std::to_string(i + 1);  // so that it can be found by name
        if (i < _trades.size()) _elements[i]->Init(_trades[i], _areCardsWaiting);
    }
}

// Called after each attempt to buy. Other players buy here too, so the offers are loaded again.
void DialogRadioMarket::OnBought() {
    Redraw();
    AtRest("UpdateTrades", [this] { UpdateTrades(); });
}

void DialogRadioMarket::SetLoading(bool loading) {
    constexpr float kPatience = 0.5f;  // seconds until the cards turn grey
    if (auto* radio = Radio()) radio->BlockBuyItems = loading;
    const auto show = [this, loading] {
        if (std::exchange(_areCardsWaiting, loading) != loading) Redraw();
    };
    CancelInvoke("ShowLoading");
    loading ? Invoke("ShowLoading", kPatience, show) : show();
}

void DialogRadioMarket::UpdateTrades() {
    // The player may have asked for new offers meanwhile. Then these ones can't be bought any more.
    const auto loaded = [this] { SetLoading(IsAsked(Requests::TradesRefreshTrades::kMethod.Alone)); };
    SetLoading(true);
    TradeUtils::GetTrades(Alive(this,
                                [this, loaded](const SharedList<Net::Trade::Trade>& trades) {
                                    loaded();
                                    if (Host().ActiveSelf()) Activate(trades);
                                }),
                          Alive(this, loaded));
}

void DialogRadioMarket::Refresh() {
    using Request = Requests::TradesRefreshTrades;
    Act(Request{},
        {.From = {Need("ButtonRefresh").Rect->OnScreen().Center(), 0},
         .IsUI = true,
         .PayLater = true,
         .Sent = Alive(this, [this] { SetLoading(true); })},
        Alive(this, [this](const Outcome* outcome, const ActingOn<Request>& acting) {
            if (outcome) return UpdateTrades();
            SetLoading(false);
            if (acting.Error.Code == ErrorConsts::Trades::REFRESH_IN_PROGRESS && ErrorWindows::Error)
                ErrorWindows::Error([] { return LocalizeManager::Get("radio.refreshLimit"); });
        }));
}

template Component& AddNamed<DialogRadioMarket>(Object&);
template Component& AddNamed<RadioMarketElement>(Object&);
