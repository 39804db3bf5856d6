#pragma once

#include <cstdint>

#include "rules/Farm.h"
#include "rules/Refusal.h"

// What players may do for each other.
namespace FriendUtils {

// To go to others, with whatever one does there.
bool MayVisit(const Farm& farm);

// Another request to a player whom one could visit; the day's number of them is limited.
bool MayAskAnother(const Farm& farm);

// The row by which a building costs so much as a present: it counts what stands on the friend's farm, and his level. None when
// his level does not allow it yet.
const Net::Static::BuildDataPrice* GetGiftRow(const Farm& friends, const Net::Static::BuildData& kind);
// A row may have a price of its own for presents.
const Net::AuthResponse::Consum& GetGiftPrice(const Net::Static::BuildDataPrice& row);
// Whether the kind can be a present at all, and the friend has room for another.
Refusal MayGiveBuilding(const Farm& friends, const Net::Static::BuildData& kind);

}  // namespace FriendUtils
