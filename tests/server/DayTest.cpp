#include "base/Dice.h"
#include "records/Progress.h"
#include "records/requests/Player.h"
#include "records/requests/Progress.h"
#include "records/requests/Shop.h"
#include "rules/Days.h"
#include "server/FarmServer.h"

// Around midnight the game sends wrong times, too early and too late, and asks for everything again and again.
TEST(Day, GivesEachRewardOnceWhateverTimeTheGameSends) {
    const FarmContent content({.Level = 20, .Consums = {{"coins", 100000}}, .Builds = {{0, 0, "golden_tree"}, {5, 0, "cave"}}},
                              true);
    GameServer server({.Content = content.Path, .Speed = 0, .Date = "2100-01-10T23:58"});
    Playmate ann(server, "1234567890");
    ann.LogIn("gen_0123456789abcdef0123456789abcdef", server.Key());
    ann.now = server.Now();
    ASSERT_EQ(ann.Send(Requests::PaymentsBuyCaveSoft{}).error.Code, -1);
    constexpr int kDays = 6;
    Dice dice(7);
    int trees = 0, caves = 0, presents = 0, starts = 0;
    const auto ask = [&](const auto& request) {
        ann.now = server.Now() + dice.Between(-700, 30);
        return ann.Send(request).error.Code == -1;
    };
    for (int day = 0; day < kDays; ++day) {
        for (int second = 0; second < 240; second += 3, server.SkipTime(3)) {
            trees += ask(Requests::PlayerGetGoldenTreeReward{});
            caves += ask(Requests::PaymentsGetCaveReward{});
            presents += ask(Requests::DailyBonusGetReward{server.PlayerOf()->DailyBonus->ActiveDay});
            starts += ask(Requests::PlayerUpdateCountersAndTimers{});
        }
        server.SkipTime(kDay - 240);
    }
    EXPECT_EQ(starts, kDays);
    EXPECT_EQ(presents, kDays + 1);
    EXPECT_EQ(trees, kDays + 1);
    EXPECT_EQ(caves, kDays + 1);
}
