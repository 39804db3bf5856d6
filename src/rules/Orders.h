#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "records/Replies.h"
#include "records/static/Orders.h"
#include "rules/Farm.h"
#include "rules/Refusal.h"

class Dice;

// Orders of customers, who wait at the pier, in visiting boats and on the road.
namespace OrderUtils {

using Order = Net::AuthResponse::Order;
using Net::AuthResponse::ReciveDataOrderRecreate;

inline constexpr std::string_view kPier = "pier";         // its boat takes the goods away and returns with the rewards
inline constexpr std::string_view kRoad = "tunnel_road";  // its customers leave when their time is over; all others wait

std::shared_ptr<Order> Find(const Net::AuthResponse::Player& player, std::int64_t id);
std::shared_ptr<Order> FirstOf(const Net::AuthResponse::Player& player, std::string_view build);
std::vector<std::shared_ptr<Order>> OrdersOf(const Net::AuthResponse::Player& player, std::string_view build);
// The configuration's row that the order was drawn from; null when it no longer exists.
const Net::Static::OrderData* TemplateOf(const Net::Static::Static& config, const Order& order);

// ---- states. An order is open until it is completed or skipped. Then the customer is away for a while, and after that a new
// order replaces it.
bool IsOpen(const Order& order);
bool IsSkipped(const Order& order);
bool IsAway(const Order& order, std::int64_t now);
bool HasExpired(const Order& order, std::int64_t now);  // always false for orders that aren't from the road
bool IsOver(const Order& order, std::int64_t now);      // the next order is due: the customer is back, or the order has expired
// The completed order whose goods or rewards are on the pier's boat; null when there is none.
std::shared_ptr<Order> OnBoat(const Net::AuthResponse::Player& player);
bool IsCovered(const Farm& farm, const Order& order);  // whether the player has all its products
bool IsAdvert(const Net::AuthResponse::Player& player, const Order& order);

std::int64_t GetTimeLeft(const Order& order, std::int64_t now);
Net::AuthResponse::Consum GetSkipPrice(const Farm& farm, const Order& order);

// ---- customers
// Whether the player has ever completed an order of this customer.
bool HasServed(const Net::AuthResponse::Player& player, std::string_view customer);
// The present that a customer gives; empty when there is none at the player's level.
std::vector<Net::AuthResponse::Consum> GetGift(const Farm& farm, std::string_view customer);

// Draws new orders for a building, as many as there are free places at the player's level, and at least one if `instead` is
// replaced. Doesn't change the farm: the orders get the next free ids, and AddOrders adds them. With `adv`, one of the pier's
// orders may offer a reward for watching an advert.
ReciveDataOrderRecreate DrawOrders(const Farm& farm, Dice& dice, const Net::Static::BuildData& build, const Order* instead,
                                   bool adv);

// Adds the drawn orders to the player's record and removes `instead`.
void AddOrders(OwnFarm& farm, const ReciveDataOrderRecreate& drawn, const Order* instead, bool adv);
// At a login: removes open orders for products that are no longer in the configuration, and draws first orders for buildings
// that have none.
void UpdateAtLogin(OwnFarm& farm, Dice& dice);

}  // namespace OrderUtils
