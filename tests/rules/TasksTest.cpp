#include "rules/Tasks.h"

#include <gtest/gtest.h>

#include "records/Buildings.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/Slots.h"
#include "records/static/Static.h"
#include "rules/LevelUp.h"

namespace {

struct TestFarm {
    std::shared_ptr<const Net::Static::Static> config = Net::Static::Load(R"({
        "taskDatas": [
            {"id": "sow", "type": "slots_collect", "procBy": {"achievs": true}},
            {"id": "eggs", "type": "SLOTS_COLLECT", "acceptablePayloads": ["egg"], "procBy": {"achievs": true}},
            {"id": "milk", "type": "SLOTS_COLLECT", "acceptablePayloads": ["milk"], "procBy": {"achievs": false, "rating": true}},
            {"id": "typo", "type": "SLOTS_COLECT", "procBy": {"achievs": true}},
            {"id": "trees", "type": "BUILDS_BUY_MAX", "isSetMode": true, "acceptablePayloads": ["apple", "pear"], "procBy": {"achievs": true}},
            {"id": "sell_different_products", "type": "MARKETS_SELL", "procBy": {"achievs": true}},
            {"id": "spend", "type": "CONSUMS_DECREASE", "acceptablePayloads": ["coins"], "procBy": {"achievs": true}}],
        "achievDatas": [
            {"id": "a_sow", "taskId": "sow", "levels": [{"need": 5}]}, {"id": "a_eggs", "taskId": "eggs", "levels": [{"need": 5}]},
            {"id": "a_milk", "taskId": "milk", "levels": [{"need": 5}]}, {"id": "a_trees", "taskId": "trees", "levels": [{"need": 5}]},
            {"id": "a_sell", "taskId": "sell_different_products", "levels": [{"need": 5}]},
            {"id": "a_spend", "taskId": "spend", "levels": [{"need": 5}]}],
        "levelDatas": [{"level": 1, "xpForUp": 10, "rewards": [{"type": "ruby", "amount": 2}, {"type": "bolt", "amount": 3}, {"type": "gone", "amount": 1}]},
                       {"level": 2, "xpForUp": 20, "rewards": [{"type": "ruby", "amount": 4}]}],
        "productDatas": [{"id": "ruby"}, {"id": "xp"}, {"id": "bolt", "maxDrop": 5}],
        "constDatas": [{"key": "capLevel", "value": 2}]})");
    Net::AuthResponse::Player player;
    Effects effects;
    OwnFarm farm{player, *config, 1000, effects};

    std::string Counts() {
        std::string text;
        for (const auto& achiev : player.Achievs) text += achiev.Id + ":" + std::to_string(achiev.Count) + " ";
        return text;
    }
};

}  // namespace

TEST(Tasks, AReportReachesTheTasksThatAcceptIt) {
    struct Case {
        const char* why;
        std::function<void(OwnFarm&)> report;
        const char* counts;
    };
    using namespace TaskUtils;
    const Case kCases[] = {
        {"a payload counts for those who ask for it and for those who take anything",
         [](OwnFarm& farm) { ProcessByType(farm, TaskType::SLOTS_COLLECT, 2, "egg"); }, "a_sow:2 a_eggs:2 "},
        {"without a payload only for those who take anything",
         [](OwnFarm& farm) { ProcessByType(farm, TaskType::SLOTS_COLLECT, 2); }, "a_sow:2 "},
        {"a disabled tracker doesn't count", [](OwnFarm& farm) { ProcessByType(farm, TaskType::SLOTS_COLLECT, 2, "milk"); },
         "a_sow:2 "},
        {"spending counts what was spent, also beyond 32 bits",
         [](OwnFarm& farm) { RemoveConsum(farm, {{"coins", -5'000'000'001}, {"ruby", 3}}); }, "a_spend:5000000001 "},
        {"buildings are counted, not added",
         [](OwnFarm& farm) {
             for (const char* kind : {"apple", "pear", "barn"})
                 farm.player.Builds.push_back(std::make_shared<Net::AuthResponse::Build>()),
                     farm.player.Builds.back()->Type = kind;
             ProcessBuildsMaxTask(farm, "pear");
             ProcessBuildsMaxTask(farm, "pear");
             ProcessBuildsMaxTask(farm, "barn");
         },
         "a_trees:2 "},
        {"selling the same again is nothing new",
         [](OwnFarm& farm) {
             ProcessSellUnique(farm, "egg");
             farm.player.Service.SoldProducts = {"egg"};
             ProcessSellUnique(farm, "egg");
         },
         "a_sell:1 "},
    };
    for (const Case& one : kCases) {
        TestFarm test;
        one.report(test.farm);
        EXPECT_EQ(test.Counts(), one.counts) << one.why;
    }
}

TEST(LevelUp, TakesTheExperienceAndGivesRewardsWithinTheirLimits) {
    TestFarm test;
    test.player.Level = 1;
    test.player.Consums["xp"] = 9;
    EXPECT_TRUE(PlayerUtils::MayLevelUp(test.farm));
    test.player.Consums["xp"] = 31;
    test.player.Drops["bolt"] = 4;
    EXPECT_FALSE(PlayerUtils::MayLevelUp(test.farm));
    auto rewards = PlayerUtils::LevelUp(test.farm);
    EXPECT_EQ(test.player.Level, 2);
    EXPECT_EQ(test.player.Consums["xp"], 21);
    ASSERT_EQ(rewards.size(), 2u) << "a reward that is no longer a product is left out";
    EXPECT_EQ(rewards[1].Amount, 1) << "a player gets at most five bolts";

    EXPECT_FALSE(PlayerUtils::MayLevelUp(test.farm));
    rewards = PlayerUtils::LevelUp(test.farm);
    EXPECT_EQ(test.player.Level, 2) << "there is no level above the cap";
    EXPECT_EQ(test.player.Consums["xp"], 1);
    EXPECT_EQ(rewards[0].Amount, 4) << "the rewards of the last level come again";
    EXPECT_TRUE(PlayerUtils::MayLevelUp(test.farm));

    test.player.Level = 3;
    PlayerUtils::LevelUp(test.farm);
    EXPECT_EQ(test.player.Level, 3) << "a player above a lowered cap keeps their level";
}
