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

// The player's goods, as the game shows and changes them. The total of a resource is the owned amount plus what still flies to
// its counter, minus what waiting requests will take. All changes raise their events.
namespace ProjectUtils {

std::int64_t GetTotalConsumAmount(std::string_view type);
inline Consum GetTotalConsum(std::string_view type) { return {std::string(type), GetTotalConsumAmount(type)}; }
std::int64_t GetMainConsumAmount(std::string_view type);  // owned only
Consums GetConsumsByStorage(std::string_view storage);    // the totals of all goods in it, in the order of the product table

bool IsEnough(std::string_view type, std::int64_t amount);
bool CheckIsCanBuy(const Consum& price);
bool CheckIsCanBuy(const Consums& prices);
// The amounts that the player lacks, by type.
Purse::Amounts NeededConsumsArray(const Consums& prices);
std::int64_t GetConsumRubyPrice(const Consum& consum);

void AddConsum(std::string_view type, std::int64_t amount);
void AddConsum(const Consum& consum);
void AddConsum(const Consums& consums);
// Returns false, and changes nothing, when the total is too small. Of a list, every line that the player can pay is taken.
bool RemoveConsum(std::string_view type, std::int64_t amount);
bool RemoveConsum(const Consum& consum);
void RemoveConsum(const Consums& consums);

// ---- goods that fly to a counter: they count in totals at once, and are owned after they land or after their timeout
std::shared_ptr<Purse::AnimatedConsum> AddAnimatedConsum(const Consum& consum, float timeoutSeconds);
void AnimatedConsumToConsum(const std::shared_ptr<Purse::AnimatedConsum>& flying);
void AnimatedConsumAllToConsum();
void ClearAnimatedConsums();

// ---- goods that requests will bring or take when their reply arrives
std::shared_ptr<Purse::ConsumPack> AddWaitableIncomingConsumPack(Consums consums);
std::shared_ptr<Purse::ConsumPack> AddWaitableOutgoingConsumPack(Consums consums);
void RemoveWaitableConsumPack(const std::shared_ptr<Purse::ConsumPack>& pack);
void AddWaitableBuilding(std::string_view kind);
void RemoveWaitableBuilding(std::string_view kind);

// ---- space in the barn and the silo
std::int64_t GetBarnCapacity(bool withBuffs = true);
std::int64_t GetSiloCapacity(bool withBuffs = true);
bool IsStorageFull(std::string_view type);  // the storage for this product; false for goods that need no space
// Whether the player can receive the goods. Opens the window "storage is full" when they can't. Only a storage that is already
// full refuses, not one that the goods would overfill.
bool CheckIsCanGet(const Consums& consums);
inline bool CheckIsCanGet(const Consum& consum) { return CheckIsCanGet(Consums{consum}); }
// Asks the player before the last seeds of a crop are spent. Answers true when there is nothing to ask.
void IsSpentLastProduct(const Consums& prices, const std::function<void(bool goOn)>& answer);

std::int64_t GetCoinsToBattery();  // coins for one unit of battery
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
    static inline std::function<void(StorageType)> ShowStorage;  // shows for a moment how full it is
    static inline std::function<void(const std::vector<std::string>& crops, std::function<void(bool)> answer)> LastCrop;
};

}  // namespace Inventory

// Functions for lists of amounts.
namespace ConsumEx {

Consums AddConsums(Consums source, const Consums& add);  // adds to the line of the same type, or adds a line
inline Consums MergeDuplicates(const Consums& list) { return ProjectUtils::Uniquelize(list); }

}  // namespace ConsumEx
