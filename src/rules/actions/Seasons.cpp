#include "rules/Seasons.h"

#include "base/Dice.h"
#include "base/Lookup.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/requests/Progress.h"
#include "records/static/Progress.h"
#include "rules/Action.h"
#include "rules/Buffs.h"
#include "rules/Constants.h"
#include "rules/Inventory.h"
#include "rules/Tickets.h"

// The player's actions in a season.
namespace Requests {

using namespace SeasonUtils;
using ErrorConsts::REFUSED;
using ErrorConsts::Seasons::NO_ACTIVE_SEASON;

// ---- beginning and end

Refusal SeasonUpdateSeasons::May(const Farm& farm) const {
    const bool may = !farm.player.Season && farm.player.Level >= ProjectUtils::GetConstInt(farm, "seasonMinLevel");
    return may ? Refusal() : REFUSED;
}
SeasonUpdateSeasons::Reply SeasonUpdateSeasons::Draw(const Farm& farm, Dice& dice) const { return Begin(farm, dice); }
Outcome SeasonUpdateSeasons::Do(OwnFarm& farm, const Reply& reply) const {
    Join(farm, reply);
    return {};
}

Refusal SeasonGetRewards::May(const Farm& farm) const {
    if (!farm.player.Season) return NO_ACTIVE_SEASON;
    return IsPlayerSeasonActive(farm) ? REFUSED : Refusal();
}
SeasonGetRewards::Reply SeasonGetRewards::Draw(const Farm& farm, Dice& dice) const { return Begin(farm, dice); }
Outcome SeasonGetRewards::Do(OwnFarm& farm, const Reply& reply) const {
    Outcome outcome;
    for (const auto& owed : CalcRewards(farm)) Inventory::AddTo(outcome.Gained, owed.Reward);
    BuffUtils::ClearSeasonBuffs(farm);
    Join(farm, reply);
    return outcome;
}

// ---- stages

namespace {
SeasonStage* FindStage(const Farm& farm, std::int64_t level) {
    const auto& season = farm.player.Season;
    return season ? FindBy(season->Stages, &SeasonStage::Level, level) : nullptr;
}
}  // namespace

Refusal SeasonGetReward::May(const Farm& farm) const {
    if (!farm.player.Season) return NO_ACTIVE_SEASON;
    const SeasonStage* stage = FindStage(farm, Stage);
    return stage && Reward != Xreward && IsRewardDue(*farm.player.Season, *stage, Xreward) ? Refusal() : REFUSED;
}
Outcome SeasonGetReward::Do(OwnFarm& farm) const {
    SeasonStage& stage = *FindStage(farm, Stage);
    (Xreward ? stage.Xrewarded : stage.Rewarded) = true;
    return {.Gained = {FirstOf(Xreward ? stage.Xreward : stage.Reward)}};
}

namespace {
Net::AuthResponse::SeasonTask* OpenTask(const Farm& farm, std::string_view tid, SeasonStage*& stage) {
    const auto number = Shapes::KeyNumber(tid);
    auto* task = number && IsPlayerSeasonActive(farm) ? FindTask(*farm.player.Season, *number, &stage) : nullptr;
    return task && task->Counter < task->Amount && !stage->Completed && IsOpen(*farm.player.Season, *stage, farm.now) ? task
                                                                                                                      : nullptr;
}
std::int64_t RubiesFor(const Farm& farm, std::int64_t level) {
    const auto* season = GetActiveSeasonData(farm);
    const auto* stage = season ? FindStageData(*season, level) : nullptr;
    return stage ? stage->TaskSkipPrice : 0;
}
}  // namespace

Refusal SeasonSkipTask::May(const Farm& farm) const {
    SeasonStage* stage = nullptr;
    if (!ProjectUtils::GetConstBool(farm, "seasonTaskSkipEnable")) return REFUSED;
    // The game may not know yet that the player has just done the task. With this code it shows no error.
    if (!OpenTask(farm, Tid, stage)) return stage ? ErrorConsts::NOT_EXECUTED : REFUSED;
    return UseTicket || RubiesFor(farm, stage->Level) > 0 ? Refusal() : REFUSED;
}
Consums SeasonSkipTask::Price(const Farm& farm) const {
    if (UseTicket) return {{std::string(TicketUtils::TicketSeasonTask), 1}};
    SeasonStage* stage = nullptr;
    OpenTask(farm, Tid, stage);
    return {{"ruby", RubiesFor(farm, stage ? stage->Level : 0)}};
}
Outcome SeasonSkipTask::Do(OwnFarm& farm) const {
    SeasonStage* stage = nullptr;
    if (auto* task = OpenTask(farm, Tid, stage)) task->Counter = task->Amount;
    UpdateStages(*farm.player.Season, farm.now);
    return {};
}

// ---- the pass

Refusal SeasonBuySeasonByTicket::May(const Farm& farm) const {
    if (!IsPlayerSeasonActive(farm)) return NO_ACTIVE_SEASON;
    return farm.player.Season->SeasonPass ? ErrorConsts::Seasons::SP_ALREADY_PURCHASED : Refusal();
}
Consums SeasonBuySeasonByTicket::Price(const Farm&) const { return {{std::string(TicketUtils::TicketSeasonPass), 1}}; }
Outcome SeasonBuySeasonByTicket::Do(OwnFarm& farm) const {
    TakePass(farm, BANK_DATA_SEASON_PASS);
    return {};
}

}  // namespace Requests
