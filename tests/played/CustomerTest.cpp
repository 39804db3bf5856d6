#include <set>

#include "FarmContent.h"
#include "PlayedTest.h"
#include "base/Json.h"
#include "engine/Moments.h"
#include "game/core/DataStoreManager.h"
#include "game/core/Global.h"
#include "game/core/GoTo.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/MainCameraController.h"
#include "game/map/Windows.h"
#include "game/net/Operation.h"
#include "game/net/RequestManager.h"
#include "game/orders/BoatPierBehaviour.h"
#include "game/orders/BoatRentalBehaviour.h"
#include "game/orders/OrderActions.h"
#include "game/orders/PaddlerBehaviour.h"
#include "game/orders/PierOrders.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/UIUtils.h"
#include "game/ui/UiInfoText.h"
#include "rules/Orders.h"

namespace {

// A farm of level 6 with a pier, visitors, the delivery boat and plenty of everything.
struct CustomerTest : PlayedTest {
    void Open() {
        OpenServer(0, content.Path);
        EnterFarm();
        DialogSystem::CloseAll(true);
    }
    template <class T>
    static T& The(const char* kind) {
        return *BuildingUtils::GetBehaviourByBuildingType<T>(kind);
    }
    // Sends the boat off with its first order, while no request reaches the server.
    void SendBoatWithoutConnection() {
        The<BoatPierBehaviour>("pier").Activate();
        Wait(1);
        isCutOff = true;
        Tap("ButtonComplete");
    }
    static std::shared_ptr<Net::AuthResponse::Order> OrderOf(const char* kind) { return OrderUtils::FirstOf(Player(), kind); }

    FarmContent content{{.Level = 6,
                         .Consums = {{"coins", 900},
                                     {"ruby", 20},
                                     {"sugarcane", 90},
                                     {"wheat", 90},
                                     {"corn", 90},
                                     {"carrot", 90},
                                     {"apple", 90},
                                     {"egg", 90},
                                     {"milk", 90},
                                     {"sugar", 90},
                                     {"bread", 90},
                                     {"corn_bread", 90},
                                     {"cookies", 90},
                                     {"cream", 90},
                                     {"delivery_boat_ticket", 1}},
                         .Custom = {{"barnCapacity", 5000}, {"siloCapacity", 5000}, {"barnLevel", 1}, {"siloLevel", 1}},
                         .Builds = {{46, 3, "pier"},
                                    {52, 6, "lucas"},
                                    {63, 3, "delivery"},
                                    {52, -12, "barn"},
                                    {57, -12, "silo"},
                                    {46, -12, "field"},
                                    {46, -18, "mill"}}}};
};

TEST_F(CustomerTest, TheBoatTakesGoodsAndBringsTheReward) {
    Open();
    auto& pier = The<BoatPierBehaviour>("pier");
    pier.Activate();
    Tap("Order2");
    const auto order = PierOrders::ByPlace()[1];
    const auto goods = order->Products[0];
    const Net::AuthResponse::Consum all{goods.Type, Amount(goods.Type)};
    ProjectUtils::RemoveConsum(all);
    Tap("ButtonComplete");
    Until("the offer of what is missing", [this] { return CanTouch("DialogBuyItem/ButtonClose"); });
    Tap("DialogBuyItem/ButtonClose");
    ProjectUtils::AddConsum(all);
    Tap("ButtonComplete");  // the order is still selected
    UntilAnswered();
    EXPECT_EQ(90 - goods.Amount, Amount(goods.Type));
    EXPECT_FALSE(DialogSystem::IsOpen("DialogBoatPier"));
    EXPECT_EQ(900, Amount("coins")) << "the boat brings them";
    ASSERT_TRUE(pier.IsInTheWay());
    pier.Recreate();
    EXPECT_TRUE(RequestManager::Instance()->IsIdle()) << "there is no reward to collect yet";

    // A skipped order is replaced in its own place.
    pier.Skip(PierOrders::ByPlace()[0]);
    UntilAnswered();
    EXPECT_TRUE(OrderUtils::IsSkipped(*PierOrders::ByPlace()[0]));
    Wait(float(OrderUtils::GetTimeLeft(*order, GameClock::Now())) + 2);
    ASSERT_TRUE(pier.IsReward());
    Find("pier");
    Wait(1);
    const Vec2 at = PointOf("pier");
    Tap(at), Wait(0.15f), Tap(at);
    UntilAnswered();
    EXPECT_EQ(900 + order->Rewards[1].Amount, Amount("coins"));
    EXPECT_FALSE(DialogSystem::IsOpen("DialogBoatPier"));
    EXPECT_GT(PierOrders::ByPlace()[1]->Id, order->Id) << "the next order is in the same place";
    pier.Activate();
    Wait(1);
    EXPECT_TRUE(FindWidget("DialogBoatPier", "Order3")->Need("Selected").ActiveSelf())
        << "of the open orders, it has waited longest";
    DialogSystem::CloseAll(true);
    Wait(301);
    UntilAnswered();
    EXPECT_TRUE(OrderUtils::IsOpen(*PierOrders::ByPlace()[0]));
    Reopen();
    Until("farm");
    EXPECT_EQ(4, std::count_if(Player().Orders.begin(), Player().Orders.end(), [](auto& one) { return one->Build == "pier"; }));
}

TEST_F(CustomerTest, ALatePurchaseClosesNoOtherWindow) {
    Open();
    The<BoatPierBehaviour>("pier").Activate();
    Tap("Order2");
    const auto goods = PierOrders::ByPlace()[1]->Products[0];
    const Net::AuthResponse::Consum all{goods.Type, Amount(goods.Type)};
    ProjectUtils::RemoveConsum(all);
    Tap("ButtonComplete");
    Until("the offer of what is missing", [this] { return CanTouch("DialogBuyItem/BtnRuby"); });
    Wait(1);
    isCutOff = true;
    Tap("DialogBuyItem/BtnRuby");
    DialogSystem::CloseAll();
    Wait(0.5f);
    Tap("ButtonShop");
    isCutOff = false;
    UntilAnswered();
    ProjectUtils::AddConsum(all);
    EXPECT_TRUE(The<BoatPierBehaviour>("pier").IsInTheWay()) << "it has left with the goods";
    EXPECT_TRUE(DialogSystem::IsOpen("DialogShop"));
}

TEST_F(CustomerTest, AWatchedAdvertPaysWhileAnotherOrderIsBeingReplaced) {
    Open();
    auto& pier = The<BoatPierBehaviour>("pier");
    pier.Skip(PierOrders::ByPlace()[0]);
    Wait(302);
    UntilAnswered();
    ASSERT_EQ(1u, Player().AdvGifts.size());
    pier.Skip(PierOrders::ByPlace()[1]);
    pier.CompleteAdv(OrderUtils::Find(Player(), Player().AdvGifts[0].Id));
    DialogSystem::Open("DialogShop");
    UntilAnswered();
    EXPECT_TRUE(Player().AdvGifts.empty());
    EXPECT_GT(Amount("coins"), 900);
    Wait(1);
    EXPECT_TRUE(DialogSystem::IsOpen("DialogShop")) << "the player has opened the shop meanwhile";
}

TEST_F(CustomerTest, TapsCountWhileAnotherOrderIsBeingReplaced) {
    Open();
    auto& pier = The<BoatPierBehaviour>("pier");
    auto& lucas = The<PaddlerBehaviour>("lucas");
    const auto ends = [](const auto& order) {  // the time includes the way back
        return order->Recreate.StartTime + order->Recreate.Duration;
    };
    const auto skipped = PierOrders::ByPlace()[0], loaded = PierOrders::ByPlace()[1];
    pier.Complete(loaded);
    UntilAnswered();
    Wait(float(ends(loaded) - GameClock::Now()) + 2);
    ASSERT_TRUE(pier.IsReward());
    pier.Skip(skipped);
    UntilAnswered();
    Wait(float(ends(skipped) - GameClock::Now()) - 1);
    isCutOff = true;
    Wait(2);
    ASSERT_FALSE(RequestManager::Instance()->IsIdle()) << "the game asks for the next order";
    pier.Activate();
    lucas.Activate();
    Tap("DialogLucas/ButtonComplete");
    Wait(0.5f);
    lucas.Activate();
    EXPECT_TRUE(DialogSystem::Get("DialogLucas")->IsClose()) << "his order is being completed";
    isCutOff = false;
    UntilAnswered();
    EXPECT_FALSE(pier.Current()) << "the reward has been collected";
    EXPECT_TRUE(lucas.IsInTheWay()) << "Lucas has left with his goods";
}

TEST_F(CustomerTest, NoCustomerWaitsForTheAnswerAboutAnother) {
    Open();
    UntilAnswered();
    auto& pier = The<BoatPierBehaviour>("pier");
    auto& lucas = The<PaddlerBehaviour>("lucas");
    const auto orders = PierOrders::ByPlace();
    isCutOff = true;
    pier.Activate();
    Tap("Order1");
    Tap("ButtonSkip");
    Tap("ButtonSkip");  // the next order is selected now
    Tap("ButtonComplete");
    pier.Complete(orders[3]);  // the boat is taken
    lucas.Activate();
    Tap("DialogLucas/ButtonComplete");
    DialogSystem::Open("DialogLucas");  // his order is open until the answer
    isCutOff = false;
    UntilAnswered();
    EXPECT_TRUE(OrderUtils::IsSkipped(*orders[0]));
    EXPECT_TRUE(OrderUtils::IsSkipped(*orders[1]));
    EXPECT_EQ(pier.Current(), orders[2]);
    EXPECT_TRUE(OrderUtils::IsOpen(*orders[3]));
    EXPECT_TRUE(lucas.IsInTheWay());
    Wait(1);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogLucas")) << "his order has ended";
}

TEST_F(CustomerTest, AnArrowLeadsBackFromWhereTheGoodsAreMade) {
    Open();
    The<PaddlerBehaviour>("lucas").Activate();
    Wait(1);
    GoTo::ProduceProduct(*ProjectUtils::GetProductDataById("sugar"));  // what a tap on a product does, for a fixed product
    Until("the way back", [this] { return !DialogSystem::IsOpen("DialogLucas") && CanTouch("indicator_lucas"); });
    Tap("indicator_lucas");
    Until("Lucas's window", [] { return DialogSystem::IsOpen("DialogLucas"); });
    Wait(1);
    EXPECT_FALSE(Sees("indicator_lucas"));
}

TEST_F(CustomerTest, ATapOnCoinsShowsNoMessageAndLeadsNowhere) {
    Open();
    The<PaddlerBehaviour>("lucas").Activate();
    Wait(1);
    Tap("DialogLucas/MoneyElement");
    Wait(0.5f);
    EXPECT_FALSE(GameUI::Here()->UiInfoText->Host().Active()) << "no message that coins are missing";
    UIUtils::UseDialogBuyItem({{"coins", 5000}}, {});
    Wait(1);
    Tap("DialogBuyItem/coins");
    Wait(0.5f);
    EXPECT_TRUE(DialogSystem::IsOpen("DialogBuyItem"));
}

TEST_F(CustomerTest, WithoutAConnectionCustomersWait) {
    Open();
    UntilAnswered();
    const std::string before = ToJson(Player().Consums) + ToJson(Player().Orders);
    SendBoatWithoutConnection();
    Wait(1);
    Moments::Clear();
    Operations::Restart();
    Wait(10);
    isCutOff = false;
    Until("farm");
    EXPECT_EQ(before, ToJson(Player().Consums) + ToJson(Player().Orders)) << "the server never got the request";

    DialogSystem::CloseAll(true);
    SendBoatWithoutConnection();
    Wait(300);
    EXPECT_TRUE(DialogSystem::IsOpen("DialogNetworkError"));
    isCutOff = false;
    UntilAnswered();
    Wait(1);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogNetworkError"));
    EXPECT_TRUE(The<BoatPierBehaviour>("pier").IsReward()) << "the time without a connection counts for the boat";
}

TEST_F(CustomerTest, LucasPaddlesAwayAndComesBackWithANewOrder) {
    Open();
    auto& lucas = The<PaddlerBehaviour>("lucas");
    const Object& boat = *lucas.View().Get<PaddlerView>()->MovedObject;
    const Vec3 home = boat.WorldPosition();
    const auto order = OrderOf("lucas");
    const std::string words = OrderUtils::GetWords(*order);
    lucas.Activate();
    Tap("ButtonComplete");
    UntilAnswered();
    EXPECT_EQ(900 + order->Rewards[1].Amount, Amount("coins"));
    const auto at = [&](std::int64_t second) {  // the boat's distance from home, `second` seconds after it left
        Wait(float(double(order->Recreate.StartTime + second) - GameClock::ExactNow()));
        return (boat.WorldPosition() - home).xy().Length();
    };
    const float halfWay = at(5), far = at(11);
    EXPECT_NEAR(halfWay / far, 0.5f, 0.05f);
    EXPECT_NEAR(at(order->Recreate.Duration - 5) / far, 0.5f, 0.05f) << "Lucas is coming back";
    Wait(8);
    UntilAnswered();
    EXPECT_NE(order->Id, OrderOf("lucas")->Id);
    EXPECT_NE(order->Products[0].Type, OrderOf("lucas")->Products[0].Type);
    EXPECT_NE(words, OrderUtils::GetWords(*OrderOf("lucas")));
    EXPECT_LT((boat.WorldPosition() - home).xy().Length(), 0.01f);
}

// A place stays free when an order asked for something that has left the configuration.
TEST_F(CustomerTest, ANewOrderTakesThePlaceOfTheOneThatItReplaces) {
    Open();
    const auto all = Player().Orders;
    const auto places = PierOrders::ByPlace();
    std::erase(Player().Orders, places[0]);
    PierOrders::Rebind();
    const auto next = std::make_shared<Net::AuthResponse::Order>(*places[2]);
    next->Id = 1'000'000;
    std::ranges::replace(Player().Orders, places[2], next);
    PierOrders::Rebind();
    EXPECT_FALSE(PierOrders::ByPlace()[0]);
    EXPECT_EQ(PierOrders::ByPlace()[2], next);
    Player().Orders = all;
}

TEST_F(CustomerTest, ADoubleTapTouchesNothingBehindTheWindow) {
    Open();
    auto& lucas = The<PaddlerBehaviour>("lucas");
    lucas.Activate();
    Wait(0.5f);
    const Vec2 button = PointOf("DialogLucas/ButtonComplete");
    Tap("DialogLucas/ButtonClose");
    Wait(0.5f);
    Find("mill");
    Drag({720, 300}, Vec2{720, 300} + button - PointOf("mill"));
    Wait(1);
    lucas.Activate();
    Wait(0.5f);
    Tap(button);
    Wait(0.1f);
    Tap(button);
    Wait(0.5f);
    EXPECT_FALSE(Windows::IsAnyOpen());
    Tap(button);
    Wait(0.5f);
    EXPECT_TRUE(PanelSystem::IsOpen("PanelActions")) << "the mill is under the finger";
    UntilAnswered();
}

TEST_F(CustomerTest, ADoubleTapEndsOneOrderOnly) {
    Open();
    const auto tapTwice = [this](const char* button) {
        Wait(0.5f);
        const Vec2 at = PointOf(button);
        Tap(at), Wait(0.15f), Tap(at);
        UntilAnswered();
    };
    auto& pier = The<BoatPierBehaviour>("pier");
    pier.Activate();
    tapTwice("ButtonSkip");
    EXPECT_EQ(1, std::ranges::count_if(PierOrders::ByPlace(), [](auto& one) { return one && OrderUtils::IsSkipped(*one); }));
    Tap("ButtonComplete");
    UntilAnswered();
    Wait(float(OrderUtils::GetTimeLeft(*pier.Current(), GameClock::Now())) + 2);
    DialogSystem::Open("DialogBoatPier");
    tapTwice("ButtonGetReward");
    EXPECT_FALSE(pier.Current()) << "the boat waits for the next order";
}

TEST_F(CustomerTest, EachPlayerOfADeviceIsGreeted) {
    Open();
    const auto firstWords = [](std::int64_t player) {
        const std::int64_t me = std::exchange(Player().ShortUid, player);
        Net::AuthResponse::Order order;
        order.Customer = "lucas";
        order.Id = player;
        const std::string words = OrderUtils::GetWords(order);
        Player().ShortUid = me;
        return words;
    };
    EXPECT_EQ(firstWords(1001), firstWords(1002));
}

TEST_F(CustomerTest, IrmaTellsAnotherPartOfHerStoryAtEachOrder) {
    Open();
    Net::AuthResponse::Order order;
    order.Customer = "irma";
    std::set<std::string> told;
    for (std::int64_t served = 1; served <= 20; ++served) {
        ProjectUtils::SetPlayerCustomLong(CustomKey::CounterOf("irma"), served);
        told.insert(LocalizeManager::Get(OrderUtils::GetThanks(order)));
    }
    Player().Custom.erase("irma_counter");
    EXPECT_EQ(20u, told.size());
    order.Customer = "lucas";
    EXPECT_EQ("", OrderUtils::GetThanks(order)) << "Lucas says nothing";
}

TEST_F(CustomerTest, TheDeliveryBoatBringsGoodsToBuy) {
    Open();
    Until("the invitation", [] { return DialogSystem::IsOpen("DialogBoatRentalBegin"); });
    Tap("ButtonTry");
    Until("the goods", [&] { return CanTouch("apple"); });
    Tap("apple");
    Tap("BtnGo");
    UntilAnswered();
    Wait(12);
    The<BoatRentalBehaviour>("delivery").Activate();
    Tap("Choice2/ButtonBuy");
    UntilAnswered();
    The<BoatRentalBehaviour>("delivery").RewardDelivery(2);  // as a second quick tap would
    EXPECT_GT(Amount("apple"), 90);
    EXPECT_EQ(900 - (Amount("apple") - 90) * 12, Amount("coins"));
    The<BoatRentalBehaviour>("delivery").Activate();
    Until("the pause", [&] { return Sees("NextGoTimer"); });
}

TEST_F(CustomerTest, TheDeliveryBoatInvitesEachPlayerOfADevice) {
    Open();
    const auto invites = [] { return DialogSystem::IsOpen("DialogBoatRentalBegin"); };
    Until("the invitation", invites);
    const std::int64_t first = Player().ShortUid;
    DataStoreManager::Instance().ClearOptions();
    DataStoreManager::Instance().Options().IsStoryShowed = true;
    Global::Instance()->IsLoggedIn = false;
    Operations::Restart();
    Until("the invitation of the second player", [&] { return Session::Mine() && Player().ShortUid != first && invites(); });
}

TEST_F(CustomerTest, TheQueuedInvitationIsDroppedWhenTheDeliveryBoatHasLeft) {
    Open();
    DialogSystem::Open("DialogShop");
    Wait(4);  // the invitation waits in the queue
    ASSERT_GT(DialogSystem::Here()->Queued(), 0u);
    EXPECT_FALSE(Global::Instance()->BoatRentalBeginDialogIsShown) << "it hasn't been shown yet";
    The<BoatRentalBehaviour>("delivery").BeginFree();
    UntilAnswered();
    DialogSystem::CloseAll(true);
    Until("the queue to be empty", [] { return DialogSystem::Here()->Queued() == 0; });
    Wait(1);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogBoatRentalBegin"));
}

TEST_F(CustomerTest, ALateAnswerClosesNoOtherWindow) {
    Open();
    UntilAnswered();
    SendBoatWithoutConnection();
    Wait(1);
    DialogSystem::Open("DialogShop");
    Wait(1);
    isCutOff = false;
    UntilAnswered();
    Wait(1);
    EXPECT_TRUE(The<BoatPierBehaviour>("pier").IsInTheWay());
    EXPECT_TRUE(DialogSystem::IsOpen("DialogShop")) << "the player has opened the shop meanwhile";
}

TEST_F(CustomerTest, ALateAnswerDoesNotMoveTheViewBackToTheBoat) {
    Open();
    UntilAnswered();
    SendBoatWithoutConnection();
    Wait(2);
    Drag({500, 500}, {900, 300}, 0.3f);
    Wait(1);
    const Vec2 before = CameraPosition();
    isCutOff = false;
    UntilAnswered();
    Wait(2);
    EXPECT_TRUE(The<BoatPierBehaviour>("pier").IsInTheWay());
    EXPECT_LT((CameraPosition() - before).Length(), 0.1f);
}

TEST_F(CustomerTest, ALateAnswerDoesNotReopenTheWindowOfTheDeliveryBoat) {
    Open();
    UntilAnswered();
    DialogSystem::Open("DialogBoatRental");
    Wait(1);
    isCutOff = true;
    Tap("Offer2/ButtonHire");
    Tap("Offer2/ButtonHire");
    DialogSystem::CloseAll(true);
    DialogSystem::Open("DialogShop");
    Wait(1);
    isCutOff = false;
    UntilAnswered();
    Wait(1);
    EXPECT_EQ(15, Amount("ruby"));
    EXPECT_TRUE(DialogSystem::IsOpen("DialogShop"));
}

// The player closes a window after their decision and opens it again before the server has answered.
TEST_F(CustomerTest, ALateAnswerClosesTheWindowThatTheDeliveryBoatNoLongerNeeds) {
    Open();
    UntilAnswered();
    auto& boat = The<BoatRentalBehaviour>("delivery");
    const struct {
        const char *window, *choice, *button;
    } kDecisions[] = {{"DialogBoatRentalBegin", nullptr, "ButtonTry"},
                      {"DialogBoatRentalProduct", "apple", "BtnGo"},
                      {"DialogBoatRentalGetCount", nullptr, "Choice1/ButtonBuy"}};
    for (const auto& [window, choice, button] : kDecisions) {
        Wait(12);  // until the boat is back
        boat.Activate();
        Wait(1);
        if (choice) Tap(choice);
        isCutOff = true;
        Tap(button);
        DialogSystem::CloseAll(true);
        boat.Activate();
        Wait(1);
        ASSERT_TRUE(DialogSystem::IsOpen(window)) << window;
        isCutOff = false;
        UntilAnswered();
        Wait(1);
        EXPECT_FALSE(DialogSystem::IsOpen(window)) << window;
    }
}

}  // namespace
