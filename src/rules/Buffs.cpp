#include "rules/Buffs.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <set>

#include "base/EnumName.h"
#include "base/Log.h"
#include "base/StringUtils.h"
#include "records/Buildings.h"
#include "records/Consum.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/static/Farm.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Constants.h"
#include "rules/Timers.h"

namespace BuffUtils {

namespace {
void Warn(std::string_view text) { LogLine(LogLevel::Warning, text); }

std::shared_ptr<Net::AuthResponse::Buff> CreateBuffById(const Farm& farm, std::string_view id) {
    const auto* data = farm.config.FindBuff(id);
    if (!data) return Warn("There's no such buffInfo in the config: " + std::string(id)), nullptr;
    auto buff = std::make_shared<Net::AuthResponse::Buff>();
    buff->BuffInfoId = id;
    buff->IsActive = true;
    if (data->ExpirationType == "endOfSeason") {
        if (!farm.player.Season) return Warn("Player doesn't have active season to create buff " + std::string(id)), nullptr;
        buff->SeasonId = farm.player.Season->Id;
    } else if (data->ExpirationType == "timer") {
        buff->ExpirationTimer = {farm.now, data->Duration};
    } else {
        return Warn("Unknown buff expiration type of " + std::string(id)), nullptr;
    }
    return buff;
}

// Applies the limits of the configuration, if there are any. They are ignored if the minimum is above the maximum.
void Clamp(const Farm& farm, const std::string& name, float& effect) {
    const auto limit = [&](const char* which, float none) {
        return ProjectUtils::HasConst(farm, which + name) ? float(ProjectUtils::GetConstDouble(farm, which + name)) : none;
    };
    constexpr float kNone = std::numeric_limits<float>::infinity();
    const float low = limit("min", -kNone), high = limit("max", kNone);
    if (low <= high) {
        effect = std::clamp(effect, low, high);
        return;
    }
    thread_local std::set<std::string> told;  // warn once: this is called very often
    if (told.insert(name).second) Warn("min" + name + " is above max" + name);
}

bool TypeEquals(const Net::Static::BuffData& data, EBuffType type) {
    return StringUtils::EqualsIgnoreCase(data.Type, EnumName(type));
}

bool Runs(const Net::AuthResponse::Buff& buff, std::int64_t now) { return ProjectUtils::IsInProgress(buff.ExpirationTimer, now); }

// The configuration of the buff if it is in effect now, otherwise null. An expired buff has no effect even if it hasn't been
// removed yet. Seasonal buffs have no timer.
const Net::Static::BuffData* Working(const Farm& farm, const Net::AuthResponse::Buff& buff) {
    const auto* data = buff.IsActive ? farm.config.FindBuff(buff.BuffInfoId) : nullptr;
    return data && (data->ExpirationType == "endOfSeason" || Runs(buff, farm.now)) ? data : nullptr;
}
}  // namespace

BuffEffect GetBuffEffect(const Farm& farm, EBuffType type, std::span<const std::string> payloads, float startValue) {
    BuffEffect result{startValue, false, {}};
    for (const auto& buff : farm.player.Buffs) {
        const auto* data = Working(farm, *buff);
        if (!data || !TypeEquals(*data, type)) continue;
        const auto& accepts = data->AcceptablePayloads;
        if (!accepts.empty() &&
            std::find_first_of(accepts.begin(), accepts.end(), payloads.begin(), payloads.end()) == accepts.end())
            continue;
        result.Effect += data->Value;
        result.BuffDatas.push_back(data);
    }
    if (type != EBuffType::NOADS)
        Clamp(farm, type == EBuffType::PRODUCE ? "ProduceBuffFactor" : "StorageBuffFactor", result.Effect);
    result.IsChanged = std::abs(1 - result.Effect) >= 0.000001f * std::max(std::abs(result.Effect), 1.f);
    return result;
}

bool ExistPlayerAdsBuff(const Farm& farm) {
    return std::any_of(farm.player.Buffs.begin(), farm.player.Buffs.end(), [&](auto& buff) {
        const auto* data = Working(farm, *buff);
        return data && data->Type == "noads";
    });
}

bool IsBuffProduct(const Net::Static::Static& config, std::string_view product) {
    const auto* data = config.FindProduct(product);
    return data && data->Group == "buffs";
}

std::shared_ptr<Net::AuthResponse::Buff> ActivateByProduct(OwnFarm& farm, const Net::Static::ProductData& product) {
    auto buff = CreateBuffById(farm, product.BuffId);
    if (!buff) return nullptr;
    auto& buffs = farm.player.Buffs;
    const auto same = std::find_if(buffs.begin(), buffs.end(), [&](auto& one) { return one->BuffInfoId == buff->BuffInfoId; });
    if (same != buffs.end() && (*same)->IsActive) {
        // Keep the later end of the two. Seasonal buffs have no timer.
        auto& timer = (*same)->ExpirationTimer;
        const auto end = [](const Net::AuthResponse::Timer& one) { return one.StartTime + one.Duration; };
        timer.Duration += std::max<std::int64_t>(0, end(buff->ExpirationTimer) - end(timer));
    } else {
        buffs.push_back(buff);
    }
    farm.effects.BuffChanged(farm, buff);
    return buff;
}

bool IsSeasonBuff(const Net::Static::Static& config, std::string_view id) {
    const auto* data = config.FindBuff(id);
    return data && data->ExpirationType == "endOfSeason";
}

void SetStateSeasonBuffs(OwnFarm& farm, bool active) {
    for (auto& buff : farm.player.Buffs)
        if (IsSeasonBuff(farm.config, buff->BuffInfoId)) buff->IsActive = active;
}

void ClearSeasonBuffs(OwnFarm& farm) {
    if (std::erase_if(farm.player.Buffs, [&](auto& buff) { return IsSeasonBuff(farm.config, buff->BuffInfoId); }))
        farm.effects.BuffChanged(farm, nullptr);
}

void Expire(OwnFarm& farm, std::string_view id) {
    std::erase_if(farm.player.Buffs, [&](auto& buff) { return buff->BuffInfoId == id && !Runs(*buff, farm.now); });
}

}  // namespace BuffUtils
