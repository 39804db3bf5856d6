#include "FarmTest.h"
#include "engine/Files.h"
#include "engine/draw/Screen.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Templates.h"
#include "game/core/FlyingGoods.h"
#include "game/core/Inventory.h"
#include "game/farm/FlyingItem.h"
#include "game/farm/RewardFlights.h"
#include "game/map/GameUI.h"
#include "game/ui/Interface.h"

namespace {

struct RewardTest : FarmTest {
    RewardTest() {
        Templates::Open(Files::Content("templates"));
        StartInterface();
        Open();
    }
    ~RewardTest() override { Templates::Clear(); }
};

}  // namespace

TEST(SliceValue, ThePiecesSumToTheValue) {
    struct Case {
        std::int64_t value, parts;
        std::vector<std::int64_t> pieces;
    };
    const Case kCases[] = {
        {10, 5, {2, 2, 2, 2, 2}},
        {7, 5, {1, 1, 1, 1, 3}},
        {25, 10, {2, 2, 2, 2, 2, 2, 2, 2, 2, 7}},
        {8, 5, {2, 2, 2, 2, 0}},
        {1, 1, {1}},
        {0, 0, {}},
    };
    for (const Case& one : kCases)
        EXPECT_EQ(RewardFlights::SliceValue(one.value, one.parts), one.pieces) << one.value << " in " << one.parts;
}

TEST_F(RewardTest, CoinsAndStarsLeaveTogetherAndGoodsOneAfterTheOther) {
    EXPECT_FLOAT_EQ(AnimateReward({{"xp", 50}, {"coins", 20}, {"egg", 3}, {"bench", 1}}, {0, 0}), 1);
    EXPECT_FLOAT_EQ(AnimateReward({{"wheat", 3}, {"corn", 9}, {"egg", 20}}, {0, 0}), 1.2f);
    EXPECT_EQ(ProjectUtils::GetTotalConsumAmount("egg"), 23);
    EXPECT_EQ(ProjectUtils::GetMainConsumAmount("egg"), 0);
    play.Wait(7);
    EXPECT_EQ(player.Consums,
              (Dictionary<std::int64_t>{{"bench", 1}, {"coins", 20}, {"corn", 9}, {"egg", 23}, {"wheat", 3}, {"xp", 50}}));
}

TEST_F(RewardTest, GoodsThatTheConfigurationNoLongerHasAreStored) {
    AnimateReward({{"withdrawn", 3}}, {0, 0});
    EXPECT_EQ(player.Consums, (Dictionary<std::int64_t>{{"withdrawn", 3}}));
}

TEST_F(RewardTest, WhatIsEarnedFarAwayIsSeenAtOnce) {
    AnimateReward({{"coins", 20}}, {500, -500});
    play.Wait(0.5f);
    const Rect screen{0, 0, float(Screen::Width()), float(Screen::Height())};
    EXPECT_TRUE(std::ranges::any_of(GameUI::Here()->TopPanel->Children(), [&](const Object* item) {
        return item->Active() && item->Get<DroppedItem>() && screen.Contains(item->Rect->OnScreen().Center());
    }));
}

TEST_F(RewardTest, ABonusWorksBeforeItsIconHasLanded) {
    AnimateProductReward("buff_quick_hands", 1, {0, 0});
    ASSERT_EQ(player.Buffs.size(), 1u);
    play.Wait(7);
    EXPECT_EQ(player.Buffs.size(), 1u);
    EXPECT_FALSE(player.Consums.contains("buff_quick_hands"));
}
