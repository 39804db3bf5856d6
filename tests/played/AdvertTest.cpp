#include <optional>

#include "FarmContent.h"
#include "PlayedTest.h"
#include "engine/Files.h"
#include "game/AnalyticsTest.h"
#include "game/adverts/AdvertisingManager.h"
#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/orders/BoatPierBehaviour.h"
#include "game/orders/PierOrders.h"
#include "game/ui/DialogSystem.h"
#include "platform/Adverts.h"
#include "records/Progress.h"
#include "records/static/Orders.h"
#include "rules/Rewards.h"
#include "server/GameServer.h"

namespace {

struct AdvertsOnTheFarm : PlayedTest {
    AdvertsOnTheFarm() {
        content.SetConst("advInterstitialIntervalTrigger", "20");
        content.SetConst("noadsOfferEnable", "false");
        content.SetConst("advTheaterInterval", "20");
        // Only players who came from one of these campaigns see interstitials.
        Files::Write(Files::Data("remote.json"), R"({"AttributionNetworkCampaigns": [{"N": "organic", "C": "none"}]})");
        OpenServer(0, content.Path);
        EnterFarm();
    }
    void OpenAndClose(const std::string& window) {
        Open(window);
        Wait(0.5f);
        Tap("ButtonClose");
    }

    FarmContent content{{.Level = 8,
                         .Consums = {{"coins", 100}},
                         .Custom = {{"theaterGiftSlot", 3}, {"advCounter", 1}},
                         .Oneoff = {"market_buy"},
                         .Builds = {{52, -12, "barn"}, {50, -17, "ad_theater"}, {46, 3, "pier"}}}};
};

}  // namespace

TEST_F(AdvertsOnTheFarm, AnInterstitialComesAfterAPauseAndIsAnnounced) {
    OpenAndClose("DialogOptions");
    Wait(1);
    EXPECT_FALSE(Sees("AdvInterstitialTimer")) << "the pause isn't over";
    Wait(20);
    OpenAndClose("DialogOptions");
    Until("the countdown", [&] { return Sees("AdvInterstitialTimerText"); }, 3);

    AdvertisingManager::Instance()->TryShowRewardedIfReady({}, {});
    Until("the advert for a reward", Adverts::IsOnScreen);
    Until("the end of the advert", [] { return !Adverts::IsOnScreen(); });
    Wait(8);
    EXPECT_FALSE(Adverts::IsOnScreen() || Sees("AdvInterstitialTimerText"))
        << "the advert for a reward counts as the interstitial";

    Wait(12);
    OpenAndClose("DialogOptions");
    Until("the interstitial", Adverts::IsOnScreen, 8);
    Tap("CloseAdvert");
    Wait(1);
    OpenAndClose("DialogOptions");
    Wait(7);
    EXPECT_FALSE(Adverts::IsOnScreen()) << "the next pause has begun";
}

TEST_F(AdvertsOnTheFarm, TheTheaterPaysForEachAdvertThatIsWatchedToItsEnd) {
    const auto tries = [] { return ProjectUtils::GetPlayerCustomLong(Player(), Custom::AdvTheaterCounter); };
    const auto present =
        Rewards::FindGift(MyFarm(),
                          "adv_theater_" + std::to_string(ProjectUtils::GetPlayerCustomLong(Player(), Custom::TheaterGiftSlot)))
            ->Gifts.at(0);
    const std::int64_t before = Amount(present.Type);

    const auto start = [&] {
        Until("the offer of an advert", [&] {
            Tap("ad_theater");
            Wait(0.5f);
            return Sees("ButtonStartAdv");
        });
        Tap("ButtonStartAdv");
    };
    const auto begin = [&] {
        start();
        Until("the advert", Adverts::IsOnScreen, 4);
    };
    Files::Write(Files::Data("adverts.json"), R"({"plays": "error"})");
    Wait(1.1f);  // the file is read at most once a second
    start();
    Until("the error message", [] { return DialogSystem::IsOpen("DialogError"); }, 5);
    UntilAnswered();
    EXPECT_EQ(0, tries()) << "an advert that fails to start doesn't count";
    Tap("ButtonClose");
    Files::Remove(Files::Data("adverts.json"));
    Wait(1.1f);

    begin();
    Tap("ButtonGetReward");
    Wait(1);
    EXPECT_EQ(before + present.Min, Amount(present.Type));
    EXPECT_EQ(1, tries());
    Tap("ad_theater");
    Wait(1);
    EXPECT_FALSE(Sees("ButtonStartAdv")) << "the theatre makes a pause between two adverts";

    begin();
    Tap("CloseAdvert");
    Until("the answer", [&] { return tries() == 2; }, 5);
    EXPECT_FALSE(Sees("ButtonGetReward"));
    EXPECT_EQ(before + present.Min, Amount(present.Type));

    begin();
    Wait(4);
    isCutOff = true;  // before the advert ends, because the server replies at once
    Until("the end of the advert", [] { return !Adverts::IsOnScreen(); });
    Tap("ButtonMoveBuildings");
    Until("the moving of buildings", [] { return Game::Here()->GameMode == GameMode::BuildingMove; });
    isCutOff = false;
    Until("the late answer", [&] { return tries() == 3; });
    Wait(1);
    EXPECT_EQ(Game::Here()->GameMode, GameMode::BuildingMove) << "a window would end the moving of buildings";
    EXPECT_EQ(before + 2 * present.Min, Amount(present.Type));
}

TEST_F(AdvertsOnTheFarm, TheTheaterSaysWhenThereAreNoAdverts) {
    content.SetConst("advMinLevel", "1000");  // so there are no adverts for anybody
    Reopen([&] { OpenServer(0, content.Path); });
    Until("farm");
    Wait(12);
    Tap("ad_theater");
    const auto* told = BuildingUtils::GetBuildingByType("ad_theater")->View.Host().GetInChildren<InfoText>();
    EXPECT_TRUE(told && told->Host().Active());
    EXPECT_FALSE(Sees("ButtonStartAdv"));
}

TEST_F(AdvertsOnTheFarm, AQueuedWindowWaitsUntilThePlayerIsBackFromAnAdvert) {
    OpenAndClose("DialogOptions");
    Wait(12);  // there is a pause between windows that open by themselves
    AdvertisingManager::Instance()->TryShowRewardedIfReady({}, {});
    Until("the advert", Adverts::IsOnScreen);
    DialogSystem::ToQueue("DialogRating");
    Until("the end of the advert", [] { return !Adverts::IsOnScreen(); });
    Wait(3);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogRating")) << "it would open under the player's finger";
    Until("the queued window", [] { return DialogSystem::IsOpen("DialogRating"); });
}

TEST_F(AdvertsOnTheFarm, AChosenAdvertReplacesTheInterstitial) {
    Wait(20);
    OpenAndClose("DialogOptions");
    Until("the countdown", [&] { return Sees("AdvInterstitialTimerText"); }, 3);
    Wait(4);
    std::optional<bool> earned;
    AdvertisingManager::Instance()->TryShowRewardedIfReady({}, [&](bool watched) { earned = watched; }, 2);
    Wait(1.8f);
    EXPECT_FALSE(Adverts::IsOnScreen()) << "the countdown has ended, but the interstitial gives way";
    Until("the advert", Adverts::IsOnScreen, 2);
    Tap("CloseAdvert");
    OpenAndClose("DialogOptions");
    Wait(7);
    EXPECT_EQ(earned, false);
    EXPECT_FALSE(Adverts::IsOnScreen()) << "no interstitial right after an advert, even if that was closed early";
}

TEST_F(AdvertsOnTheFarm, AnAdvertPaysForAnOrderAtThePier) {
    auto& pier = *BoatPierBehaviour::Here();
    pier.Skip(PierOrders::ByPlace()[0]);
    Until("an order with an advert", [&] { return !Player().AdvGifts.empty(); }, 400);
    const auto before = Amount("coins");
    pier.Activate();
    Tap("Order1");
    Tap("ButtonComplete");
    Until("the advert", Adverts::IsOnScreen, 4);
    Until("the end of the advert", [] { return !Adverts::IsOnScreen(); });
    Until("the coins", [&] { return Amount("coins") > before; }, 5);
    EXPECT_TRUE(Player().AdvGifts.empty()) << "no advert is offered for the next order";
    const std::string told = AnalyticsTest::Told({"analytics"});
    EXPECT_NE(told.find("[Action name = pier reward] [Object name = advertising]"), told.npos) << told;
}
