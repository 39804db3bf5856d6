#pragma once

#include <string>
#include <vector>

#include "base/Vector.h"
#include "game/core/Callback.h"
#include "records/Social.h"
#include "records/requests/Social.h"
#include "rules/Trades.h"

// Requests to the server about other players' stalls and the radio. What players do at their own stall are actions (map/Act.h).
namespace TradeUtils {

// Loads the slots of the player's own stall into the player's record.
void GetMyMarkets(Callback<> callbackEnd = {}, Callback<> callbackFailEnd = {});
// Loads what a friend sells, without empty slots and ended sales.
void GetMarkets(std::int64_t shortUid, Callback<const Net::Markets::Markets&> callbackEnd, Callback<> callbackFailEnd = {});
void GetTrades(Callback<const SharedList<Net::Trade::Trade>&> callbackEnd, Callback<> callbackFailEnd = {});

// Returns a name of at most `letters` letters unchanged, and of a longer one the first ten with "..." behind them.
std::string Shorten(const std::string& name, int letters);

enum class Deal { Done, Gone, Failed, NoSeller };
// Buys an offer. If the goods are gone, a window tells the player. They fly from `place` on the screen.
void Buy(const Requests::TradesBuy& request, Vec3 place, Callback<Deal> ended);

}  // namespace TradeUtils
