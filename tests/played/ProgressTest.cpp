#include "FarmContent.h"
#include "PlayedTest.h"
#include "base/Clock.h"
#include "game/core/Session.h"
#include "game/ui/DialogSystem.h"
#include "records/Progress.h"
#include "rules/Days.h"
#include "server/GameServer.h"

namespace {

struct ProgressTest : PlayedTest {
    // Advances the clock to the next midnight.
    void NextDay() { AdvanceClock(double(kDay - server->Now() % kDay + 2)); }

    FarmContent content{
        {.Level = 15,
         .Consums = {{"coins", 100}},
         .Custom = {{"autoGrassTimer", 1}},
         .Builds = {
             {46, -18, "guest_house"}, {55, -18, "billboard"}, {50, -18, "field", "wheat", 0}, {51, -18, "field", "wheat", 0}}}};
};

}  // namespace

TEST_F(ProgressTest, TheCalendarOpensByItselfAndBringsItsMilestone) {
    content.SetConst("dailyBonusEnable", "true");
    OpenServer(0, content.Path);
    EnterFarm();
    const auto opens = [] { return DialogSystem::IsOpen("DialogDailyBonus"); };
    Until("the calendar", opens);
    NextDay();
    Until("the calendar to close at midnight", [&] { return !opens(); });
    Until("the next day", opens);
    Wait(1);
    Tap("ButtonGetReward");
    Until("the coins", [] { return Amount("coins") == 300; });
    for (int day = 2; day <= 7; ++day) {
        NextDay();  // the first time while the present is still flying
        Until("the calendar to close", [&] { return !opens(); });
        Until("the next day", opens);
        if (day % 2)
            Tap("Day" + std::to_string(day));
        else
            Key("Escape");
        Until("the calendar to close", [&] { return !opens(); });
    }
    EXPECT_EQ(Amount("golden_key"), 3);
    EXPECT_EQ(Amount("ruby"), 10 + 8);
}

TEST_F(ProgressTest, TheGameDoesNotAskForADisabledCalendar) {
    content.SetFarm({.Level = 2, .Consums = {{"xp", 200}}, .Custom = {{"autoGrassTimer", 1}}});  // it begins with level 3
    OpenServer(0, content.Path);
    EnterFarm();
    Until("the level", [] { return DialogSystem::IsOpen("DialogNewLevel"); });
    Tap("ButtonTake");
    Until("the level of the calendar", [] { return Player().Level == 3; });
    UntilAnswered();
    Wait(1);
    EXPECT_FALSE(Session::NeedsReset()) << "a refusal would restart the game";
}

TEST_F(ProgressTest, APlayerWhoHasRatedTheGameIsNotAskedAgain) {
    content.SetFarm({.Level = 6, .Consums = {{"xp", 2000}}});  // enough for three levels, two of which ask
    OpenServer(0, content.Path);
    EnterFarm();
    for (int level = 7; level <= 9; ++level) {
        Tap("DialogNewLevel/ButtonTake");
        Until("the level", [level] { return Player().Level == level; });
    }
    const auto asks = [] { return DialogSystem::IsOpen("DialogRating"); };
    Until("the question", asks);
    Tap("DialogRating/ButtonApply");
    Until("the thanks", [&] { return !asks(); });
    Wait(15);
    EXPECT_FALSE(asks());
}

TEST_F(ProgressTest, AnAchievementIsShownAndPaidInTheGuestHouse) {
    content.Change("achievDatas", R"("need": 50)", R"("need": 2)");
    OpenServer(0, content.Path);
    EnterFarm();
    Wait(2);
    for (const char* field : {"cell 50,-18", "cell 51,-18"}) Tap(field), Tap("sickle"), Wait(1);
    Until("the notice", [] { return DialogSystem::IsOpen("DialogNewAchieves"); });
    const std::int64_t rubies = Amount("ruby");
    Tap("Achieve");
    Wait(1.5);
    Tap("green_thumb/Take");
    Until("the rubies", [&] { return Amount("ruby") == rubies + 2; });
    Wait(1.5);
    EXPECT_FALSE(Sees("green_thumb/Take"));
    Tap("DialogAchieves/ButtonClose");
    Wait(1);
}

TEST_F(ProgressTest, TheSignOfATaskLeadsThereAndPaysForIt) {
    content.Change("chainTasksDatas", R"("amount": 20)", R"("amount": 2)");
    OpenServer(0, content.Path);
    EnterFarm();
    Wait(2);
    EXPECT_EQ(TextOf("ChainTask"), "Harvest fields: 2 0/2");
    Tap("ChainTask");
    Until("the tool for the fields", [&] { return CanTouch("sickle"); });
    Tap("sickle"), Wait(1);
    Tap("cell 51,-18"), Tap("sickle");
    Until("the task to be completed", [&] { return Player().ChainTasks->InProgress.at("chain_1").IsCompleted; });
    const Vec2 view = CameraPosition(), sign = PointOf("ChainTask");
    Tap(sign), Wait(0.15f), Tap(sign);
    Until("the coins", [&] { return Amount("coins") == 220; });
    EXPECT_EQ(CameraPosition(), view) << "the second tap doesn't lead to the next task";
    EXPECT_EQ(TextOf("ChainTask"), "Send boats from the pier: 2 0/2");
}

TEST_F(ProgressTest, TheSignOfATaskOpensTheShopAtTheRightCard) {
    std::string before = "harvest_crops";
    constexpr std::pair<const char*, const char*> kCases[] = {
        {"decorate", "flower_bed"}, {"sell_different_products", "market"}, {"own_fruit_trees", "cherry_tree"}};
    content.SetFarm(
        {.Level = 15,  // at this level the player can't buy a fifth apple tree
         .Custom = {{"autoGrassTimer", 1}},
         .Builds = {{50, -18, "apple_tree"}, {51, -18, "apple_tree"}, {52, -18, "apple_tree"}, {53, -18, "apple_tree"}}});
    for (const auto& [task, kind] : kCases) {
        const auto first = [](const std::string& id) { return R"("id": "chain_1", "taskId": ")" + id + '"'; };
        content.Change("chainTasksDatas", first(before), first(task));
        before = task;
        OpenServer(0, content.Path);
        EnterFarm();
        Tap("ChainTask");
        Until(kind, [&] { return CanTouch("DialogShop/" + std::string(kind) + "/BuyButton"); });
        Until("the card to swing", [&] { return DialogSystem::Get("DialogShop")->Need(kind).Turn() != 0; });
        UntilAnswered();  // the request for new grass must reach this server, not the next one
    }
}

TEST_F(ProgressTest, TheBillboardPaysForYesterdaysContest) {
    content.Write("neighbours", "[]");
    OpenServer(0, content.Path);
    const auto contest = []() -> const auto& { return *Player().DailyRating; };
    EnterFarm();
    Until("the places", [&] { return !contest().Places.empty(); });
    // Waits for a day whose contest is about harvesting.
    for (int day = 0; day < 9 && contest().TaskId != "harvest_crops"; ++day) {
        const std::int64_t end = contest().RewardTimer;
        NextDay();
        Until("the next contest", [&] { return contest().RewardTimer > end; });
    }
    Tap("cell 50,-18"), Tap("sickle");
    Until("the score", [&] { return contest().Places.at(0).Score == 1; });
    Tap("billboard");
    Until("the contest", [] { return DialogSystem::IsOpen("DialogDailyRating"); });
    NextDay();
    Until("the window to close", [] { return !DialogSystem::IsOpen("DialogDailyRating"); });
    Wait(1);
    EXPECT_EQ(Amount("ruby"), 0) << "the reward has to be collected";
    Tap("billboard");
    Until("the result", [] { return DialogSystem::IsOpen("DialogDailyRatingReward"); });
    EXPECT_EQ(Amount("ruby"), 15);
    Wait(1);
    Tap("ButtonApply");
    Until("the next contest", [] { return DialogSystem::IsOpen("DialogDailyRating"); });
}

TEST_F(ProgressTest, TheBillboardWaitsForTheFirstContest) {
    OpenServer(0, content.Path);
    EnterFarm();
    isCutOff = true;
    DialogSystem::Open("DialogDailyRating");
    Wait(1);
    EXPECT_FALSE(Sees("DialogDailyRating/Task")) << TextOf("DialogDailyRating/Task");
    isCutOff = false;
    Until("the contest", [&] { return Sees("DialogDailyRating/Task"); });
    Wait(1);
    EXPECT_TRUE(DialogSystem::IsOpen("DialogDailyRating"));
}

TEST_F(ProgressTest, TheContestBeginsAsSoonAsItsLevelIsReached) {
    content.SetFarm(
        {.Level = 14, .Consums = {{"xp", 3000}}, .Custom = {{"autoGrassTimer", 1}}, .Builds = {{55, -18, "billboard"}}});
    OpenServer(0, content.Path);
    EnterFarm();
    Until("the level", [] { return DialogSystem::IsOpen("DialogNewLevel"); });
    Tap("ButtonTake");
    const auto isThere = [] {
        const auto& places = Player().DailyRating->Places;
        const auto own = std::ranges::find(places, Player().Uid, &Net::AuthResponse::DailyRatingData::Uid);
        return own != places.end() && own->Name == Player().Name;
    };
    Until("the player's place", isThere);
    const std::string name = Player().Name;
    DialogSystem::Open("DialogNames");
    Tap("GuestID");
    Tap("DialogNames/ButtonApply");
    Until("the player's new name", [&] { return Player().Name != name && isThere(); });
}
