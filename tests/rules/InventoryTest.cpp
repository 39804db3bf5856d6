/*
 * Checks goods, buffs, constants and player ids against one small set of tables. Give and Take
 * change the goods and keep the filled places of their storage in step, while a product of the
 * group buffs starts its buff instead. A running buff then changes what other rules read, such as
 * the capacity of the barn or the limit for adverts.
 */
#include "rules/Inventory.h"

#include <gtest/gtest.h>

#include "records/Buildings.h"
#include "records/Player.h"
#include "records/static/Static.h"
#include "rules/Constants.h"
#include "rules/PlayerIds.h"

namespace {

struct TestFarm {
    std::shared_ptr<const Net::Static::Static> config = Net::Static::Load(R"({
        "productDatas": [{"id": "egg", "storage": "barn"}, {"id": "wheat", "storage": "silo", "needLevel": 3}, {"id": "coins"},
                         {"id": "big_barn", "group": "buffs", "buffId": "big_barn"}, {"id": "quiet", "group": "buffs", "buffId": "quiet"}],
        "buffDatas": [{"id": "big_barn", "type": "storage", "expirationType": "timer", "value": 0.13, "duration": 100, "acceptablePayloads": ["barn"]},
                      {"id": "quiet", "type": "noads", "expirationType": "timer", "duration": 10}],
        "constDatas": [{"key": "rate", "value": 2.5}, {"key": "half", "value": 0.5}, {"key": "text", "value": "12"}, {"key": "word", "value": "abc"}, {"key": "nan", "value": "nan"},
                       {"key": "maxStorageBuffFactor", "value": 2}],
        "advCounterDatas": [{"id": "advCount", "fromLevel": 1, "toLevel": 5, "amount": 3, "noadsAmount": 9}, {"id": "rate", "toLevel": 99, "amount": 7}]})");
    Net::AuthResponse::Player player;
    Effects effects;
    OwnFarm farm{player, *config, 1000, effects};
};

}  // namespace

TEST(Inventory, GoodsFillTheirStorageAndBuffsAreActivated) {
    TestFarm test;
    // The negative amount is ignored: 4 eggs, less the one taken below, leave 3. The big_barn
    // doesn't appear among the goods.
    Inventory::Give(test.farm, {{"egg", 4}, {"coins", 10}, {"big_barn", 1}, {"egg", -2}});
    EXPECT_TRUE(Inventory::Take(test.farm, {{"egg", 1}, {"coins", 10}}));
    EXPECT_FALSE(Inventory::Take(test.farm, {{"egg", 1}, {"coins", 1}})) << "nothing is taken when a part is missing";
    // The 3 eggs could pay either part but not both, so the amounts must be added up before
    // anything is taken.
    EXPECT_FALSE(Inventory::Take(test.farm, {{"egg", 2}, {"egg", 2}})) << "a price may name a thing twice";
    // Coins that are used up stay in the list with 0.
    EXPECT_EQ(test.player.Consums, (Dictionary<std::int64_t>{{"coins", 0}, {"egg", 3}}));
    EXPECT_EQ(ProjectUtils::GetPlayerCustomLong(test.player, Custom::BarnFilled), 3);

    test.player.Custom["barnCapacity"] = RawJson::Of(std::int64_t(100));
    // The factor is 1.13, which makes 113 out of 100 and then 115. The silo keeps its factor of 1
    // because the buff names only the barn.
    const float factor = Inventory::CapacityFactor(test.farm, StorageType::Barn);
    EXPECT_EQ(Inventory::Capacity(test.player, StorageType::Barn, factor), 115) << "rounded up to a multiple of 5";
    EXPECT_EQ(Inventory::CapacityFactor(test.farm, StorageType::Silo), 1);
}

TEST(Inventory, ASecondBuffOfAKindExtendsTheFirst) {
    TestFarm test;
    test.effects.Change(test.farm, "big_barn", 1);
    test.farm.now += 60;
    test.effects.Change(test.farm, "big_barn", 1);
    ASSERT_EQ(test.player.Buffs.size(), 1u);
    // These are the 60 seconds that have passed and a new 100, not 200 for two full durations.
    EXPECT_EQ(test.player.Buffs[0]->ExpirationTimer.Duration, 160);
}

TEST(Constants, ReadAsTheAskedTypeAndNeverFail) {
    TestFarm test;
    const Farm& farm = test.farm;
    // 2.5 is rounded to 3; a 7 would have come from the advert counters. As a bool, 0.5 is still
    // false, so being other than zero isn't enough.
    EXPECT_EQ(ProjectUtils::GetConstInt(farm, "rate"), 3) << "the table takes precedence over the advert counters";
    EXPECT_TRUE(ProjectUtils::GetConstBool(farm, "rate"));
    EXPECT_FALSE(ProjectUtils::GetConstBool(farm, "half"));
    EXPECT_EQ(ProjectUtils::GetConstLong(farm, "text"), 12);
    // A word, a nan and a missing key all read as 0, so callers need no error handling.
    EXPECT_EQ(ProjectUtils::GetConstLong(farm, "word"), 0);
    EXPECT_EQ(ProjectUtils::GetConstDouble(farm, "nan"), 0);
    EXPECT_EQ(ProjectUtils::GetConstLong(farm, "missing"), 0);

    test.player.Level = 4;
    EXPECT_EQ(ProjectUtils::GetConstInt(farm, "advCount"), 3);
    test.effects.Change(test.farm, "quiet", 1);
    EXPECT_EQ(ProjectUtils::GetConstInt(farm, "advCount"), 9)
        << "there is another limit for players who have bought an end of adverts";
    // The upper level is exclusive, so the row from 1 to 5 no longer applies at 5. HasConst can
    // tell this from a value of 0, which the getters can't.
    test.player.Level = 5;
    EXPECT_FALSE(ProjectUtils::HasConst(farm, "advCount"));
}

TEST(PlayerIds, AreWrittenInBase27) {
    // The digits are 0 to 9 and 17 letters, of which Y is the last. So 26 is Y, 27 is 1 * 27 + 0,
    // and 728 is 26 * 27 + 26, the last number with two digits.
    for (auto [number, text] : {std::pair<std::int64_t, const char*>{0, "0"}, {26, "Y"}, {27, "10"}, {728, "YY"}, {729, "100"}}) {
        EXPECT_EQ(ProjectUtils::GetShortStringID(number), text);
        EXPECT_EQ(ProjectUtils::GetShortUid(text), number);
    }
    // A isn't one of the 17 letters, and one wrong character spoils the whole id.
    EXPECT_EQ(ProjectUtils::GetShortUid("1A"), -1);
    EXPECT_EQ(ProjectUtils::GetShortUid("YYYYYYYYYYYYYYYYYYYYYY"), -1) << "too long for any player";
}
