#include "records/Sea.h"
#include "records/requests/Sea.h"
#include "rules/Constants.h"
#include "server/FarmServer.h"

using namespace Requests;

// What the game would not ask for, but somebody else might.
TEST(ExpeditionRequests, AreRefusedOutOfTurn) {
    FarmServer farm(R"({"level": 12, "regions": ["_0"], "consums": {"submarine_box_ticket": 2, "ruby": 5},
        "builds": [{"type": "submarine_pier", "x": 56, "y": 3}, {"type": "box_chest", "x": 58, "y": 12, "holds": [{"type": "bolt", "amount": 1}]}]})");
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
    EXPECT_NE(farm.Ask(ExpeditionAdmin{}), 0) << "not a developer";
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
