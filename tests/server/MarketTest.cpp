#include <atomic>
#include <thread>

#include "records/Social.h"
#include "records/requests/Social.h"
#include "rules/Trades.h"
#include "server/Cluster.h"
#include "server/FarmServer.h"
#include "server/Stalls.h"

using namespace ErrorConsts::Trades;

namespace {

const std::string kAnn = "gen_0123456789abcdef0123456789abcdef", kBob = "gen_fedcba9876543210fedcba9876543210";

std::int64_t NumberOf(const TradeUtils::Slot& slot) {
    return Server::Stalls::NumberOf(slot.Id, *slot.Consum, slot.Price->Amount);
}

// Ann has a stall, and Bob has money. They are friends.
struct MarketTest : testing::Test {
    FarmServer farm{
        {.Level = 4,
         .Consums = {{"coins", 1000}, {"ruby", 20}, {"egg", 20}, {"corn_bread", 20}, {"battery", 2}, {"gustav_shop_ticket", 1}},
         .Custom = {{"batteries", 3}},
         .Builds = {{46, -15, "market"}, {50, -15, "bot_store"}, {54, -15, "radio"}}}};
    Playmate& ann = farm.mate;
    Playmate bob{farm.server, "0987654321"};
    std::int64_t anns = Of(kAnn)->ShortUid, bobs = 0;

    MarketTest() {
        bobs = Read<Net::AuthResponse::AuthResponse>(bob.LogIn(kBob, farm.server.Key())).Player->ShortUid;
        bob.now = farm.server.Now();
        bob.Send(Requests::FriendsAddRequest{anns}), ann.Send(Requests::FriendsAddRequest{bobs});
    }
    std::shared_ptr<Net::AuthResponse::Player> Of(const std::string& login) { return farm.server.PlayerOf(login); }
    std::int64_t Has(const std::string& login, const std::string& type) { return Of(login)->Consums[type]; }
    auto Slot(bool forFriends, std::size_t i = 0) { return TradeUtils::GetRow(*Of(kAnn), forFriends)[i]; }

    std::int32_t Sell(bool forFriends, std::int64_t amount, std::int64_t price, const char* type = "egg") {
        return farm.Ask(Requests::TradesSell{Slot(forFriends)->Id, type, amount, forFriends, price});
    }
    // The request by which another player buys Ann's first offer.
    Requests::TradesBuy Wish(bool forFriends) {
        return {NumberOf(*Slot(forFriends)), "p" + std::to_string(anns), true, forFriends, forFriends ? anns : 0};
    }
    // Whether the player gets the goods.
    bool Buys(Playmate& who, const Requests::TradesBuy& wish) {
        return !Read<Net::FriendsBuyResponse::FriendsBuyResponse>(who.Send(wish)).Expire;
    }
    void Later(std::int64_t seconds) {
        farm.server.SkipTime(seconds);
        ann.now = bob.now = farm.server.Now();
        ann.Send(Requests::PlayerPing{});
    }
};

}  // namespace

TEST_F(MarketTest, MovesGoodsAndCoinsOnce) {
    for (const bool forFriends : {true, false}) {
        SCOPED_TRACE(forFriends ? "at the stall" : "by radio");
        const std::int64_t hers = Has(kAnn, "coins"), his = Has(kBob, "coins"), breads = Has(kBob, "corn_bread");
        EXPECT_EQ(Sell(forFriends, 10, 190, "corn_bread"), 0);
        const auto wish = Wish(forFriends);
        EXPECT_TRUE(Buys(bob, wish));
        EXPECT_FALSE(Buys(bob, wish)) << "it has been sold, and Bob pays nothing";
        EXPECT_EQ(Has(kBob, "coins"), his - 190);
        EXPECT_EQ(Has(kBob, "corn_bread"), breads + 10);

        const auto news = ann.Send(Requests::PlayerPing{}).reply.Event;
        ASSERT_TRUE(news && news->Type == "marketBuy");
        const auto slot = Slot(forFriends);
        EXPECT_EQ(slot->Name, "Ann") << "all players of this test have this name";
        EXPECT_EQ(slot->ShortUid, bobs);
        EXPECT_EQ(farm.Ask(Requests::TradesCancelSell{slot->Id, forFriends}), IMPOSSIBLE_RETURN_PURCHASED_PRODUCT);
        EXPECT_EQ(farm.Ask(Requests::TradesGetReward{slot->Id, forFriends}), 0);
        EXPECT_EQ(farm.Ask(Requests::TradesGetReward{slot->Id, forFriends}), NO_PRODUCT_IN_SLOT);
        EXPECT_EQ(Has(kAnn, "coins"), hers + 190);
    }
    EXPECT_EQ(Has(kAnn, "battery"), 3) << "one for the sale by radio";
    EXPECT_EQ(Has(kAnn, "corn_bread"), 0);
}

TEST_F(MarketTest, SellsToTheFirstOfTwoBuyers) {
    Playmate carl{farm.server, "5555555555"};
    carl.LogIn("gen_00000000000000000000000000000001", farm.server.Key());
    carl.now = farm.server.Now();
    EXPECT_EQ(Sell(false, 5, 50), 0);
    const auto wish = Wish(false);
    const auto answers = farm.server.Answer(std::array{bob.Ready(wish), carl.Ready(wish)});
    EXPECT_EQ(answers.size(), 2);
    EXPECT_EQ(Has(kBob, "egg") + Has("gen_00000000000000000000000000000001", "egg"), 45);
    EXPECT_EQ(Has(kBob, "coins") + Has("gen_00000000000000000000000000000001", "coins"), 1950);
}

TEST_F(MarketTest, Refuses) {
    EXPECT_EQ(Sell(false, 11, 150), INCORRECT_PRODUCT);
    EXPECT_EQ(Sell(false, -5, 50), INCORRECT_PRODUCT);
    EXPECT_EQ(Sell(false, 5, 1, "ruby"), INCORRECT_PRODUCT);
    EXPECT_EQ(Sell(false, 5, 1), PRICE_LOWER_THAN_POSSIBLE);
    EXPECT_EQ(Sell(false, 5, 5000), PRICE_HIGHER_THAN_POSSIBLE);
    EXPECT_EQ(farm.Ask(Requests::TradesSell{999, "egg", 1, false, 8}), SLOT_MISSING);
    EXPECT_EQ(farm.Ask(Requests::TradesSell{Slot(true)->Id, "egg", 1, false, 8}), SLOT_MISSING)
        << "this slot belongs to the row for friends";
    EXPECT_EQ(Sell(true, 5, 50), 0);
    EXPECT_EQ(Sell(true, 5, 50), PRODUCT_IN_SLOT);
    EXPECT_EQ(farm.Ask(Requests::TradesGetReward{Slot(true)->Id, true}), PRODUCT_NOT_SOLD);
    EXPECT_EQ(farm.Ask(Wish(true)), BUYING_FROM_YOURSELF_IMPOSSIBLE);
    auto wish = Wish(true);
    wish.FriendsMarket = false;
    EXPECT_FALSE(Buys(bob, wish)) << "offers for friends can't be bought by radio";
    EXPECT_EQ(Read<Net::Markets::Markets>(bob.Send(Requests::TradesGetMarkets{anns})).FriendsMarket.size(), 1);
    farm.Ask(Requests::FriendsRemove{bobs});
    EXPECT_EQ(bob.Send(Wish(true)).error.Code, NO_SUCH_SELLER);
    EXPECT_EQ(bob.Send(Requests::TradesGetMarkets{anns}).error.Code, NO_SUCH_SELLER);
    const std::string info = bob.Send(Requests::FriendsGetFriendInfo{anns}).reply.Response.Text;
    EXPECT_NE(info.find("\"Ann\""), info.npos);
    EXPECT_EQ(info.find("egg"), info.npos) << "a search for her number doesn't show her goods";
}

TEST(Market, KeepsWhatABuyerCannotPay) {
    FarmServer farm(
        {.Level = 4, .Consums = {{"coins", 100}, {"corn_bread", 10}}, .Builds = {{46, -15, "market"}, {54, -15, "radio"}}});
    Playmate bob{farm.server, "0987654321"};
    bob.LogIn(kBob, farm.server.Key());
    bob.now = farm.server.Now();
    const auto ann = farm.server.PlayerOf(kAnn);
    const std::int64_t slot = ann->Market[0]->Id;
    EXPECT_EQ(farm.Ask(Requests::TradesSell{slot, "corn_bread", 10, false, 190}), 0);
    const std::int64_t offer = NumberOf(*farm.server.PlayerOf(kAnn)->Market[0]);
    EXPECT_EQ(bob.Send(Requests::TradesBuy{offer, ann->Uid, true, false, 0}).error.Code, ErrorConsts::NOT_ENOUGH);
    EXPECT_EQ(farm.Ask(Requests::TradesGetReward{slot, false}), PRODUCT_NOT_SOLD);
}

TEST_F(MarketTest, TakesBackWhatNobodyHasBought) {
    EXPECT_EQ(Sell(true, 5, 50), 0);
    const auto wish = Wish(true);
    EXPECT_EQ(Has(kAnn, "egg"), 15);
    EXPECT_EQ(farm.Ask(Requests::TradesCancelSell{Slot(true)->Id, true}), 0);
    EXPECT_EQ(Has(kAnn, "egg"), 20);
    EXPECT_EQ(Has(kAnn, "ruby"), 19);
    EXPECT_FALSE(Buys(bob, wish));
    EXPECT_EQ(farm.Ask(Requests::TradesCancelSell{Slot(true)->Id, true}), NO_PRODUCT_IN_SLOT);
}

TEST_F(MarketTest, SellsOnlyTheOfferThatTheBuyerHasSeen) {
    for (const bool forFriends : {true, false}) {
        EXPECT_EQ(Sell(forFriends, 1, 8), 0);
        const auto wish = Wish(forFriends);
        EXPECT_EQ(farm.Ask(Requests::TradesCancelSell{Slot(forFriends)->Id, forFriends}), 0);
        EXPECT_EQ(Sell(forFriends, 1, 16), 0);
        EXPECT_FALSE(Buys(bob, wish)) << "the price has changed";
        EXPECT_TRUE(Buys(bob, Wish(forFriends)));
    }
}

TEST_F(MarketTest, SellsFromANewSlotAtOnce) {
    const std::int64_t next = Of(kAnn)->Service.IndexId + 1;
    const auto answer = ann.Send(Requests::TradesBuySlot{false}, Requests::TradesSell{next, "egg", 1, false, 8});
    EXPECT_LE(answer.error.Code, 0);
    EXPECT_EQ(Of(kAnn)->Market.back()->Consum->Type, "egg");
    EXPECT_EQ(Has(kAnn, "ruby"), 16);
}

TEST_F(MarketTest, LetsTheBotBuyInTheEnd) {
    EXPECT_EQ(Sell(false, 1, 16), 0);
    const auto wish = Wish(false);
    Later(Slot(false)->Duration + 10);
    EXPECT_FALSE(Buys(bob, wish));
    EXPECT_EQ(farm.Ask(Requests::TradesGetReward{Slot(false)->Id, false}), 0);
    EXPECT_EQ(Has(kAnn, "coins"), 1016);
}

TEST_F(MarketTest, ShowsOffersByRadio) {
    EXPECT_EQ(Sell(false, 2, 20), 0);
    const auto hears = [&] { return Read<std::vector<Net::Trade::Trade>>(bob.Send(Requests::TradesGetTrades{})); };
    const auto offers = hears();
    EXPECT_EQ(offers.size(), 10);
    EXPECT_EQ(offers[0].Owner, "p" + std::to_string(anns)) << "players come before neighbours";
    EXPECT_EQ(ToJson(hears()), ToJson(offers)) << "the offers stay the same for a while";
    const auto bot = std::ranges::find(offers, "1", &Net::Trade::Trade::Owner);
    ASSERT_NE(bot, offers.end());
    const Requests::TradesBuy wish{bot->Id, "1", true, false, 0};
    EXPECT_TRUE(Buys(bob, wish));
    EXPECT_FALSE(Buys(bob, wish));
    EXPECT_EQ(Has(kBob, "coins"), 1000 - bot->Price.Amount);
    const auto after = hears();
    EXPECT_FALSE(std::ranges::find(after, bot->Id, &Net::Trade::Trade::Id)->Uid.empty()) << "it is shown as sold";

    Later(20);
    EXPECT_LE(bob.Send(Requests::TradesRefreshTrades{}).error.Code, 0);
    EXPECT_EQ(bob.Send(Requests::TradesRefreshTrades{}).error.Code, REFRESH_IN_PROGRESS);
    EXPECT_EQ(Has(kBob, "battery"), 1);
    EXPECT_NE(ToJson(hears()), ToJson(after));

    const auto offer = hears().back();
    Later(700);
    EXPECT_TRUE(Buys(bob, {offer.Id, offer.Owner, true, false, 0})) << "an offer from before the last change can still be bought";
}

TEST_F(MarketTest, IsUsedByTheNeighbours) {
    EXPECT_EQ(Sell(false, 10, 80), 0);  // the bot comes after 48 minutes
    for (int i = 0; i < 22 && Slot(false)->Name.empty(); ++i) Later(125);
    EXPECT_FALSE(Slot(false)->Name.empty()) << "a fair price finds a buyer before the bot comes";
    const auto lists = Read<Net::AuthResponse::Friends>(bob.Send(Requests::FriendsGetFriends{}));
    const std::int64_t neighbour = lists.Incoming.begin()->first;
    bob.Send(Requests::FriendsAddRequest{neighbour});
    const auto stall = Read<Net::Markets::Markets>(bob.Send(Requests::TradesGetMarkets{neighbour}));
    ASSERT_FALSE(stall.FriendsMarket.empty()) << "neighbours sell goods, too";
    EXPECT_TRUE(Buys(bob, {stall.FriendsMarket[0]->Id, "", true, true, neighbour}));
}

// ---- the bot's own shop

TEST_F(MarketTest, ChangesTheBotsOffers) {
    const auto renewed = Read<SharedList<Net::AuthResponse::NyMarket>>(ann.Send(Requests::BotStoreTimerRefreshBotStore{}));
    ASSERT_EQ(renewed.size(), 8);
    for (std::size_t i = 0; i < renewed.size(); ++i) EXPECT_EQ(renewed[i]->Id, i);
    const auto early = ann.Send(Requests::BotStoreTimerRefreshBotStore{});
    EXPECT_EQ(early.error.Code, ErrorConsts::BoatStore::ALREADY_UPDATED);
    EXPECT_EQ(early.error.Data.Text, R"({"correction":14400})");

    const auto cheap = std::ranges::find_if(renewed, [](const auto& one) { return one->Price.Type == "coins"; });
    ASSERT_NE(cheap, renewed.end());
    const std::int64_t before = Has(kAnn, (*cheap)->Consum.Type);
    EXPECT_EQ(farm.Ask(Requests::BotStoreBuyNyConsum{(*cheap)->Id}), 0);
    EXPECT_EQ(farm.Ask(Requests::BotStoreBuyNyConsum{(*cheap)->Id}), ErrorConsts::REFUSED);
    EXPECT_EQ(Has(kAnn, (*cheap)->Consum.Type), before + (*cheap)->Consum.Amount);
    EXPECT_EQ(Has(kAnn, "coins"), 1000 - (*cheap)->Price.Amount);

    EXPECT_EQ(farm.Ask(Requests::BotStoreRubyRefreshBotStore{true}), 0);
    EXPECT_EQ(farm.Ask(Requests::BotStoreRubyRefreshBotStore{true}), ErrorConsts::NOT_ENOUGH);
    EXPECT_EQ(farm.Ask(Requests::BotStoreRubyRefreshBotStore{false}), 0);
    EXPECT_EQ(Has(kAnn, "ruby"), 17);
}

// ---- two servers at one database

TEST(SharedMarket, NeitherDoublesNorLosesAnything) {
    const FarmContent content({.Level = 4,
                               .Consums = {{"coins", 5000}, {"ruby", 5000}, {"egg", 100}},
                               .Custom = {{"batteries", 3}},
                               .Builds = {{46, -15, "market"}, {54, -15, "radio"}}});
    const ServerOptions options{.Content = content.Path, .Database = Cluster::One().NewDatabase(), .Key = "test"};
    GameServer one(options), two(options);
    Playmate ann{one, "1234567890"}, bob{two, "0987654321"}, carl{one, "5555555555"};
    const std::string carls = "gen_00000000000000000000000000000001";
    const auto seller = Read<Net::AuthResponse::AuthResponse>(ann.LogIn(kAnn, "test")).Player;
    bob.LogIn(kBob, "test"), carl.LogIn(carls, "test");
    ann.now = bob.now = carl.now = one.Now();

    std::atomic<bool> open = true;
    std::atomic<int> bought = 0, sold = 0, takenBack = 0;
    const auto buys = [&](Playmate& who) {
        while (open)
            for (const auto& slot : seller->Market) {
                Net::FriendsBuyResponse::FriendsBuyResponse answer{.Expire = true, .Uid = {}};
                const std::int64_t offer = Server::Stalls::NumberOf(slot->Id, {"egg", 1}, 8);
                FromJson(who.Send(Requests::TradesBuy{offer, seller->Uid, true, false, 0}).reply.Response.Text, answer);
                bought += !answer.Expire;
            }
    };
    std::thread first(buys, std::ref(bob)), second(buys, std::ref(carl));
    for (int i = 0; i < 60; ++i)
        for (const auto& slot : seller->Market) {
            ann.Send(Requests::TradesSell{slot->Id, "egg", 1, false, 8});
            takenBack += ann.Send(Requests::TradesCancelSell{slot->Id, false}).error.Code < 1;
            sold += ann.Send(Requests::TradesGetReward{slot->Id, false}).error.Code < 1;
        }
    open = false;
    first.join(), second.join();
    for (const auto& slot : seller->Market) sold += ann.Send(Requests::TradesGetReward{slot->Id, false}).error.Code < 1;

    std::int64_t eggs = 0, coins = 0;
    for (const auto& login : {kAnn, kBob, carls}) {
        const auto player = one.PlayerOf(login);
        eggs += player->Consums["egg"];
        coins += player->Consums["coins"];
        for (const auto& slot : player->Market)
            if (slot->Consum) eggs += slot->Consum->Amount;
    }
    EXPECT_EQ(eggs, 300);
    EXPECT_EQ(coins, 15000);
    EXPECT_EQ(sold, bought);
    EXPECT_GT(bought, 5);
    EXPECT_GT(takenBack, 5);
}
