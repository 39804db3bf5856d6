/*
 * Checks which special offer a player gets, when it ends and what buying it does. The fixture's
 * clock starts at 1000 and moves only when a test changes it; renewing then fills or empties the
 * slots of the player's sales, one for each type of offer. Purchases are delivered by store id and
 * change the same player record, so a later renewal must respect them. Tests compare the slots
 * with the durations and pauses in the tables, often to the very second.
 */
#include "rules/Sales.h"

#include <gtest/gtest.h>

#include <functional>

#include "base/Dice.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/Purchases.h"

namespace {

struct Sales : testing::Test {
    std::string Slot(const std::string& type) {
        const auto found = player.Sales->Slots.find(type);
        return found == player.Sales->Slots.end() ? "" : found->second.Id;
    }
    void RenewAfter(std::int64_t seconds) {
        farm.now += seconds;
        SaleUtils::Renew(farm, dice);
    }

    // The tables give each offer a reason to be left out: payments for "basket" and "chest", a
    // building for "tree", level and land for "land", a season for "winter", and a probability of
    // 0 for "never". A store id may stand in the price or in the offer itself.
    std::shared_ptr<const Net::Static::Static> config =
        Net::Static::Load(R"({"constDatas": [{"key": "salesConstantMinLevel", "value": 4},
        {"key": "salesSituationalMinLevel", "value": 5}, {"key": "salesLaunchingMinLevel", "value": 5}],
      "bankDatas": [{"id": "pack_tools", "products": [{"platform": "android", "type": "ruby", "amount": 30},
        {"platform": "web", "type": "ruby", "amount": 90}, {"platform": "android", "type": "axe", "amount": 2}]}, {"id": "sale_basket"},
        {"id": "season_tools", "products": [{"platform": "android", "type": "axe", "amount": 1}]}],
      "regionDatas": [{"id": "_0"}, {"id": "_1", "priceProduct": [{"type": "stake", "amount": 1}, {"type": "deed", "amount": 1}]}],
      "saleDatas": [
        {"id": "basket", "type": "constant", "isEnabled": true, "prob": 1, "level": 4, "duration": 100, "interval": 50, "skipDelay": 500,
         "boughtDelay": 900, "maxPayment": 10, "prices": [{"platform": "android", "storeId": "sale_basket"}]},
        {"id": "chest", "type": "constant", "isEnabled": true, "prob": 1, "level": 4, "duration": 100, "minPayment": 20, "maxPayment": 99,
         "storeId": "sale_chest", "prices": [{"platform": "android", "storeId": "  "}]},
        {"id": "tree", "type": "situational", "isEnabled": true, "prob": 1, "duration": 100, "oneoff": true, "checkBuild": "golden_tree",
         "maxPayment": 99, "storeId": "sale_tree", "prices": [{"platform": "android"}]},
        {"id": "never", "type": "situational", "isEnabled": true, "prob": 0, "duration": 100, "maxPayment": 99, "storeId": "sale_never",
         "prices": [{"platform": "android"}]},
        {"id": "land", "type": "situational", "isEnabled": true, "prob": 1, "level": 6, "duration": 100, "maxPayment": 99,
         "items": [{"type": "stake", "amount": 4}, {"type": "deed", "amount": 4}], "storeId": "sale_land",
         "prices": [{"platform": "android"}]},
        {"id": "winter", "type": "launching", "isEnabled": true, "prob": 1, "duration": 3, "startTime": 2000, "endTime": 2500,
         "maxPayment": 99, "storeId": "sale_winter", "prices": [{"platform": "android"}]}]})");
    Net::AuthResponse::Player player;
    Effects effects;
    OwnFarm farm{player, *config, 1000, effects};
    Dice dice{1};
};

}  // namespace

TEST_F(Sales, OffersSuitThePlayerAndHaveTheirOwnTimes) {
    player.Level = 4;
    RenewAfter(0);
    EXPECT_EQ("basket", Slot("constant")) << "the other offer is for players who pay more";
    EXPECT_EQ("", Slot("situational")) << "one level too early";
    player.Level = 5;
    RenewAfter(50);
    EXPECT_EQ("tree", Slot("situational"));
    EXPECT_EQ("", Slot("launching")) << "before its season";

    player.Sales->Slots["constant"].IsNew = false;
    RenewAfter(50);
    EXPECT_EQ("", Slot("constant")) << "there is a pause between two offers";
    ASSERT_TRUE(player.Sales->LastChance) << "an offer that was looked at gets a last chance";
    EXPECT_EQ("basket", player.Sales->LastChance->Id);
    // The clock is at 1151. The slot's pause of 50 after the end at 1100 is over, but "basket"
    // itself has a skipDelay of 500 and has to rest until 1600.
    RenewAfter(51);
    EXPECT_EQ("", Slot("constant")) << "the offer itself has a longer pause than its slot";
    player.Service.LastBankPurchases = {5, 30, 40};
    RenewAfter(0);
    EXPECT_EQ("chest", Slot("constant"));

    farm.now = 2100;
    RenewAfter(0);
    ASSERT_EQ("winter", Slot("launching"));
    const auto& winter = *config->FindSale("winter");
    // The table's duration of 3 isn't used for a launching offer. What counts is the rest of its
    // season, 2500 - 2100 = 400, and the end itself no longer belongs to it.
    EXPECT_EQ(400, SaleUtils::GetTimer(farm, winter)->Duration) << "until the season's end, however late it began";
    farm.now = 2500;
    EXPECT_FALSE(SaleUtils::IsAvailable(farm, winter));
}

TEST_F(Sales, LastYearsOfferEndsAndThisYearsComes) {
    player.Level = 5;
    for (const bool bought : {false, true}) {
        // The id is the same as this year's, so only the start time tells them apart: 1000 lies
        // before the season's start at 2000. The record is set again below because the first
        // renewal has emptied the slot.
        player.Sales->Slots["launching"] = {.Id = "winter", .StartTime = 1000, .Bought = bought};
        farm.now = 1900;
        RenewAfter(0);
        EXPECT_EQ("", Slot("launching")) << "this year's hasn't begun";
        EXPECT_FALSE(player.Sales->LastChance);

        player.Sales->Slots["launching"] = {.Id = "winter", .StartTime = 1000, .Bought = bought};
        RenewAfter(200);
        ASSERT_EQ("winter", Slot("launching")) << "without a pause after last year's";
        const auto& sale = player.Sales->Slots["launching"];
        EXPECT_TRUE(sale.IsNew && !sale.Bought && sale.StartTime == 2100);
    }
}

TEST_F(Sales, WhatIsBoughtOrBuiltIsNotOffered) {
    player.Level = 5;
    RenewAfter(0);
    ASSERT_EQ("tree", Slot("situational"));
    Purchases::Deliver(farm, "sale_tree", false);
    EXPECT_FALSE(SaleUtils::GetAvailableSaleSlots(farm).contains("situational"));
    RenewAfter(200);
    EXPECT_EQ("", Slot("situational")) << "only once";

    // Oneoff is what remembers the purchase. Once it is cleared, the same offer comes back, unless
    // the building is already in storage.
    player.Oneoff.clear();
    player.Consums.clear();
    RenewAfter(0);
    ASSERT_EQ("tree", Slot("situational"));
    player.Consums["golden_tree"] = 1;
    EXPECT_FALSE(SaleUtils::IsAvailable(farm, *config->FindSale("tree"))) << "the player has one in storage";
}

TEST_F(Sales, APackBringsOnlyItsGoodsForThisPlatform) {
    // The pack lists three goods, but the 90 rubies are for the web, so 30 rubies and the axes
    // remain.
    const auto goods = Purchases::Deliver(farm, "pack_tools", false).Gained;
    ASSERT_EQ(2, goods.size());
    EXPECT_EQ(30, goods[0].Amount);
    EXPECT_EQ("axe", goods[1].Type);
    EXPECT_TRUE(Purchases::MayDeliver(farm, "season_tools")) << "only the passes need a season";
}

TEST_F(Sales, TheLastChanceEndsWhenTheOfferIsOfNoUse) {
    struct {
        const char *why, *sale;
        std::function<void(Net::AuthResponse::Player&)> gets;
    } const cases[] = {{"a second tree may not stand anywhere", "tree", [](auto& player) { player.Consums["golden_tree"] = 1; }},
                       {"there is no more land", "land", [](auto& player) { player.Regions.push_back("_1"); }},
                       {"it was bought in time, and has arrived now", "basket",
                        [this](auto&) { Purchases::Deliver(farm, "sale_basket", false); }},
                       {"it is offered anew", "basket", [](auto& player) { player.Sales->Slots["constant"].Id = "basket"; }}};
    // With "_0" owned, "_1" is still for sale and costs a stake and a deed, so the "land" offer is
    // of use until the player gets that region.
    player.Regions = {"_0"};
    for (const auto& one : cases) {
        player.Sales->LastChance = Net::AuthResponse::Sale{.Id = one.sale, .IsNew = true};
        EXPECT_EQ(config->FindSale(one.sale), SaleUtils::GetLastChance(farm)) << one.sale;
        one.gets(player);
        EXPECT_FALSE(SaleUtils::GetLastChance(farm)) << one.why;
    }
}

TEST_F(Sales, ThePauseBetweenTwoOffersBeginsWhenTheFirstOneEnds) {
    player.Level = 4;
    for (const bool bought : {false, true}) {
        *player.Sales = {};
        player.Service.LastBankPurchases = {};
        RenewAfter(0);
        ASSERT_EQ("basket", Slot("constant"));
        if (bought) Purchases::Deliver(farm, "sale_basket", false);
        player.Service.LastBankPurchases = {30};
        // The pause is 50 in both rounds. An unbought offer from 1000 ends at 1100, so the slot is
        // free at 1150, the moment the player returns. In the second round it is bought at 1150,
        // which ends it at once, and the slot is free at 1200.
        RenewAfter(bought ? 50 : 150);
        EXPECT_EQ("chest", Slot("constant")) << "not when the player comes back";
    }
}

TEST_F(Sales, AnOfferThatIsBoughtAfterItsEndRestsAsLongAsOneThatIsBoughtInTime) {
    player.Level = 4;
    RenewAfter(0);
    RenewAfter(100);
    // The offer has already ended, at 1100, with a skipDelay of 500. Buying it now must replace
    // that by the boughtDelay of 900, so it comes back at 2000 and not at 1600.
    Purchases::Deliver(farm, "sale_basket", false);
    RenewAfter(899);
    EXPECT_EQ("", Slot("constant"));
    RenewAfter(1);
    EXPECT_EQ("basket", Slot("constant"));
}

TEST_F(Sales, ToolsForNewLandAreNotOfferedWhenAllLandIsBought) {
    player.Level = 6;
    player.Consums["golden_tree"] = 1;
    player.Regions = {"_0"};
    RenewAfter(0);
    EXPECT_EQ("land", Slot("situational"));
    player.Regions.push_back("_1");
    // After 200 seconds the first offer, which lasts 100, is certainly over, so an empty slot
    // shows that it wasn't offered again.
    RenewAfter(200);
    EXPECT_EQ("", Slot("situational"));
}
