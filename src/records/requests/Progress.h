#pragma once

#include "records/Replies.h"
#include "records/requests/Request.h"

namespace Requests {

struct AchievsComplete {
    static constexpr Method kMethod{.Code = "achievs.complete"};
    std::string Aid;

    std::string Alone() const { return "achievement " + Aid; }
    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, AchievsComplete& r) { f("aid", r.Aid); }
};

struct ChainTasksGetReward {
    static constexpr Method kMethod{.Code = "chainTasks.getReward", .AtOnce = true, .Alone = "chainTasks"};
    std::string ChainTaskId;

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, ChainTasksGetReward& r) { f("chainTaskId", r.ChainTaskId); }
};

struct DailyBonusGetReward {
    static constexpr Method kMethod{.Code = "daily.getReward", .AtOnce = true};
    std::int64_t Day = 0;

    using Reply = Net::AuthResponse::ReciveDataDailyBonusReward;
    Refusal May(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& presents) const;
    friend void Describe(auto& f, DailyBonusGetReward& r) { f("day", r.Day); }
};

struct DailyBonusOnLevelUp {
    static constexpr Method kMethod{.Code = "daily.onLevelUp", .AtOnce = true};

    using Reply = Net::AuthResponse::DailyBonus;  // the new calendar
    friend void Describe(auto&, DailyBonusOnLevelUp&) {}
};

struct RatingGetPlaces {
    static constexpr Method kMethod{.Code = "rating.getPlaces", .AtOnce = true, .FromFriendFarm = true};
    std::string Uid;

    using Reply = Net::AuthResponse::DailyRating;
    friend void Describe(auto& f, RatingGetPlaces& r) { f("uid", r.Uid); }
};

struct RatingGetReward {
    static constexpr Method kMethod{.Code = "rating.getReward", .Alone = "rating"};

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto&, RatingGetReward&) {}
};

struct RatingGetAllPlaces {
    static constexpr Method kMethod{.Code = "rating.getAllPlaces", .Sent = false};

    friend void Describe(auto&, RatingGetAllPlaces&) {}
};

// The word of all requests about an order (see Method::Alone): other customers don't wait for their answers.
inline std::string AloneOf(std::int64_t order) { return "order " + std::to_string(order); }

struct OrdersComplete {
    static constexpr Method kMethod{.Code = "orders.complete", .AtOnce = true};
    using Reply = Net::AuthResponse::Order;
    std::int64_t Oid = 0;

    std::string Alone() const { return AloneOf(Oid); }
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& reply) const;
    friend void Describe(auto& f, OrdersComplete& r) { f("oid", r.Oid); }
};

struct OrdersCompleteAdv {
    static constexpr Method kMethod{.Code = "orders.completeAdv"};
    std::int64_t Oid = 0;

    std::string Alone() const { return AloneOf(Oid); }
    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, OrdersCompleteAdv& r) { f("oid", r.Oid); }
};

struct OrdersAxelerate {
    static constexpr Method kMethod{.Code = "orders.axelerate"};
    std::int64_t Oid = 0;
    std::int64_t Delta = 0;  // seconds skipped

    std::string Alone() const { return AloneOf(Oid); }
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, OrdersAxelerate& r) { f("oid", r.Oid)("delta", r.Delta); }
};

struct OrdersSkip {
    static constexpr Method kMethod{.Code = "orders.skip"};
    std::int64_t Oid = 0;

    std::string Alone() const { return AloneOf(Oid); }
    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, OrdersSkip& r) { f("oid", r.Oid); }
};

struct OrdersRecreate {
    static constexpr Method kMethod{.Code = "orders.recreate", .AtOnce = true};
    using Reply = Net::AuthResponse::ReciveDataOrderRecreate;
    std::int64_t Oid = 0;
    bool Adv = false;

    std::string Alone() const { return AloneOf(Oid); }
    Refusal May(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& reply) const;
    friend void Describe(auto& f, OrdersRecreate& r) { f("oid", r.Oid)("adv", r.Adv); }
};

struct SeasonUpdateSeasons {
    static constexpr Method kMethod{.Code = "season.updateSeasons", .AtOnce = true, .Alone = "season"};
    using Reply = std::optional<Net::AuthResponse::Season>;  // none between seasons

    Refusal May(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& reply) const;
    friend void Describe(auto&, SeasonUpdateSeasons&) {}
};

struct SeasonGetReward {
    static constexpr Method kMethod{.Code = "season.getReward", .AtOnce = true};
    std::int64_t Stage = 0;
    bool Reward = false;  // exactly one of Reward and Xreward is true
    bool Xreward = false;

    // Other rewards don't wait for the answer, but the end of the season does.
    std::string Alone() const { return "season/reward " + std::to_string(Stage) + (Xreward ? " pass" : ""); }
    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, SeasonGetReward& r) { f("stage", r.Stage)("reward", r.Reward)("xreward", r.Xreward); }
};

// Takes all remaining rewards of a finished season and joins the next one, if there is one.
struct SeasonGetRewards {
    static constexpr Method kMethod{.Code = "season.getRewards", .AtOnce = true, .Alone = "season"};
    using Reply = std::optional<Net::AuthResponse::Season>;  // the next season; both sides compute the rewards themselves

    Refusal May(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& reply) const;
    friend void Describe(auto&, SeasonGetRewards&) {}
};

struct SeasonSkipTask {
    static constexpr Method kMethod{.Code = "season.skipTask", .AtOnce = true, .Alone = "season/task"};
    std::string Tid;  // SeasonTask::Tid
    bool UseTicket = false;

    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, SeasonSkipTask& r) { f("tid", r.Tid)("useTicket", r.UseTicket); }
};

struct SeasonBuySeasonByTicket {
    static constexpr Method kMethod{.Code = "season.buySpByTicket", .AtOnce = true, .Alone = "season/pass"};

    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto&, SeasonBuySeasonByTicket&) {}
};

}  // namespace Requests
