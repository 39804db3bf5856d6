#include "game/guide/Supply.h"

#include "FarmTest.h"
#include "game/core/Inventory.h"
#include "game/guide/Places.h"
#include "records/Progress.h"
#include "records/Slots.h"

// Three canes make a bag of sugar.
TEST_F(FarmTest, TheGuideHasCropsSownBeforeTheLastOfThemIsUsed) {
    const auto add = [&](const char* kind, std::int64_t x) {
        auto slot = std::make_shared<Net::AuthResponse::PlayerSlot>();
        slot->Bid = Add(kind, x, -16).Id;
        slot->Id = ++player.Service.IndexId;
        player.Slots.push_back(slot);
        return slot;
    };
    const auto field = add("field", 50);
    add("mill", 56);
    Open();
    const auto next = [] {
        const Building* at = NextSupply({{"sugar", 1}}).At;
        return at ? at->Type() : "";
    };
    ProjectUtils::AddConsum("sugarcane", 4);
    EXPECT_EQ(next(), "field");
    field->Pid = "sugarcane", field->StartTime = kNow, field->Duration = 3600;
    EXPECT_EQ(next(), "mill");
    field->Pid = "";
    ProjectUtils::AddConsum("sugarcane", 9);
    EXPECT_EQ(next(), "mill") << "enough is left";
    ProjectUtils::AddConsum("corn", 6);
    EXPECT_EQ(NextSupply({{"corn", 6}}).Press, "PanelActions/corn") << "a customer would take them all";
    EXPECT_FALSE(NextSupply({{"corn", 2}}).At);
}

TEST_F(FarmTest, TheGuideLeadsToAnOrderThatLeavesSeeds) {
    Add("pier", 46, 3);
    for (const char* goods : {"corn", "egg"}) {
        auto order = std::make_shared<Net::AuthResponse::Order>();
        order->Id = ++player.Service.IndexId, order->Build = "pier", order->Customer = "alfred", order->Products = {{goods, 6}};
        player.Orders.push_back(order);
        ProjectUtils::AddConsum(goods, 6);
    }
    Open();
    EXPECT_EQ(GuidePlaces::EasiestWishAtThePier().at(0).Type, "egg");
    ProjectUtils::AddConsum("corn", 9);
    EXPECT_EQ(GuidePlaces::EasiestWishAtThePier().at(0).Type, "corn") << "enough is left";
}

TEST_F(FarmTest, TheGuideLeadsToNothingBehindATree) {
    auto slot = std::make_shared<Net::AuthResponse::PlayerSlot>();
    slot->Bid = Add("field", 50, -16).Id;
    player.Slots.push_back(slot);
    const Net::AuthResponse::Build& pine = Add("small_tree_2", 51, -17);
    Open();
    EXPECT_FALSE(GuidePlaces::FreeField());
    ViewOf(pine).Host().Destroy();
    play.Frames(1);
    EXPECT_TRUE(GuidePlaces::FreeField());
}

TEST_F(FarmTest, TheGuideHurriesOnlyWhatIsFree) {
    auto& mill = Add("mill", 56, -16);
    for (const char* product : {"feed_chicken", "sugar"}) {  // one after the other
        auto slot = std::make_shared<Net::AuthResponse::PlayerSlot>();
        slot->Id = ++player.Service.IndexId, slot->Bid = mill.Id, slot->Pid = product;
        slot->StartTime = kNow + 600 * std::int64_t(player.Slots.size()), slot->Duration = 600;
        player.Slots.push_back(slot);
    }
    Open();
    player.Level = 2;
    EXPECT_EQ(NextSupply({{"sugar", 1}}).Press, "PanelSlots/ButtonSkip");
    player.Level = 3;
    EXPECT_FALSE(NextSupply({{"sugar", 1}}).At);
}
