#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "records/Sea.h"
#include "rules/Farm.h"

class Dice;

// The submarine's voyages. Each box that the player fills adds to the time for which it searches. Then it waits until the
// player calls it home. Its finds are put on the shore, and the next voyage can't be completed before the player has taken them
// all.
namespace ExpeditionUtils {

using Net::AuthResponse::Expedition;
using Net::AuthResponse::Note;

enum class Phase { None, StayHome, InSearching, InWaiting, InComeback, InHome };
Phase PhaseOf(const Expedition& expedition, std::int64_t now);

// ---- boxes
const Net::AuthResponse::Box* FindBox(const Expedition& expedition, std::int64_t order);
std::int64_t FilledTime(const Expedition& expedition);  // seconds of searching that the filled boxes give
bool CanFill(const Farm& farm);                         // whether the player has the goods for an empty box

// ---- the way home
inline std::int64_t WayHome(std::int64_t voyage) { return voyage / 2; }  // both in seconds

// ---- the log
// The notes up to now in order of time, or all of them once the submarine is on its way home.
std::vector<const Note*> NotesSoFar(const Expedition& expedition, std::int64_t now);

// ---- the end
// A find of an earlier voyage that still lies on the shore; null when the shore is free.
const Net::AuthResponse::Build* FirstAshore(const Farm& farm);
inline bool IsShoreFree(const Farm& farm) { return !FirstAshore(farm); }
struct Haul {
    struct Find {
        std::string Kind;  // the kind of chest or crate
        std::vector<Consum> Contents = {};
    };
    std::vector<Consum> Purse;  // experience and coins, which the player gets immediately
    std::vector<Find> Ashore;   // for kSubmarineDropTiles, in this order
};
// Each chest takes one tile. All other goods are divided among crates on the remaining tiles, for which at least one tile is
// kept free.
Haul HaulOf(const Expedition& expedition);

// ---- random results, drawn by the server
Expedition DrawBoxes(const Farm& farm, Dice& dice);  // for the next voyage, by the player's level
// At a login: draws boxes if the player has a submarine pier but no boxes yet, and replaces boxes for products that are no
// longer in the configuration.
void UpdateAtLogin(OwnFarm& farm, Dice& dice);
Expedition DrawVoyage(const Farm& farm, Dice& dice);  // everything that will happen on the voyage that starts now

}  // namespace ExpeditionUtils
