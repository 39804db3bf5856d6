#include "records/requests/Production.h"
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
