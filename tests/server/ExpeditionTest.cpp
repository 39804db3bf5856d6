#include "records/Sea.h"
#include "records/requests/Sea.h"
#include "server/FarmServer.h"

using namespace Requests;

// Requests that the game itself never sends.
TEST(ExpeditionRequests, AreRefusedOutOfTurn) {
    FarmServer farm({.Level = 12,
                     .Consums = {{"submarine_box_ticket", 2}, {"ruby", 3}},
                     .Builds = {{56, 3, "submarine_pier"}, {.X = 58, .Y = 12, .Type = "box_chest", .Holds = {{"bolt", 1}}}}});
    const auto sail = [&](std::int64_t seconds) {
        farm.server.SkipTime(seconds);
        farm.mate.now = farm.server.Now();
    };
    const auto left = [&] { return farm.Player()->Expedition->Timer->Duration; };
    constexpr auto kNo = ErrorConsts::REFUSED;

    EXPECT_EQ(farm.Ask(ExpeditionStart{}), kNo) << "nothing is loaded";
    EXPECT_EQ(farm.Ask(ExpeditionFill{.Order = 9, .UseTicket = true}), kNo);
    EXPECT_EQ(farm.Ask(ExpeditionFill{.Order = 0}), ErrorConsts::NOT_ENOUGH);
    EXPECT_EQ(farm.Ask(ExpeditionFill{.Order = 0, .UseTicket = true}), 0);
    EXPECT_EQ(farm.Ask(ExpeditionFill{.Order = 0, .UseTicket = true}), kNo) << "it is full";
    EXPECT_EQ(farm.Has("submarine_box_ticket"), 1);
    EXPECT_EQ(farm.Ask(ExpeditionStart{}), 0);
    EXPECT_EQ(farm.Ask(ExpeditionFill{.Order = 1, .UseTicket = true}), kNo) << "it has left";
    EXPECT_EQ(farm.Ask(ExpeditionComeback{}), kNo);
    EXPECT_NE(farm.Ask(ExpeditionAdmin{}), 0) << "only developers may do this";
    const std::int64_t out = left();
    EXPECT_GT(out, 0);

    sail(out);
    EXPECT_EQ(farm.Ask(ExpeditionComeback{}), 0);
    EXPECT_EQ(farm.Ask(ExpeditionComplete{}), kNo);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(farm.Ask(ExpeditionAxelerate{.Adv = true}), 0);
    EXPECT_EQ(farm.Ask(ExpeditionAxelerate{.Adv = true}), ErrorConsts::Adv::DAILY_ADV_ACCELERATIONS_EXCEEDED);
    EXPECT_EQ(farm.Ask(ExpeditionAxelerate{}), 0);
    EXPECT_EQ(farm.Ask(ExpeditionAxelerate{}), ErrorConsts::NOT_ENOUGH);

    sail(out / 2);
    EXPECT_EQ(farm.Ask(ExpeditionComplete{}), kNo) << "a crate still stands in the way";
}
