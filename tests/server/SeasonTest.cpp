#include "records/Progress.h"

#include "records/requests/Progress.h"
#include "server/FarmServer.h"

TEST(SeasonRequests, BringFourSeasonsEveryYear) {
    FarmServer farm(R"({"name": "Ann", "level": 6, "regions": ["_0"], "custom": {"autoGrassTimer": 1}, "builds": []})");
    std::map<std::string, int> seasons;
    std::int64_t last = 0;
    for (int week = 0; week < 3 * 52; ++week) {
        farm.server.SkipTime(7 * 86400);
        farm.mate.LogIn("gen_0123456789abcdef0123456789abcdef", farm.server.Key());
        farm.mate.now = farm.server.Now();
        if (farm.Player()->Season)
            farm.Ask(Requests::SeasonGetRewards{});  // refused while it runs
        else
            EXPECT_EQ(farm.Ask(Requests::SeasonUpdateSeasons{}), 0);
        const auto season = farm.Player()->Season;
        if (season && season->StartTime != last) ++seasons[season->Id], last = season->StartTime;
    }
    EXPECT_EQ(seasons.size(), 4u);
    for (const auto& [id, times] : seasons) EXPECT_GE(times, 3) << id;
}
