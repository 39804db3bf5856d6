#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/Purse.h"
#include "records/Consum.h"
#include "rules/Inventory.h"

// What the player owns, as the game shows and changes it. The total of a resource is what is owned and what still flies to its
// counter, without what waiting requests will take. All changes raise their events.
namespace ProjectUtils {

std::int64_t GetTotalConsumAmount(std::string_view type);
inline Consum GetTotalConsum(std::string_view type) { return {std::string(type), GetTotalConsumAmount(type)}; }
std::int64_t GetMainConsumAmount(std::string_view type);  // owned only
Consums GetConsumsByStorage(std::string_view storage);    // what is there, in the table's order

bool IsEnough(std::string_view type, std::int64_t amount);
bool CheckIsCanBuy(const Consum& price);
bool CheckIsCanBuy(const Consums& prices);
// What is missing, by type.
Purse::Amounts NeededConsumsArray(const Consums& prices);
std::int64_t GetConsumRubyPrice(const Consum& consum);

void AddConsum(std::string_view type, std::int64_t amount);
void AddConsum(const Consum& consum);
void AddConsum(const Consums& consums);
// False, and nothing changes, when the total does not cover it. Of a list every line that is covered goes.
bool RemoveConsum(std::string_view type, std::int64_t amount);
bool RemoveConsum(const Consum& consum);
void RemoveConsum(const Consums& consums);

// ---- goods on their way to a counter: they count in totals at once and are owned when they arrive or their time is up
std::shared_ptr<Purse::AnimatedConsum> AddAnimatedConsum(const Consum& consum, float timeoutSeconds);
void AnimatedConsumToConsum(const std::shared_ptr<Purse::AnimatedConsum>& flying);
void AnimatedConsumAllToConsum();
void ClearAnimatedConsums();

// ---- what waiting requests will bring or take
std::shared_ptr<Purse::ConsumPack> AddWaitableIncomingConsumPack(Consums consums);
std::shared_ptr<Purse::ConsumPack> AddWaitableOutgoingConsumPack(Consums consums);
void RemoveWaitableConsumPack(const std::shared_ptr<Purse::ConsumPack>& pack);
void AddWaitableBuilding(std::string_view kind);
void RemoveWaitableBuilding(std::string_view kind);

// ---- room
std::int64_t GetBarnCapacity(bool withBuffs = true);
std::int64_t GetSiloCapacity(bool withBuffs = true);
bool IsStorageFull(std::string_view type);  // that of these goods; never for what needs no room
// Whether goods can be received; a full storage says so itself. Only a storage that is already full refuses.
bool CheckIsCanGet(const Consums& consums);
inline bool CheckIsCanGet(const Consum& consum) { return CheckIsCanGet(Consums{consum}); }
// Asks before the last seeds of a crop are spent; the answer is true when there is nothing to ask.
void IsSpentLastProduct(const Consums& prices, const std::function<void(bool goOn)>& answer);

std::int64_t GetCoinsToBattery();  // coins for a unit of battery
std::int32_t ConvertCoinsToBattery(std::int64_t coins, float* rest = nullptr);
inline double GetStoreMultiplier() { return 0.7f; }  // the part of a price that is reported as revenue

const Net::Static::ProductData* GetProductDataById(std::string_view id);
// Sprite ids.
std::string GetIcon(const Net::Static::ProductData& product);
std::string GetIcon(const Net::Static::BuildData& building);
std::string GetProductIconById(std::string_view id);  // of a decoration, too

}  // namespace ProjectUtils

namespace Inventory {

// Hooks for the windows that the inventory opens, set by their features.
struct Windows {
    static inline std::function<void(StorageType)> StorageIsFull;
    static inline std::function<void(StorageType)> ShowStorage;  // how full it is, for a moment
    static inline std::function<void(const std::vector<std::string>& crops, std::function<void(bool)> answer)> LastCrop;
};

}  // namespace Inventory

// Lists of amounts.
namespace ConsumEx {

Consums AddConsums(Consums source, const Consums& add);  // one line a type is changed, others follow
inline Consums MergeDuplicates(const Consums& list) { return ProjectUtils::Uniquelize(list); }

}  // namespace ConsumEx
