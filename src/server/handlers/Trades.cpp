#include "rules/Trades.h"

#include "records/Social.h"
#include "records/requests/Social.h"
#include "rules/Constants.h"
#include "rules/PlayerIds.h"
#include "server/Friendships.h"
#include "server/Stalls.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

using namespace ErrorConsts::Trades;

// An action at the player's own stall. Others may be buying there at the same time.
template <class Request>
Answer<Request> AtStall(Call& call, const Request& request) {
    auto& player = call.farm.player;
    Stalls::FillIn(call.world, player);
    const auto slot = TradeUtils::FindSlot(player, request.Sid, request.FriendsMarket);
    if (!slot) return SLOT_MISSING;
    const Net::AuthResponse::Market before = *slot;
    auto answer = Perform(call, request);
    if (!answer) Stalls::SaveOffer(call.world, player, before, request.FriendsMarket);
    return answer;
}

RefusalOr<Net::Markets::Markets> GetMarkets(Call& call, const Requests::TradesGetMarkets& request) {
    auto& player = call.farm.player;
    if (request.Seq == player.ShortUid) {
        Stalls::FillIn(call.world, player);
        return Net::Markets::Markets{player.Market, player.FriendsMarket};
    }
    if (!Friendships::Are(call.world, player.ShortUid, request.Seq)) return NO_SUCH_SELLER;
    return Stalls::Of(call.world, call.farm, request.Seq);
}

RefusalOr<SharedList<Net::Trade::Trade>> GetTrades(Call& call, const Requests::TradesGetTrades&) {
    return Stalls::OnRadio(call.world, call.farm);
}

RefusalOr<std::vector<std::string>> RefreshTrades(Call& call, const Requests::TradesRefreshTrades& request) {
    constexpr std::int64_t kPause = 5;  // seconds
    OwnFarm& farm = call.farm;
    if (farm.now < ProjectUtils::GetPlayerCustomLong(farm.player, Custom::RefreshTradesTimer) + kPause)
        return REFRESH_IN_PROGRESS;
    return Perform(call, request, [&] {
        // From this time on the radio has other offers.
        ProjectUtils::SetPlayerCustomLong(farm, Custom::RefreshTradesTimer, farm.now);
        std::vector<std::string> ids;
        for (const auto& trade : Stalls::OnRadio(call.world, farm)) ids.push_back(std::to_string(trade->Id));
        return ids;
    });
}

// Buys goods of another player, on the radio or at a friend's stall.
RefusalOr<Net::FriendsBuyResponse::FriendsBuyResponse> Buy(Call& call, const Requests::TradesBuy& request) {
    const OwnFarm& farm = call.farm;
    const auto& me = farm.player;
    if (Refusal refusal = request.May(farm)) return refusal;
    const std::int64_t seller = request.FriendsMarket ? request.Seq : PlayerIds::ShortUidOf(request.Uid);
    if (seller == me.ShortUid) return BUYING_FROM_YOURSELF_IMPOSSIBLE;
    if (request.FriendsMarket && !Friendships::Are(call.world, me.ShortUid, request.Seq)) return NO_SUCH_SELLER;
    const auto sale = request.FriendsMarket ? Stalls::Find(call.world, request.Seq, request.Sid, false)
                                            : Stalls::FindOnRadio(call.world, farm, request.Uid, request.Sid);
    if (sale && !ProjectUtils::IsEnough(farm, sale->Price)) return ErrorConsts::NOT_ENOUGH;
    if (!sale || !Stalls::Buy(call.world, *sale, me.ShortUid, me.Name))
        return Net::FriendsBuyResponse::FriendsBuyResponse{.Expire = true, .Uid = {}};
    Requests::TradesBuy paid = request;
    paid.Cost = sale->Price;
    paid.Goods = sale->Goods;
    return Perform(call, paid, [&] { return Net::FriendsBuyResponse::FriendsBuyResponse{.Expire = false, .Uid = me.Uid}; });
}

constexpr Handler kHandlers[] = {
    On<AtStall<Requests::TradesCancelSell>>,
    On<AtStall<Requests::TradesGetReward>>,
    On<AtStall<Requests::TradesSell>>,
    On<Buy>,
    On<GetMarkets, Access::Reads>,
    On<GetTrades, Access::Reads>,
    On<RefreshTrades>,
};

}  // namespace

std::span<const Handler> TradeHandlers() { return kHandlers; }

}  // namespace Server
