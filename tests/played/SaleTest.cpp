#include "FarmContent.h"
#include "PlayedTest.h"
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
    void Open(const std::vector<std::string>& ids = {"starter"}) {
        std::string offers;
        for (const std::string& id : ids)
            offers += std::string(offers.empty() ? "[" : ",") + R"({"id": ")" + id + R"(", "storeId": "sale_)" + id +
                      R"(", "type": "constant", "isEnabled": true, "prob": 1, "duration": 200, "maxPayment": 9, "skipDelay": 1000,
                      "boughtDelay": 1000, "benefit": 0.5, "prices": [{"platform": "android", "amount": 1}],
                      "items": [{"type": "ruby", "amount": 80}, {"type": "golden_tree", "amount": 1}]})";
        content.Write("saleDatas", offers + "]");
        OpenServer(0, content.Path);
        EnterFarm();
        EXPECT_FALSE(DialogSystem::IsOpen("DialogSale")) << "the player sees the farm first";
        UntilAnOfferOpens();
    }
    void UntilAnOfferOpens() {
        Until("the offer", [] { return DialogSystem::IsOpen("DialogSale"); }, 20);
        Wait(1);
    }
    static Net::AuthResponse::Sales& Sales() { return *Player().Sales; }

    FarmContent content{{.Level = 10, .Consums = {{"coins", 100}, {"ruby", 5}}, .Builds = {{52, -12, "barn"}}}};
};

}  // namespace

TEST_F(SaleTest, AnOfferOpensByItselfAndCanBeBoughtOnce) {
    Open();
    EXPECT_FALSE(Sales().Slots.at("constant").IsNew);
    Reopen();
    Until("farm");
    Wait(20);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogSale")) << "it opens by itself once a day";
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

TEST_F(SaleTest, ABoughtBuildingWaitsWhileThePlayerDoesSomethingElse) {
    Open();
    Tap("ButtonClose");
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
    Until("the tree on the farm", [] { return Player().Builds.back()->Type == "golden_tree"; });
}

TEST_F(SaleTest, AnExpiredOfferHasALastChanceAndComesAgainLater) {
    Open();
    EXPECT_FALSE(Sees("Last chance!"));
    Tap("ButtonClose");
    Tap("ButtonShop");
    Until("the end of the offer", [] { return Sales().LastChance.has_value(); }, 200);
    Wait(20);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogSale")) << "the player is in the shop";
    EXPECT_TRUE(Sales().LastChance) << "the last chance hasn't been shown yet";
    Tap("ButtonClose");
    UntilAnOfferOpens();
    EXPECT_TRUE(Sees("Last chance!"));
    EXPECT_TRUE(Sees("$2")) << "the price without the offer";
    EXPECT_FALSE(Sales().LastChance);
    Wait(200);
    EXPECT_TRUE(DialogSystem::IsOpen("DialogSale")) << "the last chance has no time limit";

    Tap("ButtonClose");
    Wait(1);
    EXPECT_FALSE(Sees("starter"));
    SkipTime(1000);
    Until("starter");
}

TEST_F(SaleTest, AllWindowsThatOpenByThemselvesComeInTurn) {
    for (const std::string what : {"NewSale", "PiggyBank", "LuckyCoin"}) content.SetConst("show" + what + "OnStartMinLevel", "1");
    content.SetConst("luckyCoinDuration", "200000");
    content.SetAfter("luckyCoinDatas", "\"minSessionStartTimer\": ", "0");
    content.SetAfter("luckyCoinDatas", "\"maxSessionStartTimer\": ", "0");
    content.SetAfter("piggyBankDatas", "\"harvest_crops\": ", "150");
    content.SetFarm(
        {.Level = 10, .Custom = {{"luckyCoinTimer", 1}}, .Builds = {{52, -12, "barn"}, {46, -18, "field", "wheat", 0}}});
    Open({"first", "second"});
    Tap("ButtonClose");
    Tap("field"), Tap("sickle");
    Until("the coin", [] { return DialogSystem::IsOpen("DialogLuckyCoin"); });
    Tap("ButtonSpin");
    Wait(9);

    Reopen([&] { server->SkipTime(86400); });
    Until("farm");
    for (const char* sign : {"Last chance!", "Special offer", "Piggy bank", "Lucky coin"}) {
        Until(sign);
        Wait(1);
        Tap("ButtonClose");
        Wait(1);
    }
    Wait(20);
    EXPECT_EQ(DialogSystem::OpenedCount(), 0) << "only one new offer opens by itself each day";
}
