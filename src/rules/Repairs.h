#pragma once

#include <string>
#include <string_view>

#include "rules/Farm.h"
#include "rules/Refusal.h"

class Dice;

// Building sites become buildings, and what is broken becomes whole.
namespace Repairs {

// The site's building is ready to be finished.
Refusal MayFinish(const Farm& farm, const Net::AuthResponse::Build& site);
// The kind that a site becomes, or that something broken is when it is repaired.
std::string ReplacerOf(const Farm& farm, const Net::AuthResponse::Build& build);

// The land that must be the player's before it can be repaired, although it stands outside; "" for none.
std::string_view RegionOf(std::string_view kind);
Refusal May(const Farm& farm, const Net::AuthResponse::Build& build);

// What a building begins with when it is whole again: a field of the mine, boxes to fill, orders. Nothing for most kinds.
RawJson DrawOpening(const Farm& farm, Dice& dice, const Net::Static::BuildData& whole);
void TakeOpening(OwnFarm& farm, const Net::Static::BuildData& whole, const RawJson& opening);

}  // namespace Repairs
