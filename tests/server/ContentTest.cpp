#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

#include "FarmContent.h"
#include "base/Paths.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "server/Content.h"

TEST(Content, SeasonsComeAgainEveryYear) {
    // In 2095, because seasons are never moved to a time before today.
    constexpr std::int64_t kDay = 24 * 3600, kStart = 3'944'678'400;
    Server::Content content(ContentFolder());
    for (std::int64_t now = kStart; now < kStart + 800 * kDay; now += kDay) {  // more than two years, one of them a leap year
        content.UpdateDates(now);
        const auto& seasons = content.Of({}).Config().SeasonDatas;
        const auto count = [&](auto&& fits) {  // for somebody of level 20
            return std::ranges::count_if(seasons, [&](auto& s) { return Net::Static::AppliesAt(s, 20) && fits(s); });
        };
        ASSERT_LE(count([=](auto& s) { return s.StartTime <= now && now <= s.EndTime; }), 1) << now;
        ASSERT_GE(count([=](auto& s) { return s.StartTime <= now + 7 * kDay && now <= s.EndTime; }), 1) << now << ": none soon";
        ASSERT_GE(count([=](auto& s) { return s.EndTime < now && now < s.EndTime + 100 * kDay; }), 1) << now << ": none before";
        ASSERT_GE(count([=](auto& s) { return now < s.StartTime && s.StartTime < now + 100 * kDay; }), 1) << now << ": no next";
    }
}

TEST(Content, SeasonsOfASingleYearComeOnce) {
    FarmContent folder(NewPlayer{});
    folder.Write("seasonDatas", R"([{"id": "jubilee", "startTime": 3944678400, "endTime": 3945283200},
                                    {"id": "spring", "startTime": 946771200, "endTime": 947376000}])");  // 2095 and 2000
    Server::Content content(folder.Path);
    for (const std::int64_t now : {3'945'283'200, 3'945'283'201, 3'976'214'401}) {
        content.UpdateDates(now);
        const auto& seasons = content.Of({}).Config().SeasonDatas;
        const auto jubilee = std::ranges::find(seasons, "jubilee", &Net::Static::SeasonData::Id);
        ASSERT_NE(jubilee, seasons.end()) << "a player who comes back later must still get the rewards, and join the next season";
        EXPECT_EQ(jubilee->StartTime, 3'944'678'400);
    }
}

// Without this table no game could start, though the server would seem to work.
TEST(Content, RefusesToStartWithoutATable) {
    const std::string table = "/config/productDatas.json";
    FarmContent broken(NewPlayer{}), missing(NewPlayer{});
    broken.Write("productDatas", "[{]");
    std::filesystem::remove(missing.Path + table);
    for (const FarmContent* one : {&broken, &missing}) {
        std::string fault;
        try {
            Server::Content content(one->Path);
        } catch (const std::runtime_error& error) {
            fault = error.what();
        }
        EXPECT_NE(fault.find(one->Path + table), fault.npos) << fault;
    }
}
