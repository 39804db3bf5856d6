#include "WindowTest.h"
#include "base/Fault.h"
#include "game/core/EventManager.h"
#include "game/core/LocalizeManager.h"
#include "game/core/Stage.h"
#include "game/core/events/WindowEvents.h"
#include "game/map/Game.h"
#include "game/ui/CommonDialogs.h"
#include "game/ui/PanelProductDescription.h"

namespace {
class DialogTest : public WindowTest {
 protected:
    DialogTest() {
        EventManager::AddListener<&DialogTest::OnOpen>(this);
        EventManager::AddListener<&DialogTest::OnClose>(this);
        DialogSystem::Here()->OnDialogOpen.Listen(*this, [this](Dialog& dialog) { told += "+" + dialog.Name() + " "; });
        DialogSystem::Here()->OnDialogClose.Listen(*this, [this](Dialog& dialog) { told += "-" + dialog.Name() + " "; });
    }
    void OnOpen(const E_DialogOpen& event) { told += "E+" + event.DialogType + " "; }
    void OnClose(const E_DialogClose& event) { told += "E-" + event.DialogType + " "; }
    std::string Told() { return std::exchange(told, ""); }
    Callback<> Say(const char* what) {
        return [this, what] { told += std::string(what) + " "; };
    }
    std::string told;
};

TEST_F(DialogTest, OpensAndClosesWithItsAnimationAndReportsOnce) {
    DialogSystem::Open<DialogInfo>(Say("shown"));
    auto* dialog = DialogSystem::Get<DialogInfo>();
    EXPECT_TRUE(dialog->IsOpenProcessing());
    EXPECT_FALSE(dialog->IsOpen() || dialog->IsClose());
    DialogSystem::Open<DialogInfo>(Say("again"));  // no effect, because it is already opening
    Pass(0.4);                                     // the animation's default time is 0.3 s
    EXPECT_TRUE(dialog->IsOpen());
    EXPECT_EQ(Told(), "+DialogInfo shown E+DialogInfo ");
    dialog->Close(Say("hidden"));
    dialog->Close(Say("twice"));
    EXPECT_TRUE(dialog->IsCloseProcessing());
    Pass(0.4);
    EXPECT_TRUE(dialog->IsClose());
    EXPECT_EQ(Told(), "-DialogInfo hidden E-DialogInfo ");
}

TEST_F(DialogTest, TurnsRoundInTheMiddleOfItsAnimation) {
    DialogSystem::Open<DialogInfo>(Say("shown"));
    auto* dialog = DialogSystem::Get<DialogInfo>();
    Pass(0.1);
    dialog->Close(Say("hidden"));
    Pass(0.4);
    EXPECT_EQ(Told(), "-DialogInfo hidden E-DialogInfo ");  // it never was open
    dialog->Open();
    Pass(0.4);
    Told();
    dialog->Close(Say("hidden"));
    Pass(0.1);
    dialog->Open(Say("shown"));  // ends the closing at once
    EXPECT_EQ(Told(), "-DialogInfo hidden E-DialogInfo ");
    Pass(0.4);
    EXPECT_EQ(Told(), "+DialogInfo shown E+DialogInfo ");
    dialog->Hide();
    dialog->SilentHide();
    Pass(0.4);
    EXPECT_EQ(Told(), "");
}

TEST_F(DialogTest, HigherGroupsAndLaterOnesLieAbove) {
    DialogSystem::Open<DialogConfirm>();      // group 251
    DialogSystem::Open<DialogAlfredError>();  // group 250
    DialogSystem::Open<DialogInfo>();         // group 251
    EXPECT_EQ(DialogSystem::OpenedCount(), 3);
    auto place = [](const char* name) { return DialogSystem::Get(name)->Host().SiblingIndex(); };
    EXPECT_LT(place("DialogAlfredError"), place("DialogConfirm"));
    EXPECT_LT(place("DialogConfirm"), place("DialogInfo"));
    Pass(0.4);
    // DialogAlfredError stays because of its row in the table, DialogInfo because of this argument.
    DialogSystem::CloseAll(true, {"DialogInfo"});
    EXPECT_TRUE(DialogSystem::IsOpen("DialogAlfredError"));
    EXPECT_TRUE(DialogSystem::IsOpen("DialogInfo"));
    EXPECT_TRUE(DialogSystem::Get("DialogConfirm")->IsClose());
}

TEST_F(DialogTest, TheFarmIsShadedOnceHoweverWindowsComeAndGo) {
    const auto shades = [](std::string_view name) { return DialogSystem::Get(name)->Need<Image>("Bg").Tint.a; };
    DialogSystem::Open("DialogInfo");
    Pass(0.4);
    auto* question = DialogSystem::Get<DialogConfirm>();
    question->Activate("sure?", "yes", "no", {});
    Pass(0.4);
    EXPECT_EQ(shades("DialogInfo"), 0);
    EXPECT_EQ(shades("DialogConfirm"), 1);
    question->Close();
    Pass(0.4);
    EXPECT_EQ(shades("DialogInfo"), 1);
}

TEST_F(DialogTest, TheBackKeyClosesTheTopmost) {
    bool left = false;
    DialogSystem::Here()->OnApplicationTryExit.Listen(*this, [&] { left = true; });
    int answers = 0;
    bool yes = true;
    DialogSystem::Get<DialogInfo>()->Activate("news", "ok");
    DialogSystem::Get<DialogConfirm>()->Activate("sure?", "yes", "no", [&](bool answer) { ++answers, yes = answer; });
    Pass(0.4);
    DialogSystem::BackCloseLast();
    DialogSystem::BackCloseLast();  // the question is already closing, so this closes the next window
    EXPECT_EQ(answers, 1);
    EXPECT_FALSE(yes);
    Pass(0.4);
    EXPECT_TRUE(DialogSystem::Get("DialogInfo")->IsClose());
    EXPECT_FALSE(left);
    DialogSystem::BackCloseLast();
    EXPECT_TRUE(left);
}

TEST_F(DialogTest, AQuestionIsAnsweredOnceByItsButtons) {
    int answers = 0;
    auto* dialog = DialogSystem::Get<DialogConfirm>();
    dialog->Activate("sure?", "yes", "no", [&](bool yes) { answers += yes ? 1 : 100; });
    Pass(0.1);
    EXPECT_TRUE(Tap(dialog->Need("ButtonYes")));  // too early: it is still opening
    Pass(0.4);
    EXPECT_TRUE(Tap(dialog->Need("ButtonYes")));
    EXPECT_TRUE(Tap(dialog->Need("ButtonYes")));
    EXPECT_EQ(answers, 1);
}

// The player may have closed or changed the window before the answer arrives.
TEST_F(DialogTest, ALateAnswerReachesOnlyTheWindowThatAskedForIt) {
    auto* dialog = DialogSystem::Get<DialogInfo>();
    const auto answered = [&](std::initializer_list<void (*)()> meanwhile) {
        DialogSystem::Open<DialogInfo>();
        Pass(0.4);
        const Callback<> answer = StillOpen(dialog, Say("answer"));
        for (const auto step : meanwhile) step(), Pass(0.4);
        answer();
        return Told().ends_with("answer ");
    };
    constexpr auto open = [] { DialogSystem::Open<DialogInfo>(); };
    constexpr auto close = [] { DialogSystem::Close<DialogInfo>(); };
    EXPECT_TRUE(answered({})) << "it is still open";
    EXPECT_TRUE(answered({[] { DialogSystem::Open<DialogConfirm>(); }})) << "another window lies over it";
    EXPECT_FALSE(answered({close})) << "it was closed";
    EXPECT_FALSE(answered({close, open})) << "it was closed and opened again";
    EXPECT_FALSE(answered({open})) << "it was opened again without being closed";
}

TEST_F(DialogTest, TextsChangeInPlaceWithTheLanguage) {
    auto* dialog = DialogSystem::Get<DialogInfo>();
    dialog->Activate("version", "story.skip");
    EXPECT_EQ(dialog->TextOf("ButtonOk").Text(), "Play");
    LocalizeManager::Instance().SetLanguage("de");
    EXPECT_EQ(dialog->TextOf("ButtonOk").Text(), "Spielen");
    dialog->Activate("Maggy", "ok");
    LocalizeManager::Instance().SetLanguage("fr");
    EXPECT_EQ(dialog->TextOf("Text").Text(), "Maggy");
}

TEST_F(DialogTest, WhatFailsInOneListenerStopsNothing) {
    expectedFaults = 1;
    auto* dialog = DialogSystem::Get<DialogInfo>();
    dialog->OnShow.Listen(*this, [] { throw Fault("broken"); });
    dialog->Open(Say("shown"));
    Pass(0.4);
    EXPECT_TRUE(dialog->IsOpen());
    EXPECT_TRUE(Logged("Error in Dialog [DialogInfo] OnShow event: broken")) << log;
    EXPECT_FALSE(DialogSystem::Get("DialogNowhere"));
    EXPECT_TRUE(Logged("\"DialogNowhere\" not found")) << log;
}

TEST_F(DialogTest, APanelIsHiddenSilentlyEvenWhileItCloses) {
    RectTransform& cell = RectTransform::Make("cell", nullptr);
    auto* panel = PanelSystem::Get<PanelProductDescription>();
    std::string heard;
    panel->OnSilentHide.Listen(*this, [&] { heard += "silent "; });
    panel->OnHide.Listen(*this, [&] { heard += "hide "; });
    panel->OpenWithDescription(cell, "Wheat", "Grows");
    Pass(0.3);
    panel->Close();
    PanelSystem::CloseAll(true);
    Pass(0.5);
    EXPECT_EQ(heard, "silent ");
}

// ---- the queue: the farm at rest shows one after the other ---------------------------------------------

class QueueTest : public DialogTest {
 protected:
    QueueTest() : game(Object::Make("Game").Add<Game>()) {}
    void Queue(const char* name, int order, std::function<void(Dialog&)> activate = [](Dialog& dialog) { dialog.Open(); }) {
        DialogSystem::ToQueue(name, std::move(activate), order);
    }
    std::string Open() {
        std::string open;
        for (const char* name : {"DialogInfo", "DialogConfirm", "DialogError"})
            if (!DialogSystem::Get(name)->IsClose()) open += name;
        return open;
    }
    Game& game;
};

TEST_F(QueueTest, TheLowestOrderComesFirstAndTheNextOnlyAfterItsClosing) {
    Queue("DialogConfirm", 40);
    Queue("DialogInfo", 10);
    Pass(1);
    EXPECT_EQ(Open(), "DialogInfo");
    Pass(1);  // the other windows have been made by now, so only the closing can wake the queue
    DialogSystem::Get("DialogInfo")->BackClose();
    Pass(1);
    EXPECT_EQ(Open(), "DialogConfirm");
}

TEST_F(QueueTest, NothingShowsWhileAToolIsUsedOrAWindowIsOpen) {
    game.SetGameMode(GameMode::BuildingMove);
    Queue("DialogInfo", 0);
    Pass(1);
    EXPECT_EQ(Open(), "");
    DialogSystem::Open("DialogError");
    game.SetGameModeNormal();
    Pass(1);
    EXPECT_EQ(Open(), "DialogError");
    DialogSystem::Get("DialogError")->Close();
    Pass(1);
    EXPECT_EQ(Open(), "DialogInfo");
}

TEST_F(QueueTest, AWindowWaitsForTheEndOfAnEffect) {
    Stage::Hold(1);
    Queue("DialogInfo", 0);
    Pass(0.8);
    Stage::Hold(0.5f);  // a second effect follows the first
    Pass(0.4);
    EXPECT_EQ(Open(), "");
    Pass(0.6);
    EXPECT_EQ(Open(), "DialogInfo");
    DialogSystem::Get("DialogInfo")->Close();
    Queue("DialogConfirm", 0);
    for (int i = 0; i < 30; ++i) Stage::Hold(1), Pass(0.5);
    EXPECT_EQ(Open(), "DialogConfirm") << "not for ever";
}

TEST_F(QueueTest, AWindowThatStaysClosedLetsTheNextOneIn) {
    Queue("DialogInfo", 10, [](Dialog&) {});
    Queue("DialogConfirm", 20);
    Pass(2);
    EXPECT_EQ(Open(), "DialogConfirm");
}

TEST_F(QueueTest, AnEntryThatQueuesOthersOrFailsStillLeavesTheQueue) {
    expectedFaults = 1;
    Queue("DialogInfo", 20, [this](Dialog&) {
        Queue("DialogConfirm", 5);
        throw Fault("broken");
    });
    Pass(1);
    EXPECT_EQ(Open(), "DialogConfirm");
    EXPECT_EQ(DialogSystem::Here()->Queued(), 0u);
}

// Every window finds all that it needs in its template, and no warning is logged.
TEST_F(DialogTest, EveryWindowOpens) {
    for (const WindowRow& row : WindowRows()) {
        log.clear();
        std::string name(row.Name);
        bool panel = name.starts_with("Panel");
        BaseWindow* window = panel ? static_cast<BaseWindow*>(PanelSystem::Get(name)) : DialogSystem::Get(name);
        ASSERT_TRUE(window) << name << log;
        window->Show();
        Pass(0.4);
        EXPECT_TRUE(window->IsOpen()) << name;
        EXPECT_EQ(log.find("warning"), log.npos) << name << log;
        for (const char* trouble : {"There is no", "unknown attribute", "neither such", "lacks"})
            EXPECT_FALSE(Logged(trouble)) << name << "\n" << log;
        window->SilentHide();
    }
}
}  // namespace
