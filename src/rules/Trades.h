#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>

#include "records/Consum.h"
#include "rules/Farm.h"

namespace Net::AuthResponse {
struct Market;
}

// The player's market stall has two rows of slots. Goods in one are offered to all players by radio, goods in the other to
// friends. If no player buys them in time, the bot does. The money stays in the slot until the player collects it.
namespace TradeUtils {

using Slot = Net::AuthResponse::Market;

enum class SlotState { Empty, OnSale, SoldToPlayer, SoldToBot };
SlotState GetState(const Slot& slot, std::int64_t now);
inline bool IsSold(SlotState state) { return state == SlotState::SoldToPlayer || state == SlotState::SoldToBot; }

const SharedList<Slot>& GetRow(const Net::AuthResponse::Player& player, bool forFriends);
std::shared_ptr<Slot> FindSlot(const Net::AuthResponse::Player& player, std::int64_t id, bool forFriends);
// The price of another slot. Empty when the row has the maximum, or when there is no stall.
std::optional<Net::AuthResponse::Consum> GetSlotPrice(const Farm& farm, bool forFriends);

// How many units of a product fit into one slot.
std::int64_t GetMostUnits(const Farm& farm, const Net::Static::ProductData& product);
struct PriceRange {
    std::int64_t Lowest, Highest;
};
PriceRange GetPrices(const Farm& farm, const Net::Static::ProductData& product, std::int64_t units);
// Seconds until the bot buys the goods.
std::int64_t GetSaleDuration(const Farm& farm, const Net::Static::ProductData& product, std::int64_t price, bool forFriends);

// Sales by radio also earn batteries, which the radio needs. GetCoinsToBattery is the number of coins for one battery.
std::int64_t GetCoinsToBattery(const Farm& farm);
std::int64_t ConvertCoinsToBattery(const Farm& farm, std::int64_t coins);
// The batteries that the player gets when collecting the money now; 0 when the day's limit is used up.
std::int64_t GetBatteries(const Farm& farm, const Slot& sold, bool forFriends);

// Handles the server's message that somebody has bought from the stall. Ignores it if the slot is empty or holds newer goods,
// because the message may arrive late.
void NoteSale(const Net::AuthResponse::Player& player, const Slot& sold);

}  // namespace TradeUtils
