/*
 * Checks the whole life of a season: finding it, joining it, counting its tasks, paying its stages
 * and moving on to the next one. Begin draws a season from the tables and Join puts it into the
 * player's record; from then on events count in the stages that are open, and a stage that is done
 * can be claimed once the ones before it are done too. UpdateToLevel brings a stored season into
 * line with the tables. The tests move the farm's clock by hand, and requests are asked with May
 * before Do or Draw.
 */
#include "rules/Seasons.h"

#include <gtest/gtest.h>

#include "base/Dice.h"
#include "base/Json.h"
#include "records/Buildings.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/requests/Progress.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Action.h"
#include "rules/Constants.h"
#include "rules/Tasks.h"

using namespace SeasonUtils;

namespace {

// These must agree with the times in the tables, which are written out in seconds: 1000 * 86400 =
// 86400000 for winter and 1100 * 86400 = 95040000 for spring. Both seasons last 60 days, so 40
// days without a season lie between them.
constexpr std::int64_t kDay = 86400, kYear = 365 * kDay, kWinter = 1000 * kDay, kSpring = kWinter + 100 * kDay;

// A player of level 5 in the winter season, which has four stages. The third stage opens after two days.
struct SeasonFarm {
    std::shared_ptr<const Net::Static::Static> config = Net::Static::Load(R"({
        "seasonDatas": [
            {"id": "winter", "startTime": 86400000, "endTime": 91584000, "fromLevel": 5, "toLevel": 9, "stages": [
                {"level": 1, "taskSkipPrice": 6, "tasks": ["eggs", "milk"], "backupTasks": ["eggs", "sold"],
                 "rewards": [{"type": "coins", "min": 10, "max": 10}], "xrewards": [{"type": "coins", "min": 20, "max": 20}]},
                {"level": 2, "tasks": ["eggs"], "rewards": [{"type": "ruby", "min": 3, "max": 3}], "xrewards": [{"type": "warmth", "min": 1, "max": 3}]},
                {"level": 3, "startDay": 2, "tasks": ["eggs"], "rewards": [{"type": "coins", "min": 1, "max": 1}]},
                {"level": 4, "startDay": 3, "tasks": ["eggs"], "rewards": [{"type": "coins", "min": 1, "max": 1}]}]},
            {"id": "spring", "startTime": 95040000, "endTime": 100224000, "fromLevel": 5, "toLevel": 9, "stages": []}],
        "seasonTasksDatas": [{"taskId": "eggs", "fromLevel": 5, "toLevel": 9, "min": 10, "max": 10}, {"taskId": "milk", "fromLevel": 8, "toLevel": 9, "min": 1, "max": 1},
                             {"taskId": "sold", "fromLevel": 5, "toLevel": 9, "min": 2, "max": 2}, {"taskId": "coins", "fromLevel": 5, "toLevel": 9, "min": 909, "max": 1516}],
        "taskDatas": [{"id": "eggs", "type": "SLOTS_COLLECT", "procBy": {"season": true}}, {"id": "milk", "type": "SLOTS_COLLECT", "procBy": {"season": true}},
                      {"id": "sold", "type": "MARKETS_SELL", "procBy": {"season": true}}, {"id": "coins", "type": "CONSUMS_DECREASE"},
                      {"id": "boxes of a closed lighthouse", "type": "LIGHTHOUSE_FILL"}],
        "productDatas": [{"id": "warmth", "group": "buffs"}],
        "constDatas": [{"key": "seasonMinLevel", "value": 5}, {"key": "seasonTaskSkipEnable", "value": true}, {"key": "seasonLevelPlusAmount", "value": 2}]})");
    Net::AuthResponse::Player player;
    Effects effects;
    OwnFarm farm{player, *config, kWinter + 60, effects};
    Dice dice{1};

    // Level 5 is the lowest that the seasons accept. Pass false to prepare the player before
    // joining, or to test without a season.
    explicit SeasonFarm(bool joined = true) {
        player.Level = 5;
        if (joined) Join(farm, Begin(farm, dice));
    }
    void Collect(std::int64_t eggs) { TaskUtils::ProcessByType(farm, TaskType::SLOTS_COLLECT, eggs); }
    void Sell(const char* what) { TaskUtils::ProcessByType(farm, TaskType::MARKETS_SELL, 1, what, true); }
    // The player must have joined a season, as the pointer isn't checked here.
    Season& Mine() { return *player.Season; }
};

}  // namespace

TEST(Seasons, FindTheOneToShow) {
    struct Case {
        const char* why;
        std::int64_t now, level;
        SeasonDataType type;
        const char* id;
    };
    using enum SeasonDataType;
    // Both ends of a season belong to it: the second at 60 days is still active, and the next one
    // isn't. For levels the upper end is left out, so level 9 finds nothing with a toLevel of 9.
    constexpr Case kCases[] = {
        {"the second before", kWinter - 1, 5, NextSeason, "winter"},
        {"the first second", kWinter, 5, ActiveSeason, "winter"},
        {"the last second", kWinter + 60 * kDay, 5, ActiveSeason, "winter"},
        {"the second after", kWinter + 60 * kDay + 1, 5, NextSeason, "spring"},
        {"there is no later season", kSpring + kYear, 5, LastSeason, "spring"},
        {"the level is too low", kWinter, 4, Empty, ""},
        {"the level is too high", kWinter, 9, Empty, ""},
    };
    for (const Case& one : kCases) {
        SeasonFarm farm(false);
        farm.player.Level = one.level, farm.farm.now = one.now;
        const auto actual = GetActualSeasonData(farm.farm);
        EXPECT_EQ(actual.Type, one.type) << one.why;
        EXPECT_EQ(actual.Data ? actual.Data->Id : "", one.id) << one.why;
    }
}

TEST(Seasons, WithTheSameIdAreDistinguishedByTheirStart) {
    struct Case {
        const char* why;
        std::int64_t now, joined, begins;
    };
    constexpr std::int64_t kLong = kWinter, kShort = kWinter + 30 * kDay, kNext = kWinter + kYear;
    constexpr Case kCases[] = {
        {"the player stays in the long season, though the short one has begun", kShort, kLong, kLong},
        {"the next winter has a length of its own", kNext + kDay, kNext, kNext},
        {"the same after its end", kNext + 40 * kDay, kNext, kNext},
        {"the player comes back for the rewards of the long one", kNext + kDay, kLong, kLong},
        {"the player has joined none", kNext + kDay, 0, kNext},
    };
    // The first winter lasts 90 days and the second, a year later, 20 days. A lookup by id alone
    // would be ambiguous, so the start time that the player has stored decides, even when that
    // season is over.
    const auto config = Net::Static::Load(R"({"seasonDatas": [
        {"id": "winter", "startTime": 86400000, "endTime": 94176000, "toLevel": 9},
        {"id": "winter", "startTime": 117936000, "endTime": 119664000, "toLevel": 9}]})");
    for (const Case& one : kCases) {
        Net::AuthResponse::Player player;
        // A start of 0 stands for a player without a season, who gets the one that fits the clock.
        if (one.joined) player.Season = std::make_shared<Season>(Season{.Id = "winter", .StartTime = one.joined});
        Effects effects;
        EXPECT_EQ(GetSeasonDataById(OwnFarm{player, *config, one.now, effects}, "winter")->StartTime, one.begins) << one.why;
    }
}

TEST(Seasons, BeginWithTasksForTheLevelAndAPassThatAFriendGave) {
    SeasonFarm farm(false);
    // The gift has to be stored before the season begins. Joining turns it into a pass and clears
    // it, so it can't be used twice.
    ProjectUtils::SetPlayerCustomObject(farm.farm, Custom::SeasonGift, RawJson::Of(std::string_view("winter")));
    Join(farm.farm, Begin(farm.farm, farm.dice));
    const auto& tasks = farm.Mine().Stages[0].Tasks;
    ASSERT_EQ(tasks.size(), 2u);
    EXPECT_EQ(tasks[0].TaskId, "eggs");
    EXPECT_EQ(tasks[1].TaskId, "sold") << "milk is for higher levels, and eggs are there already";
    EXPECT_TRUE(farm.Mine().SeasonPass);
    EXPECT_EQ(ProjectUtils::GetPlayerCustomString(farm.player, Custom::SeasonGift), "");
}

TEST(Seasons, CountBuildingsThatThePlayerAlreadyHas) {
    const auto config = Net::Static::Load(R"({
        "seasonDatas": [{"id": "winter", "startTime": 86400000, "endTime": 94176000, "toLevel": 9, "stages": [{"level": 1, "tasks": ["mills"]}]}],
        "seasonTasksDatas": [{"taskId": "mills", "toLevel": 9, "min": 3, "max": 3}],
        "taskDatas": [{"id": "mills", "type": "BUILDS_BUY_MAX", "isSetMode": true, "acceptablePayloads": ["mill"], "procBy": {"season": true}}]})");
    Net::AuthResponse::Player player;
    player.Builds.assign(2, std::make_shared<Net::AuthResponse::Build>());
    // Both elements point to the same Build, so this makes two mills.
    player.Builds[0]->Type = "mill";
    Effects effects;
    Dice dice(1);
    OwnFarm farm{player, *config, kWinter, effects};
    Join(farm, Begin(farm, dice));
    const auto& task = player.Season->Stages[0].Tasks[0];
    EXPECT_EQ(task.Counter, 2) << "the shop sells only one more";
    player.Builds.push_back(player.Builds[0]);
    // The new mill was added to the record without any event, so just the recount can notice it.
    // The counter is set to the number of mills, 3, and not raised by it to 2 + 3 = 5.
    UpdateToLevel(farm);
    EXPECT_EQ(task.Counter, 3) << "the third mill was bought before the stage opened";
}

TEST(Seasons, CountOpenStagesAndPayThemInOrder) {
    SeasonFarm farm;
    // The ten eggs count in the first two stages at the same time. The second is complete, but
    // Stage stands for the stages done without a gap from the start, so it stays 0 until the first
    // stage's sales are done and then jumps to 2.
    farm.Collect(10);
    EXPECT_TRUE(farm.Mine().Stages[1].Completed);
    EXPECT_EQ(farm.Mine().Stage, 0) << "the first stage is not done yet";
    EXPECT_EQ(farm.Mine().Stages[2].Tasks[0].Counter, 0) << "it opens in two days";
    const Requests::SeasonGetReward second{.Stage = 2, .Reward = true};
    EXPECT_TRUE(second.May(farm.farm));

    farm.Sell("egg");
    farm.Sell("egg");
    EXPECT_EQ(farm.Mine().Stages[0].Tasks[1].Counter, 1) << "selling the same again doesn't count";
    farm.Sell("milk");
    EXPECT_EQ(farm.Mine().Stage, 2);
    EXPECT_FALSE(second.May(farm.farm));
    second.Do(farm.farm);
    EXPECT_TRUE(second.May(farm.farm)) << "only once";
    EXPECT_TRUE((Requests::SeasonGetReward{.Stage = 1, .Xreward = true}.May(farm.farm))) << "without a pass";

    // Days are counted from the season's start, not from when the player joined 60 seconds later.
    // One second before two full days the third stage is still closed.
    farm.farm.now = kWinter + 2 * kDay - 1;
    farm.Collect(1);
    EXPECT_EQ(farm.Mine().Stages[2].Tasks[0].Counter, 0);
    farm.farm.now = kWinter + 2 * kDay;
    farm.Collect(1);
    EXPECT_EQ(farm.Mine().Stages[2].Tasks[0].Counter, 1);
}

TEST(Seasons, LaterStagesFollowThePlayersLevelAndTheTables) {
    SeasonFarm farm;
    // Makes a season that differs from the tables in many ways: a stage is missing, a start day is
    // wrong, and amounts are too small or too large. The first two stages are open and the third
    // isn't, which decides how far each may be changed: an open stage's task may get easier but
    // not harder.
    farm.Mine().Stages.pop_back();
    farm.Mine().Stages[2].StartDay = 9;
    for (auto& stage : farm.Mine().Stages) stage.Tasks[0].Amount = 3;  // drawn for a beginner
    farm.Mine().Stages[0].Tasks[1].Amount = 50;
    // 300 is below the table's range of 909 to 1516. It is raised to the lower end and then
    // rounded, which gives 900.
    farm.Mine().Stages[2].Tasks.push_back({.TaskId = "coins", .Amount = 300});
    // The range for this reward is 1 to 3, so a 2 has to survive the update, unlike the 7 below,
    // where the tables allow just 1.
    farm.Mine().Stages[1].Xreward[0].Amount = 2;
    farm.Mine().Stages[2].Reward[0].Amount = 7;
    for (const char* lost : {"what has left the tables", "boxes of a closed lighthouse"})
        farm.Mine().Stages[1].Tasks.push_back({.TaskId = lost, .Amount = 1});
    UpdateToLevel(farm.farm);
    ASSERT_EQ(farm.Mine().Stages.size(), 4u);
    EXPECT_EQ(farm.Mine().Stages[3].Tasks[0].Amount, 10);
    EXPECT_EQ(farm.Mine().Stages[3].StartDay, 3);
    EXPECT_EQ(farm.Mine().Stages[2].Tasks[0].Amount, 10);
    EXPECT_EQ(farm.Mine().Stages[2].Tasks[1].Amount, 900) << "large numbers are rounded";
    EXPECT_EQ(farm.Mine().Stages[2].StartDay, 2);
    EXPECT_EQ(farm.Mine().Stages[1].Tasks[0].Amount, 3) << "this task has begun";
    EXPECT_EQ(farm.Mine().Stages[1].Tasks.size(), 1u) << "tasks that have become impossible are removed";
    EXPECT_EQ(farm.Mine().Stages[0].Tasks[1].Amount, 2) << "the tables ask for less now";
    EXPECT_EQ(farm.Mine().Stages[1].Xreward[0].Amount, 2) << "the player has seen this amount, and it is still possible";
    EXPECT_EQ(farm.Mine().Stages[2].Reward[0].Amount, 1) << "the tables pay less now";
}

TEST(Seasons, CountLargeNumbersExactly) {
    SeasonFarm farm;
    auto& task = farm.Mine().Stages[0].Tasks[0];
    // Too large for a 32-bit float, which holds odd whole numbers exactly only up to 2^24 =
    // 16777216 and would turn this one into 20000000.
    task.Amount = 20'000'001;
    farm.Collect(20'000'001);
    EXPECT_EQ(task.Counter, 20'000'001);
    // In set mode the event's number replaces the counter: 5 becomes 3, not 8.
    task.IsSetMode = true, task.Counter = 5;
    farm.Collect(3);
    EXPECT_EQ(task.Counter, 3) << "this kind of task has the current number";
}

TEST(Seasons, SellATaskOfAnOpenStage) {
    SeasonFarm farm;
    const std::string eggs = std::to_string(farm.Mine().Stages[0].Tasks[0].Tid),
                      later = std::to_string(farm.Mine().Stages[2].Tasks[0].Tid);
    // The task is named by its Tid as text, and the flag chooses a ticket in place of rubies as
    // the price.
    const Requests::SeasonSkipTask forRubies{eggs, false}, forTicket{eggs, true};
    ASSERT_FALSE(forRubies.May(farm.farm));
    EXPECT_EQ(forRubies.Price(farm.farm)[0].Amount, 6);
    EXPECT_EQ(forTicket.Price(farm.farm)[0].Type, "season_task_ticket");
    forRubies.Do(farm.farm);
    EXPECT_TRUE(forRubies.May(farm.farm)) << "the task is done";
    EXPECT_TRUE((Requests::SeasonSkipTask{later, true}.May(farm.farm))) << "its stage isn't open yet";
    // The second stage is open and its task isn't done, but it has no taskSkipPrice, so it can't
    // be skipped for rubies.
    EXPECT_TRUE((Requests::SeasonSkipTask{std::to_string(farm.Mine().Stages[1].Tasks[0].Tid), false}.May(farm.farm)))
        << "it has no price";
    // The id of a task in the tables isn't a Tid and must be refused.
    EXPECT_TRUE((Requests::SeasonSkipTask{"eggs", true}.May(farm.farm)));
}

TEST(Seasons, SellThePassAndTheNextStages) {
    struct Case {
        const char* pack;
        bool pass, plus, sold;
    };
    // A pack with the pass is sold to those without one. The pack with levels alone needs a pass,
    // but not one that already has the plus.
    constexpr Case kCases[] = {{"season", false, false, true},
                               {"season", true, false, false},
                               {"season_levels", false, false, false},
                               {"season_levels", true, false, true},
                               {"season_levels", true, true, false},
                               {"season_pass_levels", false, false, true},
                               {"season_pass_levels", true, false, false},
                               {"season_to_friend", false, false, false}};
    for (const Case& one : kCases) {
        SeasonFarm farm;
        farm.Mine().SeasonPass = one.pass, farm.Mine().SeasonPassPlus = one.plus;
        EXPECT_EQ(MayTakePass(farm.farm, one.pack), one.sold) << one.pack << one.pass << one.plus;
    }
    SeasonFarm farm;
    farm.Collect(10);
    // Two stages are to be added and the second is done already, so the pack completes the first
    // and the third: Stage goes from 0 to 3. The third would have opened on day 2 and is opened
    // early. One of the four stages is left, so the bonus is now 1.
    TakePass(farm.farm, "season_pass_levels");
    EXPECT_TRUE(farm.Mine().SeasonPass);
    EXPECT_EQ(farm.Mine().Stage, 3) << "the pack adds two stages, and the second one was already done";
    EXPECT_EQ(farm.Mine().Stages[2].StartDay, 0) << "it is open from today on";
    EXPECT_EQ(GetBonusLevel(farm.farm), 1) << "no more is left to sell";
    EXPECT_FALSE((Requests::SeasonGetReward{.Stage = 1, .Xreward = true}.May(farm.farm)));
}

TEST(Seasons, PayTheirLastRewardsAtTheEndAndLeadToTheNext) {
    SeasonFarm farm;
    farm.player.Season->SeasonPass = true;
    farm.Collect(10);
    farm.Sell("egg"), farm.Sell("milk");
    ASSERT_EQ(farm.Mine().Stage, 2);
    const Requests::SeasonGetRewards claim;
    EXPECT_TRUE(claim.May(farm.farm)) << "it still runs";

    // Winter has been over for 40 days and spring has just begun, but the player still holds the
    // winter season until its rewards are claimed.
    farm.farm.now = kSpring;
    farm.Collect(10);
    EXPECT_EQ(farm.Mine().Stage, 2) << "a season that is over counts nothing";
    ASSERT_FALSE(claim.May(farm.farm));
    // Has to come before Do, which pays the old season and joins the new one in the same step.
    ProjectUtils::SetPlayerCustomObject(farm.farm, Custom::SeasonGift, RawJson::Of(std::string_view("spring")));
    const Outcome outcome = claim.Do(farm.farm, claim.Draw(farm.farm, farm.dice));
    // The first stage pays 10 coins and, with the pass, 20 more, added up to one entry of 30. The
    // second pays 3 rubies; its other reward, "warmth", belongs to the group "buffs" and is left
    // out.
    EXPECT_EQ(ToJson(outcome.Gained), R"([{"type":"coins","amount":30},{"type":"ruby","amount":3}])") << "without the buff";
    EXPECT_EQ(farm.Mine().Id, "spring");
    EXPECT_TRUE(farm.Mine().SeasonPass) << "a friend gave it before the season began";
    EXPECT_TRUE(claim.May(farm.farm));
}

TEST(Seasons, LastYearsSeasonIsNotThisYears) {
    SeasonFarm farm;
    // The id still matches the running season, so only the start shows that the player's own is a
    // year old. The timer follows the player's season, and claiming replaces it with the current
    // one, though both are called "winter".
    farm.Mine().StartTime -= kYear;
    EXPECT_FALSE(IsPlayerSeasonActive(farm.farm));
    EXPECT_EQ(TimerOf(farm.farm, *GetActiveSeasonData(farm.farm)).StartTime, kWinter - kYear);
    const Requests::SeasonGetRewards claim;
    ASSERT_FALSE(claim.May(farm.farm));
    claim.Do(farm.farm, claim.Draw(farm.farm, farm.dice));
    EXPECT_EQ(farm.Mine().StartTime, kWinter);
}
