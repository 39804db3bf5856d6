#pragma once

#include <memory>
#include <vector>

#include "base/Vector.h"

namespace Net::AuthResponse {
struct Order;
}

// The pier's orders and their places, which are the same on the board and in the window.
namespace PierOrders {

inline constexpr int kPlaces = 6;
using OrderPtr = std::shared_ptr<Net::AuthResponse::Order>;

std::vector<OrderPtr> ByPlace();  // kPlaces orders; null where a place is free, and on a friend's farm
// Gives places to new orders: first those of orders that are gone, so that an order gets the place of the one that it replaces.
void Rebind();

Color ColorOf(const Net::AuthResponse::Order& order);

}  // namespace PierOrders
