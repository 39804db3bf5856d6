#include "rules/AdvertLimits.h"

#include <gtest/gtest.h>

#include "records/Errors.h"
#include "records/Player.h"
#include "records/static/Static.h"
#include "rules/Constants.h"
#include "rules/Days.h"

namespace {

TEST(Adverts, EachKindHasALimitAndAPauseAndAllShareALimit) {
    const auto config = Net::Static::Load(R"({"constDatas": [{"key":"advMinLevel","value":4}, {"key":"advCount","value":4},
        {"key":"advVipCount","value":9}, {"key":"advBuildCount","value":2}, {"key":"advVipBuildCount","value":3},
        {"key":"advBuildInterval","value":120}, {"key":"advVipBuildInterval","value":60}, {"key":"advSubAxelCount","value":9}]})");
    Net::AuthResponse::Player player;
    Effects effects;
    OwnFarm farm{player, *config, 1000, effects};
    using namespace ProjectUtils;

    EXPECT_EQ(ErrorConsts::Adv::INSUFFICIENT_LEVEL_FOR_ADV, AdvertLimits::MayWatch(farm, Advert::Build).Code);
    player.Level = 4;
    EXPECT_FALSE(AdvertLimits::MayWatch(farm, Advert::Build));
    const auto before = AdvertLimits::CountWatched(farm, Advert::Build);
    EXPECT_EQ(ErrorConsts::Adv::INCORRECT_ADV_ACCELERATION_INTERVAL, AdvertLimits::MayWatch(farm, Advert::Build).Code);
    EXPECT_FALSE(AdvertLimits::MayWatch(farm, Advert::Submarine)) << "each kind has its own pause";
    AdvertLimits::SetCounters(farm, Advert::Build, before);
    EXPECT_FALSE(AdvertLimits::MayWatch(farm, Advert::Build)) << "the advert was taken back";

    for (int i = 0; i < 2; ++i) AdvertLimits::CountWatched(farm, Advert::Build);
    farm.now += 120;
    EXPECT_EQ(ErrorConsts::Adv::DAILY_ADV_ACCELERATIONS_EXCEEDED, AdvertLimits::MayWatch(farm, Advert::Build).Code);
    player.Paying = true;
    EXPECT_FALSE(AdvertLimits::MayWatch(farm, Advert::Build)) << "a paying player may watch one more";
    player.Paying = false;

    for (int i = 0; i < 2; ++i) AdvertLimits::CountWatched(farm, Advert::Submarine);
    EXPECT_EQ(ErrorConsts::Adv::DAILY_ADV_ACCELERATIONS_EXCEEDED, AdvertLimits::MayWatch(farm, Advert::Submarine).Code)
        << "four of all kinds together";
    Days::Start(farm);
    EXPECT_FALSE(AdvertLimits::MayWatch(farm, Advert::Build));
    EXPECT_EQ(2, GetPlayerCustomLong(player, Custom::AdvSubAxelCounter)) << "this one is counted per expedition, not per day";
}

}  // namespace
