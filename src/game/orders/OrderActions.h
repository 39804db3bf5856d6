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

// What the player does with an order, whichever customer it is from. `ended` gets true if the server has agreed. A function
// that returns false has sent no request, and doesn't call `ended`.
namespace OrderUtils {

using OrderPtr = std::shared_ptr<Net::AuthResponse::Order>;

// Whether the order is open. False also for null, and while the server is asked to end the order.
bool IsToDo(const OrderPtr& order);

// Asks for confirmation before the last seeds of a crop are spent, and offers to buy missing goods. `sent` is called when the
// goods leave, which may be much later.
void Complete(const OrderPtr& order, Vec3 from, Callback<> sent, Callback<bool> ended);
bool CompleteAdv(const OrderPtr& order, Vec3 from, Callback<bool> ended);  // call it when the player has watched the advert
bool Skip(const OrderPtr& order, Vec3 from, Callback<bool> ended);
// Asks for the next order. If the pier's boat has brought a reward, it is paid now. `from` is a point on the map, or on the
// screen if `isUI`.
bool Recreate(const OrderPtr& order, Vec3 from, Callback<bool> ended, bool isUI = false);
bool Axelerate(const OrderPtr& order, Vec3 from, Callback<bool> ended);  // ends the waiting time for rubies

// Shows how soon the next order comes if the player skips this one. The label stays hidden for beginners, and for orders that
// the player can complete.
inline constexpr std::int64_t kSkipsFrom = 4;  // a player level; below it, orders of the pier can't be skipped
void TellOfSkipping(Label& hint, const Net::AuthResponse::Order& order);

// Text keys of what the customer says about the order, and after it was completed. Irma's thanks are a story, told bit by bit.
// "" for customers without such texts.
std::string GetWords(const Net::AuthResponse::Order& order);
std::string GetThanks(const Net::AuthResponse::Order& order);

}  // namespace OrderUtils
