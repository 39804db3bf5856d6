#include "rules/Constants.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "base/Log.h"
#include "base/Lookup.h"
#include "base/MathUtils.h"
#include "records/Consum.h"
#include "records/Player.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "records/static/Texts.h"
#include "rules/Buffs.h"

namespace Constants {

namespace {
bool IsNone(const RawJson& value) { return value.Text.empty() || value.Text == "null"; }

const Net::Static::AdvCounterData* FindAdvCounter(const Farm& farm, std::string_view id) {
    for (const auto& row : farm.config.AdvCounterDatas)
        if (row.Id == id && Net::Static::AppliesAt(row, farm.player.Level)) return &row;
    return nullptr;
}

double Number(const RawJson* value, std::string_view what, const char* kind) {
    if (!value || IsNone(*value)) return 0;
    constexpr double kMost = 1e11;  // the usual limit for numbers from outside (records/Bounds.cpp)
    if (const auto number = value->AsNumber()) return std::clamp(*number, -kMost, kMost);
    LogLine(LogLevel::Warning, "Error convert " + std::string(what) + " to " + kind + ": " + value->Text);
    return 0;
}

std::string Const(std::string_view key) { return "const " + std::string(key); }
std::string What(const CustomKey& key) { return "custom " + key.Name(); }
}  // namespace

std::int64_t Long(const RawJson* value, std::string_view what) {
    return MathUtils::TrueMathRoundToLong(Number(value, what, "long"));
}
double Double(const RawJson* value, std::string_view what) { return Number(value, what, "double"); }
bool Bool(const RawJson* value, std::string_view what) { return std::nearbyint(Number(value, what, "bool")) > 0; }
std::string Text(const RawJson* value) { return value ? value->AsText().value_or("") : ""; }

}  // namespace Constants

using namespace Constants;

namespace ProjectUtils {

const RawJson* GetAdvCounter(const Farm& farm, std::string_view id) {
    const auto* row = FindAdvCounter(farm, id);
    if (!row) return nullptr;
    return !IsNone(row->NoadsAmount) && BuffUtils::ExistPlayerAdsBuff(farm) ? &row->NoadsAmount : &row->Amount;
}

const RawJson* GetConstObject(const Farm& farm, std::string_view key) {
    if (const auto* row = farm.config.FindConst(key)) return &row->Value;
    if (const RawJson* counter = GetAdvCounter(farm, key)) return counter;
    thread_local std::set<std::string, std::less<>> told;  // warn once for each key: some are read in every frame
    if (told.emplace(key).second) LogLine(LogLevel::Warning, "Can't find const " + std::string(key));
    return nullptr;
}

bool HasConst(const Farm& farm, std::string_view key) { return farm.config.FindConst(key) || FindAdvCounter(farm, key); }
std::int32_t GetConstInt(const Farm& farm, std::string_view key) { return std::int32_t(GetConstLong(farm, key)); }
std::int64_t GetConstLong(const Farm& farm, std::string_view key) { return Long(GetConstObject(farm, key), Const(key)); }
double GetConstDouble(const Farm& farm, std::string_view key) { return Double(GetConstObject(farm, key), Const(key)); }
bool GetConstBool(const Farm& farm, std::string_view key) { return Bool(GetConstObject(farm, key), Const(key)); }
std::string GetConstString(const Farm& farm, std::string_view key) { return Text(GetConstObject(farm, key)); }

const RawJson* GetPlayerCustomObject(const Net::AuthResponse::Player& player, const CustomKey& key) {
    const auto found = player.Custom.find(key.Name());
    return found == player.Custom.end() ? nullptr : &found->second;
}
std::int64_t GetPlayerCustomLong(const Net::AuthResponse::Player& player, const CustomKey& key) {
    return Long(GetPlayerCustomObject(player, key), What(key));
}
bool GetPlayerCustomBool(const Net::AuthResponse::Player& player, const CustomKey& key) {
    return Bool(GetPlayerCustomObject(player, key), What(key));
}
std::string GetPlayerCustomString(const Net::AuthResponse::Player& player, const CustomKey& key) {
    return Text(GetPlayerCustomObject(player, key));
}

void SetPlayerCustomObject(OwnFarm& farm, const CustomKey& key, RawJson value) {
    farm.player.Custom.insert_or_assign(key.Name(), std::move(value));
    farm.effects.CustomChanged(farm, key.Name());
}
void SetPlayerCustomLong(OwnFarm& farm, const CustomKey& key, std::int64_t value) {
    SetPlayerCustomObject(farm, key, RawJson::Of(value));
}
std::int64_t IncPlayerCustomLong(OwnFarm& farm, const CustomKey& key, std::int64_t by) {
    const std::int64_t value = GetPlayerCustomLong(farm.player, key) + by;
    SetPlayerCustomLong(farm, key, value);
    return value;
}

std::int64_t GetPlayerDrops(const Net::AuthResponse::Player& player, std::string_view type) {
    return ValueOf(player.Drops, type);
}
void IncPlayerDrops(Net::AuthResponse::Player& player, std::string_view type, std::int64_t by) {
    if (!type.empty()) player.Drops[std::string(type)] += by;
}
void IncPlayerDrops(Net::AuthResponse::Player& player, const std::vector<Net::AuthResponse::Consum>& rewards) {
    for (const auto& reward : rewards) IncPlayerDrops(player, reward.Type, reward.Amount);
}

}  // namespace ProjectUtils
