/*
 * Checks how customers' orders are drawn, replaced, paid and ended. DrawOrders picks goods from
 * the row for the customer and the player's level and returns the new orders without storing them;
 * AddOrders or a request puts them into the player. The tests therefore either look at a draw
 * alone or copy it into player.Orders first. Many repeat a random draw and check what must hold
 * each time.
 */
#include "rules/Orders.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

#include "base/Dice.h"
#include "records/Player.h"
#include "records/requests/Progress.h"
#include "records/static/Static.h"
#include "rules/Action.h"
#include "rules/Constants.h"

namespace {

struct Customers : testing::Test {
    // Wheat and egg have buildings that the player owns, and wool has one that he lacks. Cheese
    // needs level 9 but has the largest weight, so it would soon show up if the level were
    // ignored. The rows of nicolas, lucas and irma each isolate one rule: a tiny price limit, a
    // single product, and missing or negative numbers.
    std::shared_ptr<const Net::Static::Static> config = Net::Static::Load(R"({
        "productDatas": [{"id":"golden_key"}, {"id":"wheat","needLevel":1,"coinsPrice":3,"xpPrice":1},
            {"id":"egg","needLevel":1,"coinsPrice":8,"xpPrice":2},
            {"id":"wool","needLevel":1,"coinsPrice":20,"xpPrice":4}, {"id":"cheese","needLevel":9,"coinsPrice":90,"xpPrice":9}],
        "buildDatas": [{"id":"pier","group":"orders","customers":["gustav","nicolas"]}, {"id":"lucas","group":"paddler","customers":["lucas"]},
            {"id":"tunnel_road","group":"tunnel","customers":["nicolas"]}, {"id":"irma","group":"paddler","customers":["irma"]},
            {"id":"field","group":"produce","produce":["wheat"]}, {"id":"hen_house","group":"yard","produce":["egg"]},
            {"id":"sheep_house","group":"yard","produce":["wool"]}],
        "orderDatas": [
            {"id":"gustav_1","customer":"gustav","level":1,"priceLimit":500,"minOrderSize":1,"maxOrderSize":4,"xp":2,"coins":5,
             "minXpFactor":1,"maxXpFactor":1,"minCoinsFactor":2,"maxCoinsFactor":2,"products":[{"type":"wheat","min":2,"max":6,"prob":1},
              {"type":"egg","min":1,"max":3,"prob":1}, {"type":"wool","min":1,"max":1,"prob":1}, {"type":"cheese","min":1,"max":1,"prob":9}]},
            {"id":"nicolas_1","customer":"nicolas","level":1,"priceLimit":1,"minOrderSize":3,"maxOrderSize":3,
             "products":[{"type":"wheat","min":2,"max":6,"prob":1}, {"type":"egg","min":1,"max":3,"prob":1}]},
            {"id":"nicolas_5","customer":"nicolas","level":5,"minOrderSize":1,"maxOrderSize":1,"products":[{"type":"wheat","min":9,"max":9,"prob":1}]},
            {"id":"lucas_1","customer":"lucas","level":1,"minOrderSize":1,"maxOrderSize":1,"products":[{"type":"wool","min":1,"max":1,"prob":1}]},
            {"id":"irma_1","customer":"irma","level":1,"priceLimit":-1,"minCoinsFactor":-1,"products":[{"type":"wool","min":1,"max":1,"prob":1}]}],
        "giftDatas": [{"id":"gustav_order","fromLevel":1,"toLevel":99,"gifts":[{"type":"golden_key","min":1,"max":1}]},
            {"id":"order","fromLevel":1,"toLevel":99,"gifts":[{"type":"golden_key","min":1,"max":1,"prob":1}]}],
        "levelDatas": [{"level":4,"ordersCount":2}, {"level":5,"ordersCount":4}],
        "probDatas": [{"fromLevel":5,"toLevel":6,"probs":[{"type":"wheat","prFactor":1}]}],
        "constDatas": [{"key":"nonProducedFactorMinLevel","value":6}, {"key":"nonProducedFactor","value":0.2},
            {"key":"giftEveryOrder","value":3}, {"key":"orderExtraProb","value":0.3}, {"key":"advPierOrderFactor","value":0.5}, {"key":"advCount","value":9}, {"key":"advPierOrderCount","value":9}, {"key":"doubleOrderFactor","value":0.5}, {"key":"orderTime_tunnel_road","value":600}, {"key":"doubleProductFactor","value":0.5}]})");
    Net::AuthResponse::Player player;
    Dice dice{1};
    Effects effects;
    // Enough for drawing and for asking May. Tests that change the player through the rules make
    // an OwnFarm over the same player.
    Farm farm{player, *config, 1000, effects};

    Customers() {
        player.Level = 4;
        // Ids go on from here: two orders get 41 and 42.
        player.Service.IndexId = 40;
        for (const char* kind : {"field", "hen_house"}) {
            player.Builds.push_back(std::make_shared<Net::AuthResponse::Build>());
            player.Builds.back()->Type = kind;
        }
    }
    // Leaves the player as he is, so it can be called again and again with the same result in ids
    // and places. A null instead fills free places; otherwise the place of that order counts as
    // free too. The last argument asks for no advert offer.
    auto Draw(const char* build, const OrderUtils::Order* instead = nullptr) {
        return OrderUtils::DrawOrders(farm, dice, *config->FindBuild(build), instead, false);
    }
};

TEST_F(Customers, AskForWhatTheFarmMakesAndPayByItsWorth) {
    std::set<std::string> wished;
    for (int i = 0; i < 200; ++i) {
        const auto drawn = Draw("pier");
        ASSERT_EQ(2u, drawn.Orders.size()) << "this level has two places";
        EXPECT_NE(drawn.Orders[0]->Customer, drawn.Orders[1]->Customer) << "each customer has one order";
        EXPECT_EQ(42, drawn.IndexId);
        for (const auto& order : drawn.Orders) {
            std::int64_t worth = 0, stars = 0;
            std::set<std::string> types;
            for (const auto& product : order->Products) {
                EXPECT_TRUE(types.insert(product.Type).second) << "twice in one order";
                // For 2 wheat and 1 egg the worth is 2*3 + 8 = 14 and the stars 2*1 + 2 = 4.
                // Gustav then pays 5 + 2*14 = 33 coins and 2 + 4 = 6 xp.
                worth += config->FindProduct(product.Type)->CoinsPrice * product.Amount;
                stars += config->FindProduct(product.Type)->XpPrice * product.Amount;
            }
            wished.merge(types);
            if (order->Customer == "gustav") {
                EXPECT_EQ(2 + stars, order->Rewards[0].Amount);
                EXPECT_EQ(5 + 2 * worth, order->Rewards[1].Amount);
            } else {
                // The row wants 3 products, but its price limit of 1 is reached by the first one,
                // and this ends the list.
                EXPECT_EQ(1u, order->Products.size()) << "a single product is worth enough";
            }
        }
    }
    // No wool, because at level 4 goods without a building are left out, and no cheese because of
    // its level.
    EXPECT_EQ((std::set<std::string>{"egg", "wheat"}), wished);
    EXPECT_EQ("wool", Draw("lucas").Orders.at(0)->Products.at(0).Type) << "Lucas asks only for wool";
    // From nonProducedFactorMinLevel on, goods that the farm can't make yet keep a fifth of their
    // weight instead of none. The set had no wool so far, so it can only come from this loop.
    player.Level = 6;
    for (int i = 0; i < 50; ++i)
        for (const auto& order : Draw("pier").Orders)
            for (const auto& product : order->Products) wished.insert(product.Type);
    EXPECT_TRUE(wished.contains("wool")) << "a hint what else could be built";
}

TEST_F(Customers, AlwaysAskForSomethingAndNeverTakeMoney) {
    const auto order = Draw("irma").Orders.at(0);  // from a row without sizes and with a negative factor
    EXPECT_EQ(1u, order->Products.size());
    // Wool is worth 20, so a factor of -1 would make the coins negative; they stop at 0.
    EXPECT_EQ(0, order->Rewards.at(1).Amount);
}

TEST_F(Customers, ANewOrderReplacesTheOldOneAndALevelBringsMore) {
    player.Orders = Draw("pier").Orders;
    // The draw only returned the new index, so it has to be stored by hand before the next one.
    player.Service.IndexId = 42;
    for (const auto& gone : player.Orders) {
        const auto drawn = Draw("pier", gone.get());
        ASSERT_EQ(1u, drawn.Orders.size());
        EXPECT_EQ(gone->Customer, drawn.Orders[0]->Customer) << "the other customer still has an order";
        // 43 both times, since neither draw is stored.
        EXPECT_EQ(43, drawn.Orders[0]->Id);
    }
    // Level 5 has four places. One order stays and the other is replaced, which leaves three to
    // draw. With only two customers, one of them must now have more than one order.
    player.Level = 5;
    const auto drawn = Draw("pier", player.Orders[0].get());
    ASSERT_EQ(3u, drawn.Orders.size());
    for (const auto& order : drawn.Orders) {
        EXPECT_EQ(order->Customer == "nicolas" ? "nicolas_5" : "gustav_1", order->Type)
            << "from the row of the highest level reached";
        if (order->Customer == "nicolas")
            EXPECT_EQ(9, order->Products.at(0).Amount) << "the factor applies to the probability, not to the amount";
    }
}

TEST_F(Customers, AfterADeclinedOrderTheyAskForSomethingElse) {
    const auto declined = Draw("pier").Orders.at(0);
    // Brings the order by hand into the state of a declined one: no rewards, and a time for its
    // replacement.
    declined->Products = {{"wheat", 5}}, declined->Rewards.clear(), declined->Recreate = {900, 30};
    for (int i = 0; i < 50; ++i)
        for (const auto& order : Draw("pier", declined.get()).Orders)
            if (order->Customer == "nicolas") EXPECT_EQ("egg", order->Products.at(0).Type);
    // Here leaving out the declined product would leave nothing, so it's asked for again.
    declined->Products = {{"wool", 1}};
    EXPECT_EQ("wool", Draw("lucas", declined.get()).Orders.at(0)->Products.at(0).Type) << "Lucas asks only for wool";
}

TEST_F(Customers, NeverAskForTheSameTwiceInARow) {
    OwnFarm own{player, *config, 1000, effects};
    std::map<std::string, std::string> last;
    for (int i = 0; i < 50; ++i) {
        // A copy of the shared pointer and not a reference: AddOrders takes this order out of
        // player.Orders while it still gets the raw pointer. In the first round there is no order
        // yet, and all places are filled.
        const auto gone = player.Orders.empty() ? nullptr : player.Orders.front();
        OrderUtils::AddOrders(own, Draw("pier", gone.get()), gone.get(), false);
        const auto& order = *player.Orders.back();
        if (order.Customer != "nicolas") continue;
        // The first time, operator[] creates an empty text, which differs from any product.
        EXPECT_NE(last[order.Customer], order.Products.at(0).Type);
        last[order.Customer] = order.Products.at(0).Type;
    }
    // Without this the test would also pass if Nicolas never came up in the loop.
    EXPECT_FALSE(last.empty());
}

TEST_F(Customers, SometimesAddAToolToTheReward) {
    int extras = 0;
    // Xp and coins are there in any case, so a third reward is the tool, with a chance of
    // orderExtraProb, 0.3.
    for (int i = 0; i < 100; ++i) extras += Draw("lucas").Orders.at(0)->Rewards.size() == 3;
    EXPECT_GT(extras, 0);
    EXPECT_LT(extras, 100);
    player.AdvGifts.clear();
    for (int i = 0; i < 20; ++i) {
        const auto drawn = OrderUtils::DrawOrders(farm, dice, *config->FindBuild("pier"), nullptr, true);
        ASSERT_EQ(1u, drawn.AdvGift.size());
        EXPECT_EQ(2u, drawn.AdvGift[0].Rewards.size()) << "the reward of an advert has no tools";
        // The second reward is the coins. An advert pays no more than the order it belongs to,
        // except that one coin is allowed where the order pays none.
        EXPECT_LE(drawn.AdvGift[0].Rewards[1].Amount, std::max<std::int64_t>(1, drawn.Orders[0]->Rewards[1].Amount));
    }
}

TEST_F(Customers, KeepTheOfferOfAnAdvertWhateverIsWatchedElsewhere) {
    const auto drawn = OrderUtils::DrawOrders(farm, dice, *config->FindBuild("pier"), nullptr, true);
    player.Orders = drawn.Orders, player.AdvGifts = drawn.AdvGift;
    OwnFarm own{player, *config, 1000, effects};
    // The counter for adverts of all kinds reaches advCount, but an offer that was already made
    // must stay open.
    ProjectUtils::SetPlayerCustomLong(own, Custom::AdvCounter, 9);
    EXPECT_FALSE(Requests::OrdersCompleteAdv{drawn.AdvGift.at(0).Id}.May(farm));
}

TEST_F(Customers, GiveAPresentWithEveryThirdBoat) {
    OwnFarm own{player, *config, 1000, effects};
    // The values of the counter after each order. The third one would make it 3, giveEveryOrder as
    // set in the tables, so it returns to 0 and brings the present; then the count starts again.
    for (const std::int64_t served : {1, 2, 0, 1}) {
        auto order = std::make_shared<OrderUtils::Order>();
        order->Id = ++player.Service.IndexId, order->Build = "pier", order->Customer = "gustav", order->Rewards = {{"coins", 9}};
        player.Orders = {order};
        const Requests::OrdersComplete complete{order->Id};
        // Draw must come before Do, since it decides on the present that Do adds to the rewards.
        complete.Do(own, complete.Draw(farm, dice));
        EXPECT_EQ(served, ProjectUtils::GetPlayerCustomLong(player, CustomKey::CounterOf("gustav")));
        EXPECT_TRUE(OrderUtils::HasServed(player, "gustav")) << "also right after a present, when the counter is 0";
        // The rewards are handed out here, when the served order is replaced, and not on
        // completion. The empty reply brings no new orders.
        const auto gained = Requests::OrdersRecreate{order->Id}.Do(own, {}).Gained;
        // Only a counter of 0 means a present: the golden key comes after the 9 coins.
        EXPECT_EQ(served ? 1u : 2u, gained.size());
        EXPECT_EQ(served ? "coins" : "golden_key", gained.back().Type);
    }
}

TEST_F(Customers, AskForSomethingElseWhenAProductIsRemovedFromTheTables) {
    // Replaces the field and the hen house of the fixture, so that Lucas is the only one who can
    // have orders at login.
    player.Builds = {std::make_shared<Net::AuthResponse::Build>(Net::AuthResponse::Build{.Type = "lucas"})};
    player.Orders = Draw("lucas").Orders;
    player.Orders[0]->Products[0].Type = "what nobody makes any more";
    OwnFarm own{player, *config, 1000, effects};
    OrderUtils::UpdateAtLogin(own, dice);
    // The order that can't be served any more gives way to a new one and doesn't stay beside it.
    ASSERT_EQ(player.Orders.size(), 1u);
    EXPECT_EQ(player.Orders[0]->Products[0].Type, "wool");
}

TEST_F(Customers, LeaveWhenTheirTimeIsOverOnlyOnTheRoad) {
    for (const char* build : {"tunnel_road", "pier", "lucas"}) {
        const auto order = Draw(build).Orders.at(0);
        const bool leaves = order->Build == "tunnel_road";
        // Only the road has an orderTime in the tables; the other orders get a duration of 0.
        EXPECT_EQ(order->Expire.Duration, leaves ? 600 : 0) << build;
        order->Expire = {1000, 600};  // other servers may send this for any order
        player.Orders = {order};
        // The time ends at 1000 + 600, and 1600 itself is already over. From then on an order on
        // the road can only be replaced, and before that only be completed or skipped.
        for (const std::int64_t now : {1599, 1600}) {
            const bool isGone = leaves && now == 1600;
            // A farm with another clock over the same player. Asking May changes nothing, so one
            // order serves for both times.
            const Farm then{player, *config, now, effects};
            EXPECT_EQ(!Requests::OrdersRecreate{order->Id}.May(then), isGone) << build << " at " << now;
            EXPECT_EQ(!Requests::OrdersComplete{order->Id}.May(then), !isGone) << build << " at " << now;
            EXPECT_EQ(!Requests::OrdersSkip{order->Id}.May(then), !isGone) << build << " at " << now;
        }
        OwnFarm own{player, *config, 1600, effects};
        if (leaves)
            EXPECT_TRUE(Requests::OrdersRecreate{order->Id}.Do(own, {}).Gained.empty()) << "an expired order pays nothing";
    }
}

}  // namespace
