#pragma once

#include <memory>

namespace Net::AuthResponse {
struct Market;
}

// The windows for a slot of the player's own stall: to put something up for sale, and to take it back.
void OpenSellProduct(std::shared_ptr<Net::AuthResponse::Market> slot, bool forFriends);
void OpenCancelSellProduct(std::shared_ptr<Net::AuthResponse::Market> slot, bool forFriends);
