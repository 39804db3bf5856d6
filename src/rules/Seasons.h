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

// Seasons. Each runs for some weeks and returns every year with the same id. The player's record (Player::Season) is for one
// particular year. It is kept until its rewards have been taken, and only then can the player begin the next season.
namespace SeasonUtils {

using Season = Net::AuthResponse::Season;
using SeasonStage = Net::AuthResponse::SeasonStage;

// ---- which season

// The season that is running now at the player's level; null between seasons. If several are running, the one that began first.
const Net::Static::SeasonData* GetActiveSeasonData(const Farm& farm);
// A season with that id. If the configuration has it for several years, the year that the player takes part in, otherwise the
// last that has begun, otherwise the next.
const Net::Static::SeasonData* GetSeasonDataById(const Farm& farm, std::string_view id);
const Net::Static::SeasonData* GetNextSeasonData(const Farm& farm, std::int64_t minStartTime);
const Net::Static::SeasonData* GetLastSeasonData(const Farm& farm, std::int64_t maxEndTime);

enum class SeasonDataType { PlayerSeason, ActiveSeason, NextSeason, LastSeason, Empty };
struct ActualSeason {
    const Net::Static::SeasonData* Data = nullptr;  // also null if the player's season isn't for their level any more
    SeasonDataType Type = SeasonDataType::Empty;
};
// The season to show to the player: their own, otherwise the running one, the next one or the last one.
ActualSeason GetActualSeasonData(const Farm& farm);

// Whether the player takes part in the season that is running now.
bool IsPlayerSeasonActive(const Farm& farm);
// The time from a season's start to its end. If it is the player's season, it starts in the year of the player's record.
Net::AuthResponse::Timer TimerOf(const Farm& farm, const Net::Static::SeasonData& season);

// ---- stages

bool IsOpen(const Season& season, const SeasonStage& stage, std::int64_t now);
// Whether the player can take a reward of the stage: the normal one or, with `ofPass`, the one of the season pass. All stages
// before it must be completed, too.
bool IsRewardDue(const Season& season, const SeasonStage& stage, bool ofPass);
const Net::Static::SeasonDataStage* FindStageData(const Net::Static::SeasonData& season, std::int64_t level);
Net::AuthResponse::SeasonTask* FindTask(Season& season, std::int64_t tid, SeasonStage** stage = nullptr);
// Counts progress towards the season's tasks. Returns true when that completed a stage.
bool AddCounter(OwnFarm& farm, const Net::Static::TaskData& task, std::int64_t amount, std::string_view payload, bool checkUniq);
// Marks stages as completed when all their tasks are done, and sets Season::Stage to the number of completed stages before the
// first uncompleted one.
void UpdateStages(Season& season, std::int64_t now);

// ---- beginning and end

// Draws a new record for the running season, with tasks for the player's level. Empty between seasons.
std::optional<Season> Begin(const Farm& farm, Dice& dice);
// Makes it the player's season. The player has its pass already if a friend has given it.
void Join(OwnFarm& farm, const std::optional<Season>& season);
// At a login: updates the tasks and rewards of unfinished stages to the current configuration and the player's current level.
void UpdateToLevel(OwnFarm& farm);

struct SeasonInfoReward {
    Net::AuthResponse::Consum Reward;
    bool IsXReward;
    std::int64_t StageLevel;
};
// The rewards of completed stages that the player hasn't taken. Buffs are left out, because they would end with the season.
std::vector<SeasonInfoReward> CalcRewards(const Farm& farm);

// ---- the pass

inline constexpr std::string_view BANK_DATA_SEASON_PASS = "season", BANK_DATA_SEASON_PASS_PLUS_LEVELS = "season_pass_levels",
                                  BANK_DATA_SEASON_LEVELS = "season_levels", BANK_DATA_SEASON_GIFT = "season_to_friend";
// Whether the player can still use this pass or pack (one of the ids above) in their season.
bool MayTakePass(const Farm& farm, std::string_view bankId);
// How many stages a pack with stages completes: a constant number, or fewer if fewer are left.
std::int64_t GetBonusLevel(const Farm& farm);
// Delivers a paid pack: the pass, additional stages, or both.
void TakePass(OwnFarm& farm, std::string_view bankId);

}  // namespace SeasonUtils
