#include "game/core/Inventory.h"

#include <algorithm>
#include <cmath>

#include "base/Lookup.h"
#include "base/StringUtils.h"
#include "engine/Time.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/events/ProductionEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buffs.h"
#include "rules/Constants.h"
#include "rules/Trades.h"

struct Purse::AnimatedConsum {
    float Timeout = 0;  // game time at which it counts as arrived
    Net::AuthResponse::Consum Consum;
};

struct Purse::ConsumPack {
    enum class ConsumPackType { Incoming = 0, Outgoing };
    ConsumPackType Type = ConsumPackType::Incoming;
    std::vector<Net::AuthResponse::Consum> Consums;
};

namespace ProjectUtils {

namespace {

Global& The() { return *Global::Instance(); }

void RaiseMain(std::string_view type, std::int64_t by) {
    const std::int64_t now = GetMainConsumAmount(type);
    if (type == "xp") EventManager::TriggerEvent(E_ChangeMainXP{now, by});
    if (type == "coins") EventManager::TriggerEvent(E_ChangeMainCoins{now, by});
    if (type == "ruby") EventManager::TriggerEvent(E_ChangeMainRuby{now, by});
}

void RaiseTotal(std::string_view type) {
    const std::int64_t now = GetTotalConsumAmount(type);
    if (type == "xp") EventManager::TriggerEvent(E_ChangeTotalXP{now});
    if (type == "coins") EventManager::TriggerEvent(E_ChangeTotalCoins{now});
    if (type == "ruby") EventManager::TriggerEvent(E_ChangeTotalRuby{now});
}

// Updates the counter of the storage. Goods count as soon as the player gains them, even while they still fly.
void MoveStored(std::string_view type, std::int64_t by) {
    OwnFarm farm = MyFarm();
    const auto storage = Inventory::StorageOf(farm.config, type);
    if (!storage) return;
    IncPlayerCustomLong(farm, Inventory::FilledKey(*storage), by);
    EventManager::TriggerEvent(E_ChangeStorageCapacity{*storage, {std::string(type), std::abs(by)}});
}

void AddMainConsum(std::string_view type, std::int64_t amount) {
    MyFarm().player.Consums[std::string(type)] += amount;
    The().UpdateTotalConsum(type);
    RaiseMain(type, amount);
    EventManager::TriggerEvent(E_ChangeMainConsum{{std::string(type), GetMainConsumAmount(type)}, amount});
}

}  // namespace

std::int64_t GetMainConsumAmount(std::string_view type) { return Inventory::Owned(MyFarm().player, type); }
std::int64_t GetTotalConsumAmount(std::string_view type) {
    return ValueOf(The().Total_Consums, type) - ValueOf(The().Waitable_OutgoingConsums, type);
}

Consums GetConsumsByStorage(std::string_view storage) {
    Consums list;
    for (const auto& product : MyFarm().config.ProductDatas)
        if (product.Storage == storage)
            if (Consum total = GetTotalConsum(product.Id); total.Amount > 0) list.push_back(std::move(total));
    return list;
}

bool IsEnough(std::string_view type, std::int64_t amount) { return GetTotalConsumAmount(type) >= amount; }
bool CheckIsCanBuy(const Consum& price) { return IsEnough(price.Type, price.Amount); }
bool CheckIsCanBuy(const Consums& prices) { return CheckIsCanBuy(MyFarm(), prices); }

Global::Amounts NeededConsumsArray(const Consums& prices) {
    Global::Amounts missing;
    for (const Consum& price : Uniquelize(prices))
        if (const std::int64_t held = GetTotalConsumAmount(price.Type); held < price.Amount)
            missing[price.Type] = price.Amount - held;
    return missing;
}

std::int64_t GetConsumRubyPrice(const Consum& consum) { return GetConsumRubyPrice(MyFarm().config, consum); }

void AddConsum(std::string_view type, std::int64_t amount) {
    OwnFarm farm = MyFarm();
    if (BuffUtils::IsBuffProduct(farm.config, type)) {
        if (const auto buff = BuffUtils::ActivateByProduct(farm, *farm.config.FindProduct(type)))
            EventManager::TriggerEvent(E_BuffActivate{buff});
        return;
    }
    amount = std::abs(amount);
    AddMainConsum(type, amount);
    RaiseTotal(type);
    MoveStored(type, amount);
    EventManager::TriggerEvent(E_ChangeTotalConsum{GetTotalConsum(type), amount});
}
void AddConsum(const Consum& consum) { AddConsum(consum.Type, consum.Amount); }
void AddConsum(const Consums& consums) {
    for (const Consum& consum : consums) AddConsum(consum);
}

bool RemoveConsum(std::string_view type, std::int64_t amount) {
    amount = std::abs(amount);
    if (!IsEnough(type, amount)) return false;
    MyFarm().player.Consums[std::string(type)] -= amount;
    The().UpdateTotalConsum(type);
    RaiseMain(type, -amount);
    RaiseTotal(type);
    MoveStored(type, -amount);
    EventManager::TriggerEvent(E_ChangeMainConsum{{std::string(type), GetMainConsumAmount(type)}, -amount});
    EventManager::TriggerEvent(E_ChangeTotalConsum{GetTotalConsum(type), -amount});
    return true;
}
bool RemoveConsum(const Consum& consum) { return RemoveConsum(consum.Type, consum.Amount); }
void RemoveConsum(const Consums& consums) {
    for (const Consum& consum : consums) RemoveConsum(consum);
}

// ---- flying goods

std::shared_ptr<Global::AnimatedConsum> AddAnimatedConsum(const Consum& consum, float timeoutSeconds) {
    auto flying = std::make_shared<Global::AnimatedConsum>(float(Time::Now()) + timeoutSeconds, consum);
    The().AnimatedConsumTimeouts.push_back(flying);
    The().Animated_Consums[consum.Type] += consum.Amount;
    The().UpdateTotalConsum(consum.Type);
    RaiseTotal(consum.Type);
    MoveStored(consum.Type, consum.Amount);
    EventManager::TriggerEvent(E_ChangeTotalConsum{GetTotalConsum(consum.Type), consum.Amount});
    return flying;
}

void AnimatedConsumToConsum(const std::shared_ptr<Global::AnimatedConsum>& flying) {
    auto& all = The().AnimatedConsumTimeouts;
    const auto at = std::find(all.begin(), all.end(), flying);
    const auto held = flying ? The().Animated_Consums.find(flying->Consum.Type) : The().Animated_Consums.end();
    if (at == all.end() || held == The().Animated_Consums.end()) return;
    const Consum consum = flying->Consum;
    const std::int64_t arriving = std::min(held->second, consum.Amount);
    if (held->second < consum.Amount && held->second <= 0) return;
    held->second -= arriving;
    all.erase(at);
    AddMainConsum(consum.Type, arriving);
}

void AnimatedConsumAllToConsum() {
    The().AnimatedConsumTimeouts.clear();
    Global::Amounts landed = std::exchange(The().Animated_Consums, {});
    std::erase_if(landed, [](const auto& good) { return good.second == 0; });
    for (const auto& [type, amount] : landed) MyFarm().player.Consums[type] += amount;
    The().UpdateTotalConsums();
    for (const auto& [type, amount] : landed)
        EventManager::TriggerEvent(E_ChangeMainConsum{{type, GetMainConsumAmount(type)}, amount});
}

void ClearAnimatedConsums() {
    std::vector<std::shared_ptr<Global::AnimatedConsum>> due;
    for (auto& flying : The().AnimatedConsumTimeouts)
        if (flying->Timeout <= Time::Now()) due.push_back(flying);
    for (auto& flying : due) AnimatedConsumToConsum(flying);
}

// ---- waiting requests

namespace {
using PackType = Global::ConsumPack::ConsumPackType;

void CountPack(const Global::ConsumPack& pack, int sign) {
    auto& amounts = pack.Type == PackType::Incoming ? The().Waitable_IncomingConsums : The().Waitable_OutgoingConsums;
    for (const Consum& consum : pack.Consums) {
        amounts[consum.Type] += sign * consum.Amount;
        The().UpdateTotalConsum(consum.Type);
    }
}

std::shared_ptr<Global::ConsumPack> AddPack(PackType type, Consums consums) {
    auto pack = std::make_shared<Global::ConsumPack>(type, std::move(consums));
    The().WaitableConsumPacks.push_back(pack);
    CountPack(*pack, 1);
    return pack;
}
}  // namespace

std::shared_ptr<Global::ConsumPack> AddWaitableIncomingConsumPack(Consums consums) {
    return AddPack(PackType::Incoming, std::move(consums));
}
std::shared_ptr<Global::ConsumPack> AddWaitableOutgoingConsumPack(Consums consums) {
    return AddPack(PackType::Outgoing, std::move(consums));
}
void RemoveWaitableConsumPack(const std::shared_ptr<Global::ConsumPack>& pack) {
    if (std::erase(The().WaitableConsumPacks, pack)) CountPack(*pack, -1);
}
void AddWaitableBuilding(std::string_view kind) { ++The().Waitable_Buildings[std::string(kind)]; }
// The request may be from the last session, whose buildings the new login has cleared. So the count never falls below 0.
void RemoveWaitableBuilding(std::string_view kind) {
    auto& waiting = The().Waitable_Buildings[std::string(kind)];
    waiting = std::max(0, waiting - 1);
}

// ---- space in the barn and the silo

namespace {
std::int64_t Capacity(StorageType storage, bool withBuffs) {
    const Farm farm = MyFarm();
    return Inventory::Capacity(farm.player, storage, withBuffs ? Inventory::CapacityFactor(farm, storage) : 1);
}
}  // namespace

std::int64_t GetBarnCapacity(bool withBuffs) { return Capacity(StorageType::Barn, withBuffs); }
std::int64_t GetSiloCapacity(bool withBuffs) { return Capacity(StorageType::Silo, withBuffs); }

static bool IsFull(StorageType storage) { return The().StorageFill(storage) >= Capacity(storage, true); }
bool IsStorageFull(std::string_view type) {
    const auto storage = Inventory::StorageOf(MyFarm().config, type);
    return storage && IsFull(*storage);
}

bool CheckIsCanGet(const Consums& consums) {
    bool wants[2] = {};
    for (const Consum& consum : consums)
        if (const auto storage = Inventory::StorageOf(MyFarm().config, consum.Type)) wants[int(*storage)] = true;
    bool can = true;
    for (StorageType storage : {StorageType::Barn, StorageType::Silo}) {
        if (!wants[int(storage)] || !IsFull(storage)) continue;
        if (Inventory::Windows::ShowStorage) Inventory::Windows::ShowStorage(storage);
        if (Inventory::Windows::StorageIsFull) Inventory::Windows::StorageIsFull(storage);
        can = false;
    }
    return can;
}

void IsSpentLastProduct(const Consums& prices, const std::function<void(bool)>& answer) {
    std::vector<std::string> crops;
    const Farm farm = MyFarm();
    if (const auto* field = farm.config.FindBuild("field"))
        for (const Consum& price : prices) {
            const std::int64_t total = GetTotalConsumAmount(price.Type);
            if (total <= 0 || price.Amount < total || !Contains(field->Produce, price.Type)) continue;
            if (std::none_of(farm.player.Slots.begin(), farm.player.Slots.end(),
                             [&](auto& slot) { return slot->Pid == price.Type; }))
                crops.push_back(price.Type);
        }
    if (!crops.empty() && Inventory::Windows::LastCrop)
        Inventory::Windows::LastCrop(crops, answer);
    else if (answer)
        answer(true);
}

std::int64_t GetCoinsToBattery() { return TradeUtils::GetCoinsToBattery(MyFarm()); }
std::int32_t ConvertCoinsToBattery(std::int64_t coins, float* rest) {
    const std::int64_t rate = GetCoinsToBattery();
    const auto units = std::int32_t(TradeUtils::ConvertCoinsToBattery(MyFarm(), coins));
    if (rest) *rest = rate < 1 ? 0 : float(coins) / float(rate) - float(units);
    return units;
}

const Net::Static::ProductData* GetProductDataById(std::string_view id) { return MyFarm().config.FindProduct(id); }
std::string GetIcon(const Net::Static::ProductData& product) {
    return "icons/" + (StringUtils::IsNullOrWhiteSpace(product.Icon) ? product.Id : product.Icon);
}
std::string GetIcon(const Net::Static::BuildData& building) { return Objects::Factory::Instance().GetShopIcon(building.Id).Id(); }
std::string GetProductIconById(std::string_view id) {
    if (const auto* product = GetProductDataById(id)) return GetIcon(*product);
    const auto* kind = MyFarm().config.FindBuild(id);
    return kind ? GetIcon(*kind) : "";
}

}  // namespace ProjectUtils

Consums ConsumEx::AddConsums(Consums source, const Consums& add) {
    for (const auto& one : add) Inventory::AddTo(source, one);
    return source;
}
