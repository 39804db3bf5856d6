#include <filesystem>
#include <fstream>

#include "records/AppStore.h"
#include "records/requests/Shop.h"
#include "server/FarmServer.h"

namespace {

struct Payment : testing::Test {
    FarmServer farm{{.Level = 12, .Consums = {{"ruby", 0}, {"coins", 0}}, .Custom = {{"luckyCoinTimer", 1}}}};

    std::int32_t Bring(const AppStore::Purchase& paid) {
        return farm.Ask(Requests::PlayerPurchaseIAP{.Receipt = {paid.PackageName, paid.ProductId, paid.PurchaseToken}});
    }
};

}  // namespace

TEST_F(Payment, IsAcceptedOnceAndOnlyForWhatWasPaid) {
    AppStore::Purchase paid = farm.mate.Pay("ruby_1");
    AppStore::Purchase dearer = paid, forged = paid, foreign = paid;
    dearer.ProductId = "ruby_6";
    forged.PurchaseToken = "12345678901234567890123456789012";
    foreign.PackageName = "another.game";
    for (const auto& wrong : {dearer, forged, foreign}) EXPECT_EQ(Bring(wrong), AppStore::kNotAccepted);
    EXPECT_EQ(farm.Has("ruby"), 0);
    EXPECT_EQ(farm.mate.Pay("ruby_1").PurchaseToken, paid.PurchaseToken)
        << "a purchase that wasn't delivered yet isn't paid twice";
    EXPECT_EQ(Bring(paid), 0);
    EXPECT_EQ(Bring(paid), AppStore::kDeliveredBefore);
    EXPECT_EQ(farm.Has("ruby"), 30);
    EXPECT_TRUE(farm.Player()->Paying);
}

TEST_F(Payment, ForAnEndOfAdvertsWaitsUntilTheLastOneIsOver) {
    const AppStore::Purchase first = farm.mate.Pay("noads_1"), second = farm.mate.Pay("noads_2");
    EXPECT_EQ(Bring(first), 0);
    EXPECT_EQ(Bring(first), AppStore::kDeliveredBefore) << "the game may have missed the first answer";
    EXPECT_EQ(Bring(second), AppStore::kNotAccepted);
    farm.server.SkipTime(30 * 86400);
    farm.mate.now = farm.server.Now();
    EXPECT_EQ(Bring(second), 0);
    EXPECT_EQ(farm.Has("ruby"), 200);
}

TEST_F(Payment, IsNotMultipliedWhenTheLuckyCoinHasExpired) {
    EXPECT_EQ(farm.Ask(Requests::LuckyCoinActivate{}), 0);
    farm.server.SkipTime(2 * 86400);
    farm.mate.now = farm.server.Now();
    const AppStore::Purchase paid = farm.mate.Pay("ruby_1");
    EXPECT_EQ(farm.Ask(Requests::PlayerPurchaseIAP{.Receipt = {paid.PackageName, paid.ProductId, paid.PurchaseToken},
                                                   .CoinOfLuckId = farm.Player()->Sales->LuckyCoin.Id}),
              0);
    EXPECT_EQ(farm.Has("ruby"), 30);
}

TEST(Store, SellsWhatOneGroupOfPlayersIsOffered) {
    const FarmContent content{NewPlayer()};
    const auto tables = std::filesystem::path(content.Path) / "config" / "groups" / "Buyers";
    std::filesystem::create_directories(tables);
    std::ofstream(tables / "bankDatas.json")
        << R"([{"id": "ruby_9", "productId": "ruby_9", "prices": [{"platform": "android"}]}])";
    GameServer server{{.Content = content.Path, .Date = kMorning}};
    for (const char* pack : {"ruby_1", "ruby_9"})
        EXPECT_FALSE(Playmate(server, "1234567890").Pay(pack).PurchaseToken.empty()) << pack;
}
