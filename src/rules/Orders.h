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

// What customers ask for: at the pier, from the boats of visitors, on the road.
namespace OrderUtils {

using Order = Net::AuthResponse::Order;
using Net::AuthResponse::ReciveDataOrderRecreate;

inline constexpr std::string_view kPier = "pier";  // whose goods go away by boat, and whose rewards come back with it

std::shared_ptr<Order> Find(const Net::AuthResponse::Player& player, std::int64_t id);
std::shared_ptr<Order> FirstOf(const Net::AuthResponse::Player& player, std::string_view build);
std::vector<std::shared_ptr<Order>> OrdersOf(const Net::AuthResponse::Player& player, std::string_view build);
// Null when the configuration has changed since.
const Net::Static::OrderData* TemplateOf(const Net::Static::Static& config, const Order& order);

// ---- states. An order is open until it is completed or skipped; then its customer is away, and a new order takes its place.
bool IsOpen(const Order& order);
bool IsSkipped(const Order& order);
bool IsAway(const Order& order, std::int64_t now);
bool IsOver(const Order& order, std::int64_t now);  // the customer is back, or the order has lapsed
// What the pier's boat carries, or has brought back.
std::shared_ptr<Order> OnBoat(const Net::AuthResponse::Player& player);
bool IsCovered(const Farm& farm, const Order& order);  // the player has all that it asks for
bool IsAdvert(const Net::AuthResponse::Player& player, const Order& order);

std::int64_t GetTimeLeft(const Order& order, std::int64_t now);
Net::AuthResponse::Consum GetSkipPrice(const Farm& farm, const Order& order);

// ---- customers
bool HasServed(const Net::AuthResponse::Player& player, std::string_view customer);  // ever
// All of a customer's present; none when there is no such gift at the player's level.
std::vector<Net::AuthResponse::Consum> GetGift(const Farm& farm, std::string_view customer);

// New orders for a building, instead of one that goes: as many as the player's level has places for. The farm stays as it is; the
// orders have the next free ids. With `adv` one of the pier's may come with a present for an advert.
ReciveDataOrderRecreate DrawOrders(const Farm& farm, Dice& dice, const Net::Static::BuildData& build, const Order* instead,
                                   bool adv);

// Puts them into the player's list, and the old one out of it.
void File(OwnFarm& farm, const ReciveDataOrderRecreate& drawn, const Order* instead, bool adv);
// Buildings that serve customers and have none get their first ones: visitors call on new farms, too. Whoever wishes for what has
// left the tables goes.
void Welcome(OwnFarm& farm, Dice& dice);

}  // namespace OrderUtils
