#pragma once

#include <cstdint>
#include <span>

#include "records/Sea.h"
#include "rules/Farm.h"

class Dice;

// The lighthouse's truck. Its boxes are on trailers with three boxes each, which the player fills one after the other. The
// truck leaves when all are full, when the player sends it, or when its time is up. It returns with coins, experience and
// surprises.
namespace LighthouseUtils {

using Net::AuthResponse::Lighthouse;
using Net::AuthResponse::LighthouseBox;

inline constexpr std::int64_t kBoxesInCarriage = 3;

bool IsOpen(const Farm& farm);  // whether the configuration enables the lighthouse

enum class Phase { None, Filling, InTheWay, Back };
Phase PhaseOf(const Lighthouse& order, std::int64_t now);
bool IsTimeUp(const Lighthouse& order, std::int64_t now);  // and the truck hasn't left yet

// ---- trailers
std::int64_t CarriageCount(const Lighthouse& order);
std::int64_t CarriageFilledCount(const Lighthouse& order);  // number of full trailers; the one after them is being loaded
std::span<const LighthouseBox> BoxesOf(const Lighthouse& order, std::int64_t carriage);
// The trailers that leave: all full ones and the one that is being loaded.
struct Train {
    std::int64_t Carriages = 1;
    bool IsLastLoaded = false;  // the last trailer has at least one filled box
};
Train TrainOf(const Lighthouse& order);
bool CanFill(const Farm& farm);  // whether the player has the goods for an empty box of the current trailer

// ---- rewards
struct Pay {
    std::int64_t Coins = 0, Xp = 0;
};
Pay PayForCarriage(const Farm& farm, std::int64_t carriage);  // the additional reward for a full trailer
Pay PayForGoods(const Farm& farm, std::span<const LighthouseBox> boxes);

Consum GetSkipPrice(const Farm& farm);  // for the truck's immediate return

// ---- random results, drawn by the server
Lighthouse DrawOrder(const Farm& farm, Dice& dice);
// At a login: draws an order if the player has a lighthouse without one, and replaces boxes for products that are no longer in
// the configuration.
void UpdateAtLogin(OwnFarm& farm, Dice& dice);
std::vector<Consum> DrawRewards(const Farm& farm, Dice& dice);

}  // namespace LighthouseUtils
