#pragma once

#include <cstdint>

#include "records/Consum.h"
#include "records/Custom.h"
#include "rules/Farm.h"

class Dice;
namespace Net::AuthResponse {
struct NyMarket;
}

// Gustav's shop: a few offers, each to be bought once. They change by the clock, or at once for rubies or a ticket.
namespace BotStoreUtils {

inline constexpr Custom NY_MARKET_TIMER = Custom::NyMarketTimer;  // when the next offers come
inline constexpr std::string_view kSold = "1";                    // instead of a buyer

std::int64_t GetRefreshInterval(const Farm& farm);  // seconds
Net::AuthResponse::Consum GetRefreshPrice(const Farm& farm, bool useTicket);
SharedList<Net::AuthResponse::NyMarket> DrawOffers(const Farm& farm, Dice& dice);

}  // namespace BotStoreUtils
