#pragma once

#include <vector>

#include "records/Consum.h"
#include "rules/Farm.h"
#include "rules/Refusal.h"

class Dice;

// Chests and crates. Unlocking a chest takes time, and only one can be unlocked at a time; a golden key opens a chest
// immediately. The submarine's crates have no lock, and each tap takes some of their contents.
namespace ChestUtils {

using Build = Net::AuthResponse::Build;

inline const Net::AuthResponse::Consum kKey{"golden_key", 1};

bool HasLock(const Net::Static::BuildData& kind);
bool IsAnyUnlocking(const Farm& farm);

// Doesn't check whether the player has a key.
Refusal MayUnlock(const Farm& farm, const Build& build, bool withKey);
void Unlock(const Farm& farm, Net::AuthResponse::PlayerSlot& slot, const Build& build, bool withKey);

Refusal MayOpen(const Farm& farm, const Build& build);
// Whether such a chest can contain the product.
bool MayContain(const Net::Static::Static& config, const Net::Static::BuildData& chest, std::string_view product);
// Papers, materials and tools are drawn evenly: each unit is of the type that the player has fewest of. So a few chests are
// always enough for the next region or upgrade.
Consums DrawContents(const Farm& farm, Dice& dice, const Net::Static::BuildData& kind);

// The goods that the next tap on a crate takes, and those that are left in the crate.
struct Handful {
    Consums Taken, Left;
};
Handful TakeFromBox(const Farm& farm, const Build& box);

}  // namespace ChestUtils
