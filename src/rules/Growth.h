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

// What grows on the farm by itself: grass on free cells, and nectar that bees carry from bushes to hives. Each remembers when it
// grew last, so the time away counts too, up to a limit. The game decides where; the server only whether it can be.
namespace GrowthUtils {

struct Grass {
    std::string_view Id;  // the kind
    Custom Timer;
    std::string_view Duration, Limit;  // the constants
    bool NeedsSprinkler = false;
};
inline constexpr Grass kAutoGrass{"autoGrass", Custom::AutoGrassTimer, "autoGrassDuration", "autoGrassLimit"};
inline constexpr Grass kSprinkleGrass{"sprinkleGrass", Custom::SprinkleGrassTimer, "sprinkleGrassDuration", "sprinkleGrassLimit",
                                      true};

// Whole periods since the last growth; 0 while the next tuft needs more time.
std::int64_t GetPeriods(const Farm& farm, const Grass& grass);
// So many tufts may grow now when `standing` stand there.
std::int64_t GetNewTufts(const Farm& farm, const Grass& grass, std::int64_t standing);
int GetSprinkleRadius(const Farm& farm);  // cells from a sprinkler to the end of what it waters
// Where they grow, in the data frame. None is a growth too: the time is used up.
using Tiles = std::vector<Requests::TilePoint>;
Refusal MayGrow(const Farm& farm, std::string_view kind, const Tiles& tiles);
std::vector<std::shared_ptr<Net::AuthResponse::Build>> Grow(OwnFarm& farm, std::string_view kind, const Tiles& tiles);

// ---- nectar: by "bush slot_hive slot" the units that were carried
using Nectar = Dictionary<std::int64_t>;
void StartNectar(OwnFarm& farm);  // with the first hive
std::int64_t GetNectarPeriods(const Farm& farm);
Nectar DrawNectar(const Farm& farm, Dice& dice);  // by chance
Refusal MayCarryNectar(const Farm& farm, const Nectar& nectar);
void CarryNectar(OwnFarm& farm, const Nectar& nectar);  // the time is used up also when no hive has room

}  // namespace GrowthUtils
