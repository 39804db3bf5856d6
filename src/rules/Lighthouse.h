#pragma once

#include <cstdint>
#include <span>

#include "records/Sea.h"
#include "rules/Farm.h"

class Dice;

// The lighthouse's truck. Its boxes stand on trailers, three on each, which the player fills one after the other. It leaves when
// all are full, when the player says so, or when its time is up, and brings home what the goods were worth.
namespace LighthouseUtils {

using Net::AuthResponse::Lighthouse;
using Net::AuthResponse::LighthouseBox;

inline constexpr std::int64_t kBoxesInCarriage = 3;

bool IsOpen(const Farm& farm);  // by the configuration; while it is closed nothing goes on here

enum class Phase { None, Filling, InTheWay, Back };
Phase PhaseOf(const Lighthouse& order, std::int64_t now);
bool IsTimeUp(const Lighthouse& order, std::int64_t now);  // and it has not left yet

// ---- trailers
std::int64_t CarriageCount(const Lighthouse& order);
std::int64_t CarriageFilledCount(const Lighthouse& order);  // full ones; the next of them is being loaded
std::span<const LighthouseBox> BoxesOf(const Lighthouse& order, std::int64_t carriage);
// What leaves: all full trailers and the one that is being loaded, which counts as full with its first box.
struct Train {
    std::int64_t Carriages = 1;
    bool IsLastFull = false;
};
Train TrainOf(const Lighthouse& order);
bool CanFill(const Farm& farm);  // the player has what an open box of the trailer wants

// ---- what it brings
struct Pay {
    std::int64_t Coins = 0, Xp = 0;
};
Pay PayForCarriage(const Farm& farm, std::int64_t carriage);  // once it is full
Pay PayForGoods(const Farm& farm, std::span<const LighthouseBox> boxes);

Consum GetSkipPrice(const Farm& farm);  // for its return at this moment

// ---- the server's dice
Lighthouse DrawOrder(const Farm& farm, Dice& dice);
// Whoever has a lighthouse but no order yet gets one. Boxes for what the tables have no longer want something else.
void Welcome(OwnFarm& farm, Dice& dice);
std::vector<Consum> DrawRewards(const Farm& farm, Dice& dice);

}  // namespace LighthouseUtils
