#include "rules/Slots.h"

#include <gtest/gtest.h>

#include "base/Json.h"
#include "records/Buildings.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"

namespace {

struct Yard {
    std::shared_ptr<const Net::Static::Static> config = Net::Static::Load(R"({
        "productDatas": [{"id":"wheat","duration":100,"resType":"agriculture"},
            {"id":"corn","duration":100,"coinsPrice":5,"prices":[{"type":"corn","amount":2},{"type":"water","amount":1}]},
            {"id":"rye","prices":[{"type":"rye","amount":1}]}, {"id":"apple","duration":60,"collectLimit":3},
            {"id":"honey","prices":[{"type":"nectar","amount":6}]}, {"id":"nectar","collectLimit":8}],
        "buildDatas": [{"id":"field","group":"produce","startSlots":1}, {"id":"mill","group":"produce","startSlots":2,
                "prices":[{"level":1,"limit":1,"duration":30,"price":{"type":"coins","amount":5}},
                          {"level":1,"limit":2,"duration":60,"price":{"type":"coins","amount":9}},
                          {"level":5,"limit":-1,"duration":90,"price":{"type":"ruby","amount":1}}]},
            {"id":"apple_tree","group":"fruit_tree","startSlots":1,"produce":["apple"]}, {"id":"hive","group":"hive","startSlots":1,"produce":["honey"]},
            {"id":"honey_bush","group":"flower","startSlots":1,"produce":["nectar"]},
            {"id":"market","group":"market","startSlots":2,"startFriendsSlots":1}, {"id":"buildsite_3","group":"site","startSlots":1},
            {"id":"chest","group":"chest"}, {"id":"lamp","calcPriceByLevel":true,"prices":[{"level":1,"limit":-1},{"level":3,"limit":0}]}],
        "constDatas": [{"key":"seedPriceFactor","value":4}, {"key":"freeAxelTime","value":30}, {"key":"freeAxelLevel","value":2}, {"key":"produceAxelFactor","value":1},
            {"key":"treeAxelFactor","value":2}, {"key":"buildAxelFactor","value":0.5}, {"key":"nectarInterval","value":60},
            {"key":"honeyAxelFactor","value":1}, {"key":"produceDurAxelFactor","value":0.755}, {"key":"produceCancelLimitTime","value":10},
            {"key":"isProductionFinishOnLevelUpEnabled","value":true}]})");
    Net::AuthResponse::Player player;
    Effects effects;
    OwnFarm farm{player, *config, 1000, effects};

    Yard() { player.Level = 4; }
    Net::AuthResponse::Build& Place(const std::string& kind, const std::string& underConstruction = {}) {
        auto build = std::make_shared<Net::AuthResponse::Build>();
        build->Type = kind;
        build->Id = ++player.Service.IndexId;
        player.Builds.push_back(build);
        SlotUtils::InitAdd(farm, *build, underConstruction);
        return *build;
    }
};

TEST(Slots, SkippingCostsByKindAndTime) {
    struct Case {
        const char* why;
        const char* kind;
        std::int64_t secondsLeft, level, rubies;
    };
    constexpr Case kCases[] = {
        {"just over a minute", "mill", 61, 4, 1},
        {"an hour", "mill", 3600, 4, 11},
        {"a day", "mill", 86400, 4, 78},
        {"an hour at factor 2", "apple_tree", 3600, 4, 23},
        {"never below 1", "buildsite_3", 31, 4, 1},
        {"the last half minute is free", "mill", 30, 4, 0},
        {"beginners pay nothing", "mill", 3600, 1, 0},
    };
    for (const Case& one : kCases) {
        Yard yard;
        yard.player.Level = one.level;
        const auto& build = yard.Place(one.kind);
        const Net::AuthResponse::PlayerSlot slot{.StartTime = 1000, .Duration = one.secondsLeft, .Pid = "wheat"};
        EXPECT_EQ(SlotUtils::GetSkipPrice(yard.farm, build, slot), one.rubies) << one.why;
    }
}

TEST(Slots, NewBuildingsBeginWithTheirSlots) {
    Yard yard;
    yard.Place("mill");
    EXPECT_EQ(Difference(*yard.player.Slots.at(1), Net::AuthResponse::PlayerSlot{.Id = 3, .Bid = 1}), "");
    yard.Place("apple_tree");
    EXPECT_EQ(yard.player.Slots.back()->Pid, "apple");
    EXPECT_EQ(SlotUtils::GetEndTime(*yard.player.Slots.back()), 1060);
    EXPECT_EQ(yard.player.Slots.back()->CanCancelTime, 1010);
    yard.Place("buildsite_3", "mill");
    EXPECT_EQ(yard.player.Slots.back()->Pid, "mill");
    EXPECT_EQ(yard.player.Slots.back()->Duration, 60) << "the time of a second mill";
    yard.Place("market");
    EXPECT_EQ(yard.player.Market.size(), 2u);
    EXPECT_EQ(yard.player.FriendsMarket.size(), 1u);
    EXPECT_EQ(yard.player.Service.IndexId, 4 + 4 + 3) << "every building and slot has an id of its own";
}

TEST(Slots, WorkQueuesUpInMillsButNotOnFields) {
    Yard yard;
    const auto& mill = yard.Place("mill");
    const auto slots = SlotUtils::SlotsOf(yard.player, mill.Id);
    SlotUtils::ProduceBegin(yard.farm, *slots[0], "wheat", mill);
    EXPECT_EQ(SlotUtils::GetQueueStart(yard.farm, mill, *slots[1]), 1100);
    const auto& field = yard.Place("field");
    EXPECT_EQ(SlotUtils::GetQueueStart(yard.farm, field, *SlotUtils::SlotsOf(yard.player, field.Id)[0]), 1000);

    yard.player.Axels["wheat"] = 1001;
    EXPECT_EQ(SlotUtils::ProductDuration(yard.farm, *yard.config->FindProduct("wheat"), "mill").Seconds, 76)
        << "75.5 is rounded up";
    yard.player.Axels["wheat"] = 1000;
    EXPECT_EQ(SlotUtils::ProductDuration(yard.farm, *yard.config->FindProduct("wheat"), "mill").Seconds, 100)
        << "the acceleration has just ended";

    const auto& hive = yard.Place("hive");
    auto& honey = *SlotUtils::SlotsOf(yard.player, hive.Id)[0];
    honey.Count = 4;
    EXPECT_EQ(SlotUtils::GetTimeLeft(yard.farm, honey), 120) << "two nectar are missing";
}

TEST(Slots, SowACropFromItselfOrForCoinsWhenNoneIsLeft) {
    Yard yard;
    const auto prices = [&] { return SlotUtils::GetProducePrice(yard.farm, *yard.config->FindProduct("corn")); };
    const auto price = [&] { return prices().at(0); };
    EXPECT_EQ(price().Type, "coins") << "the player has no corn";
    EXPECT_EQ(price().Amount, 40) << "it takes two seeds";
    EXPECT_EQ(prices().at(1).Type, "water") << "the rest of the price stays the same";
    yard.player.Consums["corn"] = 1;
    EXPECT_EQ(price().Type, "corn");
    yard.player.Consums["corn"] = 0;
    const auto& field = yard.Place("field");
    SlotUtils::ProduceBegin(yard.farm, *SlotUtils::SlotsOf(yard.player, field.Id)[0], "corn", field);
    EXPECT_EQ(price().Type, "coins") << "corn that still grows doesn't count";
    EXPECT_EQ(SlotUtils::GetProducePrice(yard.farm, *yard.config->FindProduct("rye")).at(0).Type, "rye")
        << "this crop can't be bought for coins";
}

TEST(Slots, ANewLevelFinishesAllProduction) {
    Yard yard;
    const auto first = [&](const Net::AuthResponse::Build& build) { return SlotUtils::SlotsOf(yard.player, build.Id).at(0); };
    const auto& mill = yard.Place("mill");
    const auto slots = SlotUtils::SlotsOf(yard.player, mill.Id);
    SlotUtils::Produce(yard.farm, *slots[0], mill, *yard.config->FindProduct("wheat"));
    SlotUtils::Produce(yard.farm, *slots[1], mill, *yard.config->FindProduct("wheat"));
    const auto tree = first(yard.Place("apple_tree")), site = first(yard.Place("buildsite_3", "mill"));
    const auto &hive = yard.Place("hive"), &bush = yard.Place("honey_bush");
    first(bush)->Count = 8;
    SlotUtils::FinishAllProduction(yard.farm);
    for (const auto& slot : {slots[0], slots[1], tree}) EXPECT_TRUE(SlotUtils::IsComplete(*slot, 1000));
    EXPECT_FALSE(SlotUtils::IsComplete(*site, 1000)) << "construction isn't production";
    EXPECT_TRUE(SlotUtils::MayCollect(yard.farm, *first(hive), hive)) << "the honey is finished when the bush is dry";
    first(bush)->Count = 7;
    SlotUtils::FinishAllProduction(yard.farm);
    EXPECT_FALSE(SlotUtils::MayCollect(yard.farm, *first(hive), hive));
    SlotUtils::Collect(yard.farm, *first(hive), hive);
    SlotUtils::Accelerate(yard.farm, *first(hive), hive, 360);
    EXPECT_EQ(first(hive)->Count, 6) << "nectar for one honey, not the seconds that were skipped";
}

TEST(Slots, ATreeWhoseFruitWasRemovedFromTheTablesCanBeCleared) {
    Yard yard;
    const auto& tree = yard.Place("apple_tree");
    auto& slot = *SlotUtils::SlotsOf(yard.player, tree.Id).at(0);
    slot.Pid = "plum";
    ASSERT_FALSE(SlotUtils::MayCollect(yard.farm, slot, tree));
    SlotUtils::Collect(yard.farm, slot, tree);
    EXPECT_FALSE(Buildings::MayRemoveFruitTree(yard.farm, tree));
}

TEST(Buildings, HaveAPriceByNumberAndLevel) {
    Yard yard;
    const auto& mill = *yard.config->FindBuild("mill");
    const auto price = [&](const Net::Static::BuildData& kind) {
        const auto* row = ProjectUtils::GetCurrentBuildingPrice(yard.farm, kind);
        return row ? row->Price.Amount : -1;
    };
    EXPECT_EQ(price(mill), 5);
    yard.Place("mill");
    EXPECT_EQ(price(mill), 9);
    yard.Place("buildsite_3", "mill");
    EXPECT_EQ(price(mill), -1) << "a third needs level 5";
    yard.player.Level = 5;
    EXPECT_EQ(price(mill), 1);
    EXPECT_FALSE(ProjectUtils::GetCurrentBuildingPrice(yard.farm, *yard.config->FindBuild("lamp")))
        << "a limit of 0 in the last row allows none";
    yard.player.Level = 2;
    EXPECT_TRUE(ProjectUtils::GetCurrentBuildingPrice(yard.farm, *yard.config->FindBuild("lamp")));
}

}  // namespace
