#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "base/Vector.h"
#include "engine/Names.h"
#include "game/core/Callback.h"

namespace Net::AuthResponse {
struct Order;
}

// What the player does with an order, whoever gave it. Whoever shows the order asks here, and hears how it ended: true when the
// server has agreed. The answer is false when it does not come to a request, and then nobody is called.
namespace OrderUtils {

using OrderPtr = std::shared_ptr<Net::AuthResponse::Order>;

// Asks first before the last seed of a crop goes, and sells what is missing. `sent` hears when the goods go, perhaps much later.
void Complete(const OrderPtr& order, Vec3 from, Callback<> sent, Callback<bool> ended);
bool CompleteAdv(const OrderPtr& order, Vec3 from, Callback<bool> ended);  // after the advert
bool Skip(const OrderPtr& order, Vec3 from, Callback<bool> ended);
// Asks for the next order. What the pier's boat has brought is paid now, from a place of the map or, for a window, of the screen.
bool Recreate(const OrderPtr& order, Vec3 from, Callback<bool> ended, bool isUI = false);
bool Axelerate(const OrderPtr& order, Vec3 from, Callback<bool> ended);  // for rubies

// A label that tells beginners nothing, and others how soon another order comes when they skip one that they cannot fill.
inline constexpr std::int64_t kSkipsFrom = 4;  // the level; at the pier nothing can be skipped before
void TellOfSkipping(Label& hint, const Net::AuthResponse::Order& order);

// Keys of the texts: what the customer says to his order, and when he is served. Irma pays with stories, told bit by bit; who has
// no such words says nothing.
std::string GetWords(const Net::AuthResponse::Order& order);
std::string GetThanks(const Net::AuthResponse::Order& order);

}  // namespace OrderUtils
