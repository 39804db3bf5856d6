/*
 * Checks that production, fruit and nectar follow the group that the tables give a building,
 * whatever its id is. The fixture parses a small configuration and lets the rules act on a player
 * through farm; the tests read the slots back from that player. Time passes only when a test moves
 * farm.now. The May functions return an objection, so EXPECT_FALSE on them means that the action
 * is allowed.
 */
#include <gtest/gtest.h>

#include "base/Dice.h"
#include "records/Buildings.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Growth.h"
#include "rules/Replacement.h"
#include "rules/Slots.h"

namespace {

// Kinds of buildings that exist only in this configuration.
struct NewKinds : testing::Test {
    std::shared_ptr<const Net::Static::Static> config = Net::Static::Load(R"({
        "buildDatas": [{"id": "pottery", "group": "produce", "startSlots": 2, "produce": ["vase"]},
                       {"id": "goose_house", "group": "yard", "startSlots": 2, "produce": ["vase"]},
                       {"id": "plum_tree", "group": "fruit_tree", "startSlots": 1, "produce": ["plum"]},
                       {"id": "log_hive", "group": "hive", "startSlots": 1, "produce": ["honey"]},
                       {"id": "clover", "group": "flower", "startSlots": 1, "produce": ["nectar"]}],
        "productDatas": [{"id": "vase", "duration": 60}, {"id": "plum", "duration": 60, "collectLimit": 3},
                         {"id": "nectar", "collectLimit": 8}, {"id": "honey", "prices": [{"type": "nectar", "amount": 5}]}],
        "constDatas": [{"key": "nectarInterval", "value": 100}, {"key": "treeFertCount", "value": 2}]})");
    Net::AuthResponse::Player player;
    Effects effects;
    // Members are initialised in the order of their declaration, and farm is built from player,
    // *config and effects, so it has to stay below them.
    OwnFarm farm{player, *config, 100000, effects};

    // Starts both slots and returns by how much the second begins later.
    std::int64_t Delay(const char* kind) {
        const auto build = Replacement::Create(farm, kind, 0, 0);
        const auto slots = SlotUtils::SlotsOf(player, build->Id);
        const auto& vase = *config->FindProduct("vase");
        for (const auto& slot : slots) {
            EXPECT_FALSE(SlotUtils::MayProduce(farm, *slot, *build, vase)) << kind;
            SlotUtils::Produce(farm, *slot, *build, vase);
        }
        // A vase takes 60, so slots that work in turn differ by 60 and slots that work side by
        // side by 0. at() throws if a building got fewer than two slots.
        return slots.at(1)->StartTime - slots.at(0)->StartTime;
    }
};

}  // namespace

TEST_F(NewKinds, WorkLikeTheirGroup) {
    EXPECT_EQ(Delay("pottery"), 60) << "one vase after the other";
    EXPECT_EQ(Delay("goose_house"), 0) << "geese don't wait for each other";

    const auto tree = Replacement::Create(farm, "plum_tree", 0, 0);
    const auto plums = SlotUtils::SlotsOf(player, tree->Id).at(0);
    EXPECT_EQ(plums->Pid, "plum") << "it bears by itself";
    EXPECT_FALSE(SlotUtils::MayFertilize(farm, *plums, *tree));
    EXPECT_EQ(SlotUtils::GetFertilizedBonus(farm, *plums, *tree), 0);
    // Set by hand, so only the bonus is tested: 0 before, then the 2 of treeFertCount.
    plums->Fertilized = true;
    EXPECT_EQ(SlotUtils::GetFertilizedBonus(farm, *plums, *tree), 2);
    farm.now += 60;
    EXPECT_FALSE(SlotUtils::MayCollect(farm, *plums, *tree));
}

TEST_F(NewKinds, BeesFlyFromAnyKindOfFlowerToAnyKindOfHive) {
    const auto hive = Replacement::Create(farm, "log_hive", 0, 0);
    Replacement::Create(farm, "clover", 1, 0);
    // Ten times nectarInterval, enough for the clover to give the 5 nectar that a honey costs.
    farm.now += 1000;
    Dice dice{1};
    GrowthUtils::CarryNectar(farm, GrowthUtils::DrawNectar(farm, dice));
    EXPECT_TRUE(SlotUtils::DoesHoneyBushBear(farm));
    EXPECT_FALSE(SlotUtils::MayCollect(farm, *SlotUtils::SlotsOf(player, hive->Id).at(0), *hive)) << "the honey is ready";
}
