#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "rules/Farm.h"
#include "rules/Refusal.h"

class Dice;
namespace Net::AuthResponse {
struct Order;
}

// Finishing building sites and repairing broken buildings.
namespace Repairs {

// Whether the construction time is over.
Refusal MayFinish(const Farm& farm, const Net::AuthResponse::Build& site);
// The kind that replaces a finished building site or a repaired building.
std::string ReplacerOf(const Farm& farm, const Net::AuthResponse::Build& build);

// The region that the player must own before repairing this kind, although it stands outside that region; "" for none.
std::string_view RegionOf(std::string_view kind);
Refusal May(const Farm& farm, const Net::AuthResponse::Build& build);

// The random first contents of a building that has just been finished or repaired: the mine's field, the boxes to fill, or the
// customers' orders. Empty for most kinds.
RawJson DrawOpening(const Farm& farm, Dice& dice, const Net::Static::BuildData& whole);
// Puts them into the player's record. Returns the new orders.
std::vector<std::shared_ptr<Net::AuthResponse::Order>> TakeOpening(OwnFarm& farm, const Net::Static::BuildData& whole,
                                                                   const RawJson& opening);

}  // namespace Repairs
