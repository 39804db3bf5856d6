#include "FarmContent.h"
#include "PlayedTest.h"
#include "game/adverts/AdvertisingManager.h"
#include "platform/Adverts.h"

namespace {

struct AdvertsOnTheFarm : PlayedTest {
    AdvertsOnTheFarm() {
        content.Change("constDatas", R"("advInterstitialIntervalTrigger", "value": 900)",
                       R"("advInterstitialIntervalTrigger", "value": 20)");
        Files::Write(Files::Data("remote.json"), R"({"AttributionNetworkCampaigns": [{"N": "organic", "C": "none"}]})");
        OpenServer(0, content.Path);
        EnterFarm();
    }
    void OpenAndClose(const std::string& window) {
        Open(window);
        Wait(0.5f);
        Tap("ButtonClose");
    }

    FarmContent content{R"({"name": "Ann", "level": 8, "regions": ["_0"], "oneoff": ["market_buy"],
        "custom": {"barnCapacity": 50, "siloCapacity": 50, "theaterGiftSlot": 3, "advCounter": 1}, "consums": {"coins": 100},
        "builds": [{"type": "barn", "x": 52, "y": -12}]})"};
};

}  // namespace

TEST_F(AdvertsOnTheFarm, ABreakComesAfterAPauseAndIsAnnounced) {
    OpenAndClose("DialogOptions");
    Wait(1);
    EXPECT_FALSE(Sees("AdvInterstitialTimer")) << "too early";
    Wait(20);
    OpenAndClose("DialogOptions");
    Until("the countdown", [&] { return Sees("AdvInterstitialTimerText"); }, 3);

    AdvertisingManager::Instance()->TryShowRewardedIfReady({}, {});
    Until("an advert that pays", Adverts::IsOnScreen);
    Until("its end", [] { return !Adverts::IsOnScreen(); });
    Wait(8);
    EXPECT_FALSE(Adverts::IsOnScreen() || Sees("AdvInterstitialTimerText")) << "it stands for the break";

    Wait(12);
    OpenAndClose("DialogOptions");
    Until("the break", Adverts::IsOnScreen, 8);
    Tap("CloseAdvert");
    Wait(1);
    OpenAndClose("DialogOptions");
    Wait(7);
    EXPECT_FALSE(Adverts::IsOnScreen()) << "the next pause";
}
