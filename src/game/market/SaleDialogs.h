#pragma once

#include <memory>

namespace Net::AuthResponse {
struct Market;
}

// What the player does with a slot of his own stall: puts something up for sale, or takes it back.
void OpenSale(std::shared_ptr<Net::AuthResponse::Market> slot, bool forFriends);
void OpenCancelSale(std::shared_ptr<Net::AuthResponse::Market> slot, bool forFriends);
