#include "rules/Trades.h"

#include <gtest/gtest.h>

#include "base/Dice.h"
#include "records/Player.h"
#include "records/Social.h"
#include "records/requests/Social.h"
#include "records/static/Static.h"
#include "rules/Action.h"
#include "rules/BotStore.h"

using namespace TradeUtils;

namespace {

constexpr std::int64_t kNow = 1'800'000'000;

struct Stall {
    std::shared_ptr<const Net::Static::Static> config = Net::Static::Load(
        R"({"constDatas": [{"key": "maxMarketAmount", "value": 10}, {"key": "maxMarketPrice", "value": 1000},
                {"key": "minMarketPriceFactor", "value": 0.5}, {"key": "maxMarketPriceFactor", "value": 2},
                {"key": "notForSaleInterval", "value": 60}, {"key": "notForSaleFriendInterval", "value": 600},
                {"key": "notForSaleIntervalSpecial", "value": 300}, {"key": "notForSaleFriendIntervalSpecial", "value": 900},
                {"key": "durationSaleFactor", "value": 10}, {"key": "durationSaleFriendFactor", "value": 36},
                {"key": "coinsToBattery", "value": 100}],
            "productDatas": [{"id": "egg", "storage": "barn", "coinsPrice": 10}, {"id": "cake", "storage": "barn", "coinsPrice": 500},
                {"id": "nail", "storage": "barn", "coinsPrice": 40, "botPrioritySell": true}, {"id": "ruby", "storage": "ruby"}],
            "giftDatas": [{"id": "bot_store", "toLevel": 99, "gifts": [{"type": "egg", "min": 1, "max": 9, "prob": 1}]}],
            "buildDatas": [{"id": "market", "startSlots": 2, "slotPrices": [{"type": "ruby", "amount": 4}]}]})");
    Net::AuthResponse::Player player;
    Effects effects;
    OwnFarm farm{player, *config, kNow, effects};

    Stall() {
        for (int i = 1; i <= 2; ++i) player.Market.push_back(std::make_shared<Slot>(Slot{.Id = i}));
    }
    const auto& Product(std::string_view id) const { return *config->FindProduct(id); }
};

}  // namespace

TEST(Trades, KeepAmountAndPriceInBounds) {
    struct Case {
        const char* why;
        std::string_view product;
        std::int64_t units, mostUnits, lowest, highest;
    };
    constexpr Case kCases[] = {
        {"half to double of the worth", "egg", 1, 10, 5, 20},
        {"the same for three", "egg", 3, 10, 15, 60},
        {"no price above the limit", "cake", 1, 4, 250, 1000},
        {"the lowest price has the same limit", "cake", 4, 4, 1000, 1000},
        {"worthless goods still cost a coin", "ruby", 5, 10, 1, 1},
    };
    const Stall stall;
    for (const Case& one : kCases) {
        SCOPED_TRACE(one.why);
        const PriceRange prices = GetPrices(stall.farm, stall.Product(one.product), one.units);
        EXPECT_EQ(GetMostUnits(stall.farm, stall.Product(one.product)), one.mostUnits);
        EXPECT_EQ(prices.Lowest, one.lowest);
        EXPECT_EQ(prices.Highest, one.highest);
    }
}

TEST(Trades, TheBotsGoodsCannotBeResoldForAProfit) {
    const Stall stall;
    Dice dice(1);
    for (int i = 0; i < 200; ++i)
        for (const auto& offer : BotStoreUtils::DrawOffers(stall.farm, dice))
            if (offer->Price.Type == "coins")
                EXPECT_GT(offer->Price.Amount, GetPrices(stall.farm, stall.Product("egg"), offer->Consum.Amount).Highest);
}

TEST(Trades, LastLongerWithAHigherPrice) {
    struct Case {
        const char* why;
        const char* product;
        std::int64_t price;
        bool forFriends;
        std::int64_t seconds;
    };
    constexpr Case kCases[] = {
        {"by radio", "egg", 20, false, 200},        {"for friends", "egg", 100, true, 3600},
        {"never shorter", "egg", 5, true, 600},     {"the bot buys nails sooner", "nail", 100, true, 900},
        {"also by radio", "nail", 100, false, 300},
    };
    const Stall stall;
    for (const Case& one : kCases)
        EXPECT_EQ(GetSaleDuration(stall.farm, stall.Product(one.product), one.price, one.forFriends), one.seconds) << one.why;
}

TEST(Trades, TakeTheirDurationFromTheReplyOrTheRules) {
    for (const auto& [answer, seconds] :
         {std::pair("1234", 1234), {"\"77\"", 77}, {"", 200}, {"soon", 200}, {"1e300", 200}, {"-5", 200}}) {
        Stall stall;
        Requests::TradesSell{1, "egg", 2, false, 20}.Do(stall.farm, {answer});
        EXPECT_EQ(stall.player.Market[0]->Duration, seconds) << answer;
        EXPECT_EQ(stall.player.Market[0]->StartTime, kNow);
    }
}

TEST(Trades, BringBatteriesByRadioOnly) {
    struct Case {
        const char* why;
        std::int64_t price, left;
        bool forFriends;
        std::int64_t batteries, leftAfter;
    };
    constexpr Case kCases[] = {
        {"two, and one sale less for today", 250, 1, false, 2, 0},
        {"too cheap", 99, 5, false, 0, 5},
        {"enough for today", 250, 0, false, 0, 0},
        {"friends bring none", 250, 5, true, 0, 5},
    };
    for (const Case& one : kCases) {
        SCOPED_TRACE(one.why);
        Stall stall;
        auto& row = one.forFriends ? stall.player.FriendsMarket : stall.player.Market;
        row = {std::make_shared<Slot>(Slot{.Id = 1, .Consum = {{"egg", 5}}, .Price = {{"coins", one.price}}, .Name = "Ann"})};
        stall.player.Custom["batteries"] = RawJson::Of(one.left);
        const Requests::TradesGetReward request{1, one.forFriends};
        ASSERT_FALSE(request.May(stall.farm));
        EXPECT_EQ(GetBatteries(stall.farm, *row[0], one.forFriends), one.batteries) << "the number that the stall shows";
        const Outcome outcome = request.Do(stall.farm);
        EXPECT_EQ(outcome.Gained.size() > 1 ? outcome.Gained[1].Amount : 0, one.batteries);
        EXPECT_EQ(stall.player.Custom["batteries"].AsNumber(), double(one.leftAfter));
        EXPECT_TRUE(request.May(stall.farm)) << "the slot is empty now";
    }
}

TEST(Trades, SellSlotsUntilTheRowIsFull) {
    Stall stall;
    EXPECT_EQ(GetSlotPrice(stall.farm, false)->Amount, 4);
    Requests::TradesBuySlot{false}.Do(stall.farm);
    EXPECT_EQ(stall.player.Market.size(), 3);
    EXPECT_FALSE(GetSlotPrice(stall.farm, false));
    EXPECT_TRUE(Requests::TradesBuySlot{false}.May(stall.farm));
}
