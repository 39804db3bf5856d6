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

}  // namespace
