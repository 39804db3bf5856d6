#pragma once

#include <cstdint>
#include <string>

namespace Net::AuthResponse {
struct Sale;
}

// Offers for a while, as the player meets them; rules/Sales.h says which he has.
std::string ThingsLeft(std::int64_t things);  // of an offer that counts them

void OpenSale(const std::string& id);                                            // at once
void QueueSale(const Net::AuthResponse::Sale& sale, bool isLastChance = false);  // when its turn has come

// Shows the player one of all the things that he could pay for, unless he has had one today.
void OfferOnceADay();
