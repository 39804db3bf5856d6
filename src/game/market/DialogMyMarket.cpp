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
    OnClick("ButtonPrev", [this] { Want(Beside(-1)); });
    OnClick("ButtonNext", [this] { Want(Beside(1)); });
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
    const auto isShown = [this] { return Need<CanvasGroup>("Stall").Alpha > 0 && _friends[_currentIndex].shortUid == _wanted; };
    SetActive("WaitResponse", _waitResponse && Time::RealNow() - _askedAt >= kPatience && !isShown());
}

void DialogMyMarket::OnDisable() {
    _timer.Stop();
    if (auto* stall = BuildingUtils::GetBehaviourByBuildingType<MyMarketBehaviour>("market")) stall->CheckIfSellAny();
}

// ---- whose stall is shown

bool DialogMyMarket::IsOwn() const { return _currentIndex + 1 >= _friends.size(); }

void DialogMyMarket::Activate(std::int64_t shortUid) {
    FindSellers(_wanted = shortUid);
    _updatedMarkets.clear();
    _currentFriendMarkets = {};
    RedrawFriendButton();
    Need<CanvasGroup>("Stall").Alpha = 0;  // invisible until its goods are known
    Open();
    Want(_friends[_currentIndex].shortUid);
    if (IsOwn()) AskWhoSells();
}

// The seller who is shown, or will be next, stays in the list even with nothing left to sell.
void DialogMyMarket::FindSellers(std::int64_t shown) {
    const auto& player = MyFarm().player;
    const bool mayBuy = FriendUtils::MayVisit(MyFarm());
    _friends.clear();
    for (const auto& [seq, look] : player.Friends->List)
        if ((mayBuy && look->Market) || seq == shown || seq == _wanted) _friends.push_back({seq, look});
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
    if (IsOwn() && !wasOwn) Want(_friends.back().shortUid);  // the seller who was shown is no friend any more
}

// Loads the friends' lists again, as somebody may have begun to sell. Only needed when the own stall is opened: a friend's one
// is opened from the friends' panel, which has just loaded them.
void DialogMyMarket::AskWhoSells() {
    constexpr std::int64_t kAskAgainAfter = 5;  // seconds
    const Farm farm = MyFarm();
    if (farm.player.Friends->List.empty() || farm.now < _askedWhoSellsAt + kAskAgainAfter) return;
    _askedWhoSellsAt = farm.now;
    FriendUtils::GetFriends();
}

std::int64_t DialogMyMarket::Beside(int step) const {
    const auto count = int(_friends.size());
    return _friends[std::size_t((int(_currentIndex) + step + count) % count)].shortUid;
}

void DialogMyMarket::Want(std::int64_t seller) {
    _wanted = seller;
    if (seller == _friends.back().shortUid)
        ShowWanted();
    else
        Ask();
}

// Loads one stall at a time. If the player has chosen another one meanwhile, that is loaded next.
void DialogMyMarket::Ask() {
    if (_waitResponse) return;
    _waitResponse = true;
    _askedAt = Time::RealNow();
    const auto heard = [this, seller = _wanted] {
        _waitResponse = false;
        seller == _wanted ? ShowWanted() : Ask();
    };
    const Callback<> failed = Alive(this, [this] {
        _waitResponse = false;
        const bool nothingShown = Need<CanvasGroup>("Stall").Alpha == 0;
        if (nothingShown)
            Want(_friends.back().shortUid);
        else
            _wanted = _friends[_currentIndex].shortUid;
    });
    if (_wanted == _friends.back().shortUid) return TradeUtils::GetMyMarkets(Alive(this, heard), failed);
    TradeUtils::GetMarkets(_wanted,
                           Alive(this,
                                 [this, heard](const Net::Markets::Markets& markets) {
                                     _currentFriendMarkets = markets;
                                     heard();
                                 }),
                           failed);
}

void DialogMyMarket::ShowWanted() {
    const auto found = std::ranges::find(_friends, _wanted, &Seller::shortUid);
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
        const Seller& next = *std::ranges::find(_friends, Beside(step), &Seller::shortUid);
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
    if (ended) return Ask();
    for (auto* row : {&_elementsForRadio, &_elementsForFriend})
        for (MyMarketElement* card : *row)
            if (card->Host().Active()) card->Redraw();
}

template Component& AddNamed<DialogMyMarket>(Object&);
