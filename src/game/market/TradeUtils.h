#pragma once

#include <string>
#include <vector>

#include "base/Vector.h"
#include "game/core/Callback.h"
#include "records/Social.h"
#include "records/requests/Social.h"
#include "rules/Trades.h"

// What the game asks of the stalls of others and of the radio. What the player does at his own stall are actions (map/Act.h).
namespace TradeUtils {

// The slots of the player's own stall anew, in his record.
void GetMyMarkets(Callback<> callbackEnd = {}, Callback<> callbackFailEnd = {});
// What a friend sells.
void GetMarkets(std::int64_t shortUid, Callback<const Net::Markets::Markets&> callbackEnd, Callback<> callbackFailEnd = {});
void GetTrades(Callback<const SharedList<Net::Trade::Trade>&> callbackEnd, Callback<> callbackFailEnd = {});

// A name of at most so many letters as it is; of a longer one the first ten.
std::string Shorten(const std::string& name, int letters);

enum class Deal { Done, Gone, Failed, NoSeller };
// An action; when the goods are gone, the player hears so. They fly from that place of the screen.
void Buy(const Requests::TradesBuy& request, Vec3 place, Callback<Deal> ended);

}  // namespace TradeUtils
