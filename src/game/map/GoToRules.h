#pragma once

#include <string_view>

#include "game/core/LocalizeManager.h"
#include "game/map/BuildingUtils.h"

namespace Net::Static {
struct ProductData;
struct TaskData;
}  // namespace Net::Static

// Leads the player to the place that a product, a task or a window speaks of.
namespace ProjectUtils {

// To the building that makes it, with its panel open; to the shop where the player has none.
void GoToProduceProduct(const Net::Static::ProductData& product);
// By the camera rules of the configuration: true as soon as one of them found a place.
bool CanGoToProductCamRule(const Net::Static::ProductData& product);
bool CanGoToTaskCamRule(const Net::Static::TaskData& task);
// By the kind, or by a word for several: "chest", "tree", "stone". Closes all windows.
bool CanGoToBuildingWithBuildingId(std::string_view buildingId, std::string_view product = {});
bool TryGoToNeedRepair(std::string_view kind);  // also on land that is not bought
bool RedirectToRandomBuilding(const BuildingUtils::BuildingList& buildings);

// Leads there and shows for a while which one is meant; false when there is none.
bool Focus(const Building* building);
bool GetAnyChestInProgress();
bool CheckExistBuildingOnMapById(std::string_view kind);

}  // namespace ProjectUtils

namespace GoToRules {

// Short texts of the main screen; below is clear of what the player has been led to, and of its panel.
void TellAtFinger(std::string_view key, const LocalizeManager::Values& values = {});
void TellBelow(std::string_view key, const LocalizeManager::Values& values = {});

}  // namespace GoToRules
