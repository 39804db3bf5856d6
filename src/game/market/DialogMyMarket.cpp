#include "game/market/DialogMyMarket.h"

#include <algorithm>

#include "base/StringUtils.h"
#include "engine/Time.h"
#include "engine/draw/TextLayout.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/events/SocialEvents.h"
#include "game/friends/FriendElement.h"
#include "game/friends/FriendUtils.h"
#include "game/map/BuildingUtils.h"
#include "game/market/FriendMarketElement.h"
#include "game/market/MyMarketBehaviour.h"
#include "game/market/MyMarketElement.h"
#include "game/market/TradeUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "rules/PlayerIds.h"
#include "rules/Timers.h"

void DialogMyMarket::Awake() {
    OnClick("ButtonPrev", [this] { ChooseSeller(SellerBeside(-1)); });
    OnClick("ButtonNext", [this] { ChooseSeller(SellerBeside(1)); });
    _timer.Add<&DialogMyMarket::TryUpdateMarkets>(this);
}

void DialogMyMarket::OnEnable() {
    _timer.Start();
    SetActive("Battery", BuildingUtils::GetBuildingCountOnMap("radio") > 0);
    SetKey("Description", "enought.battery.hint", {{"coins", StringUtils::PrettyBigNumber(ProjectUtils::GetCoinsToBattery())}});
    EventManager::AddListener<E_FriendsUpdate, &DialogMyMarket::OnFriendsUpdate>(this, WhileShown);
}

void DialogMyMarket::Update() {
    constexpr double kPatience = 0.5;  // seconds until the waiting sign appears
    _timer.Tick();
    const auto isShown = [this] { return Need<CanvasGroup>("Stall").Alpha > 0 && _friends[_currentIndex].shortUid == _chosen; };
    SetActive("WaitResponse", _waitResponse && Time::RealNow() - _loadingSince >= kPatience && !isShown());
}

void DialogMyMarket::OnDisable() {
    _timer.Stop();
    if (auto* stall = BuildingUtils::GetBehaviourByBuildingType<MyMarketBehaviour>("market")) stall->CheckIfSellAny();
}

// ---- whose stall is shown

bool DialogMyMarket::IsOwn() const { return _currentIndex + 1 >= _friends.size(); }

void DialogMyMarket::Activate(std::int64_t shortUid) {
    FindSellers(_chosen = shortUid);
    _updatedMarkets.clear();
    _currentFriendMarkets = {};
    RedrawFriendButton();
    Need<CanvasGroup>("Stall").Alpha = 0;  // invisible until its goods are known
    Open();
    ChooseSeller(_friends[_currentIndex].shortUid);
    if (IsOwn()) LoadFriends();
}

// The seller who is shown, or will be next, stays in the list even with nothing left to sell.
void DialogMyMarket::FindSellers(std::int64_t shown) {
    const auto& player = MyFarm().player;
    const bool mayBuy = FriendUtils::MayVisit(MyFarm());
    _friends.clear();
    for (const auto& [seq, look] : player.Friends->List)
        if ((mayBuy && look->Market) || seq == shown || seq == _chosen) _friends.push_back({seq, look});
    auto self = std::make_shared<Net::AuthResponse::Friend>();
    self->Name = player.Name;
    self->Level = player.Level;
    _friends.push_back({player.ShortUid, std::move(self)});
    const auto found = std::ranges::find(_friends, shown, &Seller::shortUid);
    _currentIndex = std::size_t(std::min(found, _friends.end() - 1) - _friends.begin());
}

void DialogMyMarket::OnFriendsUpdate() {
    if (_friends.empty()) return;
    const bool wasOwn = IsOwn();
    FindSellers(_friends[_currentIndex].shortUid);
    RedrawFriendButton();
    if (IsOwn() && !wasOwn) ChooseSeller(_friends.back().shortUid);  // the seller who was shown is no friend any more
}

// Loads the friends' lists again, as somebody may have begun to sell. Only needed when the player opens their own stall: a
// friend's stall is opened from the friends' panel, which has just loaded the lists.
void DialogMyMarket::LoadFriends() {
    constexpr std::int64_t kLoadAgainAfter = 5;  // seconds
    const Farm farm = MyFarm();
    if (farm.player.Friends->List.empty() || farm.now < _friendsLoadedAt + kLoadAgainAfter) return;
    _friendsLoadedAt = farm.now;
    FriendUtils::GetFriends();
}

std::int64_t DialogMyMarket::SellerBeside(int step) const {
    const auto count = int(_friends.size());
    return _friends[std::size_t((int(_currentIndex) + step + count) % count)].shortUid;
}

void DialogMyMarket::ChooseSeller(std::int64_t seller) {
    _chosen = seller;
    if (seller == _friends.back().shortUid)
        ShowChosen();
    else
        LoadChosen();
}

// Loads one stall at a time. If the player has chosen another one meanwhile, that is loaded next.
void DialogMyMarket::LoadChosen() {
    if (_waitResponse) return;
    _waitResponse = true;
    _loadingSince = Time::RealNow();
    const auto loaded = [this, seller = _chosen] {
        _waitResponse = false;
        seller == _chosen ? ShowChosen() : LoadChosen();
    };
    const Callback<> failed = Alive(this, [this] {
        _waitResponse = false;
        const bool nothingShown = Need<CanvasGroup>("Stall").Alpha == 0;
        if (nothingShown)
            ChooseSeller(_friends.back().shortUid);
        else
            _chosen = _friends[_currentIndex].shortUid;
    });
    if (_chosen == _friends.back().shortUid) return TradeUtils::GetMyMarkets(Alive(this, loaded), failed);
    TradeUtils::GetMarkets(_chosen,
                           Alive(this,
                                 [this, loaded](const Net::Markets::Markets& markets) {
                                     _currentFriendMarkets = markets;
                                     loaded();
                                 }),
                           failed);
}

void DialogMyMarket::ShowChosen() {
    const auto found = std::ranges::find(_friends, _chosen, &Seller::shortUid);
    if (found == _friends.end()) return;
    const auto index = std::size_t(found - _friends.begin());
    if (std::exchange(_currentIndex, index) != index) _updatedMarkets.clear();
    RedrawFriendButton();
    ReInit();
}

void DialogMyMarket::RedrawFriendButton() {
    const bool own = IsOwn();
    SetActive("OwnRows", own);
    SetActive("FriendRow", !own);
    SetKey("Title", own ? "window.DialogMyMarket" : "window.MenuFriends.market");
    const Seller& shown = _friends[_currentIndex];
    if (!own) {
        Need<FriendElement>("FriendHeader").Init(shown.shortUid, shown.look);
        SetText("FriendName", EscapeTags(ProjectUtils::GetUserName(shown.shortUid, shown.look->Name)));
    }
    for (const auto& [button, step] : {std::pair("ButtonPrev", -1), std::pair("ButtonNext", 1)}) {
        SetActive(button, _friends.size() > 1 && !Session::OnFriendFarm());
        const Seller& next = *std::ranges::find(_friends, SellerBeside(step), &Seller::shortUid);
        const bool home = next.shortUid == _friends.back().shortUid;
        Need(button).Need("OwnFace").SetActive(home);
        Need(button).Need("FriendFace").SetActive(!home);
        if (!home) Need(button).Need<FriendElement>("FriendFace").Init(next.shortUid, next.look);
    }
}

// ---- the goods

void DialogMyMarket::ReInit() {
    if (IsOwn()) {
        ReInitRow("RadioRow", false, _elementsForRadio);
        ReInitRow("FriendsRow", true, _elementsForFriend);
    } else {
        ReInitFriend();
    }
    UpdateLayout(Host());
    Need<CanvasGroup>("Stall").Alpha = 1;
}

// The slots, and after them a card that sells the next one.
void DialogMyMarket::ReInitRow(std::string_view list, bool forFriends, std::vector<MyMarketElement*>& cards) {
    const Farm farm = MyFarm();
    const auto& slots = TradeUtils::GetRow(farm.player, forFriends);
    while (cards.size() <= slots.size())
        cards.push_back(Templates::Make("MarketCard", &Need(list).Need("Content"))->Get<MyMarketElement>());
    for (std::size_t i = 0; i < cards.size(); ++i) {
        const bool isNext = i == slots.size() && TradeUtils::GetSlotPrice(farm, forFriends);
        cards[i]->Host().SetActive(i < slots.size() || isNext);
        cards[i]->Host().Name = (forFriends ? "Friends" : "Radio") + std::to_string(i + 1);  // so that it can be found by name
        if (cards[i]->Host().ActiveSelf()) cards[i]->Init(i < slots.size() ? slots[i] : nullptr, *this, forFriends);
    }
}

void DialogMyMarket::ReInitFriend() {
    const auto& slots = _currentFriendMarkets.FriendsMarket;
    auto& cards = _elementsFriendForFriends;
    while (cards.size() < slots.size()) {
        cards.push_back(Templates::Make("FriendMarketCard", &Need("FriendOffers"))->Get<FriendMarketElement>());
        cards.back()->NoSeller = [this] { Activate(FarmOnScreen().player.ShortUid); };
    }
    for (std::size_t i = 0; i < cards.size(); ++i) {
        cards[i]->Host().SetActive(i < slots.size());
        cards[i]->Host().Name = "Offer" + std::to_string(i + 1);  // so that it can be found by name
        if (i < slots.size()) cards[i]->Init(_friends[_currentIndex].shortUid, slots[i]);
    }
    SetActive("Empty", slots.empty());
    RedrawHint();
}

void DialogMyMarket::RedrawHint() {
    SetActive("HowToBuy", std::ranges::any_of(_elementsFriendForFriends, [](const FriendMarketElement* card) {
                  return card->Host().ActiveSelf() && !card->IsSold();
              }));
}

void DialogMyMarket::RedrawMarkets() {
    if (IsOpen() && IsOwn()) TryUpdateMarkets();
}

void DialogMyMarket::TryUpdateMarkets() {
    if (!Host().ActiveSelf() || _friends.empty() || _waitResponse) return;
    RedrawHint();
    // A friend's cards move up when one of them disappears. That must not happen under the player's finger.
    if (!IsOwn() && !HandRests()) return;
    const Farm farm = MyFarm();
    bool ended = false;
    const auto look = [&](const auto& slots) {
        for (const auto& slot : slots)
            if (slot->Consum && ProjectUtils::IsExpired(*slot, farm.now)) ended |= _updatedMarkets.insert(slot->Id).second;
    };
    look(IsOwn() ? farm.player.Market : _currentFriendMarkets.Market);
    look(IsOwn() ? farm.player.FriendsMarket : _currentFriendMarkets.FriendsMarket);
    if (ended) return LoadChosen();
    for (auto* row : {&_elementsForRadio, &_elementsForFriend})
        for (MyMarketElement* card : *row)
            if (card->Host().Active()) card->Redraw();
}

template Component& AddNamed<DialogMyMarket>(Object&);
