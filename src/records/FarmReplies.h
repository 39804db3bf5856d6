#pragma once

#include "base/RawJson.h"
#include "records/Greenhouse.h"

// Replies to requests about buildings and greenhouses.
namespace Net::AuthResponse {

struct ReciveDataBuildBuy {
    std::optional<Net::AuthResponse::Vegetables> Vegetables;

    friend void Describe(auto& f, ReciveDataBuildBuy& r) { f("vegetables", r.Vegetables); }
};

struct ReciveDataRemoveBuilding {
    std::vector<Consum> Rewards;
    RawJson Data;

    friend void Describe(auto& f, ReciveDataRemoveBuilding& r) { f("rewards", r.Rewards)("data", r.Data); }
};

struct ReciveDataReplaceBuildingSite {
    std::vector<Consum> RemoveRewards;
    std::optional<Net::AuthResponse::Vegetables> Vegetables;

    friend void Describe(auto& f, ReciveDataReplaceBuildingSite& r) {
        f("removeRewards", r.RemoveRewards)("vegetables", r.Vegetables);
    }
};

struct ReciveDataCollectVegetable {
    VegetablesGreenhouse Greenhouse;
    Dictionary<VegetablesPersonalBest> PersonalBest;
    std::int32_t CollectedVegetablesCount = 0;

    friend void Describe(auto& f, ReciveDataCollectVegetable& r) {
        f("greenHouse", r.Greenhouse)("personalBest", r.PersonalBest)("collectedVegetablesCount", r.CollectedVegetablesCount);
    }
};

struct ReciveDataVegetableFriendHelp {
    std::int64_t Bid = 0;
    std::int32_t WeightInc = 0;
    VegetablesLog Log;

    friend void Describe(auto& f, ReciveDataVegetableFriendHelp& r) {
        f("bid", r.Bid)("weightInc", r.WeightInc)("logEntry", r.Log);
    }
};

}  // namespace Net::AuthResponse
