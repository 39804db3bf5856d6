#pragma once

#include "records/FarmReplies.h"
#include "records/requests/Request.h"

namespace Requests {

struct GreenhousePlantVegetable {
    static constexpr Method kMethod{.Code = "vegetables.plantVegetable", .AtOnce = true, .Alone = "plantVegetable"};
    std::int64_t Bid = 0;
    std::string SeedId;

    using Reply = Net::AuthResponse::VegetablesGreenhouse;
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& reply) const;

    friend void Describe(auto& f, GreenhousePlantVegetable& r) { f("bid", r.Bid)("seedId", r.SeedId); }
};

struct GreenhouseUseBooster {
    static constexpr Method kMethod{.Code = "vegetables.useBooster", .AtOnce = true, .Alone = "useBooster"};
    std::int64_t Bid = 0;
    std::int64_t Slot = 0;
    bool IsAds = false;
    bool IsNoadsActive = false;

    using Reply = Net::AuthResponse::VegetablesGreenhouse;
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& reply) const;

    friend void Describe(auto& f, GreenhouseUseBooster& r) {
        f("bid", r.Bid)("slot", r.Slot)("isAds", r.IsAds)("isNoadsActive", r.IsNoadsActive);
    }
};

struct GreenhouseRefillEnergy {
    static constexpr Method kMethod{.Code = "vegetables.refillEnergy", .AtOnce = true, .Alone = "refillEnergy"};
    std::int64_t Bid = 0;
    std::string ItemType;
    bool IsAds = false;

    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;

    friend void Describe(auto& f, GreenhouseRefillEnergy& r) { f("bid", r.Bid)("itemType", r.ItemType)("isAds", r.IsAds); }
};

struct GreenhouseResolveEvent {
    static constexpr Method kMethod{.Code = "vegetables.resolveEvent", .AtOnce = true, .Alone = "resolveEvent"};
    std::int64_t Bid = 0;
    std::int64_t OptionIndex = 0;

    using Reply = Net::AuthResponse::VegetablesGreenhouse;
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& reply) const;

    friend void Describe(auto& f, GreenhouseResolveEvent& r) { f("bid", r.Bid)("optionIndex", r.OptionIndex); }
};

struct GreenhouseUpgrade {
    static constexpr Method kMethod{.Code = "vegetables.upgradeGreenHouse", .AtOnce = true, .Alone = "upgradeGreenHouse"};
    std::int64_t Bid = 0;

    using Reply = Net::AuthResponse::VegetablesGreenhouse;
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& reply) const;

    friend void Describe(auto& f, GreenhouseUpgrade& r) { f("bid", r.Bid); }
};

struct GreenhouseHireWorker {
    static constexpr Method kMethod{.Code = "vegetables.hireWorker", .AtOnce = true, .Alone = "hireWorker"};
    std::int64_t Bid = 0;
    std::int64_t OfferId = 0;

    using Reply = Net::AuthResponse::VegetablesWorker;
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& reply) const;

    friend void Describe(auto& f, GreenhouseHireWorker& r) { f("bid", r.Bid)("offerId", r.OfferId); }
};

struct GreenhouseFeedWorker {
    static constexpr Method kMethod{.Code = "vegetables.feedWorker", .AtOnce = true, .Alone = "feedWorker"};
    std::int64_t Bid = 0;

    using Reply = Net::AuthResponse::VegetablesWorker;
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& reply) const;

    friend void Describe(auto& f, GreenhouseFeedWorker& r) { f("bid", r.Bid); }
};

struct GreenhouseHelpToFriend {
    static constexpr Method kMethod{.Code = "vegetables.helpToFriend", .AtOnce = true, .FromFriendFarm = true};
    std::int64_t Bid = 0;
    std::int64_t Seq = 0;

    using Reply = Consums;  // the player's reward for helping
    Refusal May(const Farm& farm) const;
    Consums Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Consums& thanks) const;
    friend void Describe(auto& f, GreenhouseHelpToFriend& r) { f("bid", r.Bid)("seq", r.Seq); }
};

struct GreenhouseGenerateRewards {
    static constexpr Method kMethod{.Code = "vegetables.generateRewards", .AtOnce = true, .Alone = "generateRewards"};
    std::int64_t Bid = 0;

    using Reply = Consums;
    Refusal May(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& reply) const;

    friend void Describe(auto& f, GreenhouseGenerateRewards& r) { f("bid", r.Bid); }
};

struct GreenhouseCollectVegetable {
    static constexpr Method kMethod{.Code = "vegetables.collectVegetable", .AtOnce = true, .Alone = "collectVegetable"};
    std::int64_t Bid = 0;

    using Reply = Net::AuthResponse::ReciveDataCollectVegetable;
    Refusal May(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& reply) const;

    friend void Describe(auto& f, GreenhouseCollectVegetable& r) { f("bid", r.Bid); }
};

struct GreenhouseGetLocalPlaces {
    static constexpr Method kMethod{.Code = "vegetablesRating.getLocalPlaces", .AtOnce = true};
    std::int64_t Bid = 0;
    std::string VegetableType;

    using Reply = Net::AuthResponse::VegetablesLocalRatingData;
    friend void Describe(auto& f, GreenhouseGetLocalPlaces& r) { f("bid", r.Bid)("vegetableType", r.VegetableType); }
};

struct GreenhouseGetSeasonPlaces {
    static constexpr Method kMethod{.Code = "vegetablesRating.getSeasonPlaces", .AtOnce = true};
    std::string VegetableType;

    using Reply = std::vector<Net::AuthResponse::VegetablesRatingPlace>;
    friend void Describe(auto& f, GreenhouseGetSeasonPlaces& r) { f("vegetableType", r.VegetableType); }
};

struct GreenhouseGetRatingReward {
    static constexpr Method kMethod{.Code = "vegetablesRating.getRatingReward", .AtOnce = true, .Alone = "getRatingReward"};
    std::vector<std::string> RewardIdList;

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;

    friend void Describe(auto& f, GreenhouseGetRatingReward& r) { f("rewardIdList", r.RewardIdList); }
};

struct GreenhouseCheckForRatingRewards {
    static constexpr Method kMethod{.Code = "vegetablesRating.checkForRatingRewards", .AtOnce = true};

    using Reply = std::vector<Net::AuthResponse::ReciveVegetablesRatingPlace>;  // all rewards that haven't been taken
    friend void Describe(auto&, GreenhouseCheckForRatingRewards&) {}
};

}  // namespace Requests
