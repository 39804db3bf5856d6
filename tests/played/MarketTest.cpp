#include "FarmContent.h"
#include "game/AnalyticsTest.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/AppEvents.h"
#include "game/friends/FriendUtils.h"
#include "game/market/BotStoreBehaviour.h"
#include "game/ui/DialogSystem.h"
#include "played/TestWithBob.h"
#include "records/Social.h"
#include "records/requests/Social.h"
#include "rules/BotStore.h"
#include "rules/PlayerIds.h"
#include "rules/Trades.h"
#include "server/Stalls.h"

namespace {

// Ann plays in the game and trades with Bob.
struct MarketTest : TestWithBob {
    static constexpr std::int64_t kCoins = 20000;

    void Open(int level = 9) {
        content.emplace(NewPlayer{
            .Level = level,
            .Consums = {{"coins", kCoins}, {"ruby", 30}, {"egg", 9}, {"milk", 15}, {"bread", 20}, {"brick", 3}, {"battery", 1}},
            .Custom = {{"barnCapacity", 150}, {"siloCapacity", 75}, {"barnFilled", 47}, {"batteries", 5}},
            .CustomNow = {"autoGrassTimer", "giftTimer"},
            .Builds = {{47, -12, "market"}, {52, -12, "radio"}, {55, -17, "bot_store"}, {50, -18, "lighthouse_repair"}}});
        OpenServer(0, content->Path);
        EnterFarm();
    }
    static const TradeUtils::Slot& Slot(bool forFriends, std::size_t i = 0) {
        return *TradeUtils::GetRow(Player(), forFriends)[i];
    }
    // Sells by the windows: as many of the goods as possible, at the highest price.
    void Sell(const char* slot, const char* goods) {
        Tap(std::string(slot) + "/EmptyContent");
        Tap("TabBarn");
        Tap(goods);
        Hold("CountPlus", 4);
        Drag("SliderPrice", "PricePlus");
        Tap("ButtonSell");
        Until("the sale", [&] { return Sees(std::string(slot) + "/SaleContent"); });
        Wait(0.5f);
    }
    void BobSellsEggs(std::size_t place, std::int64_t eggs) {
        const Requests::TradesSell offer{BobsFarm()->FriendsMarket[place]->Id, "egg", eggs, true, 8 * eggs};
        EXPECT_LE(Bob().Send(offer).error.Code, 0);
    }
    void GoToBobsStall() {
        Tap("market");
        Until("the way to Bob", [&] { return Sees("ButtonNext"); });
        Tap("ButtonNext");
        Until("Bob's eggs", [&] { return Sees("Offer1"); });
    }
    Playmate::Answer BobBuys(const TradeUtils::Slot& slot) {
        const std::int64_t offer = Server::Stalls::NumberOf(slot.Id, *slot.Consum, slot.Price->Amount);
        return Bob().Send(Requests::TradesBuy{offer, Player().Uid, true, false, 0});
    }

    std::optional<FarmContent> content;
};

}  // namespace

TEST_F(MarketTest, ASaleIsReportedAndPaidOnce) {
    Open();
    std::int64_t coins = kCoins;
    for (const int breads : {10, 0}) {
        Tap("market");
        Sell("Radio1", "bread");
        EXPECT_EQ(Amount("bread"), breads);
        coins += Slot(false).Price->Amount;
        Tap("ButtonClose");
        Wait(1);

        EXPECT_LE(BobBuys(Slot(false)).error.Code, 0);
        Until("the news", [] { return !Slot(false).Name.empty(); }, 5.5);
        Until("the bubble", [&] { return Sees("alert"); });

        Tap("market");
        Until("the money", [&] { return Sees("Radio1/SoldContent"); });
        const Vec2 money = PointOf("Radio1/SoldContent");
        isCutOff = true;
        Wait(1.5f);  // the game now loads the stall again, because a sale has ended
        Tap(money);
        Wait(0.1f);
        Tap(money);
        isCutOff = false;
        Until("an empty slot", [&] { return Sees("Radio1/EmptyContent"); });
        Wait(1);
        EXPECT_EQ(Amount("coins"), coins);
        EXPECT_FALSE(DialogSystem::IsOpen("DialogSellProduct")) << "the second tap was meant for the money";
        Tap("ButtonClose");
        Wait(1);
    }
    EXPECT_EQ(Amount("battery"), 3) << "each sale by radio brings a battery";
    const std::string told = AnalyticsTest::Told({"analytics"});
    EXPECT_NE(told.find("[Object name = " + BobsFarm()->Uid + "] [Additional name = bread]"), told.npos) << told;
    EXPECT_EQ(told.find("Gustav"), told.npos) << told;
}

TEST_F(MarketTest, ADoubleTapOnAShopOnlyOpensIt) {
    Open();
    constexpr std::pair<const char*, const char*> kShops[] = {
        {"bot_store", "DialogBotStore"}, {"market", "DialogMyMarket"}, {"radio", "DialogRadioMarket"}};
    for (const auto& [shop, window] : kShops) {
        Find(shop);
        Wait(1);
        const Vec2 at = PointOf(shop);
        Tap(at);
        Wait(0.1f);
        Tap(at);
        Wait(1);
        EXPECT_TRUE(DialogSystem::IsOpen(window));
        EXPECT_FALSE(DialogSystem::IsOpen("DialogSellProduct"));
        EXPECT_EQ(Amount("coins"), kCoins) << shop;
        Key("Escape");
        Wait(1);
    }
}

TEST_F(MarketTest, LateNewsOfASaleLeavesTheNextOfferAlone) {
    Open();
    Tap("market");
    Sell("Radio1", "bread");
    TradeUtils::Slot before = Slot(false);  // an earlier offer in the same slot, of whose sale the game hears only now
    before.Name = "Bob";
    before.StartTime -= 100;
    before.Duration = 50;
    EventManager::TriggerEvent(E_ServerEvent{"marketBuy", {ToJson(before)}});
    Wait(1.5f);
    EXPECT_TRUE(Sees("Radio1/SaleContent"));
}

TEST_F(MarketTest, AnOfferThatWasJustSoldCannotBeTakenBack) {
    Open();
    Tap("market");
    Sell("Radio1", "bread");
    Sell("Radio2", "egg");
    Tap("Radio1/SaleContent");
    Until("the question", [&] { return Sees("ButtonCancelSell"); });
    Wait(0.5f);
    for (const std::size_t i : {0, 1}) BobBuys(Slot(false, i));
    Tap("ButtonCancelSell");
    Until("Alfred's explanation", [&] { return Sees("DialogAlfredError/ButtonOk"); });
    Wait(0.5f);
    Tap("DialogAlfredError/ButtonOk");
    Until("both sales", [&] { return Sees("Radio1/SoldContent") && Sees("Radio2/SoldContent"); }, 2);
    EXPECT_EQ(Amount("ruby"), 30);
    Wait(1);
    Tap("Radio1/SoldContent");
    Until("the first", [&] { return Sees("Radio1/EmptyContent"); });
    Tap("Radio2/SoldContent");
    Until("the second", [&] { return Sees("Radio2/EmptyContent"); });
}

TEST_F(MarketTest, TheGoodsKeepTheirOrderWhileThePlayerSells) {
    Open();
    Tap("market");
    Sell("Radio1", "bread");
    Tap("Radio2/EmptyContent");
    Until("the goods", [&] { return CanTouch("milk"); });
    Wait(0.5f);
    EXPECT_LT(PointOf("bread").x, PointOf("milk").x) << "the old order, though there is more milk now";
    Tap("DialogSellProduct/ButtonClose");
    Wait(61);
    Tap("Radio2/EmptyContent");
    Until("the goods", [&] { return CanTouch("milk"); });
    Wait(0.5f);
    EXPECT_GT(PointOf("bread").x, PointOf("milk").x) << "a minute later they are sorted again";
}

TEST_F(MarketTest, ALateAnswerClosesNoWindowOfAnotherSlot) {
    Open();
    Tap("market");
    Sell("Radio1", "bread");
    const auto answerLate = [&](const char* window, const char* button, const char* next) {
        isCutOff = true;
        Tap(button);
        Key("Escape");
        Wait(1);
        Tap(next);
        Wait(1);
        isCutOff = false;
        UntilAnswered();
        Wait(1);
        EXPECT_TRUE(DialogSystem::IsOpen(window));
        Key("Escape");
        Wait(1);
    };
    Tap("Radio2/EmptyContent");
    Tap("TabBarn");
    Tap("egg");
    answerLate("DialogSellProduct", "ButtonSell", "Radio3/EmptyContent");
    Tap("Radio1/SaleContent");
    answerLate("DialogCancelSellProduct", "ButtonCancelSell", "Radio2/SaleContent");
    EXPECT_TRUE(Sees("Radio1/EmptyContent") && Sees("Radio2/SaleContent"));

    Sell("Radio1", "milk");
    Tap("Radio1/SaleContent");
    BobBuys(Slot(false));
    isCutOff = true;
    Tap("ButtonCancelSell");
    Key("Escape");
    Wait(1);
    Tap("Radio2/SaleContent");
    Wait(1);
    isCutOff = false;
    Until("Alfred's explanation", [&] { return Sees("DialogAlfredError/ButtonOk"); });
    Wait(0.5f);
    Tap("DialogAlfredError/ButtonOk");
    Wait(1);
    EXPECT_TRUE(DialogSystem::IsOpen("DialogCancelSellProduct"));
}

TEST_F(MarketTest, AnOfferThatIsBeingTakenBackBringsNoMoneyWhenItsTimeEnds) {
    Open();
    Tap("market");
    Sell("Radio1", "bread");
    SkipTime(Slot(false).StartTime + Slot(false).Duration - GameClock::Now() - 4);
    isCutOff = true;
    Tap("Radio1/SaleContent");
    Tap("ButtonCancelSell");
    for (int i = 0; i < 2; ++i) Key("Escape"), Wait(2);
    Tap("market");
    Tap("Radio1/SoldContent");
    isCutOff = false;
    Until("the bread", [] { return Amount("bread") == 20; });
    UntilAnswered();
    EXPECT_FALSE(Session::NeedsReset()) << "a refusal would restart the game";
}

TEST_F(MarketTest, SellingGoodsThatARepairNeedsIsConfirmedFirst) {
    Open();
    Tap("market");
    Tap("Radio1/EmptyContent");
    Tap("TabBarn");
    Tap("brick");
    Tap("ButtonSell");
    Until("the question", [] { return DialogSystem::IsOpen("DialogConfirm"); });
    Tap("ButtonNo");
    Wait(1);
    EXPECT_EQ(Amount("brick"), 3);
    Tap("ButtonSell");
    Until("the question", [] { return DialogSystem::IsOpen("DialogConfirm"); });
    Tap("ButtonYes");
    Until("the sale", [&] { return Sees("Radio1/SaleContent"); });
    EXPECT_EQ(Amount("brick"), 2);
}

TEST_F(MarketTest, OffersAreTakenBackAndTheStallIsExtended) {
    Open();
    Tap("market");
    Sell("Friends1", "egg");
    EXPECT_EQ(Amount("egg"), 0);
    Tap("Friends1/SaleContent");
    Tap("ButtonCancelSell");
    Until("an empty slot", [&] { return Sees("Friends1/EmptyContent"); });
    EXPECT_EQ(Amount("egg"), 9);
    EXPECT_EQ(Amount("ruby"), 29);
    Tap("Friends3/BuyContent");
    Wait(2.5f);
    EXPECT_EQ(Player().FriendsMarket.size(), 2) << "it takes two taps";
    Tap("Friends3/BuyContent");
    Until("a new slot", [&] { return Sees("Friends3/EmptyContent"); });
    EXPECT_EQ(Amount("ruby"), 25);

    ProjectUtils::RemoveConsum("ruby", 25);
    Tap("Friends4/BuyContent");
    Wait(1);
    EXPECT_TRUE(DialogSystem::IsOpen("DialogBuyItem")) << "the offer of rubies comes without a question before it";
    ProjectUtils::AddConsum("ruby", 25);
}

TEST_F(MarketTest, ThePlayerBuysByRadioAndFromTheBot) {
    Open();
    Tap("radio");
    Until("the offers", [&] { return Sees("Trade10"); });
    Wait(1);
    for (const char* offer : {"Trade1", "Trade10"}) {  // one of another player, and one of the bot
        const std::int64_t coins = Amount("coins");
        Tap(offer);
        Until("the goods", [&] { return Amount("coins") < coins; });
        UntilAnswered();
        Wait(1.5f);  // after a purchase the radio updates the other offers, and sells nothing meanwhile
        UntilAnswered();
        EXPECT_LT(Amount("coins"), coins) << offer;
    }
    Tap("ButtonRefresh");
    Until("the battery", [] { return Amount("battery") == 0; });
    UntilAnswered();
    Wait(1);
    Tap("ButtonClose");
    Wait(1);

    Tap("bot_store");
    Until("the offers", [&] { return Sees("Offer8"); });
    Wait(1);
    for (std::size_t i = 0; i < 8; ++i) {
        const auto offer = Player().NyMarket[i];
        const std::string card = "Offer" + std::to_string(i + 1);
        Tap(card);
        if (offer->Price.Type == "ruby") {
            Wait(0.5f);
            EXPECT_TRUE(offer->Uid.empty()) << "rubies take two taps";
            Tap(card);
        }
        Until("the goods", [&] { return !offer->Uid.empty(); });
        Wait(0.5f);
    }
    Tap("ButtonRefresh");
    Tap("ButtonConfirm");
    Until("new offers", [] { return Player().NyMarket[0]->Uid.empty(); });
}

TEST_F(MarketTest, GustavsShopWaitsAsLongAsTheServerSaysInALateAnswer) {
    Open();
    UntilAnswered();
    OwnFarm farm = MyFarm();
    const std::int64_t due = ProjectUtils::GetPlayerCustomLong(Player(), BotStoreUtils::NY_MARKET_TIMER);
    isCutOff = true;
    ProjectUtils::SetPlayerCustomLong(farm, BotStoreUtils::NY_MARKET_TIMER, GameClock::Now());
    Wait(3);
    isCutOff = false;
    UntilAnswered();
    EXPECT_GT(BotStoreBehaviour::Here()->SecondsLeft(), 3600) << "new offers come every four hours";
    ProjectUtils::SetPlayerCustomLong(farm, BotStoreUtils::NY_MARKET_TIMER, due);
}

TEST_F(MarketTest, AnOfferThatChangesUnderTheFingerIsNotBought) {
    Open();
    Tap("bot_store");
    Until("the offers", [&] { return Sees("Offer8"); });
    Wait(1);
    const auto before = Player().NyMarket;
    const auto forCoins = std::ranges::find(before, "coins", [](const auto& offer) { return offer->Price.Type; });
    Press(PointOf("Offer" + std::to_string(forCoins - before.begin() + 1)));
    BotStoreBehaviour::Here()->RubyRefreshNyMarket();
    Until("new offers", [&] { return Player().NyMarket[0] != before[0]; });
    Release();
    Wait(1);
    for (const auto& offer : Player().NyMarket) EXPECT_TRUE(offer->Uid.empty()) << offer->Consum.Type;
}

TEST_F(MarketTest, TheRadioChangesItsOffersOnlyWhileNobodyTaps) {
    Open();
    Tap("radio");
    Until("the offers", [&] { return Sees("Trade10"); });
    Wait(1);
    const auto told = [&] {
        std::string all;
        for (int i = 2; i <= 10; ++i) all += TextOf("Trade" + std::to_string(i)) + "; ";
        return all;
    };
    const std::string before = told();
    SkipTime(600);  // enough time for other offers
    Tap("Trade1");
    Until("the price", [] { return Amount("coins") < kCoins; });
    for (int i = 0; i < 5; ++i) {
        Tap("Title");
        Wait(0.5f);
        EXPECT_EQ(told(), before);
    }
    Until("the others", [&] { return told() != before; });
    SkipTime(1200);  // the bot's offers last no longer
    Until("the end of an offer", [&] { return TextOf("Trade10").find("Sold") != std::string::npos; }, 2);
}

TEST_F(MarketTest, TheRadioShowsThatItsOffersAreBeingLoaded) {
    Open();
    Tap("radio");
    Until("the offers", [&] { return Sees("Trade10"); });
    Wait(1);
    const auto isGrey = [] {
        return DialogSystem::Get("DialogRadioMarket")->Need("Trade1").GetInChildren<UIEffect>()->Factor > 0;
    };
    EXPECT_FALSE(isGrey());
    isCutOff = true;
    Tap("ButtonRefresh");
    Wait(1);
    EXPECT_TRUE(isGrey());
    Tap("Trade1");
    EXPECT_TRUE(Sees("Tom is still writing down the last offers. One moment!")) << "a tap isn't ignored without a word";
    isCutOff = false;
    Until("the new offers", [&] { return !isGrey(); });
}

TEST_F(MarketTest, ThePlayerBuysFromAFriend) {
    Open(40);  // with this level all goods can be bought
    const std::int64_t seller = MakeFriend();
    ASSERT_TRUE(Player().Friends->List.at(seller)->Market);
    Tap("ButtonFriends");
    Wait(1);
    Tap(ProjectUtils::GetShortStringID(seller));
    Tap("ButtonFriendMarket");
    Until("the stall", [&] { return Sees("Offer1"); });
    Wait(1);
    Tap("Offer1");
    Until("the price", [] { return Amount("coins") < kCoins; });
    UntilAnswered();
    Tap("ButtonNext");
    Until("the own stall", [&] { return Sees("Radio1/EmptyContent"); });
}

TEST_F(MarketTest, TheStallLeadsToAFriendWhoHasJustBegunToSell) {
    Open();
    BefriendBob();
    BobSellsEggs(0, 9);
    GoToBobsStall();
    Tap("ButtonNext");
    Until("the own stall", [&] { return Sees("Radio1/EmptyContent"); });
    Bob().Send(Requests::FriendsRemove{Player().ShortUid});
    Tap("ButtonNext");  // the game doesn't know yet that the friendship has ended
    UntilAnswered();
    Sell("Radio1", "bread");
}

TEST_F(MarketTest, TheStallLeadsPastSomebodyWhoIsNoLongerAFriend) {
    Open();
    const std::int64_t seller = MakeFriend();
    BefriendBob();
    BobSellsEggs(0, 9);
    Tap("market");
    Until("the way to Bob", [&] { return Sees("ButtonNext"); });
    UntilAnswered();
    Tap("ButtonNext");
    Until("a stall", [&] { return Sees("Offer1"); });
    Wait(1);
    Bob().Send(Requests::FriendsRemove{Player().ShortUid});
    Until("the end of the friendship", [&, id = BobsId()] { return !Player().Friends->List.contains(id); }, 120);
    EXPECT_TRUE(Player().Friends->List.contains(seller) && Sees("Offer1"));
    Tap("ButtonNext");
    Until("the own stall", [&] { return Sees("Radio1/EmptyContent"); });
}

TEST_F(MarketTest, AFriendsStallClosesItsGapsOnlyWhileNobodyTaps) {
    Open();
    BefriendBob();
    BobSellsEggs(0, 1);
    BobSellsEggs(1, 8);
    const std::int64_t lasts = BobsFarm()->FriendsMarket[0]->Duration;
    GoToBobsStall();
    Until("the second offer", [&] { return Sees("Offer2"); });
    SkipTime(lasts);
    for (int i = 0; i < 6; ++i) {
        Tap("Title");
        Wait(0.5f);
        EXPECT_TRUE(Sees("Offer2"));
    }
    Until("one offer less", [&] { return !Sees("Offer2"); });
}

TEST_F(MarketTest, ALateAnswerOpensNoWindow) {
    Open();
    BefriendBob();
    BobSellsEggs(0, 9);
    const auto hear = [&] {
        isCutOff = false;
        UntilAnswered();
        Wait(1);
    };
    isCutOff = true;
    Tap("radio");
    Tap("market");
    Wait(1);
    hear();
    EXPECT_FALSE(DialogSystem::IsOpen("DialogRadioMarket"));

    Tap("ButtonNext");
    Until("Bob's eggs", [&] { return Sees("Offer1"); });
    Wait(1);
    Bob().Send(Requests::FriendsRemove{Player().ShortUid});
    isCutOff = true;
    Tap("Offer1");
    Key("Escape");
    Wait(1);
    hear();
    EXPECT_FALSE(DialogSystem::IsOpen("DialogMyMarket")) << "the answer says that the friend is gone, but opens no other stall";
}

TEST_F(PlayedTest, SowingInsteadOfSellingTheLastCropLeavesTheSaleForLater) {
    FarmContent content({.Level = 9,
                         .Consums = {{"wheat", 1}},
                         .Custom = {{"siloCapacity", 75}},
                         .Builds = {{46, -8, "field"}, {47, -12, "market"}}});
    OpenServer(0, content.Path);
    EnterFarm();
    const auto sell = [&](const char* answer) {
        Tap("market");
        Tap("Radio1/EmptyContent");
        Tap("TabSilo");
        Tap("wheat");
        Tap("ButtonSell");
        Until("the question", [] { return DialogSystem::IsOpen("DialogWarning"); });
        Wait(0.5f);
        Tap(std::string("DialogWarning/") + answer);
        Until("the question to close", [] { return !DialogSystem::IsOpen("DialogWarning"); });
        Wait(0.5f);
    };
    sell("wheat");
    sell("ButtonOK");
    Until("the sale", [&] { return Sees("Radio1/SaleContent"); });
}
