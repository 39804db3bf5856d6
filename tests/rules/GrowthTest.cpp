/*
 * Checks what the time away brings: new tufts of grass, and nectar that is carried from bushes to
 * hives. Both are worked out from the time since a stored moment and then cut to the room that is
 * left. DrawNectar proposes the loads, MayCarryNectar judges them and CarryNectar applies them,
 * which also uses up the time.
 */
#include "rules/Growth.h"

#include <gtest/gtest.h>

#include "base/Dice.h"
#include "records/Buildings.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "records/static/Static.h"
#include "rules/Constants.h"

namespace {

struct BeeFarm {
    // A bush gives 8 nectar, and a hive holds the 5 that honey costs. So bush 1 has 2 left and
    // bush 2 none, while hive 3 has room for 3 and hive 4 for none.
    BeeFarm() {
        AddSlot(1, "nectar", 6);
        AddSlot(2, "nectar", 8);
        AddSlot(3, "honey", 2);
        AddSlot(4, "honey", 5);
    }
    void AddSlot(std::int64_t id, const char* product, std::int64_t count) {
        auto slot = std::make_shared<Net::AuthResponse::PlayerSlot>();
        slot->Id = id, slot->Pid = product, slot->Count = count;
        player.Slots.push_back(slot);
    }
    std::int64_t Count(std::size_t slot) const { return player.Slots[slot]->Count; }

    std::shared_ptr<const Net::Static::Static> config = Net::Static::Load(R"({
        "productDatas": [{"id": "nectar", "collectLimit": 8}, {"id": "honey", "prices": [{"type": "nectar", "amount": 5}]}],
        "constDatas": [{"key": "nectarInterval", "value": 100}, {"key": "autoGrassDuration", "value": 600}, {"key": "autoGrassLimit", "value": 10}]})");
    Net::AuthResponse::Player player;
    Dice dice{1};
    Effects effects;
    OwnFarm farm{player, *config, 100000, effects};
};

}  // namespace

TEST(Growth, TheTimeAwayCountsUpToTheLimit) {
    struct Case {
        const char* why;
        std::int64_t secondsAgo, standing, tufts;
    };
    // A tuft takes 600 seconds. 7200 / 600 = 12, but with 3 standing and a limit of 10 only 7 fit.
    // With 12 standing the result is 0 and not -2.
    constexpr Case kCases[] = {
        {"two hours and room for seven", 7200, 3, 7},
        {"half an hour", 1800, 3, 3},
        {"not yet", 599, 0, 0},
        {"the limit is reached", 7200, 10, 0},
        {"there are more than allowed", 7200, 12, 0},
    };
    BeeFarm test;
    for (const Case& one : kCases) {
        // Each case sets the timer anew, so all of them can share one farm.
        ProjectUtils::SetPlayerCustomLong(test.farm, Custom::AutoGrassTimer, test.farm.now - one.secondsAgo);
        EXPECT_EQ(GrowthUtils::GetNewTufts(test.farm, GrowthUtils::kAutoGrass, one.standing), one.tufts) << one.why;
    }
}

TEST(Growth, NectarGoesWhereThereIsRoom) {
    BeeFarm bees;
    EXPECT_EQ(GrowthUtils::GetNectarPeriods(bees.farm), 0) << "nothing before the first hive";
    GrowthUtils::StartNectar(bees.farm);
    // This makes 10 periods of 100 seconds, so the 2 nectar left in the bush are the limit and not
    // the time.
    bees.farm.now += 1000;
    const GrowthUtils::Nectar carried = GrowthUtils::DrawNectar(bees.farm, bees.dice);
    EXPECT_EQ(carried, (GrowthUtils::Nectar{{"1_3", 2}})) << "one bush is dry, one hive is full";

    using namespace ErrorConsts::Slots;
    // A key joins the bush and the hive with an underscore. Hive 3 could take 3, but bush 1 has
    // only 2 left. A pair in the wrong order and a negative count give the same error.
    const std::pair<GrowthUtils::Nectar, int> refused[] = {
        {{{"1_3", 3}}, NECTAR_IN_REQUEST_EXCEEDED},
        {{{"1_4", 1}}, NECTAR_IN_HIVE_EXCEEDED},
        {{{"3_1", 1}}, INCORRECT_SLOT_PRODUCT},
        {{{"1_3", -1}}, INCORRECT_SLOT_PRODUCT},
        {{{"1_9", 1}}, SLOT_NOT_EXISTS},
        {{{"1", 1}}, SLOT_NOT_EXISTS},
    };
    for (const auto& [nectar, code] : refused)
        EXPECT_EQ(GrowthUtils::MayCarryNectar(bees.farm, nectar).Code, code) << nectar.begin()->first;
    ASSERT_FALSE(GrowthUtils::MayCarryNectar(bees.farm, carried));
    GrowthUtils::CarryNectar(bees.farm, carried);
    EXPECT_EQ(GrowthUtils::GetNectarPeriods(bees.farm), 0) << "this time has been used";
    EXPECT_EQ(GrowthUtils::DrawNectar(bees.farm, bees.dice), GrowthUtils::Nectar());
}
