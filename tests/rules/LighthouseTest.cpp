/*
 * Follows a lighthouse order from the draw to the trip: which goods it wants, what filled boxes
 * and full trailers pay, when it leaves, and what skipping the wait costs. Three boxes make a
 * trailer, and the row of the tables with the matching order number describes each trailer. The
 * requests change player.Lighthouse, which the tests set up by hand and read again. A request with
 * a random part first draws its reply, which Do then applies.
 */
#include "rules/Lighthouse.h"

#include <gtest/gtest.h>

#include <set>

#include "base/Dice.h"
#include "records/Buildings.h"
#include "records/Player.h"
#include "records/requests/Sea.h"
#include "records/static/Static.h"
#include "rules/Action.h"

using namespace LighthouseUtils;

namespace {

struct Truck {
    // Both rows begin at level 8, the level that the constructor sets. Yarn has by far the largest
    // weight but also a building that makes it, while no building here makes egg, milk or wool.
    // The gift table can give nothing but one saw, so saws count the full trailers.
    std::shared_ptr<const Net::Static::Static> config = Net::Static::Load(R"({
        "constDatas": [{"key": "lighthouseAxelFactor", "value": 10}, {"key": "orderTime_lighthouse", "value": 500}],
        "productDatas": [{"id": "egg", "coinsPrice": 5, "xpPrice": 2}, {"id": "milk", "coinsPrice": 7, "xpPrice": 3},
            {"id": "wool", "coinsPrice": 9, "xpPrice": 4}, {"id": "yarn"}, {"id": "saw"}],
        "buildDatas": [{"id": "weaving_mill", "produce": ["yarn"]}],
        "giftDatas": [{"id": "lighthouse", "fromLevel": 1, "toLevel": 99, "gifts": [{"type": "saw", "min": 1, "max": 1, "prob": 1}]}],
        "lighthouseDatas": [
            {"order": 0, "level": 8, "skipTime": 3600, "coins": 100, "xp": 10, "products": [{"type": "egg", "min": 2, "max": 2, "prob": 1},
                {"type": "milk", "min": 2, "max": 2, "prob": 1}, {"type": "wool", "min": 2, "max": 2, "prob": 1},
                {"type": "yarn", "min": 1, "max": 1, "prob": 9}]},
            {"order": 1, "level": 8, "skipTime": 5400, "coins": 200, "xp": 20, "products": [{"type": "egg", "min": 1, "max": 3, "prob": 1},
                {"type": "milk", "min": 1, "max": 3, "prob": 1}, {"type": "wool", "min": 1, "max": 3, "prob": 1}]}]})");
    Net::AuthResponse::Player player;
    Effects effects;
    OwnFarm farm{player, *config, 100'000, effects};
    Dice dice{1};

    Truck() { player.Level = 8; }
};

TEST(Lighthouse, EveryOrderHasFullTrailersOfDifferentGoods) {
    Truck truck;
    std::set<std::int64_t> lengths;
    for (int i = 0; i < 40; ++i) {
        const Lighthouse order = DrawOrder(truck.farm, truck.dice);
        const std::int64_t count = CarriageCount(order);
        lengths.insert(count);
        // Box i belongs to trailer i / 3, so the boxes must come in whole groups of three.
        ASSERT_EQ(std::ssize(order.Boxes), 3 * count);
        for (std::int64_t carriage = 0; carriage < count; ++carriage) {
            std::set<std::string> types;
            for (const auto& box : BoxesOf(order, carriage)) types.insert(box.Type);
            EXPECT_EQ(types.size(), 3u);
        }
        EXPECT_EQ(order.SkipTime, count == 1 ? 3600 : 5400) << "the time is that of the last trailer";
        // The order lasts orderTime_lighthouse, 500 from now, and the end itself already counts as
        // up.
        EXPECT_FALSE(IsTimeUp(order, truck.farm.now + 499));
        EXPECT_TRUE(IsTimeUp(order, truck.farm.now + 500));
    }
    EXPECT_EQ(lengths, (std::set<std::int64_t>{1, 2})) << "the tables have no row for a third trailer";
    // One below the level of both rows: no row applies, and the order comes without boxes.
    truck.player.Level = 7;
    EXPECT_TRUE(DrawOrder(truck.farm, truck.dice).Boxes.empty());
}

TEST(Lighthouse, WantsWhatTheFarmCanMake) {
    // A product that some building makes is wanted only if the player has that building. With its
    // weight of 9 against 1 for each of the others, yarn would hardly stay away for 40 draws if it
    // were allowed.
    const auto wantsYarn = [](Truck& truck) {
        for (int i = 0; i < 40; ++i)
            for (const auto& box : DrawOrder(truck.farm, truck.dice).Boxes)
                if (box.Type == "yarn") return true;
        return false;
    };
    Truck truck;
    EXPECT_FALSE(wantsYarn(truck));
    truck.player.Builds.push_back(std::make_shared<Net::AuthResponse::Build>(Net::AuthResponse::Build{.Type = "weaving_mill"}));
    EXPECT_TRUE(wantsYarn(truck));
}

TEST(Lighthouse, PaysByFilledBoxesAndFullTrailers) {
    // Prices are per piece and each box holds 2. Egg and milk give 2*5 + 2*7 = 24 coins. Wool adds
    // 18 and fills the trailer, whose row adds 100: 142. A fourth box adds 10: 152. The last two
    // add 14 + 18, and the second row 200: 384. The xp add up in the same way.
    struct {
        const char* why;
        int filled;
        std::int64_t coins, xp, saws;
    } const cases[] = {
        {"an empty truck brings nothing", 0, 0, 0, 0}, {"goods alone", 2, 24, 10, 0}, {"a full trailer", 3, 142, 28, 1},
        {"a full trailer and one box", 4, 152, 32, 1}, {"all of it", 6, 384, 66, 2},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.why);
        Truck truck;
        for (const char* type : {"egg", "milk", "wool", "egg", "milk", "wool"})
            truck.player.Lighthouse->Boxes.push_back({.Type = type, .Amount = 2});
        for (int i = 0; i < one.filled; ++i) {
            ASSERT_FALSE(Requests::LighthouseFill{i}.May(truck.farm));
            const Outcome outcome = Requests::LighthouseFill{i}.Do(truck.farm);
            EXPECT_EQ(outcome.Steps.size(), i % 3 == 2 ? 1u : 0u) << "the third box ends a trailer";
        }
        const Requests::LighthouseStart start;
        // The reply has to be drawn from the order as it was filled; the rewards are read only
        // after Do has stored them.
        start.Do(truck.farm, start.Draw(truck.farm, truck.dice));
        std::int64_t coins = 0, xp = 0, saws = 0;
        // Whatever is neither coins nor xp lands in saws, so an unexpected gift would also show up
        // as a wrong count.
        for (const auto& [type, amount] : truck.player.Lighthouse->Rewards)
            (type == "coins" ? coins : type == "xp" ? xp : saws) += amount;
        EXPECT_EQ(coins, one.coins);
        EXPECT_EQ(xp, one.xp);
        EXPECT_EQ(saws, one.saws);
    }
}

TEST(Lighthouse, LeavesWithTheTrailersThatAreInUse) {
    // In this table the trailers are filled / 3 + 1, but not more than boxes / 3. For 9 boxes, 3
    // filled give 2 trailers with the last one empty, while 9 filled give 3 and not 4.
    struct {
        const char* why;
        std::size_t boxes;
        std::int64_t filled, carriages;
        bool isLastLoaded;
    } const cases[] = {
        {"nothing but an empty trailer", 9, 0, 1, false},
        {"one box is enough", 9, 1, 1, true},
        {"the next, empty trailer is already there", 9, 3, 2, false},
        {"four of nine boxes", 9, 4, 2, true},
        {"no trailer is left over", 9, 9, 3, true},
        {"the longest", 12, 12, 4, true},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.why);
        Lighthouse order;
        order.Boxes.resize(one.boxes);
        order.Filled = one.filled;
        EXPECT_EQ(TrainOf(order).Carriages, one.carriages);
        EXPECT_EQ(TrainOf(order).IsLastLoaded, one.isLastLoaded);
    }
}

TEST(Lighthouse, LeavesWhenItsTimeIsUpAlsoWithoutThePlayer) {
    struct {
        const char* why;
        std::int64_t left, gone;  // seconds until its time is up, and since it has left
    } const cases[] = {
        {"the player sends it", 100, 0}, {"its time is up", 0, 0}, {"the player comes back an hour later", -3600, 3600}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.why);
        Truck truck;
        truck.player.Lighthouse->Boxes.resize(3);
        // Written as start and duration, so that the time is up at now + left. The trip begins at
        // that moment if it has passed, otherwise now: with -3600 it has been under way for an
        // hour.
        truck.player.Lighthouse->Expire = {truck.farm.now + one.left - 500, 500};
        EXPECT_EQ(truck.farm.now - one.gone, Requests::LighthouseStart{}.Draw(truck.farm, truck.dice).Arrival.StartTime);
    }
}

TEST(Lighthouse, SkippingTheWaitEndsTheTripNow) {
    // The price grows more slowly than the time: 1800 is 30 times as long as 60 but costs 7.6
    // times as much. Even a single second costs a ruby.
    struct {
        std::int64_t left, rubies;
    } const cases[] = {{1800, 76}, {60, 10}, {1, 1}};
    for (const auto& one : cases) {
        Truck truck;  // has no boxes now
        // The trip began 900 ago and ends at now + left, so the price must come from what is left
        // and not from the whole duration.
        truck.player.Lighthouse->Arrival = {truck.farm.now - 900, 900 + one.left};
        const Requests::LighthouseAxelerate hurry{.Delta = 5};
        EXPECT_EQ(hurry.Price(truck.farm)[0].Amount, one.rubies);
        hurry.Do(truck.farm);
        // The clock hasn't moved since the request, so the trip itself must have been shortened.
        EXPECT_EQ(PhaseOf(*truck.player.Lighthouse, truck.farm.now), Phase::Back)
            << "the time that the game sends doesn't matter";
    }
}

}  // namespace
