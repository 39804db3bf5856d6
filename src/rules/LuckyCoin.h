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
std::string GetCoinBonusWithRule(double value);  // "x1.5"
void Remove(OwnFarm& farm);
// At a login: now and then there is a coin to be found.
void Welcome(OwnFarm& farm, Dice& dice);

}  // namespace LuckyCoinUtils
