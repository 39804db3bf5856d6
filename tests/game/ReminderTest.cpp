#include "FarmTest.h"
#include "engine/Files.h"
#include "game/core/EventManager.h"
#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/core/events/AppEvents.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/ProductionEvents.h"
#include "game/services/NotificationsManager.h"
#include "records/Slots.h"
#include "records/static/Static.h"

namespace {

struct ReminderTest : FarmTest {
    ReminderTest() {
        setenv("TZ", "UTC", 1);
        tzset();
        player.Name = "Anna";
        player.Level = 12;
        player.Regions = {"_0"};
        NotificationsManager::Instance()->Init();
        Frame();  // the player allows notifications
    }
    std::shared_ptr<Net::AuthResponse::PlayerSlot> Work(const Net::AuthResponse::Build& build, const char* product,
                                                        std::int64_t seconds) {
        auto slot = std::make_shared<Net::AuthResponse::PlayerSlot>();
        slot->Id = ++player.Service.IndexId, slot->Bid = build.Id, slot->Pid = product;
        slot->StartTime = GameClock::Now(), slot->Duration = seconds;
        player.Slots.push_back(slot);
        return slot;
    }
    // The planned lines, without their days: "10:00:00  News from the farm: ...".
    std::vector<std::string> Plan() {
        std::vector<std::string> lines;
        const std::string all = Files::Read(Files::Data("platform/notifications.txt")).value_or("");
        for (std::size_t from = 0, to; (to = all.find('\n', from)) != all.npos; from = to + 1)
            lines.push_back(all.substr(from + 11, to - from - 11));
        return lines;
    }
    // Whether the planned line comes `seconds` from now, moved into the allowed hours. It may be a second off, because
    // the server's seconds don't begin at the same moment as the device's.
    static bool ComesAfter(const std::string& line, std::int64_t seconds) {
        for (int off = -1; off <= 1; ++off) {
            const std::time_t at = Reminders::Allowed(std::time_t(UtcSeconds()) + seconds + off, {9, 13, 16, 21});
            std::tm parts{};
            gmtime_r(&at, &parts);
            char text[16];
            std::strftime(text, sizeof text, "%H:%M:%S", &parts);
            if (line.starts_with(text)) return true;
        }
        return false;
    }
};

}  // namespace

TEST(AllowedHours, AMomentOutsideMovesToTheNextBeginning) {
    setenv("TZ", "UTC", 1);
    tzset();
    struct Case {
        int hour, minute, allowedDay, allowedHour, allowedMinute;
    };
    const Case kCases[] = {{12, 30, 0, 12, 30}, {8, 15, 0, 10, 0}, {2, 0, 0, 10, 0},
                           {15, 40, 0, 17, 0},  {21, 0, 1, 10, 0}, {22, 5, 1, 10, 0}};
    constexpr std::time_t kMidnight = 1700006400;
    for (const Case& one : kCases)
        EXPECT_EQ(Reminders::Allowed(kMidnight + one.hour * 3600 + one.minute * 60, {10, 14, 17, 21}),
                  kMidnight + one.allowedDay * 86400 + one.allowedHour * 3600 + one.allowedMinute * 60)
            << one.hour << ":" << one.minute;
}

TEST_F(ReminderTest, AnnouncesTheLastChestAndInvitesThePlayerBack) {
    const auto& first = Add("silver_chest", 20, 20);
    const auto& second = Add("golden_chest", 24, 20);
    const auto& field = Add("field", 28, 20);
    Work(first, "unlock_silver", 3600);
    Work(second, "unlock_golden", 3 * 3600);
    Work(field, "wheat", 9 * 3600);
    Open();
    Frame();
    auto plan = Plan();
    ASSERT_EQ(plan.size(), 4u) << log;  // the chest, and invitations after one, three and seven days
    EXPECT_TRUE(ComesAfter(plan[0], 3 * 3600)) << plan[0];
    EXPECT_NE(plan[0].find("Click! The chest is open, Anna."), std::string::npos) << plan[0];

    // New work on a field changes nothing, because chests are announced first. The end of the announced work does.
    EventManager::TriggerEvent(E_ProduceSlot{{}, Session::Config()->FindProduct("wheat"), Work(field, "wheat", 12 * 3600)});
    Frame();
    EXPECT_EQ(Plan(), plan);
    for (const auto& slot : player.Slots)
        if (slot->Bid == second.Id) slot->Duration = 0;
    Pass(1);
    EXPECT_TRUE(ComesAfter(Plan().back(), 3600)) << Plan().back();
    for (const auto& slot : player.Slots) slot->Duration = 0;
    Pass(1);
    EXPECT_EQ(Plan().size(), 3u) << "all work is done";
}

TEST_F(ReminderTest, SaysNothingInTheMorningOfWhatThePlayerHasSeenEnd) {
    constexpr int kDay = 24 * 60, kTenInTheEvening = 22 * 60;  // minutes
    const int ahead = (kTenInTheEvening - int(std::int64_t(UtcSeconds()) / 60 % kDay) + kDay) % kDay;
    setenv("TZ", ("Farm-" + std::to_string(ahead / 60) + ":" + std::to_string(ahead % 60)).c_str(), 1);
    tzset();
    Work(Add("dairy", 20, 20), "cheese", 1500);
    Open();
    Frame();
    ASSERT_EQ(Plan().size(), 4u);
    const auto* bread = Session::Config()->FindProduct("bread");
    EventManager::TriggerEvent(E_ProduceSlot{{}, bread, Work(Add("bakery", 24, 20), "bread", 3000)});
    Frame();
    EXPECT_NE(Plan().back().find("Bread"), std::string::npos) << "it ends last: " << Plan().back();
    AdvanceClock(3000);
    Pass(1);
    EXPECT_EQ(Plan().size(), 3u) << Plan().back();
}

TEST_F(ReminderTest, AnInvitationMakesWayForFinishedWork) {
    constexpr int kDay = 24 * 60, kHalfPastEight = 8 * 60 + 30;  // minutes
    const int ahead = (kHalfPastEight - int(std::int64_t(UtcSeconds()) / 60 % kDay) + kDay) % kDay;
    setenv("TZ", ("Farm-" + std::to_string(ahead / 60) + ":" + std::to_string(ahead % 60)).c_str(), 1);
    tzset();
    const auto& dairy = Add("dairy", 20, 20);
    Open();
    Frame();
    ASSERT_TRUE(Plan()[0].starts_with("09:00:00")) << Plan()[0];
    // This ends in the night before that morning.
    EventManager::TriggerEvent(E_ProduceSlot{{}, Session::Config()->FindProduct("cheese"), Work(dairy, "cheese", 20 * 3600)});
    Frame();
    const auto plan = Plan();
    EXPECT_TRUE(plan[0].starts_with("09:00:00") && plan[0].find("Cheese") != plan[0].npos) << plan[0];
    EXPECT_TRUE(plan[1].starts_with("10:00:00")) << plan[1];
}

TEST_F(ReminderTest, IsPlannedAnewForTheNextPlayer) {
    Work(Add("dairy", 20, 20), "cheese", 2 * 3600);
    Open();
    Frame();
    ASSERT_EQ(Plan().size(), 4u);
    player.Slots.clear();
    EventManager::TriggerEvent(E_GridGenerated{.OnStart = true});
    Frame();
    EXPECT_EQ(Plan().size(), 3u);
}

TEST_F(ReminderTest, TellsWhenABoughtBuildingIsReady) {
    const auto& site = Add("buildsite_3", 20, 20);
    Open();
    Frame();
    ASSERT_EQ(Plan().size(), 3u);
    const auto slot = Work(site, "dairy", 3600);
    for (const char* kind : {"dairy", "hen_house", "greenhouse"}) {
        slot->Pid = kind;
        EventManager::TriggerEvent(E_BuildingBuy{Session::Config()->FindBuild(kind)});
        Frame();
        ASSERT_EQ(Plan().size(), 4u) << kind;
        EXPECT_NE(Plan().back().find(LocalizeManager::Get("builds." + std::string(kind))), std::string::npos) << Plan().back();
    }
}

TEST_F(ReminderTest, SpeaksThePlayersLanguage) {
    Open();
    Frame();
    player.Name = "Berta";
    EventManager::TriggerEvent(E_NameChange{});
    Frame();
    const auto plan = Plan();
    ASSERT_EQ(plan.size(), 3u);
    EXPECT_NE(plan[0].find("Berta"), std::string::npos) << plan[0];
    LocalizeManager::Instance().SetLanguage("de");
    Frame();
    EXPECT_EQ(Plan()[0].find("News from the farm"), std::string::npos);
    LocalizeManager::Instance().SetLanguage("en");
}

// The player may close the game while visiting a friend.
TEST_F(ReminderTest, TellsOfTheOwnFarmAlsoFromAFriends) {
    Work(Add("dairy", 20, 20), "cheese", 1500);
    Work(Add("field", 24, 20), "wheat", 9 * 3600);
    Open();
    Frame();
    ASSERT_EQ(Plan().size(), 4u);
    EXPECT_NE(Plan()[0].find("Cheese"), std::string::npos) << Plan()[0];
    Global& global = *Global::Instance();
    global.IsFriendFarm = true;
    global.FullData->Player = std::make_shared<Net::AuthResponse::Player>();
    AdvanceClock(1500);
    Pass(1);
    ASSERT_EQ(Plan().size(), 4u);
    EXPECT_NE(Plan()[0].find("fields are ripe"), std::string::npos) << Plan()[0];
}
