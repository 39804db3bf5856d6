#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/Callback.h"
#include "game/map/Building.h"
#include "rules/Buildings.h"

// Finds and counts buildings and slots on the farm that is on the screen.
namespace BuildingUtils {

using BuildingList = std::vector<Building*>;
using Slot = std::shared_ptr<Net::AuthResponse::PlayerSlot>;
inline constexpr std::string_view GOLDEN_TREE_ID = "golden_tree";

// ---- the buildings on the map. A function that returns one of several returns the one that was added first.
void AddBuilding(Building& building);  // throws a Fault when the id is taken
void RemoveBuilding(std::int64_t id);
Building* GetBuildingById(std::int64_t id);
Building* GetBuildingByGroup(std::string_view group);
BuildingList GetBuildingsByGroup(std::string_view group);
Building* GetBuildingByType(std::string_view kind);
BuildingList GetBuildingsByType(std::string_view kind);
// The sites that will become this kind: the unfinished ones or, if there are none, the finished ones.
BuildingList GetSitesByType(std::string_view kind);
template <class T>
T* GetBehaviourByBuildingType(std::string_view kind) {
    Building* building = GetBuildingByType(kind);
    return building ? building->As<T>() : nullptr;
}
const Net::Static::BuildData* GetBuildData(std::string_view kind);

// ---- counts
std::int64_t GetBuildingCount(std::string_view kind);                   // stored, standing and under construction
std::int64_t GetBuildingCountAvailabelForBuild(std::string_view kind);  // how many more the limit allows
std::int64_t GetBuildingCountOnMap(std::string_view kind);
std::int64_t GetBuildingCountTotal(std::string_view kind);  // on the map, and those that the server has been asked for
std::vector<Net::AuthResponse::Consum> GetSitePrices(std::string_view kind);

// ---- slots
Slot GetCompleteSlot(const Building& building);
Slot GetFirstCompleteSlot(const Building& building);  // ignores slots for which the server is being asked
std::int64_t GetCompleteSlotCount(const Building& building);
Slot GetFirstFreeSlot(const Building* building);
bool HasFreeSlots(const Building* building);

}  // namespace BuildingUtils

namespace ConsumeUtils {

inline constexpr std::string_view BARN_NAME = "barn", SILO_NAME = "silo";

}  // namespace ConsumeUtils

// The price rules for the farm on the screen. GetBuildingLimitMax is for the player's own farm.
namespace ProjectUtils {

const Net::Static::BuildDataPrice* GetCurrentBuildingPrice(const Net::Static::BuildData& kind, bool afterCreating);
inline const Net::Static::BuildDataPrice* GetNewBuildingPrice(const Net::Static::BuildData& kind) {
    return GetCurrentBuildingPrice(kind, false);
}
inline const Net::Static::BuildDataPrice* GetLastBuildingPrice(const Net::Static::BuildData& kind) {
    return GetCurrentBuildingPrice(kind, true);
}
std::int64_t GetBuildingLimitMax(const Net::Static::BuildData& kind);

}  // namespace ProjectUtils
