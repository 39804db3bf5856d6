#include "records/Sea.h"
#include "records/requests/Sea.h"
#include "server/FarmServer.h"

using namespace Requests;
namespace Codes = ErrorConsts::Lighthouse;

// Requests that the game itself never sends.
TEST(LighthouseRequests, AreRefusedOutOfTurn) {
    FarmServer farm({.Level = 12, .Consums = {{"lighthouse_box_ticket", 4}, {"ruby", 90}}, .Builds = {{58, 12, "lighthouse"}}});
    const auto drive = [&](std::int64_t seconds) {
        farm.server.SkipTime(seconds);
        farm.mate.now = farm.server.Now();
    };
    const auto truck = [&] { return *farm.Player()->Lighthouse; };
    const auto fill = [&](std::int64_t order, bool ticket = true) {
        return farm.Ask(LighthouseFill{.Order = order, .UseTicket = ticket});
    };

    ASSERT_GE(truck().Boxes.size(), 3u) << "the first login has drawn an order";
    EXPECT_EQ(fill(3), Codes::OTHER_CARRIAGE);
    EXPECT_EQ(fill(-1), Codes::OTHER_CARRIAGE);
    EXPECT_EQ(fill(1, false), ErrorConsts::NOT_ENOUGH);
    EXPECT_EQ(fill(1), 0);
    EXPECT_EQ(fill(1), Codes::BOX_FILLED);
    EXPECT_EQ(farm.Has("lighthouse_box_ticket"), 3);
    EXPECT_EQ(farm.Ask(LighthouseAxelerate{}), Codes::NOT_IN_THE_WAY);
    EXPECT_EQ(farm.Ask(LighthouseComplete{}), Codes::NOT_IN_THE_WAY);

    EXPECT_EQ(farm.Ask(LighthouseStart{}), 0);
    EXPECT_EQ(fill(0), Codes::IN_THE_WAY);
    EXPECT_EQ(farm.Ask(LighthouseStart{}), Codes::IN_THE_WAY);
    EXPECT_EQ(farm.Ask(LighthouseComplete{}), Codes::IN_THE_WAY);
    const auto coins = truck().Rewards.front();
    EXPECT_EQ(coins.Type, "coins");
    drive(truck().SkipTime);
    EXPECT_EQ(fill(0), Codes::NOT_IN_THE_WAY)
        << "the truck is back but not unloaded, so these are still the boxes of its last order";
    EXPECT_EQ(farm.Ask(LighthouseComplete{}), 0);
    EXPECT_EQ(farm.Has("coins"), coins.Amount);

    EXPECT_EQ(fill(0), 0) << "the next order";
    EXPECT_TRUE(truck().Boxes[0].Filled);
    drive(truck().Expire.Duration + 60);
    EXPECT_EQ(fill(1), Codes::IN_THE_WAY) << "its time was up, so it has left";
}
