#pragma once

#include <string>
#include <string_view>

#include "rules/Farm.h"

class Dice;
namespace Net::AuthResponse {
struct LuckyCoin;
}
namespace Net::Static {
struct LuckyCoinData;
}

// A coin that some players find. Once it was spun it multiplies the next pack that they buy.
namespace LuckyCoinUtils {

const Net::AuthResponse::LuckyCoin& CoinOf(const Farm& farm);
const Net::Static::LuckyCoinData* DataOf(const Farm& farm);  // null where the player's level has none
enum class LuckyCoinState : int { Enable, Disable, Activated };
LuckyCoinState StateOf(const Farm& farm);
bool IsAvaliable(const Farm& farm);
bool IsActivated(const Farm& farm);
// Whether it multiplies what the store sells under this id.
bool IsEnableBonusFromLuckyCoin(const Farm& farm, std::string_view storeId);
// Whether that coin multiplies what was paid for then. Asked when the payment arrives, which may be days later.
bool Multiplies(const Farm& farm, std::string_view coinId, std::string_view storeId, std::int64_t paidAt);
void Remove(OwnFarm& farm);
// Lets it go when its time is over: whether it did. An open bank keeps it for a while, so that prices on the screen hold.
bool End(OwnFarm& farm, bool isBankOpen);
// At a login: now and then there is a coin to be found.
void Welcome(OwnFarm& farm, Dice& dice);

}  // namespace LuckyCoinUtils
