#pragma once

#include "records/Consum.h"

namespace Net::AuthResponse {

struct Order {
    std::int64_t Id = 0;
    std::string Type;   // the id of its OrderData
    std::string Build;  // the kind of building where its customer waits
    std::int64_t Level = 0;
    bool Predefined = false;
    std::string Customer;
    std::vector<Consum> Products;
    Timer Expire;
    Timer Recreate;  // when it is over, a new order replaces this one
    std::vector<Consum> Rewards;
    bool IsProbModified = false;
    bool NetworkWait = false;  // a request for it is pending; not sent

    friend void Describe(auto& f, Order& r) {
        f("id", r.Id)("type", r.Type)("build", r.Build)("level", r.Level)("predefined", r.Predefined)("customer", r.Customer);
        f("products", r.Products)("expire", r.Expire)("recreate", r.Recreate)("rewards", r.Rewards);
        f("isProbModified", r.IsProbModified);
    }
};

// An extra reward of a pier order for watching an advert.
struct AdvGift {
    std::int64_t Id = 0;  // the id of the order
    std::vector<Consum> Rewards;

    friend void Describe(auto& f, AdvGift& r) { f("id", r.Id)("rewards", r.Rewards); }
};

struct Achiev {
    std::string Id;
    std::int64_t Level = 0;  // index of the level in progress
    std::int64_t Count = 0;

    friend void Describe(auto& f, Achiev& r) { f("id", r.Id)("level", r.Level)("count", r.Count); }
};

struct ChainTask {
    std::string Id;
    std::int64_t Count = 0;
    bool IsCompleted = false;
    bool IsRewarded = false;

    friend void Describe(auto& f, ChainTask& r) {
        f("id", r.Id)("count", r.Count)("isCompleted", r.IsCompleted)("isRewarded", r.IsRewarded);
    }
};

struct ChainTasks {
    std::string CurrentChainTaskId;
    Dictionary<ChainTask> InProgress;
    std::int64_t MinLevel = -1;  // below 0: the player has no chain tasks

    friend void Describe(auto& f, ChainTasks& r) {
        f("currentChainTaskId", r.CurrentChainTaskId)("inProgress", r.InProgress)("minLevel", r.MinLevel);
    }
};

struct SeasonTask {
    std::string TaskId;
    std::int64_t Amount = 0;
    std::int64_t Counter = 0;
    bool IsSetMode = false;            // progress replaces the counter instead of adding to it
    std::vector<std::string> Payload;  // distinct values already counted
    std::int64_t Tid = 0;

    friend void Describe(auto& f, SeasonTask& r) {
        f("taskId", r.TaskId)("amount", r.Amount)("counter", r.Counter)("isSetMode", r.IsSetMode)("payload", r.Payload);
        f("tid", r.Tid);
    }
};

struct SeasonStage {
    std::int64_t Level = 0;
    std::int64_t StartDay = 0;  // the day of the season on which it opens, from 0
    std::vector<Consum> Reward;
    std::vector<Consum> Xreward;  // for the season pass
    std::vector<SeasonTask> Tasks;
    bool Rewarded = false;
    bool Xrewarded = false;
    bool Completed = false;

    friend void Describe(auto& f, SeasonStage& r) {
        f("level", r.Level)("startDay", r.StartDay)("reward", r.Reward)("xreward", r.Xreward)("tasks", r.Tasks);
        f("rewarded", r.Rewarded)("xrewarded", r.Xrewarded)("completed", r.Completed);
    }
};

struct Season {
    std::string Id;
    std::int64_t StartTime = 0;
    std::int64_t Stage = 0;  // number of completed stages before the first uncompleted one
    bool SeasonPass = false;
    bool SeasonPassPlus = false;
    std::vector<SeasonStage> Stages;
    bool Completed = false;

    friend void Describe(auto& f, Season& r) {
        f("id", r.Id)("startTime", r.StartTime)("stage", r.Stage)("seasonPass", r.SeasonPass);
        f("seasonPassPlus", r.SeasonPassPlus)("stages", r.Stages)("completed", r.Completed);
    }
};

struct DailyBonusReward {
    std::int32_t Day = 0;
    bool Rewarded = false;
    std::vector<Consum> List;

    friend void Describe(auto& f, DailyBonusReward& r) { f("day", r.Day)("rewarded", r.Rewarded)("list", r.List); }
};

struct DailyBonus {
    std::int32_t ActiveDay = 0;  // the day of the current reward, from 1
    std::int64_t InitDay = 0;
    std::vector<DailyBonusReward> Rewards;
    std::vector<DailyBonusReward> ExtraRewards;

    friend void Describe(auto& f, DailyBonus& r) {
        f("activeDay", r.ActiveDay)("initDay", r.InitDay)("rewards", r.Rewards)("extraRewards", r.ExtraRewards);
    }
};

struct DailyRatingData {
    std::string Uid;
    std::string Name;
    std::int64_t Score = 0;
    std::int64_t Time = 0;
    std::int64_t Place = 0;
    Consum Reward;
    bool Rewarded = false;

    friend void Describe(auto& f, DailyRatingData& r) {
        f("uid", r.Uid)("name", r.Name)("score", r.Score)("time", r.Time)("place", r.Place)("reward", r.Reward);
        f("rewarded", r.Rewarded);
    }
};

struct DailyRating {
    std::vector<DailyRatingData> Places;
    std::optional<DailyRatingData> Reward;  // the player's row in the last finished contest
    std::string TaskId;
    std::string PrevTaskId;
    std::int64_t RewardTimer = 0;

    friend void Describe(auto& f, DailyRating& r) {
        f("places", r.Places)("reward", r.Reward)("taskId", r.TaskId)("prevTaskId", r.PrevTaskId)("rewardTimer", r.RewardTimer);
    }
};

}  // namespace Net::AuthResponse
