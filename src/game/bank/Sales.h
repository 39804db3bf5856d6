#pragma once

#include <cstdint>
#include <string>

// Shows offers that last a limited time. rules/Sales.h decides which ones the player gets.
std::string ThingsLeft(std::int64_t things);  // text for an offer that shows a number of pieces left instead of the time

void OpenSale(const std::string& id, bool isLastChance = false);

// Offers that open by themselves when the farm is shown.
void ShowSalesOnStart();
void ShowPiggyBankOnStart();
void ShowLuckyCoinOnStart();
void ShowNewSales();  // new offers and a last chance; also called when the server has sent other offers
