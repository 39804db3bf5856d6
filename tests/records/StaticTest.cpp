#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "records/static/Texts.h"

#include <gtest/gtest.h>

namespace {

TEST(Static, FindsTheFirstRowOfAnId) {
    std::string error;
    const auto config =
        Net::Static::Load(R"({"cache":"1","productDatas":[{"id":"wheat","duration":5},{"id":"wheat","duration":6}],
        "constDatas":[{"key":" ","value":1},{"key":"limit","value":2.5}],"levelDatas":[{"level":2,"xpForUp":9}],
        "locDatas":[{"key":"a.b","en":"Say \"hi\"","ru":null,"sp":""},{"key":"c","en":"\u00e9"}],"unknown":[1]})",
                          &error);
    ASSERT_TRUE(config) << error;
    EXPECT_EQ(config->FindProduct("wheat")->Duration, 5);
    EXPECT_EQ(config->FindProduct("wheat")->MaxDrop, -1);
    EXPECT_FALSE(config->FindProduct("corn"));
    EXPECT_FALSE(config->FindConst(" "));
    EXPECT_EQ(config->FindConst("limit")->Value.AsNumber(), 2.5);
    EXPECT_EQ(config->FindLevel(2)->XpForUp, 9);
    EXPECT_EQ(config->FindText("a.b")->En, "Say \"hi\"");
    EXPECT_EQ(config->FindText("c")->En, "\u00e9");
    EXPECT_FALSE(config->FindText("a.b")->Ru.data());
    EXPECT_TRUE(config->FindText("a.b")->Es.data());
    EXPECT_FALSE(Net::Static::Load("{\"cache\":", &error));
}

TEST(Static, LimitsHugeNumbers) {
    const auto config = Net::Static::Load(
        R"({"buildDatas": [{"id": "barn", "width": 4}, {"id": "tower", "width": 2000000000, "height": -1, "startSlots": 1e9}],
        "regionDatas": [{"areas": [{"x": 9e18, "width": 65536}], "price": {"amount": 9e18}}],
        "saleDatas": [{"startTime": 4102444800, "endTime": 9e18, "benefit": -1e300}],
        "piggyBankDatas": [{"rewardsByTaskType": {"pier_orders": 3}}], "levelDatas": [{"level": 7}]})");
    ASSERT_TRUE(config);
    EXPECT_EQ(config->FindBuild("barn")->Width, 4);
    const auto& tower = *config->FindBuild("tower");
    EXPECT_LE(tower.Width * std::max<std::int64_t>(1, tower.Height), 20000);
}

}  // namespace
