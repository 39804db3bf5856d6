#include "rules/Inventory.h"

#include <algorithm>
#include <cmath>

#include "base/Lookup.h"
#include "base/MathUtils.h"
#include "records/Consum.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buffs.h"
#include "rules/Constants.h"

using namespace ProjectUtils;

std::int64_t Effects::Spendable(const Farm& farm, std::string_view type) const { return Inventory::Owned(farm.player, type); }

void Effects::Change(OwnFarm& farm, std::string_view type, std::int64_t amount) {
    if (amount > 0 && BuffUtils::IsBuffProduct(farm.config, type))
        BuffUtils::ActivateByProduct(farm, *farm.config.FindProduct(type));
    else
        Inventory::Change(farm, type, amount);
}

namespace Inventory {

std::string_view StorageName(StorageType storage) { return storage == StorageType::Barn ? "barn" : "silo"; }
Custom CapacityKey(StorageType storage) { return storage == StorageType::Barn ? Custom::BarnCapacity : Custom::SiloCapacity; }
Custom FilledKey(StorageType storage) { return storage == StorageType::Barn ? Custom::BarnFilled : Custom::SiloFilled; }
Custom LevelKey(StorageType storage) { return storage == StorageType::Barn ? Custom::BarnLevel : Custom::SiloLevel; }

std::optional<StorageType> StorageOf(const Net::Static::Static& config, std::string_view type) {
    const auto* product = config.FindProduct(type);
    if (product && product->Storage == "barn") return StorageType::Barn;
    if (product && product->Storage == "silo") return StorageType::Silo;
    return {};
}

std::int64_t Owned(const Net::AuthResponse::Player& player, std::string_view type) { return ValueOf(player.Consums, type); }

void Change(OwnFarm& farm, std::string_view type, std::int64_t by) {
    farm.player.Consums[std::string(type)] += by;
    if (const auto storage = StorageOf(farm.config, type)) IncPlayerCustomLong(farm, FilledKey(*storage), by);
}

void Recount(OwnFarm& farm) {
    for (const StorageType storage : {StorageType::Barn, StorageType::Silo}) {
        std::int64_t filled = 0;
        for (const auto& [type, amount] : farm.player.Consums) filled += StorageOf(farm.config, type) == storage ? amount : 0;
        SetPlayerCustomLong(farm, FilledKey(storage), filled);
    }
}

std::int64_t Capacity(const Net::AuthResponse::Player& player, StorageType storage, float factor) {
    const float base = float(GetPlayerCustomLong(player, CapacityKey(storage)));
    return 5 * std::int64_t(std::ceil(factor * base / 5));
}

float CapacityFactor(const Farm& farm, StorageType storage) {
    const std::string payload(StorageName(storage));
    return BuffUtils::GetBuffEffect(farm, EBuffType::STORAGE, {&payload, 1}).Effect;
}

bool IsFarOverfull(const Farm& farm, std::string_view type) {
    const auto storage = StorageOf(farm.config, type);
    if (!storage) return false;
    const std::int64_t filled = GetPlayerCustomLong(farm.player, FilledKey(*storage));
    return filled > 2 * Capacity(farm.player, *storage, CapacityFactor(farm, *storage));
}

void Give(OwnFarm& farm, const std::vector<Consum>& goods) {
    for (const Consum& good : goods)  // a negative amount is a mistake in the configuration; the game ignores it, too
        if (good.Amount > 0) farm.effects.Change(farm, good.Type, good.Amount);
}

bool Take(OwnFarm& farm, const std::vector<Consum>& prices) {
    if (!CheckIsCanBuy(farm, prices)) return false;
    for (const Consum& price : prices) farm.effects.Change(farm, price.Type, -price.Amount);
    return true;
}

namespace {
double ExactRubyPrice(const Net::Static::Static& config, const std::vector<Consum>& missing) {
    double price = 0;
    for (const Consum& one : missing)
        if (const auto* product = config.FindProduct(one.Type)) price += std::abs(product->RubyPrice * double(one.Amount));
    return std::max(1.0, price);
}
}  // namespace

std::int64_t RubyPrice(const Net::Static::Static& config, const std::vector<Consum>& missing) {
    return MathUtils::TrueMathRoundToLong(ExactRubyPrice(config, missing));
}

Refusal MayBuy(const Farm& farm, const std::vector<Consum>& missing) {
    const auto sells = [&](const Consum& one) {
        const auto* product = farm.config.FindProduct(one.Type);
        // Money has no group; buffs and tickets are sold by the bank.
        const bool isGoods = product && !product->Group.empty() && product->Group != "buffs" && product->Group != "tickets";
        return isGoods && product->RubyPrice > 0 && one.Amount > 0;
    };
    if (missing.empty() || !std::all_of(missing.begin(), missing.end(), sells)) return ErrorConsts::REFUSED;
    constexpr double kMost = 1e15;  // more than anybody owns; much larger sums don't fit into an integer
    if (ExactRubyPrice(farm.config, missing) > kMost) return ErrorConsts::NOT_ENOUGH;
    return IsEnough(farm, {"ruby", RubyPrice(farm.config, missing)}) ? Refusal() : ErrorConsts::NOT_ENOUGH;
}

void AddTo(std::vector<Consum>& list, const Consum& more) {
    const auto same = std::find_if(list.begin(), list.end(), [&](const Consum& one) { return one.Type == more.Type; });
    if (same == list.end())
        list.push_back(more);
    else
        same->Amount += more.Amount;
}

}  // namespace Inventory

namespace ProjectUtils {

bool IsEnough(const Farm& farm, const Consum& price) { return farm.effects.Spendable(farm, price.Type) >= price.Amount; }

bool CheckIsCanBuy(const Farm& farm, const std::vector<Consum>& prices) {
    return std::ranges::all_of(Uniquelize(prices), [&](const Consum& price) { return IsEnough(farm, price); });
}

std::int64_t GetConsumRubyPrice(const Net::Static::Static& config, const Consum& consum) {
    const auto* product = config.FindProduct(consum.Type);
    return product ? MathUtils::TrueMathRoundToLong(std::abs(product->RubyPrice * double(consum.Amount))) : 0;
}

std::vector<Consum> GetRewards(const Farm& farm, const std::vector<Net::Static::RewardElement>& rows) {
    std::vector<Consum> rewards;
    for (const auto& row : rows) {
        const auto* product = row.Decor ? nullptr : farm.config.FindProduct(row.Type);
        if (row.Decor || (product && farm.player.Level >= product->NeedLevel)) rewards.push_back({row.Type, row.Min});
    }
    return rewards;
}

std::vector<Consum> Uniquelize(const std::vector<Consum>& list) {
    std::vector<Consum> result;
    for (const Consum& one : list) Inventory::AddTo(result, one);
    return result;
}

}  // namespace ProjectUtils
