#include "rules/Seasons.h"

#include <algorithm>
#include <utility>

#include "base/Dice.h"
#include "base/Lookup.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Buffs.h"
#include "rules/Constants.h"
#include "rules/Days.h"
#include "rules/Tasks.h"

namespace SeasonUtils {

using Net::AuthResponse::SeasonTask;
using Net::Static::SeasonData;

// ---- which season

namespace {

// Of the seasons for the player's level that match `fits`, returns the first in the order `before`.
template <class Fits, class Before>
const SeasonData* Choose(const Farm& farm, Fits&& fits, Before&& before) {
    const SeasonData* chosen = nullptr;
    for (const SeasonData& season : farm.config.SeasonDatas)
        if (Net::Static::AppliesAt(season, farm.player.Level) && fits(season))
            if (!chosen || before(season, *chosen)) chosen = &season;
    return chosen;
}

bool BeginsBefore(const SeasonData& one, const SeasonData& other) { return one.StartTime < other.StartTime; }

}  // namespace

const SeasonData* GetActiveSeasonData(const Farm& farm) {
    return Choose(
        farm, [&](const SeasonData& one) { return one.StartTime <= farm.now && farm.now <= one.EndTime; }, BeginsBefore);
}

const SeasonData* GetSeasonDataById(const Farm& farm, std::string_view id) {
    const auto& mine = farm.player.Season;
    const std::int64_t joined = mine && mine->Id == id ? mine->StartTime : farm.now;
    return Choose(
        farm, [&](const SeasonData& one) { return one.Id == id; },
        [&](const SeasonData& one, const SeasonData& other) {
            const bool begun = one.StartTime <= joined;
            if (begun != (other.StartTime <= joined)) return begun;
            return begun ? BeginsBefore(other, one) : BeginsBefore(one, other);
        });
}

const SeasonData* GetNextSeasonData(const Farm& farm, std::int64_t minStartTime) {
    return Choose(farm, [&](const SeasonData& one) { return one.StartTime > minStartTime; }, BeginsBefore);
}

const SeasonData* GetLastSeasonData(const Farm& farm, std::int64_t maxEndTime) {
    return Choose(
        farm, [&](const SeasonData& one) { return one.EndTime <= maxEndTime; },
        [](const SeasonData& one, const SeasonData& other) { return one.EndTime >= other.EndTime; });
}

ActualSeason GetActualSeasonData(const Farm& farm) {
    using enum SeasonDataType;
    if (farm.player.Season) return {GetSeasonDataById(farm, farm.player.Season->Id), PlayerSeason};
    if (const auto* active = GetActiveSeasonData(farm)) return {active, ActiveSeason};
    if (const auto* next = GetNextSeasonData(farm, farm.now)) return {next, NextSeason};
    if (const auto* last = GetLastSeasonData(farm, farm.now)) return {last, LastSeason};
    return {};
}

bool IsPlayerSeasonActive(const Farm& farm) {
    const auto* active = GetActiveSeasonData(farm);
    const auto& mine = farm.player.Season;
    return active && mine && !mine->Completed && mine->Id == active->Id && mine->StartTime >= active->StartTime;
}

Net::AuthResponse::Timer TimerOf(const Farm& farm, const SeasonData& season) {
    const auto& mine = farm.player.Season;
    const bool own = mine && mine->Id == season.Id;
    return {own ? std::min(mine->StartTime, season.StartTime) : season.StartTime, season.EndTime - season.StartTime};
}

// ---- stages

bool IsOpen(const Season& season, const SeasonStage& stage, std::int64_t now) {
    return now >= season.StartTime + stage.StartDay * kDay;
}

bool IsRewardDue(const Season& season, const SeasonStage& stage, bool ofPass) {
    if (!stage.Completed || stage.Level > season.Stage) return false;
    return ofPass ? season.SeasonPass && !stage.Xrewarded && !stage.Xreward.empty() : !stage.Rewarded && !stage.Reward.empty();
}

const Net::Static::SeasonDataStage* FindStageData(const SeasonData& season, std::int64_t level) {
    return FindBy(season.Stages, &Net::Static::SeasonDataStage::Level, level);
}

SeasonTask* FindTask(Season& season, std::int64_t tid, SeasonStage** where) {
    for (SeasonStage& stage : season.Stages)
        for (SeasonTask& task : stage.Tasks)
            if (task.Tid == tid) {
                if (where) *where = &stage;
                return &task;
            }
    return nullptr;
}

namespace {

bool IsDone(const SeasonTask& task) { return task.Counter >= task.Amount; }

// Returns how many signs the game animates for this progress.
std::int64_t Count(SeasonTask& task, std::int64_t amount, std::string_view payload, bool checkUniq) {
    if (checkUniq && !payload.empty()) {
        if (Contains(task.Payload, payload)) return 0;
        task.Payload.emplace_back(payload);
    }
    const std::int64_t before = task.Counter;
    task.Counter = std::min(task.Amount, task.IsSetMode ? amount : before + amount);
    return std::clamp<std::int64_t>(task.IsSetMode && amount <= before ? 0 : amount, 0, 10);
}

}  // namespace

bool AddCounter(OwnFarm& farm, const Net::Static::TaskData& task, std::int64_t amount, std::string_view payload, bool checkUniq) {
    if (!IsPlayerSeasonActive(farm)) return false;
    Season& season = *farm.player.Season;
    const auto finished = [&] { return std::ranges::count(season.Stages, true, &SeasonStage::Completed); };
    const auto before = finished();
    std::int64_t signs = 0;
    for (SeasonStage& stage : season.Stages)
        if (!stage.Completed && IsOpen(season, stage, farm.now))
            for (SeasonTask& one : stage.Tasks)
                if (one.TaskId == task.Id && !IsDone(one)) signs = std::max(signs, Count(one, amount, payload, checkUniq));
    UpdateStages(season, farm.now);
    if (signs > 0) farm.effects.Change(farm, "seasonExp", signs);
    return finished() > before;
}

void UpdateStages(Season& season, std::int64_t now) {
    season.Stage = 0;
    bool leads = true;
    for (SeasonStage& stage : season.Stages) {
        const bool open = IsOpen(season, stage, now);
        if (open && std::ranges::all_of(stage.Tasks, IsDone)) stage.Completed = true;
        leads = leads && open && stage.Completed;
        if (leads) ++season.Stage;
    }
}

// ---- beginning and end

namespace {

const Net::Static::SeasonTasksData* FindTaskBounds(const Farm& farm, std::string_view task) {
    for (const auto& row : farm.config.SeasonTasksDatas)
        if (row.TaskId == task && Net::Static::AppliesAt(row, farm.player.Level)) return &row;
    return nullptr;
}

std::int64_t Between(Dice* dice, std::int64_t min, std::int64_t max) { return dice ? dice->Between(min, max) : min; }

// From 200 on, rounds down to a multiple of 50.
std::int64_t AmountOf(std::int64_t drawn) { return drawn < 200 ? drawn : drawn - drawn % 50; }

// The stage's tasks for the player's level. A task that isn't available at this level is replaced by the next of BackupTasks.
// If `dice` is null, the amounts are the lowest possible.
std::vector<SeasonTask> TasksFor(const Farm& farm, Dice* dice, const Net::Static::SeasonDataStage& stage) {
    std::vector<SeasonTask> tasks;
    const auto add = [&](const std::string& id) {
        const auto* bounds = FindTaskBounds(farm, id);
        const auto* task = bounds ? TaskUtils::FindOpen(farm, id) : nullptr;
        if (!task) return false;
        const std::int64_t amount = AmountOf(Between(dice, bounds->Min, bounds->Max));
        const std::int64_t done = std::max(bounds->Preset, TaskUtils::GetNumberOfBuildings(farm, *task));
        tasks.push_back({.TaskId = id,
                         .Amount = amount,
                         .Counter = std::min(done, amount),
                         .IsSetMode = task->IsSetMode,
                         .Payload = {},
                         .Tid = stage.Level * 10 + std::ssize(tasks) + 1});
        return true;
    };
    auto spare = stage.BackupTasks.begin();
    for (const std::string& id : stage.Tasks) {
        if (add(id)) continue;
        while (spare != stage.BackupTasks.end()) {
            const std::string& other = *spare++;
            if (!Contains(stage.Tasks, other) && add(other)) break;
        }
    }
    return tasks;
}

std::vector<Consum> DrawAmounts(Dice* dice, const std::vector<Net::Static::RewardElement>& rows) {
    std::vector<Consum> rewards;
    for (const auto& row : rows) rewards.push_back({row.Type, Between(dice, row.Min, row.Max)});
    return rewards;
}

// Updates a stage's rewards to the current configuration. The player has seen the drawn amounts, so they stay if they are still
// possible.
void UpdateRewards(std::vector<Consum>& rewards, const std::vector<Net::Static::RewardElement>& rows) {
    const auto seen = std::exchange(rewards, DrawAmounts(nullptr, rows));
    for (std::size_t i = 0; i < std::min(seen.size(), rows.size()); ++i)
        if (seen[i].Type == rows[i].Type)
            rewards[i].Amount = std::clamp(seen[i].Amount, rows[i].Min, std::max(rows[i].Min, rows[i].Max));
}

}  // namespace

std::optional<Season> Begin(const Farm& farm, Dice& dice) {
    const auto* data = GetActiveSeasonData(farm);
    if (!data) return {};
    Season season;
    season.Id = data->Id;
    season.StartTime = data->StartTime;
    for (const auto& stage : data->Stages)
        season.Stages.push_back({.Level = stage.Level,
                                 .StartDay = stage.StartDay,
                                 .Reward = DrawAmounts(&dice, stage.Rewards),
                                 .Xreward = DrawAmounts(&dice, stage.Xrewards),
                                 .Tasks = TasksFor(farm, &dice, stage)});
    return season;
}

void UpdateToLevel(OwnFarm& farm) {
    const auto* data = IsPlayerSeasonActive(farm) ? GetActiveSeasonData(farm) : nullptr;
    if (!data) return;
    Season& season = *farm.player.Season;
    for (const auto& row : data->Stages) {
        auto stage = std::ranges::find(season.Stages, row.Level, &SeasonStage::Level);
        if (stage == season.Stages.end())  // the configuration has got more stages since the season began
            stage = season.Stages.insert(stage,
                                         {.Level = row.Level, .StartDay = row.StartDay, .Tasks = TasksFor(farm, nullptr, row)});
        else if (stage->Completed)
            continue;
        UpdateRewards(stage->Reward, row.Rewards);
        UpdateRewards(stage->Xreward, row.Xrewards);
        const bool open = IsOpen(season, *stage, farm.now);
        if (!open) stage->StartDay = row.StartDay;
        std::erase_if(stage->Tasks, [&](const SeasonTask& task) { return !TaskUtils::FindOpen(farm, task.TaskId); });
        for (SeasonTask& task : stage->Tasks)
            if (const auto* bounds = FindTaskBounds(farm, task.TaskId)) {
                task.Amount = std::min(task.Amount, std::max(bounds->Min, bounds->Max));
                if (!open) task.Amount = std::max(task.Amount, bounds->Min);  // tasks of an open stage never get harder
                task.Amount = AmountOf(task.Amount);
                const std::int64_t owned = TaskUtils::GetNumberOfBuildings(farm, *TaskUtils::FindOpen(farm, task.TaskId));
                task.Counter = std::min(std::max(task.Counter, owned), task.Amount);
            }
    }
    UpdateStages(season, farm.now);
}

void Join(OwnFarm& farm, const std::optional<Season>& season) {
    auto& mine = farm.player.Season;
    mine = season ? std::make_shared<Season>(*season) : nullptr;
    if (!mine) return;
    mine->SeasonPass = ProjectUtils::GetPlayerCustomString(farm.player, Custom::SeasonGift) == mine->Id;
    ProjectUtils::SetPlayerCustomObject(farm, Custom::SeasonGift, RawJson::Of(std::string_view()));
}

std::vector<SeasonInfoReward> CalcRewards(const Farm& farm) {
    std::vector<SeasonInfoReward> rewards;
    if (!farm.player.Season) return rewards;
    const Season& season = *farm.player.Season;
    for (const SeasonStage& stage : season.Stages)
        for (const bool ofPass : {false, true}) {
            if (!IsRewardDue(season, stage, ofPass)) continue;
            const Consum& reward = FirstOf(ofPass ? stage.Xreward : stage.Reward);
            if (!BuffUtils::IsBuffProduct(farm.config, reward.Type)) rewards.push_back({reward, ofPass, stage.Level});
        }
    return rewards;
}

// ---- the pass

namespace {

// Completes the next `count` unfinished stages, as if they had opened today.
void SkipNStage(Season& season, std::int64_t count, std::int64_t now) {
    for (SeasonStage& stage : season.Stages) {
        if (count < 1) break;
        if (stage.Level <= season.Stage) continue;
        if (!stage.Completed) --count;
        stage.Completed = true;
        stage.StartDay = (now - season.StartTime) / kDay;
    }
    UpdateStages(season, now);
}

}  // namespace

bool MayTakePass(const Farm& farm, std::string_view bankId) {
    if (!IsPlayerSeasonActive(farm)) return false;
    const Season& season = *farm.player.Season;
    if (bankId == BANK_DATA_SEASON_PASS) return !season.SeasonPass;
    const bool more = !season.SeasonPassPlus && GetBonusLevel(farm) > 0;
    return more && (bankId == BANK_DATA_SEASON_LEVELS ? season.SeasonPass
                                                      : bankId == BANK_DATA_SEASON_PASS_PLUS_LEVELS && !season.SeasonPass);
}

std::int64_t GetBonusLevel(const Farm& farm) {
    const Season& season = *farm.player.Season;
    const auto left = std::ranges::count_if(
        season.Stages, [&](const SeasonStage& stage) { return stage.Level > season.Stage && !stage.Completed; });
    return std::min<std::int64_t>(ProjectUtils::GetConstLong(farm, "seasonLevelPlusAmount"), left);
}

void TakePass(OwnFarm& farm, std::string_view bankId) {
    if (!farm.player.Season) return;
    Season& season = *farm.player.Season;
    const bool both = bankId == BANK_DATA_SEASON_PASS_PLUS_LEVELS;
    if (both || bankId == BANK_DATA_SEASON_PASS) season.SeasonPass = true;
    if (!both && bankId != BANK_DATA_SEASON_LEVELS) return;
    season.SeasonPassPlus = true;
    SkipNStage(season, GetBonusLevel(farm), farm.now);
}

}  // namespace SeasonUtils
