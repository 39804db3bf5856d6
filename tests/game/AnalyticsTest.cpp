#include "AnalyticsTest.h"

#include "engine/Http.h"
#include "engine/Time.h"
#include "game/core/DataStoreManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/services/Resources.h"
#include "records/Greenhouse.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/Purchases.h"

TEST_F(AnalyticsTest, ConsentIsReadFromWholeIdsAndSinglePurposes) {
    struct Case {
        const char *why, *providers, *purposes;
        AnalyticsManager::DMAResult may;
    };
    const Case kCases[] = {
        {"all granted", "2~43.2822.90~dv.7", "1111", {true, true, true}},
        {"no profile for adverts", "2~2822~dv.", "1011", {false, true, true}},
        {"no use of personal adverts", "2~2822~dv.", "1101", {true, false, true}},
        {"nothing may be stored", "2~2822~dv.", "0111", {}},
        {"no purpose is listed", "2~2822~dv.", "", {false, false, true}},
        {"another provider whose id ends with the same digits", "2~12822~dv.", "1111", {}},
        {"the player was told of the provider, but has not consented", "2~43~dv.2822", "1111", {}},
        {"the player wasn't asked", "", "1111", {}},
    };
    for (const Case& one : kCases)
        EXPECT_EQ(AnalyticsManager::GetDMAParametersFromConsent(one.providers, one.purposes), one.may) << one.why;
}

TEST_F(AnalyticsTest, FiveMinutesAwayEndASession) {
    std::string told;
    auto& analytics = *AnalyticsManager::Instance();
    analytics.OnSessionStart.Listen(*this, [&](std::int64_t number) { told += "+" + std::to_string(number); });
    analytics.OnSessionClose.Listen(*this, [&](std::int64_t number) { told += "-" + std::to_string(number); });
    LogIn();
    EXPECT_EQ(told, "+1");
    const auto leaveFor = [](double seconds) {
        App::Focused(false);
        App::Paused(true);
        AdvanceClock(seconds);
        App::Paused(false);
        App::Focused(true);
    };
    leaveFor(4 * 60 + 59);
    EXPECT_EQ(told, "+1");
    leaveFor(5 * 60);
    EXPECT_EQ(told, "+1-1+2");
}

TEST_F(AnalyticsTest, ReportsGoOnAfterTheClockWasAhead) {
    LogIn();
    auto& data = *DataStoreManager::Instance().Data();
    const std::int64_t session = data.SessionNumber;
    data.LastRun = data.SessionCloseTime = std::int64_t(UtcSeconds()) + 365 * 86400;
    LogIn();
    EXPECT_EQ(data.SessionNumber, session + 1);
    Told();
    Open();
    EXPECT_NE(Told().find("Session start"), std::string::npos);
}

TEST_F(AnalyticsTest, ANewFarmIsToldOnce) {
    LogIn();
    player.Service.InstallTime = player.Service.LastVisit = kNow;
    Global::Instance()->SWatchTimer = Time::RealNow();
    Told();
    Open();
    const std::string told = Told({"attribution"});
    EXPECT_NE(told.find("farm_created"), std::string::npos) << told;
    EXPECT_NE(told.find("game_screen_opened"), std::string::npos) << told;
    Open();
    EXPECT_EQ(Told({"attribution"}), "") << "back from a visit";
}

TEST_F(AnalyticsTest, ALevelTellsItsMilestoneAndHowFastItCame) {
    LogIn();
    struct Case {
        const char* why;
        int level, day, minutes;
        std::int64_t sessions;
        const char* told;
    };
    const Case kCases[] = {
        {"fast", 25, 20, 6000, 4, "n4ek9b level_complete\nr0ja5t level_25_by_day_30\nb6yh2f level_25_by_day_25\n"},
        {"a day too late for one", 20, 15, 9000, 9, "n4ek9b level_complete\ng3qz8w level_20_by_day_17\n"},
        {"just in time for both", 20, 14, 9000, 9,
         "n4ek9b level_complete\ng3qz8w level_20_by_day_17\nu9dm1k level_20_by_day_14\n"},
        {"too soon to be a person", 15, 0, 60, 1, "n4ek9b level_complete\n"},
        {"a milestone", 55, 90, 99999, 99, "c2ug6z level_55\nn4ek9b level_complete\n"},
    };
    for (const Case& one : kCases) {
        const std::int64_t now = GameClock::Now();
        const std::int64_t begunAt = (now / 86400 - one.day) * 86400;
        player.Service.InstallTime = one.day == 0 ? now - one.minutes * 60 : std::min(begunAt, now - one.minutes * 60);
        DataStoreManager::Instance().Data()->SessionNumber = one.sessions;
        Told();
        AnalyticsManager::Instance()->Attribution_SendLevelComplete(one.level);
        EXPECT_EQ(Told({"attribution"}), one.told) << one.why;
    }
}

// The names depend on the ids in the configuration.
TEST_F(AnalyticsTest, AllGoodsOfTheStoreAndTheGreenhouseAreNamed) {
    LogIn();
    Told();
    for (const auto& pack : MyFarm().config.BankDatas) {
        AnalyticsManager::Instance()->Events_Purchase(SaleUtils::GetStoreId(pack), 1, 1, "USD", {});
        const std::string told = Told({"analytics"});
        EXPECT_EQ(told.find("[Action name = ]"), told.npos) << told;
        EXPECT_NE(told.find("[Additional name = "), told.npos) << told;
    }

    const auto greenhouse = std::make_shared<Net::AuthResponse::VegetablesGreenhouse>();
    for (const auto& [good, kind] : {std::pair{"bucket_water", "vegie water"},
                                     {"weight_booster", "vegie boosters"},
                                     {"seed_giant_pumpkin", "vegie seeds"},
                                     {"paint", "buildings and storage"}}) {
        ReportSpent(ActionGroup::gh_grow, ActionName::gh_grow, {{good, 1}}, {.Greenhouse = greenhouse});
        const std::string told = Told({"analytics"});
        EXPECT_NE(told.find("[Additional type = " + std::string(kind) + "]"), told.npos) << told;
    }
}

// If the amount can't be converted to dollars, only the event "RevenueAll" is left out. It is never sent with an amount of
// zero.
TEST_F(AnalyticsTest, RevenueCountsInDollarsWhenTheyAreKnown) {
    std::vector<std::string> asked;
    Http::AnswerInside("https://money.test", [&](const HttpRequest& request) {
        asked.push_back(request.Url);
        return HttpAnswer{.Status = 200,
                          .Body = asked.size() == 1 ? R"({"success": true, "result": 10})" : R"({"success": false})"};
    });
    LogIn();
    Told();
    for (const char* order : {"first", "second"}) {
        AnalyticsManager::Instance()->Attribution_Purchase(9, "EUR", "token", "ruby_1", order, {});
        AnalyticsManager::Instance()->Revenue_Purchase(9, "EUR", "ruby_1", order);
        Pass(0.2);
    }
    const std::string revenue = Told({"revenue"});
    EXPECT_TRUE(revenue.starts_with("\"RevenueAll\" [order_id = first] [order_name = ruby_1] [value = 6.99")) << revenue;
    EXPECT_EQ(std::count(revenue.begin(), revenue.end(), '\n'), 1);
    const std::string events = Told({"attribution"});
    for (const char* order : {"first", "second"})
        EXPECT_NE(events.find("rv6j3h purchase_revenue [cbp_order_id = " + std::string(order)), events.npos) << events;
    EXPECT_EQ(asked.at(0), "https://money.test/convert?from=EUR&to=USD&amount=9&access_key=s%26cret");
    EXPECT_FALSE(Logged("cret"));
}
