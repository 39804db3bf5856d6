#pragma once

#include <string>

#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/services/AnalyticsManager.h"
#include "game/services/Resources.h"
#include "records/Buildings.h"
#include "records/static/Static.h"

// The older form of a report, by names alone: it cannot tell which building and which slot of a kind it was. What is new calls
// services/Resources.h.
inline void Report(ActionType type, ActionGroup group, ActionName name, const std::string& building,
                   const AnalyticsManager::Consums& consums, const std::string& product = {}) {
    Net::AuthResponse::PlayerSlot slot;
    slot.Pid = product;
    const auto& config = MyFarm().config;
    ResourceDetails details{.Slot = slot, .Region = config.FindRegion(building)};
    if (const auto* kind = config.FindBuild(building.empty() ? product : building)) details.Building = *kind;
    if (name == ActionName::add_res && type == ActionType::spent) details.Bought = {product, 1};
    type == ActionType::get ? ReportGained(group, name, consums, details) : ReportSpent(group, name, consums, details);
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
