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

// Its id in the store; empty if it isn't sold on this platform.
std::string GetStoreId(const Net::Static::BankData& pack);
std::string GetStoreId(const Net::Static::SaleData& sale);

}  // namespace SaleUtils

// Purchases for real money.
namespace Purchases {

// Prices and contents are configured for each platform, and only those for this one apply. Every program sets it from the
// build's settings when it starts.
inline std::string Platform = "android";

// The price or contents on this platform; null when there are none.
const Net::Static::BankDataPrice* PriceOf(const Net::Static::BankData& pack);
const Net::Static::SaleDataPrice* PriceOf(const Net::Static::SaleData& sale);
const Net::Static::Product* ProductOf(const Net::Static::BankData& pack);
// The contents of a pack at the player's level. `withCoin`: coins and rubies are multiplied by the lucky coin.
std::vector<Net::AuthResponse::Consum> GoodsOf(const Farm& farm, const Net::Static::BankData& pack, bool withCoin);

// The median price of the last few packs that the player has bought; 0 when there are none. It decides which packs and offers
// the player sees.
double UsualPayment(const Farm& farm);

// Whether a paid product can be delivered now. Otherwise the payment is kept until then: a season pass until the next season, a
// buff against adverts or the cave's rent until the current one ends.
bool MayDeliver(const Farm& farm, std::string_view storeId);
// Delivers a paid product. The game and the server both call it after the server has accepted the payment.
Outcome Deliver(OwnFarm& farm, std::string_view storeId, bool withCoin);

}  // namespace Purchases
