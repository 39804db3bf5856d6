#include "rules/AdvertLimits.h"

#include <string>

#include "records/Errors.h"
#include "records/Player.h"
#include "rules/Constants.h"

using namespace ProjectUtils;

namespace AdvertLimits {

namespace {

// The names of a kind's numbers are made of its own: "advBuildCounter" and "advBuildTimer" of the player, "advBuildCount" and
// "advBuildInterval" of the configuration, "advVip..." for players who have paid.
struct Row {
    std::string_view name;
    bool forPaying;  // they have numbers of their own
    bool pause;
    bool daily;  // begins anew each day; else the feature does it
};
constexpr Row kRows[] = {
    {"OpenChest", true, true, true},  {"Build", true, true, true},      {"Produce", true, true, true},
    {"PierOrder", false, true, true}, {"Theater", true, true, true},    {"MineAttempts", false, true, true},
    {"SubAxel", false, false, false}, {"UseBooster", true, true, true}, {"RefillEnergy", true, true, true},
};
const Row& RowOf(Advert kind) { return kRows[int(kind)]; }

std::string Counter(const Row& row) { return "adv" + std::string(row.name) + "Counter"; }
std::string Timer(const Row& row) { return "adv" + std::string(row.name) + "Timer"; }
std::int64_t Limit(const Farm& farm, const Row& row, std::string_view what) {
    return GetConstLong(farm,
                        (row.forPaying && farm.player.Paying ? "advVip" : "adv") + std::string(row.name) + std::string(what));
}

}  // namespace

std::int64_t Limit(const Farm& farm, Advert kind) { return Limit(farm, RowOf(kind), "Count"); }
std::int64_t Pause(const Farm& farm, Advert kind) { return RowOf(kind).pause ? Limit(farm, RowOf(kind), "Interval") : 0; }

Refusal MayWatch(const Farm& farm, Advert kind) {
    const Row& row = RowOf(kind);
    if (farm.player.Level < GetConstLong(farm, "advMinLevel")) return ErrorConsts::Adv::INSUFFICIENT_LEVEL_FOR_ADV;
    if (GetPlayerCustomLong(farm.player, "advCounter") >= GetConstLong(farm, farm.player.Paying ? "advVipCount" : "advCount") ||
        GetPlayerCustomLong(farm.player, Counter(row)) >= Limit(farm, kind))
        return ErrorConsts::Adv::DAILY_ADV_ACCELERATIONS_EXCEEDED;
    if (row.pause && farm.now < GetPlayerCustomLong(farm.player, Timer(row)))
        return ErrorConsts::Adv::INCORRECT_ADV_ACCELERATION_INTERVAL;
    return {};
}

Counters Watched(OwnFarm& farm, Advert kind) {
    const auto value = [&](std::string_view key) { return GetPlayerCustomLong(farm.player, key); };
    const Counters before{value(Counter(RowOf(kind))), value(Timer(RowOf(kind))), value("advCounter")};
    SetCounters(farm, kind, {before.OfKind + 1, farm.now + Pause(farm, kind), before.All + 1});
    return before;
}

void SetCounters(OwnFarm& farm, Advert kind, const Counters& counters) {
    const Row& row = RowOf(kind);
    SetPlayerCustomLong(farm, Counter(row), counters.OfKind);
    if (row.pause) SetPlayerCustomLong(farm, Timer(row), counters.Timer);
    SetPlayerCustomLong(farm, "advCounter", counters.All);
}

void StartDay(OwnFarm& farm) {
    for (const Row& row : kRows) {
        if (!row.daily) continue;
        SetPlayerCustomLong(farm, Counter(row), 0);
        SetPlayerCustomLong(farm, Timer(row), 0);
    }
    SetPlayerCustomLong(farm, "advCounter", 0);
}

}  // namespace AdvertLimits
