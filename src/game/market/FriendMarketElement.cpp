#include "game/market/FriendMarketElement.h"

#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/friends/FriendUtils.h"
#include "game/market/TradeUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/static/Farm.h"

void FriendMarketElement::Init(std::int64_t shortUid, std::shared_ptr<const Net::AuthResponse::Market> market) {
    // What the player has bought stays marked as sold until the stall is loaded again.
    if (_market != market) _sold = false;
    _shortUid = shortUid;
    _market = std::move(market);
    Redraw();
}

bool FriendMarketElement::NeedsLevel() const { return _product && MyFarm().player.Level < _product->NeedLevel; }

void FriendMarketElement::Redraw() {
    _product = ProjectUtils::GetProductDataById(_market->Consum->Type);
    Show(*_market->Consum, *_market->Price, NeedsLevel() ? Look::Locked : _sold ? Look::Sold : Look::Offered);
}

void FriendMarketElement::OnClick() {
    if (!_market) return;
    if (_waitResponse) return Tell(LocalizeManager::Get("market.coming"));
    if (NeedsLevel()) return Tell(LocalizeManager::Get("produce.needLevel", {{"level", std::to_string(_product->NeedLevel)}}));
    if (_sold) return Tell(LocalizeManager::Get("market.selled"));
    if (!ProjectUtils::CheckIsCanGet(*_market->Consum)) return;
    _waitResponse = true;
    const auto market = _market;
    const Callback<TradeUtils::Deal> ended = Alive(this, [this, market, seller = _shortUid](TradeUtils::Deal deal) {
        _waitResponse = false;
        const bool isStillThere = Host().Active() && seller == _shortUid;
        if (deal == TradeUtils::Deal::NoSeller && NoSeller && isStillThere) return NoSeller();
        if (deal == TradeUtils::Deal::Failed || market != _market) return;
        _sold = true;
        Redraw();
    });
    const Requests::TradesBuy request{market->Id, market->Uid, true, true, _shortUid, *market->Consum, *market->Price};
    TradeUtils::Buy(request, Place(), [ended, seller = _shortUid](TradeUtils::Deal deal) {
        if (deal == TradeUtils::Deal::NoSeller) FriendUtils::RemoveUserFromFriends(seller);
        ended(deal);
    });
}

template Component& AddNamed<FriendMarketElement>(Object&);
