#include "rules/BotStore.h"

#include "base/Lookup.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Social.h"
#include "records/requests/Social.h"
#include "rules/Action.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"

namespace Requests {

using namespace BotStoreUtils;
using namespace ProjectUtils;

namespace {

bool HasStore(const Farm& farm) { return Buildings::CountStanding(farm.player, "bot_store") > 0; }

}  // namespace

Refusal BotStoreBuyNyConsum::May(const Farm& farm) const {
    const auto offer = FindById(farm.player.NyMarket, Slot);
    return offer && offer->Uid.empty() ? Refusal() : ErrorConsts::REFUSED;
}
Consums BotStoreBuyNyConsum::Price(const Farm& farm) const { return {FindById(farm.player.NyMarket, Slot)->Price}; }
Outcome BotStoreBuyNyConsum::Do(OwnFarm& farm) const {
    const auto offer = FindById(farm.player.NyMarket, Slot);
    if (!offer) return {};
    offer->Uid = kSold;
    return {.Gained = {offer->Consum}};
}

Refusal BotStoreRubyRefreshBotStore::May(const Farm& farm) const { return HasStore(farm) ? Refusal() : ErrorConsts::REFUSED; }
Consums BotStoreRubyRefreshBotStore::Price(const Farm& farm) const { return {GetRefreshPrice(farm, UseTicket)}; }
BotStoreRubyRefreshBotStore::Reply BotStoreRubyRefreshBotStore::Draw(const Farm& farm, Dice& dice) const {
    return DrawOffers(farm, dice);
}
Outcome BotStoreRubyRefreshBotStore::Do(OwnFarm& farm, const Reply& offers) const {
    farm.player.NyMarket = offers;
    return {};
}

Refusal BotStoreTimerRefreshBotStore::May(const Farm& farm) const {
    if (!HasStore(farm)) return ErrorConsts::REFUSED;
    const std::int64_t left = GetPlayerCustomLong(farm.player, NY_MARKET_TIMER) - farm.now;
    if (left <= 0) return {};
    return {ErrorConsts::BoatStore::ALREADY_UPDATED, ToJson(BotStoreTimerRefreshBotStoreResponse{left})};
}
BotStoreTimerRefreshBotStore::Reply BotStoreTimerRefreshBotStore::Draw(const Farm& farm, Dice& dice) const {
    return DrawOffers(farm, dice);
}
Outcome BotStoreTimerRefreshBotStore::Do(OwnFarm& farm, const Reply& offers) const {
    farm.player.NyMarket = offers;
    SetPlayerCustomLong(farm, NY_MARKET_TIMER, farm.now + GetRefreshInterval(farm));
    return {};
}

}  // namespace Requests
