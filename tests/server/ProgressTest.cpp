#include "records/Buildings.h"

#include "records/Progress.h"
#include "records/Slots.h"
#include "records/requests/Production.h"
#include "records/requests/Progress.h"
#include "server/FarmServer.h"

namespace {

constexpr std::int64_t kDay = 86400;
const NewPlayer kFarm{.Level = 15,
                      .Consums = {{"coins", 1000}, {"wheat", 10}},
                      .Custom = {{"autoGrassTimer", 1}},
                      .Builds = {{50, -16, "field"}, {52, -16, "bakery"}}};

const Net::AuthResponse::DailyRatingData* PlaceOf(const Net::AuthResponse::Player& player) {
    const auto& places = player.DailyRating->Places;
    const auto own = std::ranges::find(places, player.Uid, &Net::AuthResponse::DailyRatingData::Uid);
    return own == places.end() ? nullptr : &*own;
}

}  // namespace

TEST(Contests, RivalsScoreByTheClock) {
    FarmServer farm(kFarm);
    const auto at = [&](std::int64_t second) {
        farm.server.SkipTime((second - farm.server.Now() % kDay + kDay) % kDay);
        farm.mate.now = farm.server.Now();
        EXPECT_EQ(farm.Ask(Requests::RatingGetPlaces{}), 0);
        return *farm.Player()->DailyRating;
    };
    const auto morning = at(60);
    EXPECT_EQ(PlaceOf(*farm.Player())->Place, 1) << "nobody has begun";
    const auto noon = at(kDay / 2), evening = at(kDay - 60);
    EXPECT_EQ(evening.Places.size(), 10u);
    EXPECT_GT(noon.Places[0].Score, morning.Places[0].Score);
    EXPECT_GT(evening.Places[0].Score, noon.Places[0].Score);
    EXPECT_GT(PlaceOf(*farm.Player())->Place, 10) << "players see themselves below the best ones";
    const auto next = at(60);
    EXPECT_NE(next.TaskId, evening.TaskId);
    EXPECT_FALSE(next.Reward) << "without a score there is no reward";
    EXPECT_NE(farm.Ask(Requests::RatingGetReward{}), 0);
}

TEST(Contests, AResultIsPaidOnce) {
    FarmContent content(kFarm);
    content.Write("neighbours", "[]");
    GameServer server({.Content = content.Path, .Date = kMorning});
    Playmate mate(server, "1234567890");
    mate.LogIn("gen_0123456789abcdef0123456789abcdef", server.Key());
    const auto ask = [&](const auto& request) {
        mate.now = server.Now();
        return std::max(0, mate.Send(request).error.Code);
    };
    do {
        server.SkipTime(kDay);
        ASSERT_EQ(ask(Requests::RatingGetPlaces{}), 0);
    } while (server.PlayerOf()->DailyRating->TaskId != "harvest_crops");
    const std::int64_t field = server.PlayerOf()->Slots.at(0)->Id;
    ASSERT_EQ(ask(Requests::SlotsProduce{field, "wheat"}), 0);
    server.SkipTime(600);
    ASSERT_EQ(ask(Requests::SlotsCollect{field}), 0);
    EXPECT_EQ(PlaceOf(*server.PlayerOf())->Score, 1);

    server.SkipTime(3 * kDay);
    ASSERT_EQ(ask(Requests::RatingGetPlaces{}), 0);
    EXPECT_EQ(server.PlayerOf()->DailyRating->PrevTaskId, "harvest_crops");
    const std::int64_t rubies = server.PlayerOf()->Consums["ruby"];
    EXPECT_EQ(ask(Requests::RatingGetReward{}), 0);
    EXPECT_EQ(server.PlayerOf()->Consums["ruby"], rubies + 15);
    EXPECT_NE(ask(Requests::RatingGetReward{}), 0);
}

TEST(Contests, AScoreOutlastsNewTables) {
    const std::string
        crops = R"({"id": "crops", "type": "SLOTS_COLLECT", "acceptablePayloads": ["wheat"], "procBy": {"rating": true}})",
        milk = R"({"id": "milk", "type": "SLOTS_COLLECT", "acceptablePayloads": ["milk"], "procBy": {"rating": true}})";
    FarmContent content({.Level = 15, .Builds = {{.X = 50, .Y = -16, .Type = "field", .Produce = "wheat"}}});
    content.Write("neighbours", "[]");
    const TempFolder data;
    for (const std::string& tables : {crops, crops + "," + milk, milk + "," + crops}) {
        content.Write("taskDatas", "[" + tables + "]");
        GameServer server({.Content = content.Path, .Data = data.Path, .Key = "key", .Date = kMorning});
        Playmate mate(server, "1234567890");
        mate.LogIn("gen_0123456789abcdef0123456789abcdef", "key");
        mate.now = server.Now();
        mate.Send(Requests::RatingGetPlaces{});
        if (tables == crops) mate.Send(Requests::SlotsCollect{server.PlayerOf()->Slots.at(0)->Id});
        mate.Send(Requests::RatingGetPlaces{});
        EXPECT_EQ(PlaceOf(*server.PlayerOf())->Score, 1) << tables;
    }

    content.Write("taskDatas", "[" + milk + "]");
    GameServer server({.Content = content.Path, .Data = data.Path, .Key = "key", .Date = kMorning});
    Playmate other(server, "1234567891");
    other.LogIn("gen_0123456789abcdef0123456789abcde0", "key");
    other.now = server.Now();
    other.Send(Requests::RatingGetPlaces{});
    EXPECT_EQ(server.PlayerOf()->DailyRating->Places.size(), 1u) << "only players with the same task are rivals";
}

TEST(Contests, APlaceWithoutAScoreCountsAllPlayersAhead) {
    FarmContent content({.Level = 15, .Builds = {{50, -16, "field", "wheat", 0}, {52, -16, "field", "wheat", 0}}});
    content.Write("neighbours", "[]");
    content.Write("taskDatas",
                  R"([{"id": "crops", "type": "SLOTS_COLLECT", "acceptablePayloads": ["wheat"], "procBy": {"rating": true}}])");
    GameServer server({.Content = content.Path, .Date = kMorning});
    constexpr int kBest = 20;  // players whose places the server loads
    for (int player = 0; player <= kBest + 1; ++player) {
        Playmate mate(server, std::to_string(1234567000 + player));
        const std::string login = "gen_0123456789abcdef0123456789abcd" + std::to_string(10 + player);
        mate.LogIn(login, server.Key());
        mate.now = server.Now();
        mate.Send(Requests::RatingGetPlaces{});
        const int harvests = player < kBest ? 2 : player == kBest ? 1 : 0;
        for (int i = 0; i < harvests; ++i)
            mate.Send(Requests::SlotsCollect{server.PlayerOf(login)->Slots.at(std::size_t(i))->Id});
        const auto* own = PlaceOf(*server.PlayerOf(login));
        ASSERT_TRUE(own && own->Score == harvests) << player;
        if (harvests == 0) EXPECT_EQ(own->Place, kBest + 2);
    }
}

TEST(Calendar, GivesAPresentForEachDayOnWhichThePlayerComes) {
    FarmContent content({.Level = 3}, true);
    GameServer server({.Content = content.Path, .Date = kMorning});
    Playmate mate(server, "1234567890");
    for (std::int32_t day = 1; day <= 7; ++day) {
        mate.LogIn("gen_0123456789abcdef0123456789abcdef", server.Key());
        mate.now = server.Now();
        EXPECT_LE(mate.Send(Requests::DailyBonusGetReward{day}).error.Code, 0) << day;
        EXPECT_EQ(mate.Send(Requests::DailyBonusGetReward{day}).error.Code, ErrorConsts::Daily::ALREADY_REWARDED) << day;
        server.SkipTime(day == 3 ? 9 * kDay : kDay);
    }
    const auto player = server.PlayerOf();
    EXPECT_EQ(player->Consums["golden_key"], 2);
    EXPECT_EQ(player->Consums["ruby"], 6 + 5) << "the end of the week brings five more";
    EXPECT_EQ(player->DailyBonus->Rewards.size(), 28u) << "no day is empty, whatever the level";
}
