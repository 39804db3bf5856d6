#include <gtest/gtest.h>

#include "FarmContent.h"
#include "base/Log.h"
#include "records/Errors.h"
#include "records/requests/Production.h"
#include "server/GameServer.h"
#include "server/Playmate.h"

TEST(InventoryRequests, SellOnlyGoodsAndOnlyForTheirPrice) {
    FarmContent content(R"({"name": "Ann", "level": 12, "consums": {"coins": 10, "ruby": 5, "egg": 1}})");
    GameServer server{{.Content = content.Path}};
    Playmate mate(server.Port(), "1234567890");
    mate.LogIn("gen_0123456789abcdef0123456789abcdef", server.Key());
    mate.now = server.Now();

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
        const std::string before = ToJson(server.PlayerOf()->Consums);
        EXPECT_EQ(std::max(0, mate.Send(Requests::ConsumsBuy{one.goods}).error.Code), one.code) << one.why;
        if (one.code) EXPECT_EQ(ToJson(server.PlayerOf()->Consums), before) << one.why;
    }
    EXPECT_EQ(ToJson(server.PlayerOf()->Consums), R"({"coins":10,"egg":3,"milk":1,"ruby":2})");
    EXPECT_EQ(LoggedFaults(), 0);
}
