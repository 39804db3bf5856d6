#pragma once

#include <memory>
#include <vector>

#include "base/Vector.h"

namespace Net::AuthResponse {
struct Order;
}

// The pier's orders and where they hang: each has a place on the board, the same in its window.
namespace PierOrders {

inline constexpr int kPlaces = 6;
using OrderPtr = std::shared_ptr<Net::AuthResponse::Order>;

std::vector<OrderPtr> ByPlace();  // kPlaces of them; null where a place is free, and at a friend's
// New orders get the free places, lowest first: so one that replaces another comes where that was.
void Rebind();

Color ColorOf(const Net::AuthResponse::Order& order);

}  // namespace PierOrders
