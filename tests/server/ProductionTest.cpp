#include "records/Buildings.h"
#include "records/Slots.h"
#include "records/requests/Buildings.h"
#include "records/requests/Player.h"
#include "records/requests/Production.h"
#include "rules/Days.h"
#include "rules/Slots.h"
#include "server/FarmServer.h"

namespace {

using namespace ErrorConsts;

// A player with a mill of three slots, a field, an apple tree, hens and a hive, and the goods that they need.
struct Production : testing::Test, FarmServer {
    Production()
        : FarmServer({.Level = 12,
                      .Consums = {{"wheat", 50},
                                  {"corn", 50},
                                  {"cotton", 1},
                                  {"sugarcane", 50},
                                  {"weed", 50},
                                  {"coins", 1000},
                                  {"ruby", 100},
                                  {"feed_chicken", 5},
                                  {"fertilizer_crop", 1},
                                  {"fertilizer_tree", 1},
                                  {"produce_speedup_ticket", 1},
                                  {"saw", 1},
                                  {"ny_axel", 7}},
                      .Custom = {{"barnCapacity", 200}, {"siloCapacity", 200}},
                      .Builds = {{.X = 0, .Y = 0, .Type = "mill", .Slots = 3},
                                 {5, 0, "field"},
                                 {7, 0, "apple_tree"},
                                 {.X = 9, .Y = 0, .Type = "hen_house", .Slots = 2},
                                 {15, 0, "hive"},
                                 {17, 0, "bronze_chest"},
                                 {19, 0, "golden_tree"},
                                 {21, 0, "catalyst"}}}) {}

    SlotUtils::Slot Slot(const std::string& kind, std::size_t index = 0) {
        const auto player = Player();
        for (const auto& build : player->Builds)
            if (build->Type == kind) return *SlotUtils::SlotsOf(*player, build->Id).at(index);
        return {};
    }
    void Pass(std::int64_t seconds) {
        server.SkipTime(seconds);
        mate.now += seconds;
    }
};

TEST_F(Production, GoodsQueueUpAndCloseGaps) {
    const std::int64_t first = Slot("mill", 0).Id, second = Slot("mill", 1).Id, third = Slot("mill", 2).Id;
    EXPECT_EQ(Ask(Requests::SlotsProduce{first, "sugar"}), 0);
    EXPECT_EQ(Ask(Requests::SlotsProduce{second, "feed_cow"}), 0);
    EXPECT_EQ(Ask(Requests::SlotsProduce{third, "feed_chicken"}), 0);
    EXPECT_EQ(Slot("mill", 0).StartTime, mate.now);
    EXPECT_EQ(Slot("mill", 1).StartTime, mate.now + 60);
    EXPECT_EQ(Slot("mill", 2).StartTime, mate.now + 180);
    EXPECT_EQ(Has("corn"), 48);
    EXPECT_EQ(Has("wheat"), 47);

    EXPECT_EQ(Ask(Requests::SlotsCancel{first}), Slots::SLOT_CANT_BE_CANCELLED) << "work that has begun can't be cancelled";
    EXPECT_EQ(Ask(Requests::SlotsCancel{second}), 0);
    EXPECT_EQ(Slot("mill", 2).StartTime, mate.now + 60) << "earlier by exactly the cancelled work";
    EXPECT_EQ(Has("corn"), 50);
    EXPECT_TRUE(Slot("mill", 1).Pid.empty());

    Pass(40);
    EXPECT_EQ(Ask(Requests::SlotsCancel{third}), Slots::SLOT_CANT_BE_CANCELLED) << "the time to cancel it is over";
    const std::int64_t rubies = Has("ruby");
    EXPECT_EQ(Ask(Requests::SlotsAccelerate{first, 20, false}), 0);
    EXPECT_EQ(Has("ruby"), rubies - 1);
    EXPECT_TRUE(SlotUtils::IsComplete(Slot("mill", 0), mate.now));
    EXPECT_EQ(Slot("mill", 2).StartTime, mate.now) << "the waiting work begins at once";
    EXPECT_EQ(Ask(Requests::SlotsAccelerate{third, 60, true}), 0);
    Pass(5);
    EXPECT_EQ(Ask(Requests::SlotsAccelerate{first, 0, false}), NOT_EXECUTED) << "the work is done";
    EXPECT_EQ(Ask(Requests::SlotsCollect{first}), 0);
    EXPECT_EQ(Ask(Requests::SlotsCollect{third}), 0);
    EXPECT_EQ(Has("sugar"), 1);
    EXPECT_EQ(Has("feed_chicken"), 8);
    EXPECT_EQ(Has("produce_speedup_ticket"), 0);
}

TEST_F(Production, SkippingWaitingWorkDoesNotMoveTheNextBeforeTheFirst) {
    Ask(Requests::SlotsProduce{Slot("mill", 0).Id, "sugar"});
    Ask(Requests::SlotsProduce{Slot("mill", 1).Id, "feed_cow"});
    Ask(Requests::SlotsProduce{Slot("mill", 2).Id, "feed_chicken"});
    for (const bool isAdvert : {false, true}) {
        const std::int64_t id = Slot("mill", 1).Id;
        EXPECT_EQ(isAdvert ? Ask(Requests::SlotsAdvAccelerate{id}) : Ask(Requests::SlotsAccelerate{id, 120, false}), 0);
        EXPECT_EQ(Slot("mill", 0).StartTime, mate.now);
        EXPECT_EQ(Slot("mill", 2).StartTime, mate.now + 60) << "it still begins after the sugar";
    }
}

TEST_F(Production, EachSkipShortensTheWork) {
    const std::int64_t field = Slot("field").Id;
    EXPECT_EQ(Ask(Requests::SlotsProduce{field, "wheat"}), 0);
    const std::int64_t duration = Slot("field").Duration;
    Pass(duration - 3);
    EXPECT_EQ(Ask(Requests::SlotsAccelerate{field, 0, false}), 0) << "the last seconds cost nothing";
    EXPECT_LT(Slot("field").Duration, duration) << "otherwise it could be repeated, and tasks would count it each time";
}

TEST_F(Production, AWrongClockOfTheGameLetsNothingGrow) {
    const std::int64_t field = Slot("field").Id;
    EXPECT_EQ(Ask(Requests::SlotsProduce{field, "wheat"}), 0);
    mate.now += 3600;
    EXPECT_EQ(Ask(Requests::SlotsCollect{field}), Slots::SLOT_STILL_PRODUCING);
}

TEST_F(Production, FieldsAndTreesBearMoreWhenFertilized) {
    const std::int64_t field = Slot("field").Id, tree = Slot("apple_tree").Id;
    EXPECT_EQ(Ask(Requests::SlotsFertilize{field}), Slots::SLOT_IS_EMPTY);
    EXPECT_EQ(Ask(Requests::SlotsProduce{field, "wheat"}), 0);
    EXPECT_EQ(Ask(Requests::SlotsFertilize{field}), 0);
    EXPECT_EQ(Ask(Requests::SlotsFertilize{field}), Slots::SLOT_IS_ALREADY_FERTILIZED);
    EXPECT_EQ(Ask(Requests::SlotsFertilize{tree}), 0);
    Pass(54);
    EXPECT_EQ(Ask(Requests::SlotsCollect{field}), Slots::SLOT_STILL_PRODUCING);
    Pass(1);
    EXPECT_EQ(Ask(Requests::SlotsCollect{field}), 0) << "five seconds are allowed, because clocks differ";
    EXPECT_EQ(Has("wheat"), 50 - 1 + 3 + 1);
    EXPECT_EQ(Has("fertilizer_crop"), 0);

    for (int harvest = 1; harvest <= 3; ++harvest) {
        Pass(4 * 3600);
        EXPECT_EQ(Ask(Requests::SlotsCollect{tree}), 0) << harvest;
        EXPECT_EQ(Has("apple"), 7 * harvest + 3);
        EXPECT_EQ(SlotUtils::IsDry(Slot("apple_tree")), harvest == 3);
    }
    EXPECT_EQ(Ask(Requests::SlotsCollect{tree}), Slots::SLOT_IS_EMPTY);
    EXPECT_EQ(Ask(Requests::SlotsProduce{tree, "apple"}), Slots::PRODUCTION_IS_UNAVAILABLE) << "a dry tree can't be used again";
}

TEST_F(Production, RefusesWhatTheGameNeverAsks) {
    const std::int64_t mill = Slot("mill").Id, field = Slot("field").Id, honey = Slot("hive").Id, chest = Slot("bronze_chest").Id;
    Ask(Requests::SlotsProduce{mill, "sugar"});
    const std::string before = ToJson(*Player());
    EXPECT_EQ(Ask(Requests::SlotsProduce{12345, "sugar"}), Slots::SLOT_NOT_EXISTS);
    EXPECT_EQ(Ask(Requests::SlotsProduce{mill, "sugar"}), Slots::SLOT_IN_PROCESS);
    EXPECT_EQ(Ask(Requests::SlotsProduce{field, "stone soup"}), Slots::INCORRECT_SLOT_PRODUCT);
    EXPECT_EQ(Ask(Requests::SlotsProduce{field, "sugar"}), Slots::PRODUCTION_IS_UNAVAILABLE);
    EXPECT_EQ(Ask(Requests::SlotsProduce{field, "pumpkin"}), Slots::PRODUCTION_IS_UNAVAILABLE) << "above the level";
    EXPECT_EQ(Ask(Requests::SlotsProduce{Slot("mill", 1).Id, "feed_sheep"}), NOT_ENOUGH);
    EXPECT_EQ(Ask(Requests::SlotsCollect{honey}), Slots::SLOT_STILL_PRODUCING);
    EXPECT_EQ(Ask(Requests::SlotsProduce{chest, "unlock_bronze"}), Slots::PRODUCTION_IS_UNAVAILABLE);
    EXPECT_EQ(Ask(Requests::SlotsAdvAccelerate{field}), Slots::SLOT_IS_EMPTY);
    EXPECT_EQ(Ask(Requests::SlotsAdvAccelerate{honey}), Slots::UNABLE_TO_ACCELERATE_SLOT);
    EXPECT_EQ(Ask(Requests::SlotsBuy{777}), Builds::NO_SUCH_BUILDING);
    EXPECT_EQ(ToJson(*Player()), before) << "a refusal changes nothing";
}

TEST_F(Production, NothingGrowsBeforeTheServerKnowsOfIt) {
    const std::int64_t field = Slot("field").Id;
    for (const bool isInsideGame : {false, true}) {
        mate.request.From = isInsideGame ? "" : "10.0.0.1";
        server.SkipTime(8 * 3600);  // while the game still sends the time of the morning
        EXPECT_EQ(Ask(Requests::SlotsProduce{field, "cotton"}), 0);
        mate.now = server.Now();
        EXPECT_EQ(Ask(Requests::SlotsCollect{field}), isInsideGame ? 0 : std::int32_t(Slots::SLOT_STILL_PRODUCING))
            << "only a server inside the game trusts its clock: the device may have slept between the tap and the request";
        Pass(900);
        Ask(Requests::SlotsCollect{field});
    }
}

TEST_F(Production, AnEarlyHarvestLosesNoTime) {
    Pass(Slot("apple_tree").StartTime + Slot("apple_tree").Duration - mate.now - 1);
    EXPECT_EQ(Ask(Requests::SlotsCollect{Slot("apple_tree").Id}), 0);
    EXPECT_EQ(Slot("apple_tree").StartTime, mate.now + 1) << "the next fruit grows from the time when this one was ripe";
}

TEST_F(Production, ACorrectedClockOfTheGameDoesNoHarm) {
    const std::int64_t field = Slot("field").Id;
    mate.now += 5;
    EXPECT_EQ(Ask(Requests::SlotsProduce{field, "wheat"}), 0);
    mate.now -= 5;
    EXPECT_EQ(Ask(Requests::SlotsFertilize{field}), 0) << "for the game the field will be sown in five seconds";
    Pass(Slot("field").Duration);
    EXPECT_EQ(Ask(Requests::SlotsCollect{field}), 0);
}

TEST(FullSilo, TakesNoHarvestOfAGameThatNeverAsksForRoom) {
    for (const std::int64_t wheat : {99, 101}) {  // the silo holds 50; presents and purchases may exceed that
        FarmServer farm({.Consums = {{"wheat", wheat}}, .Builds = {{.X = 0, .Y = 0, .Type = "field", .Produce = "wheat"}}});
        EXPECT_EQ(farm.Ask(Requests::SlotsCollect{farm.Player()->Slots.at(0)->Id}), wheat < 100 ? 0 : NOT_EXECUTED) << wheat;
    }
}

TEST_F(Production, TheGoldenTreeGivesTheCoinsOfEachDay) {
    Pass(ProjectUtils::GetDayBegin(mate.now) + kDay - 20 - mate.now);
    int days = 0;
    for (int second = 0; second < 40; ++second, Pass(1))
        for (int i = 0; i < 3; ++i) days += Ask(Requests::PlayerGetGoldenTreeReward{}) == 0;
    EXPECT_EQ(days, 2) << "one before and one after midnight";
}

TEST_F(Production, SlotsAreBoughtUntilThereAreNoMore) {
    const std::int64_t hens = Slot("hen_house").Bid, ids = Player()->Service.IndexId;
    for (const std::int64_t coins : {15, 30, 45}) {
        const std::int64_t had = Has("coins");
        EXPECT_EQ(Ask(Requests::SlotsBuy{hens}), 0);
        EXPECT_EQ(had - Has("coins"), coins);
    }
    EXPECT_EQ(Ask(Requests::SlotsBuy{hens}), Slots::BUILDING_HAS_MAXIMUM_SLOTS);
    EXPECT_EQ(Slot("hen_house", 4).Id, ids + 3);
}

TEST_F(Production, AdvertsShortenWorkWithinTheirLimits) {
    const std::int64_t mill = Slot("mill", 0).Id, next = Slot("mill", 1).Id;
    Ask(Requests::SlotsProduce{mill, "fertilizer_crop"});
    Ask(Requests::SlotsProduce{next, "sugar"});
    Pass(30);
    EXPECT_EQ(Ask(Requests::SlotsAdvAccelerate{mill}), 0);
    EXPECT_TRUE(SlotUtils::IsComplete(Slot("mill", 0), mate.now));
    EXPECT_EQ(Slot("mill", 1).StartTime, mate.now);
    EXPECT_EQ(Ask(Requests::SlotsAdvAccelerate{next}), Adv::INCORRECT_ADV_ACCELERATION_INTERVAL);
    Pass(100);
    EXPECT_EQ(Ask(Requests::SlotsAdvAccelerate{next}), 0);
    EXPECT_EQ(Slot("mill", 1).StartTime + Slot("mill", 1).Duration, mate.now - 40)
        << "an advert doesn't lengthen work that is done";
}

TEST_F(Production, ATreeIsClearedWhenItBearsNoMore) {
    const std::int64_t tree = Slot("apple_tree").Bid;
    EXPECT_EQ(Ask(Requests::BuildsRemoveFruitTree{{.Bid = tree, .T = "field"}}), Builds::MISMATCHED_BID);
    for (int harvest = 0; harvest < 3; ++harvest) {
        EXPECT_EQ(Ask(Requests::BuildsRemoveFruitTree{{.Bid = tree, .T = "apple_tree"}}), Builds::TREE_STILL_FRUITS);
        Pass(4 * 3600);
        EXPECT_EQ(Ask(Requests::SlotsCollect{Slot("apple_tree").Id}), 0);
    }
    EXPECT_EQ(Ask(Requests::BuildsRemoveFruitTree{{.Bid = tree, .T = "apple_tree"}}), 0);
    EXPECT_EQ(Has("saw"), 0);
    EXPECT_GE(Has("coins"), 1005);
    EXPECT_EQ(Slot("apple_tree").Id, 0);
}

TEST_F(Production, TheCatalystHurriesOneOfTwo) {
    EXPECT_EQ(FarmServer({.Consums = {{"ny_axel", 7}}}).Ask(Requests::SlotsRandAxel{}), REFUSED) << "this farm has no catalyst";
    EXPECT_EQ(Ask(Requests::SlotsSelectAxel{"sugar"}), Slots::NO_OPTIONS_TO_SELECT);
    EXPECT_EQ(Ask(Requests::SlotsRandAxel{}), 0);
    const auto offer = Player()->Service.AxelProducts;
    ASSERT_EQ(offer.size(), 2u);
    EXPECT_NE(offer[0], offer[1]);
    EXPECT_NE(mate.lastReply.find(ToJson(offer)), std::string::npos) << mate.lastReply;
    EXPECT_EQ(Has("ny_axel"), 4);
    EXPECT_EQ(Ask(Requests::SlotsRandAxel{}), Slots::DROPPED_PRODUCT_NOT_SELECTED);
    EXPECT_EQ(Ask(Requests::SlotsSelectAxel{"coins"}), Slots::NO_PRODUCT_IN_SELECTION_LIST);
    EXPECT_EQ(Has("ny_axel"), 4);

    EXPECT_EQ(Ask(Requests::SlotsSelectAxel{offer[1]}), 0);
    EXPECT_EQ(Player()->Axels, (Dictionary<std::int64_t>{{offer[1], mate.now + 8 * 3600}}));
    EXPECT_TRUE(Player()->Service.AxelProducts.empty());
    EXPECT_EQ(Ask(Requests::SlotsRandAxel{}), 0);
    for (const std::string& again : std::vector(Player()->Service.AxelProducts))
        EXPECT_NE(again, offer[1]) << "this product is already faster";
    EXPECT_EQ(Ask(Requests::SlotsSelectAxel{Player()->Service.AxelProducts[0]}), 0);
    EXPECT_EQ(Ask(Requests::SlotsRandAxel{}), NOT_ENOUGH);
}

}  // namespace
