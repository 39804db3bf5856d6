#include "rules/Buffs.h"

#include <algorithm>
#include <cmath>

#include "base/Log.h"
#include "rules/Constants.h"
#include "rules/Timers.h"

namespace BuffUtils {

namespace {
constexpr std::string_view kTypes[] = {"produce", "storage", "noads"};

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
}  // namespace

BuffEffect GetBuffEffect(const Farm& farm, EBuffType type, std::span<const std::string> payloads, float startValue) {
    BuffEffect result{startValue, false, {}};
    for (const auto& buff : farm.player.Buffs) {
        const auto* data = buff->IsActive ? farm.config.FindBuff(buff->BuffInfoId) : nullptr;
        if (!data || data->Type != kTypes[int(type)]) continue;
        const auto& accepts = data->AcceptablePayloads;
        if (!accepts.empty() && std::find_first_of(accepts.begin(), accepts.end(), payloads.begin(), payloads.end()) == accepts.end()) continue;
        result.Effect += data->Value;
        result.BuffDatas.push_back(data);
    }
    using ProjectUtils::GetConstDouble, ProjectUtils::HasConst;
    if (type != EBuffType::NOADS) {
        const std::string limit = type == EBuffType::PRODUCE ? "ProduceBuffFactor" : "StorageBuffFactor";
        if (HasConst(farm, "min" + limit)) result.Effect = std::max(result.Effect, float(GetConstDouble(farm, "min" + limit)));
        if (HasConst(farm, "max" + limit)) result.Effect = std::min(result.Effect, float(GetConstDouble(farm, "max" + limit)));
    }
    result.IsChanged = std::abs(1 - result.Effect) >= 0.000001f * std::max(std::abs(result.Effect), 1.f);
    return result;
}

bool ExistPlayerAdsBuff(const Farm& farm) {
    return std::any_of(farm.player.Buffs.begin(), farm.player.Buffs.end(), [&](auto& buff) {
        const auto* data = buff->IsActive ? farm.config.FindBuff(buff->BuffInfoId) : nullptr;
        return data && data->Type == "noads";
    });
}

bool IsBuffProduct(const Net::Static::Static& config, std::string_view product) {
    const auto* data = config.FindProduct(product);
    return data && data->Group == "buffs";
}

std::shared_ptr<Net::AuthResponse::Buff> ActivateByProduct(Farm& farm, const Net::Static::ProductData& product) {
    auto buff = CreateBuffById(farm, product.BuffId);
    if (!buff) return nullptr;
    auto& buffs = farm.player.Buffs;
    const auto same = std::find_if(buffs.begin(), buffs.end(), [&](auto& one) { return one->BuffInfoId == buff->BuffInfoId; });
    if (same != buffs.end() && (*same)->IsActive) {
        auto& timer = (*same)->ExpirationTimer;
        timer.Duration += std::max<std::int64_t>(
            0, ProjectUtils::GetTimeLeft(buff->ExpirationTimer, farm.now) - ProjectUtils::GetTimeLeft(timer, farm.now));
    } else {
        buffs.push_back(buff);
    }
    farm.effects.BuffChanged(farm, buff);
    return buff;
}

}  // namespace BuffUtils
