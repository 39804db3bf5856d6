#include "AnalyticsTest.h"
#include "engine/Files.h"
#include "engine/ui/Templates.h"
#include "game/adverts/AdvertisingManager.h"
#include "game/core/GoTo.h"
#include "game/core/Session.h"
#include "records/Buildings.h"
#include "records/static/Static.h"
#include "rules/Constants.h"

namespace {

struct AdvertTest : AnalyticsTest {
    AdvertTest() {
        Templates::Open(Files::Content("templates"));
        LogIn();
        Adverts().Init();
        ProjectUtils::SetPlayerCustomLong(farm, Custom::AdvCounter, 1);  // so that the offer to end all adverts isn't due yet
    }
    ~AdvertTest() override {
        GoTo::NoAdverts = std::function<void(std::function<void(bool)>)>{};
        Templates::Clear();
    }
    static AdvertisingManager& Adverts() { return *AdvertisingManager::Instance(); }
    void Plays(const std::string& what) {
        Files::Write(Files::Data("adverts.json"), R"({"plays": ")" + what + R"("})");
        Pass(1.1);
    }
    // Watches an advert and returns the calls of both callbacks in their order.
    std::string Watch(float seconds = 8) {
        told.clear();
        Adverts().TryShowRewardedIfReady([&](bool ready) { told += ready ? "starts " : "? "; },
                                         [&](bool earned) { told += earned ? "earned " : "lost "; });
        Pass(seconds);
        return told;
    }

    std::string told;  // a member, because the second callback may come after Watch has returned
    Effects effects;
    OwnFarm farm{player, *Session::Config(), kNow, effects};
};

}  // namespace

TEST_F(AdvertTest, EachAdvertEndsOnceAndOnlyTheWatchedOnePays) {
    struct {
        const char *why, *plays, *told;
        bool ready;
    } const cases[] = {{"watched to its end", "film", "starts earned ", true},
                       {"closed early", "closed", "starts lost ", true},
                       {"fails to start", "error", "starts lost ", true},
                       {"there is none", "nothing", "lost ", false},
                       {"the next one plays all the same", "film", "starts earned ", true}};
    for (const auto& one : cases) {
        Plays(one.plays);
        EXPECT_EQ(one.ready, Adverts().IsRewardedReady()) << one.why;
        EXPECT_EQ(one.told, Watch()) << one.why;
    }
    std::string first, second;
    Adverts().TryShowRewardedIfReady({}, [&](bool earned) { first = earned ? "earned" : "lost"; });
    Pass(1);
    Adverts().TryShowRewardedIfReady({}, [&](bool earned) { second = earned ? "earned" : "lost"; });
    Pass(8);
    EXPECT_EQ("earned lost", first + " " + second) << "the second can't start while the first one plays";

    const std::string revenue = Files::Read(EventFileOf("revenue")).value_or("");
    std::size_t paid = 0;
    for (std::size_t at = 0; (at = revenue.find("\"ad_impression\"", at)) != revenue.npos; ++at) ++paid;
    EXPECT_EQ(4u, paid) << "one for each advert that was shown";
}

TEST_F(AdvertTest, NowAndThenThePlayerMayEndAllAdvertsInstead) {
    bool buys = false;
    int offers = 0;
    GoTo::NoAdverts = [&](const std::function<void(bool)>& answer) { ++offers, answer(buys); };
    EXPECT_EQ("starts earned ", Watch());
    EXPECT_EQ(0, offers) << "not after the first advert of the day";
    const std::int64_t between = ProjectUtils::GetConstLong(farm, "noadsOfferAdsCountToShow");
    ProjectUtils::SetPlayerCustomLong(farm, Custom::AdvCounter, between + 1);
    EXPECT_EQ("starts ", Watch(1));
    Pass(8);
    EXPECT_EQ(1, offers);
    buys = true;
    EXPECT_EQ("starts earned ", Watch(0)) << "without an advert";

    player.Buffs.push_back(std::make_shared<Net::AuthResponse::Buff>());
    player.Buffs.back()->BuffInfoId = "noads_offer_30";
    player.Buffs.back()->ExpirationTimer = {kNow, 100};
    player.Buffs.back()->IsActive = true;
    Plays("nothing");
    EXPECT_TRUE(Adverts().IsRewardedReady());
    EXPECT_EQ("starts earned ", Watch(0));
    EXPECT_EQ(2, offers);
}
