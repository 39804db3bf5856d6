/*
 * Checks the rules for achievements, chain tasks, the daily bonus and the contest against one
 * small set of tables written as JSON. A test builds the fixture, edits its player record
 * directly, lets a rule run through the farm, and then reads the record or the text of the sign.
 * The farm works on that same player, so a change on either side is seen on the other. The "sow"
 * task is the common driver: it feeds the achievement, several chain tasks and the contest score.
 * Claims go through request objects, where May has to agree before Do pays.
 */
#include "records/Progress.h"

#include <gtest/gtest.h>

#include "base/Dice.h"
#include "records/Buildings.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/requests/Progress.h"
#include "records/static/Static.h"
#include "rules/Achievements.h"
#include "rules/Action.h"
#include "rules/ChainTasks.h"
#include "rules/Contest.h"
#include "rules/Daily.h"
#include "rules/Regions.h"
#include "rules/Tasks.h"

namespace {

constexpr std::int64_t kDay = 86400, kMonday = 20000 * kDay;

// Three chain tasks have order 0 and would come first, but none suits the player of level 5:
// "children" ends at level 4, "off" is disabled, and "closed" depends on a task of a type that
// isn't offered. That leaves "first", "own" and "last", in this order.
struct Progress {
    // Level ranges leave out toLevel. At level 100 daily_2 gives 9 rubies and not 2, since its
    // first row ends there and the second begins.
    std::shared_ptr<const Net::Static::Static> config = Net::Static::Load(R"({
        "taskDatas": [
            {"id": "sow", "type": "SLOTS_COLLECT", "procBy": {"achievs": true, "chainTasks": true, "rating": true}},
            {"id": "fields", "type": "BUILDS_BUY_MAX", "isSetMode": true, "acceptablePayloads": ["field"], "procBy": {"chainTasks": true}},
            {"id": "boxes", "type": "LIGHTHOUSE_FILL", "procBy": {"chainTasks": true}}],
        "achievDatas": [{"id": "farmer", "taskId": "sow", "levels": [{"need": 10, "rewards": [{"type": "ruby", "amount": 1}]},
            {"need": 50, "rewards": [{"type": "ruby", "amount": 5}]}]}, {"id": "bare", "taskId": "boxes"}],
        "chainTasksDatas": [
            {"id": "closed", "isEnabled": true, "taskId": "boxes", "toLevel": 100, "order": 0, "amount": 1},
            {"id": "off", "isEnabled": false, "taskId": "sow", "toLevel": 100, "order": 0, "amount": 1},
            {"id": "last", "isEnabled": true, "taskId": "sow", "toLevel": 100, "order": 3, "amount": 10, "preset": 4, "rewards": [{"type": "ruby", "amount": 2}]},
            {"id": "first", "taskId": "sow", "toLevel": 100, "order": 1, "amount": 3, "rewards": [{"type": "ruby", "amount": 1}]},
            {"id": "own", "isEnabled": true, "taskId": "fields", "toLevel": 100, "order": 2, "amount": 2},
            {"id": "children", "isEnabled": true, "taskId": "sow", "toLevel": 4, "order": 0, "amount": 1}],
        "giftDatas": [{"id": "daily_1", "toLevel": 100, "gifts": [{"type": "ruby", "min": 1}]},
            {"id": "daily_2", "toLevel": 100, "gifts": [{"type": "ruby", "min": 2}]},
            {"id": "daily_1", "fromLevel": 100, "toLevel": 200, "gifts": [{"type": "ruby", "min": 8}]},
            {"id": "daily_2", "fromLevel": 100, "toLevel": 200, "gifts": [{"type": "ruby", "min": 9}]},
            {"id": "rating_3", "toLevel": 100, "gifts": [{"type": "ruby", "min": 97}]},
            {"id": "daily_extra_2", "toLevel": 100, "gifts": [{"type": "ruby", "min": 20}]}],
        "productDatas": [{"id": "ruby"}], "buildDatas": [{"id": "field"}],
        "regionDatas": [{"id": "meadow", "builds": [{"type": "field"}, {"type": "field"}]}],
        "constDatas": [{"key": "chainTasksMinLevel", "value": 4}, {"key": "dailyBonusEnable", "value": true},
            {"key": "dailyBonusMinLevel", "value": 3}]})");
    Net::AuthResponse::Player player;
    struct Sign : Effects {
        std::string Told;
        void ChainTaskCounted(OwnFarm&, const Net::AuthResponse::ChainTask& task) override { Told = task.Id; }
    } effects;
    // Members are initialised in the order of their declaration, so config, player and effects
    // must stay above the farm that is built from them.
    OwnFarm farm{player, *config, kMonday, effects};

    Progress() {
        player.Level = 5;
        player.ChainTasks->MinLevel = 0;
    }
    void Sow(std::int64_t times) { TaskUtils::ProcessByType(farm, TaskType::SLOTS_COLLECT, times); }
    std::string Shown() {
        const auto shown = ChainTaskUtils::GetActualChainTask(farm);
        return shown.Task ? shown.Task->Id + " " + std::to_string(shown.Task->Count) + (shown.Task->IsCompleted ? "!" : "") : "";
    }
    // Returns the error code of a refusal, or the reward in rubies as a negative number.
    template <class Request>
    std::int64_t Claim(const Request& request) {
        // The tests expect refusal codes above zero and rewards are negated, so the sign tells the
        // two apart. A result of 0 is a claim that was accepted but paid nothing, as for "own".
        // Just the first gained item is looked at.
        if (const Refusal refusal = request.May(farm)) return refusal.Code;
        const Outcome outcome = request.Do(farm);
        return outcome.Gained.empty() ? 0 : -outcome.Gained[0].Amount;
    }
};

// Doesn't ask May, so the caller must know that the day can be taken. The presents are drawn once,
// and the same ones go to Do and back to the test, which therefore sees what was paid.
Requests::DailyBonusGetReward::Reply Take(OwnFarm& farm, std::int64_t day) {
    Dice dice(1);
    const Requests::DailyBonusGetReward request{day};
    const auto presents = request.Draw(farm, dice);
    request.Do(farm, presents);
    return presents;
}

}  // namespace

TEST(Achievements, EachLevelPaysOnceWhenItIsReached) {
    Progress test;
    const Requests::AchievsComplete claim{"farmer"};
    EXPECT_GT(test.Claim(claim), 0) << "nothing was done yet";
    // 55 is beyond both needs, 10 and 50, but one claim pays one level: 1 ruby, then 5, then a
    // refusal.
    test.Sow(55);
    EXPECT_EQ(test.Claim(claim), -1);
    EXPECT_EQ(test.Claim(claim), -5) << "the count goes on for the next level";
    EXPECT_GT(test.Claim(claim), 0) << "that was the last";
    EXPECT_EQ(AchievementUtils::LevelOf(*test.config->FindAchiev("farmer"), &test.player.Achievs[0])->Need, 50);
    test.player.Achievs.push_back({.Id = "bare", .Level = -1});
    EXPECT_GT(test.Claim(Requests::AchievsComplete{"bare"}), 0) << "it has no levels";
}

TEST(ChainTasks, AllOfThemCountAndTheSignShowsTheCurrentOne) {
    Progress test;
    ChainTaskUtils::Update(test.farm);
    EXPECT_EQ(test.Shown(), "first 0") << "the first one in order that this level allows";
    test.Sow(2);
    EXPECT_EQ(test.Claim(Requests::ChainTasksGetReward{"first"}), ErrorConsts::ChainTasks::NOT_COMPLETED);
    // Both tasks count the same sowing. "first" gets to 2 + 4 = 6, beyond the 3 it needs, and
    // "last" to 4 + 2 + 4 = 10, which is just enough to claim it before "first".
    test.Sow(4);
    EXPECT_EQ(test.Shown(), "first 6!");
    EXPECT_EQ(test.Claim(Requests::ChainTasksGetReward{"last"}), -2) << "its count began with four";
    EXPECT_EQ(test.Claim(Requests::ChainTasksGetReward{"first"}), -1);
    EXPECT_EQ(test.Claim(Requests::ChainTasksGetReward{"first"}), ErrorConsts::ChainTasks::ALREADY_REWARDED);
    EXPECT_EQ(test.Shown(), "own 0");
    RegionUtils::Open(test.farm, *test.config->FindRegion("meadow"));
    EXPECT_EQ(test.Shown(), "own 2!") << "the fields came with the land";

    test.player.ChainTasks = Net::AuthResponse::ChainTasks{};
    ChainTaskUtils::Update(test.farm);
    EXPECT_EQ(test.Shown(), "") << "without such a record the server has no such tasks";

    test.player.ChainTasks->MinLevel = 0;
    test.player.Builds = {std::make_shared<Net::AuthResponse::Build>(), std::make_shared<Net::AuthResponse::Build>()};
    for (auto& build : test.player.Builds) build->Type = "field";
    ChainTaskUtils::Update(test.farm);
    test.Sow(10);
    for (const char* id : {"first", "last"}) EXPECT_LT(test.Claim(Requests::ChainTasksGetReward{id}), 0);
    EXPECT_EQ(test.Shown(), "own 2!") << "the fields that the player has count";
    EXPECT_EQ(test.Claim(Requests::ChainTasksGetReward{"own"}), 0);
    EXPECT_EQ(test.Shown(), "") << "the chain is at its end";
}

TEST(ChainTasks, ABuildingMayEndATaskThatHadNotBegun) {
    Progress test;
    ChainTaskUtils::Update(test.farm);
    // "first" is earlier in the order but still at 0, so the completed "own" takes its place on
    // the sign.
    RegionUtils::Open(test.farm, *test.config->FindRegion("meadow"));
    EXPECT_EQ(test.Shown(), "own 2!");
    EXPECT_EQ(test.effects.Told, "own") << "the sign is updated at once";
}

TEST(ChainTasks, FollowsChangesOfTheConfiguration) {
    const std::map<std::string, Net::AuthResponse::ChainTask, std::less<>> rewarded = {{"first", {"first", 3, true, true}}};
    Progress less;
    less.player.ChainTasks = Net::AuthResponse::ChainTasks{"last", rewarded, 5};
    // Stored with a count of 12 but without the completed mark. Update has to compare it with the
    // 10 that the tables ask for now.
    less.player.ChainTasks->InProgress["last"] = {"last", 12};
    ChainTaskUtils::Update(less.farm);
    EXPECT_EQ(less.Shown(), "last 12!") << "the task asks for less than before";

    Progress owner;
    owner.player.ChainTasks = Net::AuthResponse::ChainTasks{"own", {{"own", {"own", 1}}}, 5};
    // Both elements point to the same Build, so giving the first one a type makes two fields. The
    // stored count of 1 becomes 2, the number of fields, and not 1 + 2 = 3.
    owner.player.Builds.assign(2, std::make_shared<Net::AuthResponse::Build>());
    owner.player.Builds[0]->Type = "field";
    ChainTaskUtils::Update(owner.farm);
    EXPECT_EQ(owner.Shown(), "own 2!") << "one field was bought before fields from new land counted";

    Progress more;
    more.player.ChainTasks = Net::AuthResponse::ChainTasks{"", rewarded, 5};
    // The achievement has already counted 9 for the same task. "last" takes over that 9 in place
    // of its preset 4; they aren't added up to 13.
    more.player.Achievs = {{"farmer", 0, 9}};
    ChainTaskUtils::Update(more.farm);
    EXPECT_EQ(more.player.ChainTasks->InProgress.at("last").Count, 9)
        << "a new task begins with what the player has already done";

    for (const char* id : {"off", "closed"}) {
        Progress stuck;
        stuck.player.ChainTasks = Net::AuthResponse::ChainTasks{id, {{id, {id, 0}}}, 5};
        ChainTaskUtils::Update(stuck.farm);
        EXPECT_EQ(stuck.Shown(), "first 0") << "disabled tasks are skipped";
    }
}

TEST(ChainTasks, BelowTheirLevelOnlyTheCurrentOneCounts) {
    Progress test;
    test.player.Level = 3;
    ChainTaskUtils::Update(test.farm);
    test.Sow(5);
    EXPECT_EQ(test.Shown(), "") << "the level is too low";
    // At level 3 the player is below chainTasksMinLevel, but already has a task in hand. It goes
    // on from 4 to 9, while "children", which would suit this level, must not be started beside
    // it.
    test.player.ChainTasks = Net::AuthResponse::ChainTasks{"last", {{"last", {"last", 4}}}, 3};
    test.Sow(5);
    EXPECT_EQ(test.Shown(), "last 9");
    EXPECT_EQ(test.player.ChainTasks->InProgress.size(), 1u);
}

TEST(DailyBonus, TheNextDayBeginsAfterThePresentWasTaken) {
    using namespace ErrorConsts::Daily;
    Progress test;
    EXPECT_EQ(Requests::DailyBonusGetReward{1}.May(test.farm).Code, NO_ACTIVE_DAILY);
    struct Case {
        const char* why;
        std::int64_t day, rubies, milestone;
    };
    constexpr Case kCases[] = {
        {"the first day", 1, 1, 0}, {"the second is a milestone", 2, 2, 20}, {"then a new calendar begins", 1, 1, 0}};
    for (const Case& one : kCases) {
        // With no present taken in between, the second call must leave the same day open. The
        // tables have presents for two days, so the third round is at day 1 again.
        DailyBonusUtils::StartDay(test.farm);
        DailyBonusUtils::StartDay(test.farm);  // a day on which the player doesn't come
        EXPECT_EQ(Requests::DailyBonusGetReward{one.day + 1}.May(test.farm).Code, DAY_NOT_AVAILABLE) << one.why;
        ASSERT_FALSE(Requests::DailyBonusGetReward{one.day}.May(test.farm)) << one.why;
        const auto taken = Take(test.farm, one.day);
        EXPECT_EQ(taken.Rewards->at(0).Amount, one.rubies) << one.why;
        EXPECT_EQ(taken.ExtraRewards ? taken.ExtraRewards->at(0).Amount : 0, one.milestone) << one.why;
        EXPECT_EQ(Requests::DailyBonusGetReward{one.day}.May(test.farm).Code, ALREADY_REWARDED) << one.why;
    }
}

TEST(DailyBonus, GrowsWithTheLevel) {
    Progress test;
    DailyBonusUtils::StartDay(test.farm);
    EXPECT_EQ(test.player.DailyBonus->Rewards.at(1).List.at(0).Amount, 2);
    Take(test.farm, 1);
    // The second rows of daily_1 and daily_2 begin at this level. Day 2 rises from 2 to 9, but day
    // 1 must not change to 8 any more.
    test.player.Level = 100;
    DailyBonusUtils::StartDay(test.farm);
    EXPECT_EQ(test.player.DailyBonus->Rewards.at(0).List.at(0).Amount, 1) << "this present was already taken";
    EXPECT_EQ(test.player.DailyBonus->Rewards.at(1).List.at(0).Amount, 9);
    EXPECT_EQ(test.player.DailyBonus->ExtraRewards.at(0).List.at(0).Amount, 20) << "the tables have no other for this level";
}

TEST(Contest, PlayersChangePlacesAndThePlacesKeepTheirRewards) {
    Progress test;
    test.player.Uid = "me";
    const auto row = [](const char* uid, std::int64_t score, std::int64_t place) {
        return Net::AuthResponse::DailyRatingData{.Uid = uid, .Score = score, .Place = place, .Reward = {"ruby", 100 - place}};
    };
    test.player.DailyRating =
        Net::AuthResponse::DailyRating{{row("ann", 20, 1), row("bob", 9, 2), row("me", 0, 17)}, {}, "sow", "", kMonday + 60};
    test.Sow(9);
    EXPECT_EQ(test.player.DailyRating->Places[2].Uid, "me") << "an equal score doesn't change the places";
    test.Sow(1);
    const auto& places = test.player.DailyRating->Places;
    // With 9 + 1 = 10 points the player passes Bob's 9 and gets place 2 with its 98 rubies. No row
    // had place 3 before, so Bob's 97 has to come from rating_3 in the tables.
    EXPECT_EQ(places[1].Uid, "me");
    EXPECT_EQ(places[1].Place, 2);
    EXPECT_EQ(places[1].Reward.Amount, 98);
    EXPECT_EQ(places[2].Uid, "bob");
    EXPECT_EQ(places[2].Place, 3) << "Bob goes down by one place, not to the player's old place";
    EXPECT_EQ(places[2].Reward.Amount, 97);
    // The clock now stands exactly on the contest's end, and that moment is already too late: the
    // score stays 10 and doesn't become 60.
    test.farm.now += 60;
    test.Sow(50);
    EXPECT_EQ(places[1].Score, 10) << "the contest is over";
}
