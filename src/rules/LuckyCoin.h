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

// The lucky coin, which the player finds from time to time. Spinning it activates it for some time. It then multiplies the next
// pack of coins or rubies that the player buys, and is used up.
namespace LuckyCoinUtils {

const Net::AuthResponse::LuckyCoin& CoinOf(const Farm& farm);
const Net::Static::LuckyCoinData* DataOf(const Farm& farm);  // null when there is none at the player's level
enum class LuckyCoinState : int { Enable, Disable, Activated };
LuckyCoinState StateOf(const Farm& farm);
bool IsAvaliable(const Farm& farm);
bool IsActivated(const Farm& farm);
// Whether it is active and multiplies the pack with this id in the store.
bool IsEnableBonusFromLuckyCoin(const Farm& farm, std::string_view storeId);
// Whether the coin with that id multiplies a pack that was paid at the time `paidAt`. The payment may arrive days later.
bool Multiplies(const Farm& farm, std::string_view coinId, std::string_view storeId, std::int64_t paidAt);
void Remove(OwnFarm& farm);
// Ends an expired coin, and returns whether it did. While the bank's window is open the coin is kept for some more time, so
// that the prices shown stay valid.
bool End(OwnFarm& farm, bool isBankOpen);
// Gives the player a new coin if its time has come, but none while the last one still multiplies payments.
void Renew(OwnFarm& farm, Dice& dice);

}  // namespace LuckyCoinUtils
