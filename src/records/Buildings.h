#pragma once

#include "records/Consum.h"

namespace Net::AuthResponse {

// A building on the map.
struct Build {
    std::int64_t X = 0;  // in the data frame of the map
    std::int64_t Y = 0;
    std::string Type;
    std::int64_t Id = 0;
    std::vector<Consum> RemoveRewards;

    friend void Describe(auto& f, Build& r) {
        f("x", r.X)("y", r.Y)("type", r.Type)("id", r.Id)("removeRewards", r.RemoveRewards);
    }
};

// A place where a building works: queues, fields, trees, hives, building sites, chests.
struct PlayerSlot {
    std::int64_t Id = 0;
    std::int64_t Bid = 0;            // its building
    std::int64_t CanCancelTime = 0;  // until then the work may be taken back
    std::int64_t StartTime = 0;      // 0 when idle
    std::int64_t Duration = 0;
    std::int64_t Count = 0;  // nectar units collected so far
    std::string Pid;         // the product at work, empty when idle
    bool Fertilized = false;
    bool Accelerate = false;      // the catalyst was at work when it started
    std::int64_t AdvCounter = 0;  // advert accelerations used
    bool NetworkWait = false;     // a request is on its way

    friend void Describe(auto& f, PlayerSlot& r) {
        f("id", r.Id)("bid", r.Bid)("canCancelTime", r.CanCancelTime)("startTime", r.StartTime)("duration", r.Duration);
        f("count", r.Count)("pid", r.Pid)("fertilized", r.Fertilized)("axel", r.Accelerate)("advCounter", r.AdvCounter);
    }
};

// The parts of a region's price that are paid.
struct RegionPrepaid {
    bool PricePaid = false;
    bool PriceProductPaid = false;

    friend void Describe(auto& f, RegionPrepaid& r) { f("pricePaid", r.PricePaid)("priceProductPaid", r.PriceProductPaid); }
};

struct Buff {
    std::string BuffInfoId;
    Timer ExpirationTimer;
    std::string SeasonId;  // ends with this season
    bool IsActive = false;
    bool CanShow = true;  // known to the client only

    friend void Describe(auto& f, Buff& r) {
        f("buffInfoId", r.BuffInfoId)("expirationTimer", r.ExpirationTimer)("seasonId", r.SeasonId)("isActive", r.IsActive);
    }
};

}  // namespace Net::AuthResponse
