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

// A building as the statistics name it. Made before a request, it still tells afterwards where that was.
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

// What a report tells besides the amounts. ResourceCases.cpp says what each case reads; what it needs and was not given is an
// error in the log.
struct ResourceDetails {
    ReportedBuilding Building;
    std::optional<ReportedSlot> Slot;
    std::string Name;                                 // of what has no record: a pack of the store, a kind of season gift
    std::optional<std::int64_t> Number;               // a day, a stage, a place in a rating
    std::optional<Net::AuthResponse::Consum> Bought;  // what the rubies went for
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

// Tells the makers what the player got or gave, once the server has agreed. Pass everything: what is not worth a report is left
// out here. Nothing comes back, nothing fails towards the caller.
//
//     ReportGained(ActionGroup::chest, ActionName::chest_open, rewards, {.Building = Building});
void ReportGained(ActionGroup group, ActionName name, const std::vector<Net::AuthResponse::Consum>& goods,
                  const ResourceDetails& details = {});
void ReportSpent(ActionGroup group, ActionName name, const std::vector<Net::AuthResponse::Consum>& goods,
                 const ResourceDetails& details = {});
// What the player lacked for something there and bought for rubies: for each of the goods the rubies and the goods, as `add_res`.
void ReportBought(ActionGroup group, const std::vector<Net::AuthResponse::Consum>& missing, const ResourceDetails& details = {});
