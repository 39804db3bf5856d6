#include "rules/Buffs.h"

#include <gtest/gtest.h>

#include "records/Buildings.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/Slots.h"
#include "records/static/Static.h"
#include "rules/Slots.h"

namespace {

constexpr std::string_view kTables =
    R"({"buffDatas": [{"id":"fast","type":"Produce","expirationType":"timer","duration":100,"value":-0.2},
        {"id":"faster","type":"produce","expirationType":"timer","duration":50,"value":-0.3,"acceptablePayloads":["fruits"]},
        {"id":"harvest","type":"produce","expirationType":"endOfSeason","value":-0.9}],
    "productDatas": [{"id":"p_fast","group":"buffs","buffId":"fast"}, {"id":"p_faster","group":"buffs","buffId":"faster"},
        {"id":"p_harvest","group":"buffs","buffId":"harvest"}, {"id":"wheat","duration":100,"resType":"agriculture"},
        {"id":"apple","duration":100,"resType":"fruits"}],
    "constDatas": [)";

struct Player {
    explicit Player(const std::string& limits = {}) : config(Net::Static::Load(std::string(kTables) + limits + "]}")) {}
    void Get(const char* product) { farm.effects.Change(farm, product, 1); }
    std::int64_t Seconds(const char* product) {
        return SlotUtils::ProductDuration(farm, *config->FindProduct(product), "").Seconds;
    }

    std::shared_ptr<const Net::Static::Static> config;
    Net::AuthResponse::Player player;
    Effects effects;
    OwnFarm farm{player, *config, 1000, effects};
};

TEST(Buffs, ShortenWhatTheyAccept) {
    Player ann(R"({"key":"minProduceBuffFactor","value":0.3}, {"key":"maxProduceBuffFactor","value":1})");
    ann.Get("p_fast");
    ann.Get("p_faster");
    EXPECT_EQ(ann.Seconds("wheat"), 80);
    EXPECT_EQ(ann.Seconds("apple"), 50) << "their values add up";
    ann.Get("p_harvest");
    EXPECT_EQ(ann.player.Buffs.size(), 2u) << "a season's buff needs a season";
    ann.player.Season = std::make_shared<Net::AuthResponse::Season>();
    ann.Get("p_harvest");
    EXPECT_EQ(ann.Seconds("wheat"), 30) << "never below the limit";
    BuffUtils::SetStateSeasonBuffs(ann.farm, false);
    EXPECT_EQ(ann.Seconds("wheat"), 80);
    BuffUtils::ClearSeasonBuffs(ann.farm);
    EXPECT_EQ(ann.player.Buffs.size(), 2u);
}

TEST(Buffs, UnusableLimitsDoNoHarm) {
    for (const char* limits : {"", R"({"key":"maxProduceBuffFactor","value":1})",
                               R"({"key":"minProduceBuffFactor","value":2}, {"key":"maxProduceBuffFactor","value":1})"}) {
        Player ann(limits);
        ann.player.Season = std::make_shared<Net::AuthResponse::Season>();
        ann.Get("p_fast");
        EXPECT_EQ(ann.Seconds("wheat"), 80) << limits;
        ann.Get("p_harvest");
        EXPECT_EQ(ann.Seconds("wheat"), 0) << "work never takes less than no time";
    }
}

TEST(Buffs, ASecondOneOfTheSameKindExtendsTheFirst) {
    Player ann;
    ann.Get("p_fast");
    ann.farm.now = 1040;
    ann.Get("p_fast");
    ASSERT_EQ(ann.player.Buffs.size(), 1u);
    EXPECT_EQ(ann.player.Buffs[0]->ExpirationTimer.Duration, 140);
    ann.farm.now = 5000;
    ann.Get("p_fast");
    EXPECT_EQ(ann.player.Buffs[0]->ExpirationTimer.StartTime + ann.player.Buffs[0]->ExpirationTimer.Duration, 5100)
        << "also when it should have ended long ago";
    BuffUtils::Expire(ann.farm, "fast");
    EXPECT_EQ(ann.player.Buffs.size(), 1u) << "it is still running";
    ann.farm.now = 5100;
    BuffUtils::Expire(ann.farm, "fast");
    EXPECT_TRUE(ann.player.Buffs.empty());
}

}  // namespace
