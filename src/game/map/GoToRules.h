#pragma once

#include <string_view>

#include "game/core/LocalizeManager.h"
#include "game/map/BuildingUtils.h"

namespace Net::Static {
struct ProductData;
struct TaskData;
}  // namespace Net::Static

// Leads the player to the place that a product, a task or a window refers to.
namespace ProjectUtils {

// Goes to the building that makes the product and opens its panel; to the shop when the player has none.
void GoToProduceProduct(const Net::Static::ProductData& product);
// Both go to the first place that the configuration's camera rules (CamRules) find. False without any.
bool CanGoToProductCamRule(const Net::Static::ProductData& product);
bool CanGoToTaskCamRule(const Net::Static::TaskData& task);
// `buildingId` is a kind, or a word for several kinds: "chest", "tree", "stone". Closes all windows.
bool CanGoToBuildingWithBuildingId(std::string_view buildingId, std::string_view product = {});
bool TryGoToNeedRepair(std::string_view kind);  // also on land that is not bought
bool RedirectToRandomBuilding(const BuildingUtils::BuildingList& buildings);

// Moves the view to the building and shows an arrow above it for some seconds. False when it is null or has no behaviour.
bool Focus(const Building* building);
bool GetAnyChestInProgress();
bool CheckExistBuildingOnMapById(std::string_view kind);

}  // namespace ProjectUtils

namespace GoToRules {

// Show a short text on the main screen: where the finger is, or near the lower edge, where it covers neither the building to
// which the player was led nor its panel.
void TellAtFinger(std::string_view key, const LocalizeManager::Values& values = {});
void TellBelow(std::string_view key, const LocalizeManager::Values& values = {});

}  // namespace GoToRules
