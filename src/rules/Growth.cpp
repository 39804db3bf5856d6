#include "rules/Growth.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <utility>

#include "base/Dice.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "records/requests/Buildings.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
#include "rules/Placing.h"
#include "rules/Replacement.h"
#include "rules/Slots.h"

namespace GrowthUtils {

using namespace ProjectUtils;
using Net::Static::BuildData;

namespace {

std::int64_t Periods(const Farm& farm, Custom timer, std::string_view duration) {
    const std::int64_t passed = farm.now - GetPlayerCustomLong(farm.player, timer);
    return std::max<std::int64_t>(0, passed / std::max<std::int64_t>(1, GetConstLong(farm, duration)));
}

const Grass* Find(std::string_view kind) {
    for (const Grass* grass : {&kAutoGrass, &kSprinkleGrass})
        if (grass->Id == kind) return grass;
    return nullptr;
}

}  // namespace

// ---- grass

std::int64_t GetPeriods(const Farm& farm, const Grass& grass) { return Periods(farm, grass.Timer, grass.Duration); }

std::int64_t GetNewTufts(const Farm& farm, const Grass& grass, std::int64_t standing) {
    return std::max<std::int64_t>(0, std::min(GetConstLong(farm, grass.Limit) - standing, GetPeriods(farm, grass)));
}

int GetSprinkleRadius(const Farm& farm) {
    constexpr std::int64_t kMost = 55;  // cells; half the size of the map
    return int(std::clamp<std::int64_t>(GetConstLong(farm, "sprinkleGrassRadius"), 0, kMost));
}

Refusal MayGrow(const Farm& farm, std::string_view kind, const Tiles& tiles) {
    const Grass* grass = Find(kind);
    const BuildData* data = grass ? farm.config.FindBuild(kind) : nullptr;
    if (!data) return ErrorConsts::REFUSED;
    const std::int64_t tufts = std::ssize(tiles);
    if (grass->NeedsSprinkler && Buildings::CountStanding(farm.player, "sprinkle") == 0)
        return ErrorConsts::Builds::NO_SPRINKLER_FOR_GRASS;
    // Those that stand already aren't counted: some may be hidden by buildings, which only the game knows. More of them are no
    // advantage, because each tuft takes its time to grow.
    if (tufts > GetConstLong(farm, grass->Limit)) return ErrorConsts::Builds::GRASS_LIMIT_EXCEEDED;
    if (tufts > GetPeriods(farm, *grass)) return ErrorConsts::Builds::GRASS_SPEED_EXCEEDED;
    for (auto tile = tiles.begin(); tile != tiles.end(); ++tile) {
        if (Refusal refusal = Placing::MayStand(farm, *data, tile->X, tile->Y)) return refusal;
        if (std::any_of(tiles.begin(), tile, [&](const auto& other) { return other.X == tile->X && other.Y == tile->Y; }))
            return ErrorConsts::Regions::AREA_IS_OCCUPIED;
    }
    return {};
}

std::vector<Replacement::BuildPtr> Grow(OwnFarm& farm, std::string_view kind, const Tiles& tiles) {
    std::vector<Replacement::BuildPtr> tufts;
    for (const auto& tile : tiles) tufts.push_back(Replacement::Create(farm, kind, tile.X, tile.Y));
    SetPlayerCustomLong(farm, Find(kind)->Timer, farm.now);
    return tufts;
}

// ---- nectar

namespace {

std::int64_t NectarLeft(const Farm& farm, const SlotUtils::Slot& bush) {
    return std::max<std::int64_t>(0, SlotUtils::GetNectarLimit(farm.config) - bush.Count);
}
std::int64_t Room(const Farm& farm, const SlotUtils::Slot& hive) {
    return std::max<std::int64_t>(0, SlotUtils::GetNectarNeeded(farm.config) - hive.Count);
}

// "12_34" returns the slots 12 and 34; both are null when the text is invalid.
auto Read(auto& player, std::string_view name) {
    using Slot = decltype(SlotUtils::Find(player, 0));
    std::int64_t bush = 0, hive = 0;
    const char* end = name.data() + name.size();
    const auto first = std::from_chars(name.data(), end, bush);
    if (first.ec != std::errc() || first.ptr == end || *first.ptr != '_') return std::pair<Slot, Slot>();
    const auto second = std::from_chars(first.ptr + 1, end, hive);
    if (second.ec != std::errc() || second.ptr != end) return std::pair<Slot, Slot>();
    return std::pair(SlotUtils::Find(player, bush), SlotUtils::Find(player, hive));
}

}  // namespace

void StartNectar(OwnFarm& farm) {
    if (GetPlayerCustomLong(farm.player, Custom::NectarTimer) <= 0) SetPlayerCustomLong(farm, Custom::NectarTimer, farm.now);
}

std::int64_t GetNectarPeriods(const Farm& farm) {
    return GetPlayerCustomLong(farm.player, Custom::NectarTimer) <= 0 ? 0 : Periods(farm, Custom::NectarTimer, "nectarInterval");
}

Nectar DrawNectar(const Farm& farm, Dice& dice) {
    Nectar carried;
    std::vector<std::pair<std::int64_t, std::int64_t>> hives;  // slot id, and how many more units fit in
    for (const auto& slot : farm.player.Slots)
        if (slot->Pid == SlotUtils::kHoney && !slot->NetworkWait && Room(farm, *slot) > 0)
            hives.emplace_back(slot->Id, Room(farm, *slot));
    for (const auto& bush : farm.player.Slots) {
        if (bush->Pid != SlotUtils::kNectar) continue;
        for (std::int64_t left = std::min(GetNectarPeriods(farm), NectarLeft(farm, *bush)); left > 0 && !hives.empty(); --left) {
            const auto hive = hives.begin() + dice.Below(0, std::ssize(hives));
            ++carried[std::to_string(bush->Id) + "_" + std::to_string(hive->first)];
            if (--hive->second == 0) hives.erase(hive);
        }
    }
    return carried;
}

Refusal MayCarryNectar(const Farm& farm, const Nectar& nectar) {
    std::map<std::shared_ptr<const SlotUtils::Slot>, std::int64_t> taken, brought;
    for (const auto& [name, units] : nectar) {
        const auto [bush, hive] = Read(farm.player, name);
        if (!bush || !hive) return ErrorConsts::Slots::SLOT_NOT_EXISTS;
        if (bush->Pid != SlotUtils::kNectar || hive->Pid != SlotUtils::kHoney || units <= 0)
            return ErrorConsts::Slots::INCORRECT_SLOT_PRODUCT;
        if (units > std::min(GetNectarPeriods(farm), NectarLeft(farm, *bush)) - taken[bush])
            return ErrorConsts::Slots::NECTAR_IN_REQUEST_EXCEEDED;
        if (units > Room(farm, *hive) - brought[hive]) return ErrorConsts::Slots::NECTAR_IN_HIVE_EXCEEDED;
        taken[bush] += units;
        brought[hive] += units;
    }
    return {};
}

void CarryNectar(OwnFarm& farm, const Nectar& nectar) {
    for (const auto& [name, units] : nectar) {
        const auto [bush, hive] = Read(farm.player, name);
        if (!bush || !hive) continue;  // the server may have assigned other ids
        bush->Count += units;
        hive->Count += units;
    }
    SetPlayerCustomLong(farm, Custom::NectarTimer, farm.now);
}

}  // namespace GrowthUtils
