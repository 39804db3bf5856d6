#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "records/Consum.h"
#include "records/Custom.h"
#include "rules/Farm.h"
#include "rules/Refusal.h"

class Dice;
namespace Requests {
struct TilePoint;
}

// Things that happen on the farm by themselves: grass grows on free cells, and bees carry nectar from bushes to hives. A timer
// in the player's record tells when it last happened, so the time while the player was away counts, up to a limit. The game
// chooses the places, and the server checks them.
namespace GrowthUtils {

struct Grass {
    std::string_view Id;  // the kind of building that a tuft is
    Custom Timer;
    std::string_view Duration, Limit;  // names of constants
    bool NeedsSprinkler = false;
};
inline constexpr Grass kAutoGrass{"autoGrass", Custom::AutoGrassTimer, "autoGrassDuration", "autoGrassLimit"};
inline constexpr Grass kSprinkleGrass{"sprinkleGrass", Custom::SprinkleGrassTimer, "sprinkleGrassDuration", "sprinkleGrassLimit",
                                      true};

// The number of whole periods since grass last grew.
std::int64_t GetPeriods(const Farm& farm, const Grass& grass);
// How many tufts can grow now when the player can already cut `standing` of them.
std::int64_t GetNewTufts(const Farm& farm, const Grass& grass, std::int64_t standing);
int GetSprinkleRadius(const Farm& farm);  // how many cells a sprinkler reaches
// The cells where tufts grow, in the data frame (game/map/Cell.h). Grow restarts the timer even if there are none.
using Tiles = std::vector<Requests::TilePoint>;
Refusal MayGrow(const Farm& farm, std::string_view kind, const Tiles& tiles);
std::vector<std::shared_ptr<Net::AuthResponse::Build>> Grow(OwnFarm& farm, std::string_view kind, const Tiles& tiles);

// ---- nectar: units carried, by "<slot id of the bush>_<slot id of the hive>"
using Nectar = Dictionary<std::int64_t>;
void StartNectar(OwnFarm& farm);  // starts the timer when the first hive is built
std::int64_t GetNectarPeriods(const Farm& farm);
Nectar DrawNectar(const Farm& farm, Dice& dice);  // which units go to which hive is random
Refusal MayCarryNectar(const Farm& farm, const Nectar& nectar);
void CarryNectar(OwnFarm& farm, const Nectar& nectar);  // restarts the timer even if nothing was carried

}  // namespace GrowthUtils
