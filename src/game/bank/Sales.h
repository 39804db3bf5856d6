#pragma once

#include <cstdint>
#include <string>

// Offers for a while, as the player meets them; rules/Sales.h says which he has.
std::string ThingsLeft(std::int64_t things);  // of an offer that counts them

void OpenSale(const std::string& id, bool isLastChance = false);

// What may ask for money by itself when the farm opens.
void ShowSalesOnStart();
void ShowPiggyBankOnStart();
void ShowLuckyCoinOnStart();
void ShowNewSales();  // with a last chance; also when the server has sent others
