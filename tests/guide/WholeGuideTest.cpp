#include "FarmContent.h"
#include "balance/Farmer.h"
#include "game/core/Global.h"
#include "game/guide/Script.h"
#include "guide/GuideTest.h"
#include "records/static/Farm.h"
#include "rules/Chests.h"
#include "rules/LevelUp.h"
#include "rules/Obstacles.h"
#include "server/GameServer.h"

// Follows the guide from a new farm to its end, doing only what arrows and phrases show. Where the guide waits for a level, the
// game is closed, and a simulated player earns the level on the same farm by the server's rules. That player leaves alone what
// the guide still has to explain. The new level itself begins in the game.
// Only the time is shortened: from level 10 on, a level takes an hour instead of days. GUIDE_SEED=2 gives another valley.
class WholeGuideTest : public GuideTest {
 protected:
    WholeGuideTest() {
        if (const char* other = std::getenv("GUIDE_SEED")) seed = std::uint64_t(std::atoi(other));
        for (int level = 10; level < 34; ++level) {
            const bool speaks = FindGuideStep("level_" + std::to_string(level));  // the player needs time to hear the guide
            content.SetAfter("levelDatas", "\"level\": " + std::to_string(level) + ", \"xpForUp\": ", speaks ? "1500" : "100");
        }
        OpenServer(0, content.Path, farms.Path);
    }

    bool IsYetToCome(const Net::Static::BuildData& kind) {
        const bool wild = ObstacleUtils::IsWildPlant(kind) || ObstacleUtils::IsGrass(kind) || ChestUtils::HasLock(kind);
        for (const GuideStep& step : GuideScript())
            for (const GuidePart& part : step.Parts)
                if (!Contains(behind, step.Id) && (kind.Id == part.At || kind.Id == part.Buys || (wild && part.Find)))
                    return true;
        return false;
    }
    void Earn(std::int64_t level) {
        ExpectTheServerAgrees();
        behind = Player().Oneoff;
        std::string happened;
        Reopen([&, login = Global::Instance()->UserID()] {
            CloseServer();
            happened = LookAfterFarm(login, level);
            OpenServer(0, content.Path, farms.Path);
        });
        Until("farm");
        Log("level " + std::to_string(level) + happened);
    }
    std::string LookAfterFarm(const std::string& login, std::int64_t next) {
        Server::Content rules(content.Path);
        Farmer farmer(rules, seed, farms.Path, login);
        farmer.Leaves = [this](const auto& kind) { return IsYetToCome(kind); };
        farmer.HighestLevel = next - 1;
        constexpr std::int64_t kLong = 100 * 3600;
        farmer.Play(kLong, [&] { return farmer.Record().Level == next - 1 && !PlayerUtils::MayLevelUp(farmer.TheFarm()); });
        farmer.Keep();
        std::string news;
        for (const std::string& one : farmer.log.News) news += "  " + one;
        return " after " + std::to_string(farmer.Played() / 60) + " minutes:" + news;
    }
    // Follows until the guide has nothing to show for a while, or for a limited number of actions.
    void FollowAwhile() {
        constexpr int kQuiet = 10, kEnough = 80;
        for (int quiet = 0, acts = 0; quiet < kQuiet && acts < kEnough; ++acts) quiet = FollowOnce() ? 0 : quiet + 1;
    }

    FarmContent content{*Files::Read(Files::Content("config/newPlayer.json")), true};
    TempFolder farms;
    std::vector<std::string> behind;
};

TEST_F(WholeGuideTest, LeadsANewcomerByArrowsAndPhrasesAlone) {
    EnterFarm();
    for (const std::string_view step : kGuideSteps) {
        if (step.starts_with("level_")) {
            const int level = std::atoi(step.substr(6).data());
            FollowAwhile();
            if (Player().Level < level) Earn(level);
        }
        ASSERT_NO_FATAL_FAILURE(FollowUntil(step));
    }
    EXPECT_EQ(Player().Oneoff, std::vector<std::string>(std::begin(kGuideSteps), std::end(kGuideSteps)));
    EXPECT_EQ(Skipped(), std::vector<std::string>());
}
