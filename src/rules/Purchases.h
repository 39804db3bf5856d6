#pragma once

#include <string>
#include <string_view>

#include "rules/Action.h"

namespace Net::Static {
struct BankData;
struct BankDataPrice;
struct Product;
struct SaleData;
struct SaleDataPrice;
}  // namespace Net::Static

namespace SaleUtils {

// The id under which the store sells it; empty where it is not for sale.
std::string GetStoreId(const Net::Static::BankData& pack);
std::string GetStoreId(const Net::Static::SaleData& sale);

}  // namespace SaleUtils

// What is sold for real money.
namespace Purchases {

// Of the prices and contents those of this platform count. Each program learns it from the build's settings as it starts.
inline std::string Platform = "android";

// Of this platform; null where there is none.
const Net::Static::BankDataPrice* PriceOf(const Net::Static::BankData& pack);
const Net::Static::SaleDataPrice* PriceOf(const Net::Static::SaleData& sale);
const Net::Static::Product* ProductOf(const Net::Static::BankData& pack);
// What a pack brings: the amount for the player's level, and all that comes with it. `withCoin`: as the lucky coin multiplies it.
std::vector<Net::AuthResponse::Consum> GoodsOf(const Farm& farm, const Net::Static::BankData& pack, bool withCoin);

// Whether there is something to hand over now. A payment waits until there is: a season's pass for the next season,
// peace from adverts for the end of the last, the cave for the end of its rent.
bool MayDeliver(const Farm& farm, std::string_view storeId);
// Hands over what was paid for. Both sides do it once the server has accepted the payment.
Outcome Deliver(OwnFarm& farm, std::string_view storeId, bool withCoin);

}  // namespace Purchases
