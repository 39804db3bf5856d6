#include "PlayedTest.h"

TEST_F(PlayedTest, TheFarmIsKeptForTheNextStart) {
    EnterFarm();
    const std::string farm = Player().Id;
    EXPECT_TRUE(CanTouch("field"));
    Wait(5);
    Reopen();
    Until("farm");
    EXPECT_EQ(Player().Id, farm);
}
