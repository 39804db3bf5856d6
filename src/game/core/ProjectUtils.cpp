#include "game/core/ProjectUtils.h"

#include <algorithm>
#include <cmath>

#include "base/Format.h"
#include "base/Lookup.h"
#include "engine/Device.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"

namespace ProjectUtils {

bool HasConst(std::string_view key) { return HasConst(FarmOnScreen(), key); }
std::int32_t GetConstInt(std::string_view key) { return GetConstInt(FarmOnScreen(), key); }
std::int64_t GetConstLong(std::string_view key) { return GetConstLong(FarmOnScreen(), key); }
double GetConstDouble(std::string_view key) { return GetConstDouble(FarmOnScreen(), key); }
float GetConstFloat(std::string_view key) { return float(GetConstDouble(key)); }
bool GetConstBool(std::string_view key) { return GetConstBool(FarmOnScreen(), key); }
std::string GetConstString(std::string_view key) { return GetConstString(FarmOnScreen(), key); }

std::int64_t GetPlayerCustomLong(const CustomKey& key) { return GetPlayerCustomLong(FarmOnScreen().player, key); }
bool GetPlayerCustomBool(const CustomKey& key) { return GetPlayerCustomBool(FarmOnScreen().player, key); }

void SetPlayerCustomLong(const CustomKey& key, std::int64_t value) {
    OwnFarm farm = MyFarm();
    SetPlayerCustomLong(farm, key, value);
}
std::int64_t IncPlayerCustomLong(const CustomKey& key, std::int64_t by) {
    OwnFarm farm = MyFarm();
    return IncPlayerCustomLong(farm, key, by);
}

bool CallbackCheck(bool refused, Why why, const Failure& failed, const std::source_location& caller) {
    const auto what = [&] {
        const std::string check = why.Code ? std::to_string(why.Code) : std::string(why.Word);
        return Format("Error on check [{0}] in [{1}] callback", check, caller.function_name());
    };
    if (refused && failed) Guarded(what(), [&] { failed(nullptr); });
    return refused;
}

bool IsBuildingForDisplayAvailability(std::string_view id) {
    Global& global = *Global::Instance();
    const auto in = [id](const std::vector<std::string>& kinds) { return Contains(kinds, id); };
    return in(global.AllBuildingBuildIDs()) || in(global.AllPlantsBuildIDs()) || in(global.AllFlagsBuildIDs()) ||
           in(global.AllDecorBuildIDs()) || in(global.CurrentDecorBuildIDs());
}
bool IsProductForDisplayAvailability(std::string_view id) {
    const auto config = Session::Config();
    return std::any_of(config->BuildDatas.begin(), config->BuildDatas.end(),
                       [id](const auto& kind) { return Contains(kind.Produce, id); });
}

std::int64_t GetCoinsWithCoinsMultiplierPerLevel(std::int64_t amount, double luckyCoinFactor) {
    return GetCoinsWithCoinsMultiplierPerLevel(MyFarm(), amount, luckyCoinFactor);
}

ThingsForSale SecondsToThingsForSale(std::int64_t totalSeconds, std::int64_t remainingSeconds) {
    auto things = [](std::int64_t seconds) {
        const float square = float(seconds) * float(seconds);
        return std::int64_t(std::clamp(1 + 0.0008 * double(seconds) + 1e-9 * double(square), 1.0, 2147483648.0));
    };
    return {things(remainingSeconds), things(totalSeconds) - things(remainingSeconds)};
}

namespace {
std::int64_t LastNotAbove(std::int64_t value, std::initializer_list<std::int64_t> steps) {
    for (auto step = std::rbegin(steps); step != std::rend(steps); ++step)
        if (value >= *step) return *step;
    return value;
}
}  // namespace

std::int64_t GetSessionGroup(std::int64_t sessions) { return LastNotAbove(sessions, {5, 10, 15, 20, 30, 40, 50, 100}); }

void OpenURL(const std::string& address) {
    if (!Device::OpenAddress(address)) DebugX::LogWarning("Can't open " + address);
}

}  // namespace ProjectUtils
