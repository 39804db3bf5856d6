#pragma once

#include "records/Consum.h"

namespace Net::AuthResponse {

// A building on the map.
struct Build {
    std::int64_t X = 0;  // in the data frame (game/map/Cell.h)
    std::int64_t Y = 0;
    std::string Type;
    std::int64_t Id = 0;
    std::vector<Consum> RemoveRewards;

    friend void Describe(auto& f, Build& r) {
        f("x", r.X)("y", r.Y)("type", r.Type)("id", r.Id)("removeRewards", r.RemoveRewards);
    }
};

struct PlayerSlot;

// Which of a region's two prices are paid.
struct RegionPrepaid {
    bool PricePaid = false;
    bool PriceProductPaid = false;

    friend void Describe(auto& f, RegionPrepaid& r) { f("pricePaid", r.PricePaid)("priceProductPaid", r.PriceProductPaid); }
};

struct Buff {
    std::string BuffInfoId;
    Timer ExpirationTimer;
    std::string SeasonId;  // for a seasonal buff: the season with which it ends
    bool IsActive = false;
    bool CanShow = true;  // used only by the game, not sent

    friend void Describe(auto& f, Buff& r) {
        f("buffInfoId", r.BuffInfoId)("expirationTimer", r.ExpirationTimer)("seasonId", r.SeasonId)("isActive", r.IsActive);
    }
};

}  // namespace Net::AuthResponse
