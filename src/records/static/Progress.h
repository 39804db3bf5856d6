#pragma once

#include "records/static/Farm.h"

namespace Net::Static {

// Something that the player does and that achievements, seasons and other trackers count.
struct TaskData {
    std::string Id;
    std::string Type;                             // the name of a TaskType
    bool IsSetMode = false;                       // progress replaces the count instead of adding to it
    std::vector<std::string> AcceptablePayloads;  // the products or buildings that count; empty: all
    // Which trackers count it: "achievs", "season", "chainTasks", "piggyBank", "rating".
    Dictionary<bool> ProcBy;
    std::vector<std::string> CamRules;

    friend void Describe(auto& f, TaskData& r) {
        f("id", r.Id)("type", r.Type)("isSetMode", r.IsSetMode)("acceptablePayloads", r.AcceptablePayloads)("procBy", r.ProcBy);
        f("camRule", r.CamRules);
    }
};

struct AchievData {
    std::string Id;
    std::string TaskId;
    std::int64_t Order = 0;
    std::vector<std::string> By;
    bool Loop = false;  // continues to count after its last level
    std::vector<AuthResponse::Level> Levels;

    friend void Describe(auto& f, AchievData& r) {
        f("id", r.Id)("taskId", r.TaskId)("order", r.Order)("by", r.By)("loop", r.Loop)("levels", r.Levels);
    }
};

struct ChainTaskData {
    std::string Id;
    std::string TaskId;
    bool IsEnabled = true;
    std::int64_t ToLevel = 0;  // the last level at which it can begin
    std::int64_t Order = 0;
    std::int64_t Amount = 0;
    std::int64_t Preset = 0;  // the initial count
    std::vector<AuthResponse::Consum> Rewards;

    friend void Describe(auto& f, ChainTaskData& r) {
        f("id", r.Id)("taskId", r.TaskId)("isEnabled", r.IsEnabled)("toLevel", r.ToLevel)("order", r.Order)("amount", r.Amount);
        f("preset", r.Preset)("rewards", r.Rewards);
    }
};

struct SeasonDataStage {
    std::int64_t Level = 0;
    std::int64_t StartDay = 0;
    std::int64_t TaskSkipPrice = 0;  // rubies
    std::vector<RewardElement> Rewards;
    std::vector<RewardElement> Xrewards;
    std::vector<std::string> Tasks;
    std::vector<std::string> BackupTasks;

    friend void Describe(auto& f, SeasonDataStage& r) {
        f("level", r.Level)("startDay", r.StartDay)("taskSkipPrice", r.TaskSkipPrice)("rewards", r.Rewards);
        f("xrewards", r.Xrewards)("tasks", r.Tasks)("backupTasks", r.BackupTasks);
    }
};

struct SeasonData {
    std::string Id;
    mutable std::string DesignId = "butterfly";  // the game replaces it if it has no pictures for it
    std::int64_t StartTime = 0;
    std::int64_t EndTime = 0;
    std::int64_t FromLevel = 0;
    std::int64_t ToLevel = 0;  // exclusive
    std::vector<SeasonDataStage> Stages;
    std::vector<std::int64_t> TopRewardStage;
    std::vector<std::int64_t> ShowBigRewardStage;

    friend void Describe(auto& f, SeasonData& r) {
        f("id", r.Id)("designId", r.DesignId)("startTime", r.StartTime)("endTime", r.EndTime)("fromLevel", r.FromLevel);
        f("toLevel", r.ToLevel)("stages", r.Stages)("topRewardStage", r.TopRewardStage);
        f("showBigRewardStage", r.ShowBigRewardStage);
    }
};

// The range of amounts for a season's task at some levels.
struct SeasonTasksData {
    std::string TaskId;
    std::int64_t FromLevel = 0;
    std::int64_t ToLevel = 0;
    std::int64_t Min = 0;
    std::int64_t Max = 0;
    std::int64_t Preset = 0;

    friend void Describe(auto& f, SeasonTasksData& r) {
        f("taskId", r.TaskId)("fromLevel", r.FromLevel)("toLevel", r.ToLevel)("min", r.Min)("max", r.Max)("preset", r.Preset);
    }
};

struct BuffData {
    std::string Id;
    std::string Type;            // "produce", "storage" or "noads"
    std::int32_t Rarity = 0;     // of several active buffs, the one with the lowest value shows its icon
    std::string ExpirationType;  // "timer" or "endOfSeason"
    float Value = 0;             // is added to the factor
    std::int32_t Duration = 0;
    std::vector<std::string> AcceptablePayloads;  // the products, groups or buildings that it affects; empty: all

    friend void Describe(auto& f, BuffData& r) {
        f("id", r.Id)("type", r.Type)("rarity", r.Rarity)("expirationType", r.ExpirationType)("value", r.Value);
        f("duration", r.Duration)("acceptablePayloads", r.AcceptablePayloads);
    }
};

}  // namespace Net::Static
