#pragma once

#include <cstdint>
#include <string>

// Offers for a while, as the player meets them; rules/Sales.h says which he has.
std::string ThingsLeft(std::int64_t things);  // of an offer that counts them

void OpenSale(const std::string& id, bool isLastChance = false);

// Shows the player one of all the things that he could pay for, unless he has had one today.
void OfferOnceADay();
void TakeOfferOfTheDay();  // by something else that asks him for money
