#include "game/market/TradeUtils.h"

#include "base/Lookup.h"
#include "game/core/ErrorWindows.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Vibration.h"
#include "game/map/Act.h"
#include "records/Errors.h"
#include "records/Player.h"

namespace TradeUtils {

namespace {

// Errors after which the offer can't be bought any more.
constexpr std::int32_t kGone[] = {ErrorConsts::Trades::BUYING_FROM_YOURSELF_IMPOSSIBLE,
                                  ErrorConsts::Trades::IMPOSSIBLE_RETURN_PURCHASED_PRODUCT,
                                  ErrorConsts::Trades::NO_SUCH_SELLER,
                                  ErrorConsts::Trades::SLOT_MISSING,
                                  ErrorConsts::Trades::OFFER_CHANGED,
                                  ErrorConsts::Trades::NOT_ENOUGH_FOR_OFFER};

bool MustReset(const Callback<>& failed) {
    return ProjectUtils::CallbackCheck(Session::NeedsReset(), ErrorConsts::RESET_PENDING, [failed] { failed(); });
}

void Ask(std::int64_t shortUid, Callback<const Net::Markets::Markets&> callbackEnd, Callback<> callbackFailEnd) {
    if (MustReset(callbackFailEnd)) return;
    SendOperation(Requests::TradesGetMarkets{shortUid}, std::move(callbackEnd), [=] { callbackFailEnd(); });
}

}  // namespace

void GetMyMarkets(Callback<> callbackEnd, Callback<> callbackFailEnd) {
    Ask(
        MyFarm().player.ShortUid,
        [callbackEnd](const Net::Markets::Markets& markets) {
            auto& player = MyFarm().player;
            player.Market = markets.Market;
            player.FriendsMarket = markets.FriendsMarket;
            callbackEnd();
        },
        callbackFailEnd);
}

void GetMarkets(std::int64_t shortUid, Callback<const Net::Markets::Markets&> callbackEnd, Callback<> callbackFailEnd) {
    const auto tell = [callbackEnd](Net::Markets::Markets stall) {
        const auto isClosed = [now = GameClock::Now()](const auto& slot) {
            return !slot->Consum || !slot->Price || ProjectUtils::IsExpired(*slot, now);
        };
        std::erase_if(stall.Market, isClosed);
        std::erase_if(stall.FriendsMarket, isClosed);
        callbackEnd(stall);
    };
    Ask(shortUid, tell, std::move(callbackFailEnd));
}

void GetTrades(Callback<const SharedList<Net::Trade::Trade>&> callbackEnd, Callback<> callbackFailEnd) {
    if (MustReset(callbackFailEnd)) return;
    SendOperation(Requests::TradesGetTrades{}, std::move(callbackEnd), [=] { callbackFailEnd(); });
}

std::string Shorten(const std::string& name, int letters) {
    constexpr int kKept = 10;
    int count = 0;
    std::size_t cut = name.size();
    for (std::size_t i = 0; i < name.size(); ++i) {
        const bool begins = (static_cast<unsigned char>(name[i]) & 0xc0) != 0x80;
        if (begins && count++ == kKept) cut = i;
    }
    return count <= letters ? name : name.substr(0, cut) + "...";
}

void Buy(const Requests::TradesBuy& request, Vec3 place, Callback<Deal> ended) {
    const auto told = [ended](const Outcome* outcome, const ActingOn<Requests::TradesBuy>& acting) {
        const std::int32_t error = acting.Error.Code;
        if (outcome || !Contains(kGone, error)) return ended(outcome ? Deal::Done : Deal::Failed);
        if (ErrorWindows::Error) ErrorWindows::Error([] { return LocalizeManager::Get("market.buyYet"); });
        ended(error == ErrorConsts::Trades::NO_SUCH_SELLER ? Deal::NoSeller : Deal::Gone);
    };
    if (!Act(request, {.From = place, .IsUI = true, .Coming = {request.Goods}, .Sent = [] { Vibration::VibrateShort(); }}, told))
        ended(Deal::Failed);
}

}  // namespace TradeUtils
