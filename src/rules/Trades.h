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

// The player's stall has two rows of slots: what lies in one is offered to everybody by radio, in the other to his friends. What
// nobody has bought when its time is up, the bot buys; the money waits in the slot until it is collected.
namespace TradeUtils {

using Slot = Net::AuthResponse::Market;

enum class SlotState { Empty, OnSale, SoldToPlayer, SoldToBot };
SlotState GetState(const Slot& slot, std::int64_t now);
inline bool IsSold(SlotState state) { return state == SlotState::SoldToPlayer || state == SlotState::SoldToBot; }

const SharedList<Slot>& GetRow(const Net::AuthResponse::Player& player, bool forFriends);
std::shared_ptr<Slot> FindSlot(const Net::AuthResponse::Player& player, std::int64_t id, bool forFriends);
// None when the row has all the slots it can have, or there is no stall.
std::optional<Net::AuthResponse::Consum> GetSlotPrice(const Farm& farm, bool forFriends);

// What may be sold at once, of a product of which the player has enough, and for how many coins.
std::int64_t GetMostUnits(const Farm& farm, const Net::Static::ProductData& product);
struct PriceRange {
    std::int64_t Lowest, Highest;
};
PriceRange GetPrices(const Farm& farm, const Net::Static::ProductData& product, std::int64_t units);
// Seconds until the bot buys it.
std::int64_t GetSaleDuration(const Farm& farm, const Net::Static::ProductData& product, std::int64_t price, bool forFriends);

// Sales by radio also bring batteries, by which the radio runs.
std::int64_t GetCoinsToBattery(const Farm& farm);
std::int64_t ConvertCoinsToBattery(const Farm& farm, std::int64_t coins);
// Of what was sold, when the player takes the money now: the day has only so many bonuses.
std::int64_t GetBatteries(const Farm& farm, const Slot& sold, bool forFriends);

// The news that somebody has bought something here. It may come late, when the money is collected and something else lies there.
void NoteSale(const Net::AuthResponse::Player& player, const Slot& sold);

}  // namespace TradeUtils
