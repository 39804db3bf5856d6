#include "rules/AdvertLimits.h"

#include <optional>
#include <string>

#include "records/Errors.h"
#include "records/Player.h"
#include "rules/Constants.h"

using namespace ProjectUtils;

namespace AdvertLimits {

namespace {

// The names of the constants contain the kind: "advBuildCount" and "advBuildInterval", or "advVip..." for players who have
// paid.
struct Row {
    std::string_view name;
    bool forPaying;  // whether there are "advVip..." constants
    Custom counter;
    std::optional<Custom> timer = {};  // empty: there is no pause, and a new day doesn't reset the counter
};
constexpr Row kRows[] = {
    {"OpenChest", true, Custom::AdvOpenChestCounter, Custom::AdvOpenChestTimer},
    {"Build", true, Custom::AdvBuildCounter, Custom::AdvBuildTimer},
    {"Produce", true, Custom::AdvProduceCounter, Custom::AdvProduceTimer},
    {"PierOrder", false, Custom::AdvPierOrderCounter, Custom::AdvPierOrderTimer},
    {"Theater", true, Custom::AdvTheaterCounter, Custom::AdvTheaterTimer},
    {"MineAttempts", false, Custom::AdvMineAttemptsCounter, Custom::AdvMineAttemptsTimer},
    {"SubAxel", false, Custom::AdvSubAxelCounter},
    {"UseBooster", true, Custom::AdvUseBoosterCounter, Custom::AdvUseBoosterTimer},
    {"RefillEnergy", true, Custom::AdvRefillEnergyCounter, Custom::AdvRefillEnergyTimer},
};
const Row& RowOf(Advert kind) { return kRows[int(kind)]; }

std::int64_t Limit(const Farm& farm, const Row& row, std::string_view what) {
    return GetConstLong(farm,
                        (row.forPaying && farm.player.Paying ? "advVip" : "adv") + std::string(row.name) + std::string(what));
}

}  // namespace

std::int64_t Limit(const Farm& farm, Advert kind) { return Limit(farm, RowOf(kind), "Count"); }
std::int64_t Pause(const Farm& farm, Advert kind) { return RowOf(kind).timer ? Limit(farm, RowOf(kind), "Interval") : 0; }

Refusal MayWatch(const Farm& farm, Advert kind) {
    const Row& row = RowOf(kind);
    if (farm.player.Level < GetConstLong(farm, "advMinLevel")) return ErrorConsts::Adv::INSUFFICIENT_LEVEL_FOR_ADV;
    if (GetPlayerCustomLong(farm.player, Custom::AdvCounter) >=
            GetConstLong(farm, farm.player.Paying ? "advVipCount" : "advCount") ||
        GetPlayerCustomLong(farm.player, row.counter) >= Limit(farm, kind))
        return ErrorConsts::Adv::DAILY_ADV_ACCELERATIONS_EXCEEDED;
    if (row.timer && farm.now < GetPlayerCustomLong(farm.player, *row.timer))
        return ErrorConsts::Adv::INCORRECT_ADV_ACCELERATION_INTERVAL;
    return {};
}

Counters CountWatched(OwnFarm& farm, Advert kind) {
    const Row& row = RowOf(kind);
    const auto value = [&](Custom key) { return GetPlayerCustomLong(farm.player, key); };
    const Counters before{value(row.counter), row.timer ? value(*row.timer) : 0, value(Custom::AdvCounter)};
    SetCounters(farm, kind, {before.OfKind + 1, farm.now + Pause(farm, kind), before.All + 1});
    return before;
}

void SetCounters(OwnFarm& farm, Advert kind, const Counters& counters) {
    const Row& row = RowOf(kind);
    SetPlayerCustomLong(farm, row.counter, counters.OfKind);
    if (row.timer) SetPlayerCustomLong(farm, *row.timer, counters.Timer);
    SetPlayerCustomLong(farm, Custom::AdvCounter, counters.All);
}

void StartDay(OwnFarm& farm) {
    for (const Row& row : kRows) {
        if (!row.timer) continue;
        SetPlayerCustomLong(farm, row.counter, 0);
        SetPlayerCustomLong(farm, *row.timer, 0);
    }
    SetPlayerCustomLong(farm, Custom::AdvCounter, 0);
}

}  // namespace AdvertLimits
