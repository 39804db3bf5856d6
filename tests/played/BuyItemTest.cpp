#include "FarmContent.h"
#include "PlayedTest.h"
#include "base/Json.h"
#include "engine/ui/Button.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/shop/DialogBuyItem.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/UIUtils.h"
#include "rules/Inventory.h"

namespace {

using enum DialogBuyItem::ConfirmResult;

struct BuyItemTest : PlayedTest {
    BuyItemTest() {
        OpenServer(0, content.Path);
        EnterFarm();
    }
    // Collects all answers, so that a second one is noticed.
    auto Note(std::vector<int>& answers) {
        return [&answers](DialogBuyItem::ConfirmResult result, std::int64_t) { answers.push_back(int(result)); };
    }

    FarmContent content{{.Level = 12, .Consums = {{"coins", 10}, {"ruby", 5}, {"egg", 1}}, .Builds = {{46, -18, "mill"}}}};
};

}  // namespace

TEST_F(BuyItemTest, SellsWhatIsMissingForOnePrice) {
    int bought = 0;
    const Consums price{{"egg", 3}, {"milk", 1}};
    UIUtils::UseDialogBuyItem(price, [&](const Consums& missing) {
        ++bought;
        EXPECT_EQ(ToJson(missing), ToJson(Consums{{"egg", 2}, {"milk", 1}}));
        EXPECT_TRUE(ProjectUtils::CheckIsCanBuy(price)) << "the goods are there when the caller goes on";
    });
    EXPECT_EQ(TextOf("BtnRuby"), "3") << "2 eggs at 0.64 and milk at 1.44, rounded once";
    Wait(1);
    const Vec2 button = PointOf("BtnRuby");
    Tap(button);
    Tap(button);
    Until("the goods", [&] { return bought > 0; });
    Wait(1);
    EXPECT_EQ(bought, 1);
    EXPECT_EQ(Amount("ruby"), 2);
    EXPECT_EQ(TextOf("Ruby"), "2");
    EXPECT_EQ(Amount("egg"), 3);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogBuyItem"));
}

TEST_F(BuyItemTest, IgnoresTapsThatWereMeantForTheFarm) {
    constexpr Vec2 kMeadow{640, 200};
    const auto offer = [](const char* what) { UIUtils::UseDialogBuyItem(Consums{{what, 2}}, [](const Consums&) {}); };
    Press(kMeadow);
    offer("egg");
    Wait(0.5f);
    Release();
    Tap("BtnRuby");
    Wait(1.5f);
    EXPECT_EQ(Amount("ruby"), 5) << "the player was still dragging when the window opened";
    Tap("BtnRuby");
    UntilAnswered();
    EXPECT_EQ(Amount("ruby"), 4);

    Wait(1);
    Tap(kMeadow);
    offer("milk");
    Tap("BtnRuby");
    Wait(1);
    EXPECT_EQ(Amount("ruby"), 4) << "the player was still tapping on the map when the window opened";
    Tap("BtnRuby");
    UntilAnswered();
    EXPECT_EQ(Amount("ruby"), 1);
}

TEST_F(BuyItemTest, SellsNothingDuringAVisit) {
    Global::Instance()->IsFriendFarm = true;
    UIUtils::UseDialogBuyItem(Consums{{"egg", 3}}, [](const Consums&) {});
    Wait(1);
    EXPECT_TRUE(DialogSystem::IsOpen("DialogBuyItem"));
    EXPECT_FALSE(Sees("BtnRuby"));
    Global::Instance()->IsFriendFarm = false;
}

TEST_F(BuyItemTest, AnswersEveryCallerOnceHoweverItCloses) {
    struct Way {
        const char* why;
        std::string missing;
        std::function<void()> out;
        int answer = int(CANCEL);
    };
    const Way ways[] = {
        {"nothing is missing", "", [] {}},
        {"the close button", "egg", [&] { Tap("DialogBuyItem/ButtonClose"); }},
        {"the back key", "egg", [&] { Wait(1), Key("Escape"), DialogSystem::BackCloseLast(); }},
        {"all windows are closed at once", "egg", [] { DialogSystem::CloseAll(true); }},
        {"a tap on the egg leads to the hens", "egg", [&] { Tap("DialogBuyItem/egg"); }},
        {"for missing coins it leads to the bank", "coins", [&] { Tap("BtnBuy"); }},
        {"the market is not built", "battery", [&] { Tap("ButtonGoToMyMarket"); }},
        {"too few rubies", "sweater", [&] { Wait(1), Tap("BtnRuby"), Tap("BtnBuy"); }},
        {"another caller opens the window", "egg",
         [&] { DialogBuyItem::Ask({{"milk", 1}}, {}), Tap("DialogBuyItem/ButtonClose"); }},
    };
    for (const Way& way : ways) {
        SCOPED_TRACE(way.why);
        std::vector<int> answers;
        Global::Amounts needed;
        if (!way.missing.empty()) needed[way.missing] = 1;
        DialogBuyItem::Ask(needed, Note(answers));
        way.out();
        Wait(1);
        EXPECT_EQ(answers, std::vector{way.answer});
        EXPECT_FALSE(DialogSystem::IsOpen("DialogBuyItem"));
        DialogSystem::CloseAll(true);
    }
    EXPECT_EQ(Amount("ruby"), 5);
}

TEST_F(BuyItemTest, ARefusalGivesTheRubiesBack) {
    ProjectUtils::AddConsum("ruby", 10);  // the server knows that there are fewer
    std::vector<int> answers;
    DialogBuyItem::Ask({{"egg", 12}}, Note(answers));
    Wait(1);
    Tap("BtnRuby");
    Until("the refusal", [] { return DialogSystem::IsOpen("DialogAlfredError"); });
    EXPECT_EQ(answers, std::vector{int(CANCEL)});
    EXPECT_EQ(Amount("ruby"), 15);
    ProjectUtils::RemoveConsum("ruby", 10);
}

TEST_F(BuyItemTest, APurchaseOutlivesItsWindow) {
    std::vector<int> eggs, ignored, milk;
    bool usesTicket = false;
    DialogBuyItem::Ask({{"egg", 1}}, Note(eggs), {"submarine_box_ticket", [&] { usesTicket = true; }});
    Wait(1);
    Tap("BtnRuby");
    DialogSystem::Get<DialogBuyItem>()->Need<Button>("ButtonTicket").Click();
    EXPECT_FALSE(usesTicket) << "the egg is paid for already";
    DialogBuyItem::Ask({{"milk", 1}}, Note(ignored));
    EXPECT_EQ(ignored, std::vector{int(CANCEL)}) << "it still waits for the server's answer to the first one";
    DialogSystem::CloseAll(true);
    DialogBuyItem::Ask({{"milk", 1}}, Note(milk));
    EXPECT_TRUE(eggs.empty());
    UntilAnswered();
    EXPECT_EQ(eggs, std::vector{int(OK)});
    EXPECT_EQ(Amount("egg"), 2);
    EXPECT_EQ(Amount("milk"), 0);
    EXPECT_TRUE(milk.empty()) << "its window is still open";
    Tap("DialogBuyItem/ButtonClose");
    Wait(1);
    EXPECT_EQ(milk, std::vector{int(CANCEL)});
}
