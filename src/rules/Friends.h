#pragma once

#include <cstdint>

#include "rules/Farm.h"
#include "rules/Refusal.h"

// Visits, friend requests and presents between players.
namespace FriendUtils {

// Whether the player's level allows visits to other farms.
bool MayVisit(const Farm& farm);

// Whether the player can send another friend request today.
bool MayAskAnother(const Farm& farm);

// The row with the price of a building as a present. It depends on the friend's level and buildings, not on the player's. Null
// when the friend's level doesn't allow the building yet.
const Net::Static::BuildDataPrice* GetGiftRow(const Farm& friends, const Net::Static::BuildData& kind);
// The row's special price for presents, or else its normal price.
const Net::AuthResponse::Consum& GetGiftPrice(const Net::Static::BuildDataPrice& row);
// Whether the kind can be given as a present and the friend can have another one.
Refusal MayGiveBuilding(const Farm& friends, const Net::Static::BuildData& kind);

}  // namespace FriendUtils
