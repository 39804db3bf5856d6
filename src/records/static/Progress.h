#pragma once

#include "records/static/Farm.h"

namespace Net::Static {

// Something the player does that achievements, seasons and others count.
struct TaskData {
    std::string Id;
    std::string Type;                             // name of the task type
    bool IsSetMode = false;                       // a report replaces the count
    std::vector<std::string> AcceptablePayloads;  // what it counts; empty: everything
    Dictionary<bool> ProcBy;                      // trackers that count it: "achievs", "season", "chainTasks", "piggyBank"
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
    bool Loop = false;  // goes on counting after its last level
    std::vector<AuthResponse::Level> Levels;

    friend void Describe(auto& f, AchievData& r) {
        f("id", r.Id)("taskId", r.TaskId)("order", r.Order)("by", r.By)("loop", r.Loop)("levels", r.Levels);
    }
};

struct ChainTaskData {
    std::string Id;
    std::string TaskId;
    bool IsEnabled = true;
    std::int64_t ToLevel = 0;
    std::int64_t Order = 0;
    std::int64_t Amount = 0;
    std::int64_t Preset = 0;  // count to start with
    std::vector<AuthResponse::Consum> Rewards;

    friend void Describe(auto& f, ChainTaskData& r) {
        f("id", r.Id)("taskId", r.TaskId)("isEnabled", r.IsEnabled)("toLevel", r.ToLevel)("order", r.Order)("amount", r.Amount);
        f("preset", r.Preset)("rewards", r.Rewards);
    }
};

struct SeasonDataStage {
    std::int64_t Level = 0;
    std::int64_t StartDay = 0;
    std::int64_t TaskSkipPrice = 0;  // in rubies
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
    mutable std::string DesignId = "butterfly";  // the game replaces one that it has no pictures of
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

// Bounds of a season task at some levels.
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
    std::int32_t Rarity = 0;     // the smallest shows its icon
    std::string ExpirationType;  // "timer" or "endOfSeason"
    float Value = 0;             // added to the factor
    std::int32_t Duration = 0;
    std::vector<std::string> AcceptablePayloads;  // what it works on; empty: everything

    friend void Describe(auto& f, BuffData& r) {
        f("id", r.Id)("type", r.Type)("rarity", r.Rarity)("expirationType", r.ExpirationType)("value", r.Value);
        f("duration", r.Duration)("acceptablePayloads", r.AcceptablePayloads);
    }
};

}  // namespace Net::Static
