#pragma once

#include <vector>

#include "records/Consum.h"
#include "rules/Farm.h"
#include "rules/Refusal.h"

class Dice;

// Chests: one at a time is picked open and takes its while, a golden key opens any of them at once. Crates from the deep have no
// lock; each tap takes some of what they hold.
namespace ChestUtils {

using Build = Net::AuthResponse::Build;

inline const Net::AuthResponse::Consum kKey{"golden_key", 1};

bool HasLock(const Net::Static::BuildData& kind);
bool IsAnyUnlocking(const Farm& farm);

// Whether the player has a key is another question.
Refusal MayUnlock(const Farm& farm, const Build& build, bool withKey);
void Unlock(const Farm& farm, Net::AuthResponse::PlayerSlot& slot, const Build& build, bool withKey);

Refusal MayOpen(const Farm& farm, const Build& build);
// Papers, materials and tools come evenly: each is the one that the player has fewest of. So a few chests always buy the next
// piece of land, or raise the next wall.
Consums DrawContents(const Farm& farm, Dice& dice, const Net::Static::BuildData& kind);

// What the next tap on a crate gives, and what stays in it.
struct Handful {
    Consums Taken, Left;
};
Handful TakeFromBox(const Farm& farm, const Build& box);

}  // namespace ChestUtils
