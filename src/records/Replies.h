#pragma once

#include "records/Buildings.h"
#include "records/Greenhouse.h"
#include "records/Progress.h"
#include "records/Social.h"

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

struct FriendsAddRequestResponse {
    bool Request = false;     // it waits for the other player
    bool Friendship = false;  // both had asked
    bool Notfound = false;
    std::shared_ptr<Net::AuthResponse::Friend> Friend;

    friend void Describe(auto& f, FriendsAddRequestResponse& r) {
        f("request", r.Request)("friendship", r.Friendship)("notfound", r.Notfound)("friend", r.Friend);
    }
};

// Comes with the refusal to refresh the store before its time.
struct BotStoreTimerRefreshBotStoreResponse {
    std::int64_t Correction = 0;  // seconds until the next refresh

    friend void Describe(auto& f, BotStoreTimerRefreshBotStoreResponse& r) { f("correction", r.Correction); }
};

struct SendMessageResponse {
    std::int64_t Mid = 0;
    SharedList<Net::ChatMessage::ChatMessage> Messages;

    friend void Describe(auto& f, SendMessageResponse& r) { f("mid", r.Mid)("messages", r.Messages); }
};

struct ShareResponse {
    std::int64_t RemainingAmount = 0;  // still asked for

    friend void Describe(auto& f, ShareResponse& r) { f("remainingAmount", r.RemainingAmount); }
};

// Data of the news "serverRestart".
struct ServerRestartData {
    std::int32_t TimeUntilRestart = 0;

    friend void Describe(auto& f, ServerRestartData& r) { f("timeUntilRestart", r.TimeUntilRestart); }
};

}  // namespace Requests
