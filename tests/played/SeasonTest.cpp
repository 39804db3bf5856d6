#include <chrono>

#include "FarmContent.h"
#include "app/InsideServer.h"
#include "base/Clock.h"
#include "engine/Http.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/core/Global.h"
#include "game/map/Act.h"
#include "game/map/Game.h"
#include "game/seasons/Seasons.h"
#include "game/shop/MultiStoreManager.h"
#include "game/ui/DialogSystem.h"
#include "platform/AppStoreClient.h"
#include "played/TestWithBob.h"
#include "records/Progress.h"
#include "records/requests/Progress.h"
#include "records/requests/Shop.h"

namespace {

struct SeasonTest : TestWithBob {
    // Opens the farm on the next day with this date.
    void Open(unsigned month, unsigned day) {
        content.SetConst("seasonMinLevel", "5");
        OpenServer(0, content.Path);
        SkipTo(month, day);
        EnterFarm();
    }
    void SkipTo(unsigned month, unsigned day) {
        using namespace std::chrono;
        const sys_seconds now{seconds(server->Now())};
        sys_seconds then = sys_days(year_month_day(floor<days>(now)).year() / month / day);
        if (then <= now) then = sys_days((year_month_day(floor<days>(now)).year() + years(1)) / month / day);
        server->SkipTime((then - now).count());
    }
    void SkipToMidnight() {
        Global& global = *Global::Instance();
        SkipTime(global.TimeNextDayBegin() - global.Time() + 1);
    }
    void ComeBack(unsigned month, unsigned day) {
        UntilAnswered();
        SkipTo(month, day);
        Reopen();
        Until("farm");
    }
    void BuyTasks() {
        for (const auto& task : std::vector(Mine().Stages[std::size_t(Mine().Stage)].Tasks)) {
            Tap(task.TaskId + "/ButtonSkip");
            Tap("ButtonBuy");
            Until("the task", [&] { return !DialogSystem::IsOpen("DialogBuyTask") && !Sees(task.TaskId + "/ButtonSkip"); });
        }
    }
    void BobJoinsTheSeason() { Bob().Send(Requests::SeasonUpdateSeasons{}); }
    static Net::AuthResponse::Season& Mine() { return *Player().Season; }

    FarmContent content{{.Level = 6,
                         .Consums = {{"coins", 100}, {"ruby", 500}, {"season_pass_gift_ticket", 1}},
                         .Custom = {{"barnCapacity", 500}, {"siloCapacity", 500}},
                         .CustomNow = {"autoGrassTimer", "giftTimer"},
                         .Builds = {{50, -16, "field", "wheat", 0}}}};
};

}  // namespace

TEST_F(SeasonTest, LeadsFromItsAnnouncementToTheNextSeason) {
    Open(4, 18);
    Until("the news", [&] { return CanTouch("ButtonOk"); });
    EXPECT_EQ(TextOf("DialogSeasonInfo/Title"), "Spring garden");
    Tap("ButtonOk");
    Until("the stages", [] { return DialogSystem::IsOpen("DialogSeasonLevel"); });
    EXPECT_TRUE(Sees("Stage3/StageLocked/Opens")) << "the third stage opens two days later";
    BuyTasks();
    ASSERT_EQ(Mine().Stage, 1);
    const std::int64_t coins = Amount("coins");
    isCutOff = true;
    Tap("Stage1/StageDone/ButtonGetFree");
    Tap("ButtonPass");
    Tap("BankSeasonTicket");
    isCutOff = false;
    Until("the reward", [&] { return Amount("coins") == coins + Mine().Stages[0].Reward[0].Amount; });
    Until("the pass, for which the ticket was used before the server had answered", [] { return Mine().SeasonPass; });
    Tap("Stage1/StageDone/ButtonGetPass");
    Until("the second reward", [] { return Mine().Stages[0].Xrewarded; });
    EXPECT_EQ(TextOf("ButtonPass"), "More stages") << "the player has the pass";
    BuyTasks();
    ASSERT_EQ(Mine().Stage, 2);

    ComeBack(5, 6);
    const Consum owed = Mine().Stages[1].Xreward[0];
    const std::int64_t before = Amount(owed.Type);
    Tap("ButtonGetReward");
    Until("the reward of the last season", [&] { return Amount(owed.Type) == before + owed.Amount; });
    EXPECT_FALSE(Player().Season);
    Until("the news of the next", [&] { return CanTouch("ButtonOk"); });
    EXPECT_EQ(TextOf("DialogSeasonInfo/Title"), "Lantern festival");

    ComeBack(5, 7);
    Tap("ButtonOk");
    Until("its stages", [] { return DialogSystem::IsOpen("DialogSeasonLevel"); });
    EXPECT_EQ(Mine().Id, "lantern_festival");
    EXPECT_FALSE(Mine().SeasonPass);
}

TEST_F(SeasonTest, ItsLastRewardsCountOnceInTheNextSeason) {
    Open(2, 1);
    Tap("ButtonOk");
    BuyTasks();
    const Consum owed = Mine().Stages[0].Reward[0];
    ASSERT_EQ(owed.Type, "coins");
    ComeBack(2, 9);
    Tap("ButtonGetReward");
    Until("the next season", [] { return Player().Season && Mine().Id == "letters_of_love"; });
    const auto& tasks = Mine().Stages[1].Tasks;
    const auto earned = std::ranges::find(tasks, "earn_coins", &Net::AuthResponse::SeasonTask::TaskId);
    ASSERT_NE(earned, tasks.end());
    EXPECT_EQ(earned->Counter, std::min(owed.Amount, earned->Amount));
}

TEST_F(SeasonTest, ClosingTheWindowOfItsEndAlsoLeadsToTheNextSeason) {
    Open(4, 18);
    Tap("ButtonOk");
    Tap("ButtonClose");
    ComeBack(5, 7);
    Until("the window of its end", [&] { return CanTouch("ButtonGetReward"); });
    EXPECT_EQ(TextOf("ButtonSeason"), "Spring garden Over");
    Tap("ButtonClose");
    Until("the next season", [&] { return CanTouch("ButtonOk"); });
    EXPECT_EQ(TextOf("DialogSeasonInfo/Title"), "Lantern festival");
}

TEST_F(SeasonTest, TheNextSeasonIsAnnouncedOnceToAQuickPlayer) {
    Open(5, 5);
    Tap("ButtonOk");
    Tap("ButtonClose");
    Wait(1);
    SkipToMidnight();
    Until("the end of the season", [&] { return TextOf("ButtonSeason") == "Spring garden Over"; });
    Tap("ButtonSeason");  // before the window opens by itself
    Tap("ButtonGetReward");
    Until("the news of the next", [&] { return CanTouch("ButtonOk"); });
    EXPECT_EQ(TextOf("DialogSeasonInfo/Title"), "Lantern festival");
    Tap("ButtonOk");
    Wait(15);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogSeasonInfo"));
}

TEST_F(SeasonTest, AQuickSecondTapBuysNoTask) {
    Open(4, 18);
    Tap("ButtonOk");
    Tap("ButtonSkip");
    const Vec2 buy = PointOf("ButtonBuy");
    Key("Escape");
    Wait(1);
    Tap("ButtonSkip"), Tap(buy);
    Wait(1);
    EXPECT_TRUE(DialogSystem::IsOpen("DialogBuyTask"));
    EXPECT_EQ(Amount("ruby"), 500);
}

TEST_F(SeasonTest, ATaskThatWasJustDoneCostsNothing) {
    content.SetAfter("seasonTasksDatas", R"("harvest_crops", "fromLevel": 5, "toLevel": 10, "min": )", "1");
    content.SetAfter("seasonTasksDatas", R"("harvest_crops", "fromLevel": 5, "toLevel": 10, "min": 1, "max": )", "1");
    Open(5, 5);
    Tap("ButtonOk");
    Tap("ButtonClose");
    Wait(1);
    Tap("field");
    isCutOff = true;
    Tap("sickle");
    SeasonUtils::DialogSeason_Open(SeasonUtils::DialogSeasonType::Level);
    Tap("harvest_crops/ButtonSkip");
    Tap("ButtonBuy");
    Wait(0.5f);
    isCutOff = false;
    Until("the harvest", [&] { return TextOf("harvest_crops/Count") == "1/1"; });
    EXPECT_FALSE(DialogSystem::IsOpen("DialogBuyTask"));
    EXPECT_EQ(Amount("ruby"), 500);
}

TEST_F(SeasonTest, AHarvestCountsAndTheSeasonEndsAtMidnight) {
    Open(5, 5);
    Tap("ButtonOk");
    Until("the stages", [] { return DialogSystem::IsOpen("DialogSeasonLevel"); });
    Tap("ButtonClose");
    Wait(1);
    Tap("field");
    Tap("sickle");
    SeasonUtils::DialogSeason_Open(SeasonUtils::DialogSeasonType::Level);  // before the server has answered
    Until("the stages again", [] { return DialogSystem::IsOpen("DialogSeasonLevel"); });
    Until("the harvest", [&] { return TextOf("harvest_crops/Count").starts_with("1/"); });
    while (Mine().Stage < 7) {  // the strip scrolls along with the stage
        Tap("ButtonSkip");
        Tap("ButtonBuy");
        Until("the task", [] { return !DialogSystem::IsOpen("DialogBuyTask"); });
    }

    Tap("ButtonSkip");  // the question is still open at midnight
    SkipToMidnight();
    Until("the end", [&] { return DialogSystem::IsOpen("DialogSeasonInfo") && !DialogSystem::IsOpen("DialogSeasonLevel"); });
    EXPECT_TRUE(Sees("ButtonGetReward"));
}

TEST_F(SeasonTest, ANewDayKeepsTheRewardsThatTheServerHasDrawn) {
    Open(4, 18);
    Tap("ButtonOk");
    Mine().Stages[5].Reward[0].Amount += 5;  // the server may have drawn more than the minimum
    const auto day = Player().Service.VisitDay;
    SkipToMidnight();
    Until("the new day", [&] { return Player().Service.VisitDay > day; });
    EXPECT_EQ(Mine().Stages[5].Reward[0].Amount, server->PlayerOf()->Season->Stages[5].Reward[0].Amount + 5);
    Mine().Stages[5].Reward[0].Amount -= 5;
}

TEST_F(SeasonTest, ThePassIsSoldTogetherWithTheNextStages) {
    content.Change("seasonDatas", R"("designId": "japan")", R"("designId": "without pictures")");  // falls back to the usual look
    Open(5, 7);
    Tap("ButtonOk");
    Tap("ButtonPass");
    Tap("BankSeasonBonus");
    DialogSystem::Get("DialogSeasonPass")->Need<Button>("BankSeasonTicket").Click();  // the player pays already
    Until("the stages", [] { return Mine().Stage == 3; });
    EXPECT_EQ(Amount("season_pass_gift_ticket"), 1);
    EXPECT_TRUE(Mine().SeasonPass);
    Until("their rewards", [&] { return CanTouch("Stage3/StageDone/ButtonGetPass"); });
    for (const char* button : {"ButtonGetPass", "ButtonGetFree"})  // the second before the answer about the first
        DialogSystem::Get("DialogSeasonLevel")->Need("Stage3").Need<Button>(button).Click();
    Until("both", [] { return Mine().Stages[2].Rewarded && Mine().Stages[2].Xrewarded; });
    EXPECT_FALSE(Sees("ButtonPass")) << "neither the pass nor stages are left to buy";
}

TEST_F(SeasonTest, WithoutAStoreOnlyTheTicketIsOffered) {
    Open(4, 18);
    Tap("ButtonOk");
    Http::AnswerInside(kInside, [&server = *server](const HttpRequest& request) {
        return request.Url.find("/store/") == request.Url.npos ? AnswerInside(server, request) : HttpAnswer{.Status = 404};
    });
    Reopen();
    Until("farm");
    Tap("ButtonSeason");
    Tap("ButtonPass");
    Until("the offer", [&] { return CanTouch("BankSeasonTicket"); });
    EXPECT_FALSE(Sees("BankSeasonBonus"));
    Tap("BankSeasonTicket");
    Until("the pass", [] { return Mine().SeasonPass; });
    EXPECT_FALSE(Sees("ButtonPass")) << "stages can't be bought without a store";
}

TEST_F(SeasonTest, FriendsGiveEachOtherThePass) {
    Open(4, 18);
    Tap("ButtonOk");
    BobJoinsTheSeason();
    const auto paid = Bob().Pay("season_to_friend");
    Bob().Send(Requests::PlayerPurchaseIAP{.Receipt = {paid.PackageName, paid.ProductId, paid.PurchaseToken},
                                           .ForSeq = Player().ShortUid});
    Tap("ButtonPass");
    Until("the offer", [&] { return Sees("BankSeasonBonus"); });  // until the game has asked for letters
    Until("the pass", [] { return Mine().SeasonPass; });
    Until("the end of the offer", [&] { return !Sees("BankSeasonBonus"); });
    Tap("ButtonClose");
    Tap("ButtonGiftMail");
    Tap("ButtonTake");
    Until("the stages", [] { return DialogSystem::IsOpen("DialogSeasonLevel"); });
    Tap("ButtonClose");

    Visit(BobsId());
    Tap("ButtonShop");
    Tap("TabSeason");
    Tap("tulip_mill/BuyButton");
    Until("the question", [] { return DialogSystem::IsOpen("DialogSeasonPassConfirm"); });
    Global::Instance()->FullData->Player->Season->Stages[1].Xreward[0].Amount = 777;
    Tap("ButtonOk");
    Until("the offer", [&] { return Sees("BankSeasonGift"); });
    const auto amounts = DialogSystem::Get("DialogSeasonPass")->Need("SmallRewards").AllInChildren<Label>();
    EXPECT_TRUE(std::ranges::any_of(amounts, [](Label* label) { return label->Text() == "777"; }))
        << "the rewards are those of the friend";
    Tap("BankSeasonGift");
    Until("the thanks", [] { return DialogSystem::IsOpen("DialogInfo"); });
    Tap("ButtonOk");
    Wait(1);
    EXPECT_TRUE(Sees("TabSeason"));
    EXPECT_FALSE(Sees("tulip_mill")) << "it can't be given twice";
}

TEST_F(SeasonTest, NoTicketIsUsedWhenAFriendHasJustGivenThePass) {
    Open(4, 18);
    Tap("ButtonOk");
    BobJoinsTheSeason();
    isCutOff = true;
    const auto paid = Bob().Pay("season_to_friend");
    Bob().Send(Requests::PlayerPurchaseIAP{.Receipt = {paid.PackageName, paid.ProductId, paid.PurchaseToken},
                                           .ForSeq = Player().ShortUid});
    Tap("ButtonPass");
    Tap("BankSeasonTicket");
    Wait(0.5f);
    isCutOff = false;
    Until("both answers", [] { return Mine().SeasonPass && !IsAsked("season"); });
    Wait(1);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogAlfredError"));
    EXPECT_EQ(Amount("season_pass_gift_ticket"), 1);
}

TEST_F(SeasonTest, APassThatAFriendAlreadyHadIsGivenToTheNextFriend) {
    Open(4, 18);
    Tap("ButtonOk");
    Tap("ButtonClose");
    BobJoinsTheSeason();
    bool paid = false;  // for a friend who had the pass already
    AppStoreClient::Buy(*MultiStoreManager::Instance(), {.Id = "season_to_friend"}, std::to_string(Player().ShortUid),
                        [&](const auto& purchase) { paid = bool(purchase); });
    Until("the payment", [&] { return paid; });

    Visit(BobsId());
    MultiStoreManager::Instance()->TryBuy("season_to_friend", {});
    Until("the thanks", [] { return DialogSystem::IsOpen("DialogInfo"); });
}

TEST_F(SeasonTest, AnOfferForAFriendEndsWithTheSeason) {
    Open(5, 5);
    Tap("ButtonOk");
    Tap("ButtonClose");
    BobJoinsTheSeason();
    Visit(BobsId());
    Tap("ButtonSeason");
    Until("the question", [] { return DialogSystem::IsOpen("DialogSeasonPassConfirm"); });
    AdvanceClock(double(86400 - server->Now() % 86400 + 1));
    Until("the question to close", [] { return !DialogSystem::IsOpen("DialogSeasonPassConfirm"); });
}

TEST_F(SeasonTest, TheShopOffersNoPresentsThatAFriendCannotUse) {
    content.SetConst("seasonMinLevel", "5");
    OpenServer(0, content.Path);
    SkipTo(4, 18);
    BobJoinsTheSeason();
    SkipTo(5, 7);
    EnterFarm();
    Tap("ButtonOk");
    Tap("ButtonClose");

    Visit(BobsId());
    Tap("ButtonShop");
    Tap("TabSeason");
    EXPECT_TRUE(Sees("carp_pole/BuyButton"));
    EXPECT_FALSE(Sees("tea_house")) << "Bob hasn't played since the last season, so he takes no part in this one yet";

    Tap("ButtonClose");
    Global::Instance()->FullData->Player->Level = 4;
    Tap("ButtonShop");
    Until("the shop", [&] { return Sees("carp_pole"); });
    EXPECT_FALSE(Sees("carp_pole/BuyButton")) << "seasons begin with level 5";
}
