#pragma once

#include <string>

#include "game/services/AnalyticsManager.h"

// Tells the makers what was gained or spent, at which building and with which product.
inline void Report(ActionType type, ActionGroup group, ActionName name, const std::string& building,
                   const AnalyticsManager::Consums& consums, const std::string& product = {}) {
    if (auto* analytics = AnalyticsManager::Instance())
        analytics->Events_AllResources(type, group, name, nullptr, building, consums, product);
}
