#pragma once

#include <cstdint>

#include "records/Consum.h"
#include "records/Custom.h"
#include "rules/Farm.h"

class Dice;
namespace Net::AuthResponse {
struct NyMarket;
}

// Gustav's shop. It has a few offers, each of which can be bought once. New offers come after some time, or immediately for
// rubies or a ticket.
namespace BotStoreUtils {

inline constexpr Custom NY_MARKET_TIMER = Custom::NyMarketTimer;  // the time of the next offers
inline constexpr std::string_view kSold = "1";                    // NyMarket::Uid of an offer that has been bought

std::int64_t GetRefreshInterval(const Farm& farm);  // seconds
Net::AuthResponse::Consum GetRefreshPrice(const Farm& farm, bool useTicket);
SharedList<Net::AuthResponse::NyMarket> DrawOffers(const Farm& farm, Dice& dice);

}  // namespace BotStoreUtils
