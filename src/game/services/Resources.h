#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/services/AnalyticsEnums.h"
#include "records/Consum.h"

class Building;
namespace Net::AuthResponse {
struct Achiev;
struct LuckyCoin;
struct Market;
struct Order;
struct PlayerSlot;
struct VegetablesGreenhouse;
}  // namespace Net::AuthResponse
namespace Net::Static {
struct BuildData;
struct ProductData;
struct RegionData;
}  // namespace Net::Static
namespace Net::Trade {
struct Trade;
}

// The data of a building that reports need. It is copied before a request, so that it is still known after the building has gone.
struct ReportedBuilding {
    std::string Kind, Group;
    std::int64_t Number = 0;  // its id on the farm

    ReportedBuilding() = default;
    ReportedBuilding(const Building& building);
    ReportedBuilding(const Net::Static::BuildData& kind, std::int64_t number = 0);
};

// The same for a slot: collecting empties its record.
struct ReportedSlot {
    std::int64_t Id = 0;
    std::string Product;

    ReportedSlot(const Net::AuthResponse::PlayerSlot& slot);
};

// The details of a report besides its amounts. ResourceCases.cpp says which ones each case needs. If one is missing, an error
// is logged.
struct ResourceDetails {
    ReportedBuilding Building;
    std::optional<ReportedSlot> Slot;
    std::string Name;                                 // for things without a record: a pack of the store, a kind of season gift
    std::optional<std::int64_t> Number;               // a day, a stage, a place in a rating
    std::optional<Net::AuthResponse::Consum> Bought;  // what was bought for the rubies
    const Net::AuthResponse::Achiev* Achiev = nullptr;
    std::shared_ptr<const Net::AuthResponse::VegetablesGreenhouse> Greenhouse;
    const Net::AuthResponse::LuckyCoin* LuckyCoin = nullptr;
    std::shared_ptr<const Net::AuthResponse::Market> Market;  // a slot of a player's stall
    std::shared_ptr<const Net::AuthResponse::Order> Order;
    const Net::Static::ProductData* Product = nullptr;
    const Net::Static::RegionData* Region = nullptr;
    std::shared_ptr<const Net::Trade::Trade> Trade;
    bool ForFriends = false;  // the stall's slot is one for friends
};

// Report to analytics what the player got or spent. Call them once the server has accepted it, and pass all goods: those that
// aren't worth a report are skipped. They never throw.
//
//     ReportGained(ActionGroup::chest, ActionName::chest_open, rewards, {.Building = Building});
void ReportGained(ActionGroup group, ActionName name, const std::vector<Net::AuthResponse::Consum>& goods,
                  const ResourceDetails& details = {});
void ReportSpent(ActionGroup group, ActionName name, const std::vector<Net::AuthResponse::Consum>& goods,
                 const ResourceDetails& details = {});
// Reports goods that the player lacked and bought for rubies. For each of them it reports the spent rubies and the goods, both
// with the name `add_res`.
void ReportBought(ActionGroup group, const std::vector<Net::AuthResponse::Consum>& missing, const ResourceDetails& details = {});
