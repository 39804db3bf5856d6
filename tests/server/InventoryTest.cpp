#include "records/requests/Production.h"
#include "rules/Constants.h"
#include "server/FarmServer.h"

TEST(InventoryRequests, SellOnlyGoodsAndOnlyForTheirPrice) {
    FarmServer farm({.Level = 12, .Consums = {{"coins", 10}, {"ruby", 5}, {"egg", 1}}});

    struct Case {
        const char* why;
        std::vector<Net::AuthResponse::Consum> goods;
        std::int32_t code;
    };
    constexpr std::int64_t kMany = std::numeric_limits<std::int64_t>::max();
    const Case cases[] = {
        {"nothing", {}, ErrorConsts::REFUSED},
        {"selling back", {{"egg", 9}, {"milk", -9}}, ErrorConsts::REFUSED},
        {"money for money", {{"coins", 100}}, ErrorConsts::REFUSED},
        {"what has no price", {{"xp", 100}}, ErrorConsts::REFUSED},
        {"what does not exist", {{"stone soup", 1}}, ErrorConsts::REFUSED},
        {"more than rubies can count", {{"pizza", kMany}, {"egg", kMany}}, ErrorConsts::NOT_ENOUGH},
        {"more than the player can pay", {{"sweater", 1}}, ErrorConsts::NOT_ENOUGH},
        {"two eggs and milk for three rubies", {{"egg", 2}, {"milk", 1}}, 0},
    };
    for (const Case& one : cases) {
        const std::string before = ToJson(farm.Player()->Consums);
        EXPECT_EQ(farm.Ask(Requests::ConsumsBuy{one.goods}), one.code) << one.why;
        if (one.code) EXPECT_EQ(ToJson(farm.Player()->Consums), before) << one.why;
    }
    EXPECT_EQ(ToJson(farm.Player()->Consums), R"({"coins":10,"egg":3,"milk":1,"ruby":2})");
}

// Goods that the tables no longer have must not fill the silo: the player could harvest nothing else.
TEST(InventoryRequests, GoodsWithoutTablesTakeNoRoom) {
    FarmContent content({.Level = 12, .Consums = {{"wheat", 40}, {"carrot", 5}}, .Custom = {{"siloFilled", 45}}}, true);
    const TempFolder data;
    const auto filled = [&] {
        GameServer server({.Content = content.Path, .Data = data.Path, .Date = kMorning});
        Playmate(server, "1234567890").LogIn("gen_0123456789abcdef0123456789abcdef", server.Key());
        return ProjectUtils::GetPlayerCustomLong(*server.PlayerOf(), Custom::SiloFilled);
    };
    EXPECT_EQ(filled(), 45);
    content.Write("productDatas", R"([{"id": "carrot", "storage": "silo"}])");
    EXPECT_EQ(filled(), 5);
    content.Write("productDatas", R"([{"id": "carrot", "storage": "silo"}, {"id": "wheat", "storage": "silo"}])");
    EXPECT_EQ(filled(), 45);
}
