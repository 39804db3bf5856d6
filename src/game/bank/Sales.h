#pragma once

#include <cstdint>
#include <string>

namespace Net::AuthResponse {
struct Sale;
}
namespace Net::Static {
struct SaleData;
}

// Offers for a while, as the player meets them; rules/Sales.h says which he has.
void BeginVisitOfSales();

std::string ThingsLeft(std::int64_t things);  // of an offer that counts them

void OpenSale(const std::string& id);                              // at once
void QueueSale(const std::string& id, bool isLastChance = false);  // when its turn has come
// The server hears that he has seen it.
void MarkSaleAsShown(const std::string& id, bool isLastChance);
