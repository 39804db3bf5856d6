#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "records/Sea.h"
#include "rules/Farm.h"

class Dice;

// The submarine. The boxes that the player fills are the time for which it searches; then it drifts until it is called home. What
// it has found lies on the shore afterwards, and the next trip cannot end before all of that is taken away.
namespace ExpeditionUtils {

using Net::AuthResponse::Expedition;
using Net::AuthResponse::Note;

enum class Phase { None, StayHome, InSearching, InWaiting, InComeback, InHome };
Phase PhaseOf(const Expedition& expedition, std::int64_t now);

// ---- boxes
const Net::AuthResponse::Box* FindBox(const Expedition& expedition, std::int64_t order);
std::int64_t FilledTime(const Expedition& expedition);  // seconds
bool CanFill(const Farm& farm);                         // the player has what an open box wants

// ---- the way home
inline std::int64_t WayHome(std::int64_t voyage) { return voyage / 2; }  // both in seconds

// ---- the log
// What has happened by now, in order; all of it once the submarine is on its way home.
std::vector<const Note*> NotesSoFar(const Expedition& expedition, std::int64_t now);

// ---- the end
// What earlier voyages brought and nobody has emptied yet; null: there is room for the next finds.
const Net::AuthResponse::Build* FirstAshore(const Farm& farm);
inline bool IsShoreFree(const Farm& farm) { return !FirstAshore(farm); }
struct Haul {
    struct Find {
        std::string Kind;  // of chest or crate
        std::vector<Consum> Contents = {};
    };
    std::vector<Consum> Purse;  // experience and coins, paid at once
    std::vector<Find> Ashore;   // one for each tile of the shore, in its order
};
// Each chest takes a tile, but the last one is for crates while there is something to put in. These share all other goods.
Haul HaulOf(const Expedition& expedition);

// ---- the server's dice
Expedition DrawBoxes(const Farm& farm, Dice& dice);  // of the next trip, by the player's level
// Whoever has a pier but no boxes yet gets some. Those for what the tables have no longer want something else.
void Welcome(OwnFarm& farm, Dice& dice);
Expedition DrawVoyage(const Farm& farm, Dice& dice);  // all that will happen on the one that begins now

}  // namespace ExpeditionUtils
