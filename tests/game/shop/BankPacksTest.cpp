#include "game/bank/BankPacks.h"

#include <gtest/gtest.h>

#include "records/Player.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"

namespace {

struct BankPacksTest : testing::Test {
    Net::Static::Static config;
    Net::AuthResponse::Player player;
    Effects effects;
    const Farm farm{player, config, 0, effects};

    // Small packs a to f cost 1 to 50. Big packs A to C cost 10 to 30, and A can be bought twice.
    BankPacksTest() {
        const auto add = [&](const char* id, std::int64_t order, std::int64_t price, bool big, int limit = -1) {
            auto& pack = config.BankDatas.emplace_back();
            pack.Id = pack.ProductId = id, pack.Type = "ruby", pack.Order = order;
            pack.Prices = {{.Platform = "android", .Amount = price, .BestType = "", .ShowLimit = limit, .StoreId = ""}};
            pack.Products = {{.Platform = "android", .Type = "ruby", .Amount = 1, .Rewards = {}}};
            if (big) pack.Products[0].Rewards = {{"axe", 1}};
        };
        const std::int64_t prices[] = {1, 3, 5, 10, 20, 50};
        for (int i = 0; i < 6; ++i) add(std::string(1, char('a' + i)).c_str(), i + 1, prices[i], false);
        add("A", 2, 10, true, 2), add("B", 3, 20, true), add("C", 4, 30, true);
    }
    std::string Offered(bool all = false) const {
        std::string ids;
        const BankPacks packs = BankPacks::Choose(farm, "ruby", all);
        for (const auto* pack : packs.Small) ids += pack->Id;
        for (const auto* pack : packs.Big) ids += pack->Id;
        return ids;
    }
};

}  // namespace

TEST_F(BankPacksTest, SuitsWhatThePlayerUsuallyPays) {
    struct Case {
        const char* why;
        std::vector<double> paid;
        const char* offered;
    };
    const Case cases[] = {
        {"nothing bought yet: the first packs", {}, "cbaBA"},
        {"the usual price, the next cheaper one and the next dearer one", {5}, "dcbBA"},
        {"nothing is cheaper", {1}, "cbaBA"},
        {"nothing is dearer, and no big pack has the same Order", {50}, "fedBA"},
        {"the median payment is the usual one", {1, 20, 9}, "edcCB"},
        {"a single large payment does not count", {3, 3, 50}, "cbaBA"},
        {"the middle of two payments", {20, 1}, "edcCB"},
    };
    for (const Case& one : cases) {
        player.Service.LastBankPurchases = one.paid;
        EXPECT_EQ(Offered(), one.offered) << one.why;
    }
    EXPECT_EQ(Offered(true), "fedcbaCBA");
    player.Service.LastBankPurchases = {};
    player.Service.BankPurchases["A"] = 1;
    EXPECT_EQ(Offered(), "cbaBA");
    player.Service.BankPurchases["A"] = 2;
    EXPECT_EQ(Offered(), "cbaCB") << "sold out";
    config.BankDatas[7].Prices[0].Amount = 30;  // B costs as much as C
    player.Service.LastBankPurchases = {5};
    EXPECT_EQ(Offered(), "dcbB") << "of two big packs with the same price, only one is offered";
    config.BankDatas[2].Prices[0].Platform = "web";
    EXPECT_EQ(Offered(), "dbaB") << "packs for other platforms are left out";
}
