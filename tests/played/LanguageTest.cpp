#include "FarmContent.h"
#include "PlayedTest.h"
#include "engine/App.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "game/building/DialogRepair.h"
#include "game/building/DialogStorage.h"
#include "game/core/ErrorWindows.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/Session.h"
#include "game/core/TimeTexts.h"
#include "game/greenhouse/GreenhouseBehaviour.h"
#include "game/greenhouse/GreenhouseWindow.h"
#include "game/guide/InfoAlert.h"
#include "game/map/Act.h"
#include "game/map/BuildingUtils.h"
#include "game/map/Game.h"
#include "game/map/RegionGate.h"
#include "game/shop/DialogBuyItem.h"
#include "game/shop/DialogShop.h"
#include "game/ui/CommonDialogs.h"
#include "game/ui/DialogSystem.h"
#include "records/Social.h"
#include "records/requests/Greenhouse.h"
#include "records/static/Farm.h"
#include "records/static/Greenhouse.h"
#include "records/static/Static.h"
#include "records/static/Texts.h"

namespace {

struct LanguageTest : PlayedTest {
    FarmContent content{
        {.Level = 14,
         .Consums = {{"coins", 1234567},
                     {"ruby", 128},
                     {"wheat", 40},
                     {"egg", 24},
                     {"hammer", 6},
                     {"nail", 12},
                     {"plank", 9},
                     {"seed_giant_carrot", 1}},
         .Custom = {{"barnCapacity", 275}, {"barnLevel", 5}, {"siloCapacity", 150}, {"siloLevel", 3}},
         .Builds = {{52, -12, "barn"}, {57, -12, "silo"}, {43, -28, "wooden_bridge_repair"}, {50, -16, "greenhouse"}}}};
    LanguageTest() {
        OpenServer(0, content.Path);
        EnterFarm();
    }

    static std::vector<Label*> Labels(Dialog& window) {
        UpdateLayouts();
        auto labels = window.Host().AllInChildren<Label>();
        std::erase_if(labels, [](Label* label) { return !label->Host().Active() || label->Text().empty(); });
        return labels;
    }
    static std::string Words(Dialog& window) {
        std::string words;
        for (const Label* label : Labels(window)) words += label->Host().Name + ": " + label->Text() + "\n";
        return words;
    }
    static constexpr float kReadable = 19;  // smaller text is too hard to read
    // No text is larger than its box or too small to read.
    static void ExpectRoom(Dialog& window, const char* language) {
        for (Label* label : Labels(window)) {
            const TextLayout& text = label->Layout();
            const std::string what = window.Name() + " in " + language + ": " + label->Text();
            EXPECT_GE(text.FontSize(), std::min(kReadable, text.Style().Size)) << what;
            EXPECT_LE(text.UsedSize().x, text.Box().x + 2) << what;
            EXPECT_LE(text.UsedSize().y, text.Box().y + text.FontSize() / 4) << what;
        }
    }
};

constexpr const char* kLanguages[] = {"EN", "RU", "FR", "JP", "ES", "DE"};

struct Opening {
    const char* window;
    void (*open)();
};
const Opening kOpenings[] = {
    {"DialogAlfredError",
     [] {
         ErrorWindows::Fatal([] { return LocalizeManager::Get("error.alfred.0", {{"name", "Ann"}}); }, "error.alfred.btn.0", 5,
                             {});
     }},
    {"DialogBuyItem", [] { DialogBuyItem::Ask({{"battery", 12}}, {}, {"produce_speedup_ticket", {}}); }},
    {"DialogBuyItem", [] { DialogBuyItem::Ask({{"coins", 12500}}, {}); }},
    {"DialogBuyRegion", [] { RegionGate::OfferRegion(Session::Config()->RegionDatas[7]); }},
    {"DialogChestUnlockWarning", [] { DialogSystem::Open("DialogChestUnlockWarning"); }},
    {"DialogConfirm", AskToLeave},
    {"DialogError", [] { ErrorWindows::Error([] { return LocalizeManager::Get("errors.1"); }); }},
    {"DialogNewLevel", [] { DialogSystem::Open("DialogNewLevel"); }},
    {"DialogRepair",
     [] { DialogSystem::Get<DialogRepair>()->Activate(*BuildingUtils::GetBuildingByType("wooden_bridge_repair")); }},
    {"DialogShop", [] { DialogSystem::Get<DialogShop>()->Activate(); }},
    {"DialogStorage", [] { DialogSystem::Get<DialogStorage>()->ActivateBarn(); }},
    {"DialogStorageExtend", [] { DialogSystem::Get<DialogStorageExtend>()->Activate(StorageType::Silo, {}); }},
    {"DialogStorageIsFull", [] { Inventory::Windows::StorageIsFull(StorageType::Barn); }},
    {"DialogWarning", [] { Inventory::Windows::LastCrop({"wheat", "corn"}, {}); }},
};

}  // namespace

TEST_F(LanguageTest, WindowsChangeTheirLanguageWhileTheyAreOpenAndHaveRoomForAllSix) {
    auto& languages = LocalizeManager::Instance();
    for (const auto& [name, open] : kOpenings) {
        languages.SetLanguage("EN");
        open();
        Wait(0.4f);
        Dialog& window = *DialogSystem::Get(name);
        ASSERT_TRUE(window.IsOpen()) << name;
        for (const char* language : kLanguages) {
            languages.SetLanguage(language);
            ExpectRoom(window, language);
        }
        const std::string changed = Words(window);
        window.SilentHide();
        open();
        Wait(0.4f);
        EXPECT_EQ(changed, Words(window)) << name << " keeps words of the language it was opened in";
        window.SilentHide();
    }
}

TEST_F(LanguageTest, WhatHappensInTheGreenhouseFitsItsCards) {
    auto& house = *BuildingUtils::GetBuildingByType("greenhouse")->As<GreenhouseBehaviour>();
    Act(Requests::GreenhousePlantVegetable{house.Building.Id(), "seed_giant_carrot"});
    UntilAnswered();
    Wait(1);
    auto& record = *GreenhouseUtils::Find(Player(), house.Building.Id());
    const auto planted = record;
    for (const auto& event : Session::Config()->EventDatas) {
        record.NextEventType = event.Id, record.NextEventTime -= 99999;  // another event each time, which is due now
        house.InitGreenhouse();
        OpenEvent(house);
        Wait(0.4f);
        Dialog& window = *DialogSystem::Get("DialogGreenhouseEvent");
        ASSERT_TRUE(window.IsOpen()) << event.Id;
        for (const char* language : kLanguages) {
            LocalizeManager::Instance().SetLanguage(language);
            ExpectRoom(window, language);
        }
        window.SilentHide();
    }
    record = planted;
}

TEST_F(LanguageTest, TimesAndPercentsReadAsPeopleWriteThem) {
    struct Case {
        const char *language, *time, *percent;
    };
    for (const Case& one : {Case{"EN", "23h 59m", "−50%"},
                            {"RU", "23\u00A0ч 59\u00A0мин", "−50%"},
                            {"FR", "23\u00A0h 59\u00A0min", "−50\u00A0%"},
                            {"JP", "23時間 59分", "−50%"},
                            {"DE", "23\u00A0h 59\u00A0min", "−50\u00A0%"},
                            {"ES", "23\u00A0h 59\u00A0min", "−50\u00A0%"}}) {
        LocalizeManager::Instance().SetLanguage(one.language);
        EXPECT_EQ(ProjectUtils::ParseTimeGood(24 * 3600 - 1), one.time);
        EXPECT_EQ(LocalizeManager::Get("number.percent", {{"value", "−50"}}), one.percent);
    }
}

TEST_F(LanguageTest, WhatCustomersSayFitsTheirBubble) {
    auto& window = *DialogSystem::Get("DialogIrma");
    window.Open();
    Wait(0.4f);
    Label& words = window.Need<Label>("Words");
    for (const char* language : kLanguages) {
        LocalizeManager::Instance().SetLanguage(language);
        for (const auto& row : Session::Config()->LocDatas) {
            if (!row.Key.starts_with("customer.replic.")) continue;
            words.SetText(LocalizeManager::Get(row.Key));
            EXPECT_GE(words.Layout().FontSize(), kReadable) << language << ": " << words.Text();
        }
    }
}

// The butler's bubble has its place between the door of the house and the buttons at the screen's edge. A text that doesn't fit
// there isn't shown.
TEST_F(LanguageTest, AllGreetingsOfTheButlerFitOnTheScreen) {
    Screen::Resize(1440, 648);  // a phone, which has the least room
    App::Resized();
    Visit(Player().Friends->Active.begin()->first);
    Wait(1);
    InfoAlert& butler = *InfoAlert::Make();
    for (const char* language : kLanguages) {
        LocalizeManager::Instance().SetLanguage(language);
        for (const auto& row : Session::Config()->LocDatas) {
            if (!row.Key.starts_with("alfred.guest")) continue;
            butler.Tell(row.Key);
            Wait(0.4f);
            EXPECT_EQ(butler.Get<CanvasGroup>()->Alpha, 1) << language << ": " << LocalizeManager::Get(row.Key);
        }
    }
}
