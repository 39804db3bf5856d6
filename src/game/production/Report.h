#pragma once

#include <string>

#include "game/core/Inventory.h"
#include "game/services/AnalyticsManager.h"

// Tells the makers what was gained or spent, at which building and with which product.
inline void Report(ActionType type, ActionGroup group, ActionName name, const std::string& building,
                   const AnalyticsManager::Consums& consums, const std::string& product = {}) {
    if (auto* analytics = AnalyticsManager::Instance())
        analytics->Events_AllResources(type, group, name, nullptr, building, consums, product);
}

// What the player lacked there, and bought for rubies.
inline void ReportBought(ActionGroup group, const std::string& building, const AnalyticsManager::Consums& bought,
                         const std::string& product = {}) {
    for (const auto& one : bought) {
        Report(ActionType::spent, group, ActionName::add_res, building, {{"ruby", ProjectUtils::GetConsumRubyPrice(one)}},
               one.Type);
        Report(ActionType::get, group, ActionName::add_res, building, {one}, product);
    }
}
