#include "rules/Cave.h"

#include <gtest/gtest.h>

#include "records/Buildings.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/requests/Shop.h"
#include "records/static/Static.h"
#include "rules/Action.h"
#include "rules/Constants.h"

using namespace CaveUtils;

namespace {

constexpr std::int64_t kDay = 86400, kMonday = 20000 * kDay;

struct Cave {
    std::shared_ptr<const Net::Static::Static> config = Net::Static::Load(
        R"({"constDatas": [{"key": "caveCoinsReward", "value": 2}, {"key": "caveValuteReward", "value": 6}, {"key": "capLevel", "value": 4}],
            "levelDatas": [{"level": 4, "caveCoinsPrice": 440}, {"level": 5, "caveCoinsPrice": 500}]})");
    Net::AuthResponse::Player player;
    Effects effects;
    OwnFarm farm{player, *config, kMonday, effects};

    Cave() {
        player.Level = 5;
        player.Builds.push_back(std::make_shared<Net::AuthResponse::Build>());
        player.Builds[0]->Type = "cave";
    }
    // Collects the reward and returns its rubies; 0 when it is refused.
    std::int64_t Collect() {
        const Requests::PaymentsGetCaveReward request;
        if (request.May(farm)) return 0;
        const Outcome outcome = request.Do(farm);
        return outcome.Gained.empty() ? 0 : outcome.Gained[0].Amount;
    }
};

}  // namespace

TEST(Cave, PaysEachRentOnceADayForThirtyDays) {
    struct Case {
        const char* why;
        std::int64_t soft, softPaid, hard, hardPaid;  // timers, in seconds from Monday; kNever: not set
        std::int64_t now, rubies;
    };
    constexpr std::int64_t kNever = -kMonday;
    constexpr Case kCases[] = {
        {"nothing is rented", kNever, kNever, kNever, kNever, 0, 0},
        {"the first day counts", 0, kNever, kNever, kNever, kDay - 1, 2},
        {"both rents pay", 0, -kDay, 0, -kDay, 60, 8},
        {"one of them has paid today", 0, 0, 0, -kDay, 60, 6},
        {"both have paid today", 0, 0, 0, 0, kDay - 1, 0},
        {"paid at some time of this day", 0, 500, kNever, kNever, 60, 0},
        {"the last second", 0, 28 * kDay, kNever, kNever, 30 * kDay - 1, 2},
        {"the rent is over", 0, 28 * kDay, kNever, kNever, 30 * kDay, 0},
        {"one of the rents is over", 0, 28 * kDay, kDay, 28 * kDay, 30 * kDay, 6},
    };
    for (const Case& one : kCases) {
        Cave cave;
        ProjectUtils::SetPlayerCustomLong(cave.farm, kSoft.Started, kMonday + one.soft);
        ProjectUtils::SetPlayerCustomLong(cave.farm, kSoft.Rewarded, kMonday + one.softPaid);
        ProjectUtils::SetPlayerCustomLong(cave.farm, kHard.Started, kMonday + one.hard);
        ProjectUtils::SetPlayerCustomLong(cave.farm, kHard.Rewarded, kMonday + one.hardPaid);
        cave.farm.now = kMonday + one.now;
        EXPECT_EQ(cave.Collect(), one.rubies) << one.why;
        EXPECT_EQ(cave.Collect(), 0) << one.why << ", a second time";
    }
}

TEST(Cave, IsRentedForCoinsFromTheBeginningOfTheDay) {
    Cave cave;
    cave.farm.now = kMonday + kDay - 60;
    const Requests::PaymentsBuyCaveSoft rent;
    ASSERT_FALSE(rent.May(cave.farm));
    EXPECT_EQ(rent.Price(cave.farm)[0].Amount, 440) << "the price rises up to the highest level";
    rent.Do(cave.farm);
    EXPECT_EQ(TimerOf(cave.farm, kSoft).StartTime, kMonday);
    EXPECT_TRUE(rent.May(cave.farm)) << "it is already rented";
    EXPECT_EQ(cave.Collect(), 2);

    cave.farm.now = kMonday + 30 * kDay;
    EXPECT_FALSE(rent.May(cave.farm)) << "after thirty days it can be rented again";
    cave.player.Builds.clear();
    EXPECT_TRUE(rent.May(cave.farm)) << "there is no cave";
}
