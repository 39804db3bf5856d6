#pragma once

#include "records/Progress.h"

namespace Net::AuthResponse {

struct ReciveDataOrderRecreate {
    SharedList<Order> Orders;
    std::vector<Net::AuthResponse::AdvGift> AdvGift;
    std::int64_t IndexId = 0;  // 0: unchanged

    friend void Describe(auto& f, ReciveDataOrderRecreate& r) {
        f("orders", r.Orders)("advGift", r.AdvGift)("indexId", r.IndexId);
    }
};

struct ReciveDataDailyBonusReward {
    std::optional<std::vector<Consum>> Rewards;
    std::optional<std::vector<Consum>> ExtraRewards;

    friend void Describe(auto& f, ReciveDataDailyBonusReward& r) { f("rewards", r.Rewards)("extraRewards", r.ExtraRewards); }
};

}  // namespace Net::AuthResponse

// Replies to single requests.
namespace Requests {

struct PlayerUpdateCountersAndTimersResponse {
    std::uint8_t TheaterGiftSlot = 0;
    std::int64_t Correction = 0;                              // seconds until the server's day ends
    std::optional<Net::AuthResponse::DailyBonus> DailyBonus;  // empty when unchanged

    friend void Describe(auto& f, PlayerUpdateCountersAndTimersResponse& r) {
        f("theaterGiftSlot", r.TheaterGiftSlot)("correction", r.Correction)("dailyBonus", r.DailyBonus);
    }
};

struct PlayerLinkRestoreFBResponse {
    bool FirstLink = false;

    friend void Describe(auto& f, PlayerLinkRestoreFBResponse& r) { f("first_link", r.FirstLink); }
};

// The data of the server event "serverRestart".
struct ServerRestartData {
    std::int32_t TimeUntilRestart = 0;

    friend void Describe(auto& f, ServerRestartData& r) { f("timeUntilRestart", r.TimeUntilRestart); }
};

}  // namespace Requests
