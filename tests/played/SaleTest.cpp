#include "FarmContent.h"
#include "PlayedTest.h"
#include "base/Clock.h"
#include "game/core/Session.h"
#include "game/map/Building.h"
#include "game/map/BuildingMover.h"
#include "game/map/Game.h"
#include "game/shop/MultiStoreManager.h"
#include "game/ui/DialogSystem.h"
#include "records/Buildings.h"
#include "records/Shop.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "server/GameServer.h"

namespace {

struct SaleTest : PlayedTest {
    void Open() {
        content.Write("saleDatas",
                      R"([{"id": "starter", "type": "constant", "isEnabled": true, "prob": 1, "duration": 200, "maxPayment": 9,
            "skipDelay": 1000, "boughtDelay": 1000, "benefit": 0.5, "storeId": "sale_starter", "prices": [{"platform": "android", "amount": 1}],
            "items": [{"type": "ruby", "amount": 80}, {"type": "golden_tree", "amount": 1}]}])");
        OpenServer(0, content.Path);
        EnterFarm();
        Wait(50);
        EXPECT_FALSE(DialogSystem::IsOpen("DialogSale")) << "first he sees his farm";
    }
    void SeesAnOffer() {
        Until("the offer", [] { return DialogSystem::IsOpen("DialogSale"); }, 90);
        Wait(1);
    }
    static Net::AuthResponse::Sales& Sales() { return *Player().Sales; }

    FarmContent content{{.Level = 10, .Consums = {{"coins", 100}, {"ruby", 5}}, .Builds = {{52, -12, "barn"}}}};
};

}  // namespace

TEST_F(SaleTest, AnOfferComesByItselfIsBoughtOnceAndGoes) {
    Open();
    SeesAnOffer();
    EXPECT_FALSE(Sales().Slots.at("constant").IsNew);
    Tap("ButtonClose");
    Wait(1.5f);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogSale")) << "one a day is enough";
    Tap("starter");
    Wait(1);
    Tap("ButtonBuy");
    Until("the payment", [] { return Sales().Slots.at("constant").Bought; });
    EXPECT_EQ(5 + 80, Amount("ruby"));
    Wait(2);
    EXPECT_FALSE(Sees("starter")) << "it is bought";

    Reopen();
    Until("farm");
    Wait(2);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogSale") || Sees("starter"));
}

TEST_F(SaleTest, ABoughtBuildingWaitsUntilHisHandsAreFree) {
    Open();
    Tap("ButtonShop");
    MultiStoreManager::Instance()->TryBuy("sale_starter", {});
    Until("the payment", [] { return Sales().Slots.at("constant").Bought; });
    Wait(2);
    EXPECT_TRUE(DialogSystem::IsOpen("DialogShop"));
    Game::Here()->Mover->TryBuyBuilding(*Session::Config()->FindBuild("field"));
    Wait(1);
    EXPECT_EQ(Game::Here()->MovedBuilding->Type(), "field");
    Tap("ButtonCancel");
    Wait(1);
    Tap("ButtonOK");
    Until("its place", [] { return Player().Builds.back()->Type == "golden_tree"; });
}

TEST_F(SaleTest, AnOfferThatHeLetGoComesForALastChanceAndLaterAnew) {
    Open();
    SeesAnOffer();
    EXPECT_FALSE(Sees("Last chance!"));
    Tap("ButtonClose");
    Until("its end", [] { return Sales().LastChance.has_value(); }, 200);
    Wait(20);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogSale")) << "one a day is enough";

    const auto nextDay = [&] { server->SkipTime(86400); };
    Reopen(nextDay);
    Until("farm");
    SeesAnOffer();
    EXPECT_TRUE(Sees("Last chance!"));
    EXPECT_TRUE(Sees("$2")) << "what it would cost without the offer";
    EXPECT_FALSE(Sales().LastChance);
    Wait(200);
    EXPECT_TRUE(DialogSystem::IsOpen("DialogSale")) << "it has no clock";

    Reopen(nextDay);
    Until("farm");
    SeesAnOffer();
    EXPECT_FALSE(Sees("Last chance!"));
}

TEST_F(SaleTest, AnOfferThatWaitsOverMidnightComesOnce) {
    Open();
    SeesAnOffer();
    Tap("ButtonClose");
    Until("its end", [] { return Sales().LastChance.has_value(); }, 200);
    Reopen([&] { server->SkipTime(86400); });
    Until("farm");
    Tap("ButtonShop");
    Wait(90);
    AdvanceClock(double(86400 - server->Now() % 86400));
    Wait(2);
    Tap("ButtonClose");
    SeesAnOffer();
    EXPECT_TRUE(Sees("Last chance!"));
    Tap("ButtonClose");
    Wait(90);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogSale")) << "one a day is enough";
}

TEST_F(SaleTest, ALuckyCoinThatHeFindsHasTheDay) {
    content.SetFarm(
        {.Level = 10, .Custom = {{"luckyCoinTimer", 1}}, .Builds = {{52, -12, "barn"}, {46, -18, "field", "wheat", 0}}});
    Open();
    Wait(120);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogSale"));
    Wait(480);  // it falls within the first eight minutes
    Tap("field"), Tap("sickle");
    Until("the coin", [] { return DialogSystem::IsOpen("DialogLuckyCoin"); });
    Tap("ButtonSpin");
    Wait(9);
    Tap("ButtonClose");
    Wait(90);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogSale")) << "one a day is enough";
}
