#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "records/Consum.h"
#include "rules/Farm.h"

class Dice;
namespace Net::AuthResponse {
struct Season;
struct SeasonStage;
struct SeasonTask;
}  // namespace Net::AuthResponse
namespace Net::Static {
struct SeasonDataStage;
}  // namespace Net::Static

// A season runs for some weeks and comes again every year under the same id. The player's record belongs to the year in which it
// was begun; it stays until its rewards are taken, and only then the next season can begin.
namespace SeasonUtils {

using Season = Net::AuthResponse::Season;
using SeasonStage = Net::AuthResponse::SeasonStage;

// ---- which season

// The running season for the player's level: the earliest to begin; null between seasons.
const Net::Static::SeasonData* GetActiveSeasonData(const Farm& farm);
// One that came in several years under this id is the player's own, else the last to have begun.
const Net::Static::SeasonData* GetSeasonDataById(const Farm& farm, std::string_view id);
const Net::Static::SeasonData* GetNextSeasonData(const Farm& farm, std::int64_t minStartTime);
const Net::Static::SeasonData* GetLastSeasonData(const Farm& farm, std::int64_t maxEndTime);

enum class SeasonDataType { PlayerSeason, ActiveSeason, NextSeason, LastSeason, Empty };
struct ActualSeason {
    const Net::Static::SeasonData* Data = nullptr;  // null also when the player's level has left his season behind
    SeasonDataType Type = SeasonDataType::Empty;
};
// What to tell the player of: his own season, else the one that runs, comes, or was.
ActualSeason GetActualSeasonData(const Farm& farm);

// The season that the player takes part in is the running one.
bool IsPlayerSeasonActive(const Farm& farm);
// From the beginning to the end of a season; of the player's own in the year that his record is of.
Net::AuthResponse::Timer TimerOf(const Farm& farm, const Net::Static::SeasonData& season);

// ---- its stages

bool IsOpen(const Season& season, const SeasonStage& stage, std::int64_t now);
// A finished stage pays only when all before it are finished, too. Each of its rewards can be taken once.
bool IsRewardDue(const Season& season, const SeasonStage& stage, bool ofPass);
const Net::Static::SeasonDataStage* FindStageData(const Net::Static::SeasonData& season, std::int64_t level);
Net::AuthResponse::SeasonTask* FindTask(Season& season, std::int64_t tid, SeasonStage** stage = nullptr);
// Counts what the player did towards his tasks. True when that finished a stage.
bool AddCounter(OwnFarm& farm, const Net::Static::TaskData& task, std::int64_t amount, std::string_view payload, bool checkUniq);
// Finishes stages whose tasks are done, and counts how many lead the list.
void UpdateStages(Season& season, std::int64_t now);

// ---- beginning and end

// The running season as the player begins it, with tasks for his level; none between seasons.
std::optional<Season> Begin(const Farm& farm, Dice& dice);
// From now on the player takes part in it. A friend may have given him its pass already.
void Join(OwnFarm& farm, const std::optional<Season>& season);
// At a login: stages that are still ahead promise and ask what the season has now for the level that the player has reached.
void FollowLevel(OwnFarm& farm);

struct SeasonInfoReward {
    Net::AuthResponse::Consum Reward;
    bool IsXReward;
    std::int64_t StageLevel;
};
// What finished stages still owe, but for buffs, which would end with the season.
std::vector<SeasonInfoReward> CalcRewards(const Farm& farm);

// ---- the pass

inline constexpr std::string_view BANK_DATA_SEASON_PASS = "season", BANK_DATA_SEASON_PASS_PLUS_LEVELS = "season_pass_levels",
                                  BANK_DATA_SEASON_LEVELS = "season_levels", BANK_DATA_SEASON_GIFT = "season_to_friend";
// Whether the player's own season still takes what the bank sells under that id.
bool MayTakePass(const Farm& farm, std::string_view bankId);
// How many stages the packs with stages finish: near the end of the season fewer are left than they usually bring.
std::int64_t GetBonusLevel(const Farm& farm);
// It was paid for: the pass, some more stages, or both.
void TakePass(OwnFarm& farm, std::string_view bankId);

}  // namespace SeasonUtils
