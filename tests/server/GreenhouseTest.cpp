#include <algorithm>

#include "records/Greenhouse.h"

#include "records/requests/Greenhouse.h"
#include "records/requests/Social.h"
#include "rules/Greenhouse.h"
#include "server/FarmServer.h"

using namespace ErrorConsts::Vegetables;

namespace {

struct Gardener : FarmServer {
    Gardener()
        : FarmServer({.Level = 14,
                      .Consums = {{"seed_giant_carrot", 2}, {"water", 1}, {"ruby", 100}},
                      .Custom = {{"autoGrassTimer", 1}},
                      .Builds = {{50, -16, "greenhouse"}}}) {}

    void Pass(std::int64_t seconds) {
        server.SkipTime(seconds);
        mate.now = server.Now();
    }
    std::shared_ptr<Net::AuthResponse::VegetablesGreenhouse> House() { return Player()->Vegetables->Greenhouses.at(0); }
    std::int64_t bid = House()->Bid;
};

}  // namespace

TEST(GreenhouseRequests, AreRefusedOutOfTurn) {
    Gardener farm;
    const std::int64_t bid = farm.bid;
    EXPECT_EQ(farm.Ask(Requests::GreenhousePlantVegetable{bid + 1, "seed_giant_carrot"}), GREENHOUSE_NOT_EXISTS);
    EXPECT_EQ(farm.Ask(Requests::GreenhousePlantVegetable{bid, "wheat"}), VEGETABLE_NOT_EXISTS);
    EXPECT_EQ(farm.Ask(Requests::GreenhouseRefillEnergy{bid, "water"}), GREENHOUSE_IS_EMPTY);
    EXPECT_EQ(farm.Ask(Requests::GreenhousePlantVegetable{bid, "seed_giant_carrot"}), 0);
    EXPECT_EQ(farm.Ask(Requests::GreenhousePlantVegetable{bid, "seed_giant_carrot"}), GREENHOUSE_IS_OCCUPIED);
    EXPECT_EQ(farm.Has("seed_giant_carrot"), 1) << "only one was planted";
    EXPECT_EQ(farm.Ask(Requests::GreenhouseRefillEnergy{bid, "water", true}), ErrorConsts::Trades::INCORRECT_PRODUCT)
        << "an advert brings only a bucket of water";
    EXPECT_EQ(farm.Ask(Requests::GreenhouseResolveEvent{bid, 0}), INCORRECT_EVENT_TIMING);
    EXPECT_EQ(farm.Ask(Requests::GreenhouseUseBooster{bid, 7}), NO_SUCH_BOOSTER);
    EXPECT_EQ(farm.Ask(Requests::GreenhouseUseBooster{bid, 3}), BOOSTER_UNAVAILABLE);
    EXPECT_EQ(farm.Ask(Requests::GreenhouseHireWorker{bid, 1}), WORKER_IS_NOT_AVAILABLE_YET);
    EXPECT_EQ(farm.Ask(Requests::GreenhouseGenerateRewards{bid}), GROWING_IS_NOT_FINISHED);
    EXPECT_EQ(farm.Ask(Requests::GreenhouseCollectVegetable{bid}), REWARDS_NOT_AVAILABLE);
    EXPECT_NE(farm.Ask(Requests::GreenhouseHelpToFriend{bid, 1}), 0) << "only friends may help";
}

TEST(GreenhouseRequests, AHarvestCountsInTheRatingOnce) {
    Gardener farm;
    ASSERT_EQ(farm.Ask(Requests::GreenhousePlantVegetable{farm.bid, "seed_giant_carrot"}), 0);
    farm.Pass(4 * 86400);
    farm.mate.LogIn("gen_0123456789abcdef0123456789abcdef", farm.server.Key());
    farm.mate.now = farm.server.Now();
    EXPECT_EQ(farm.House()->Logs.back().Type, GreenhouseUtils::VegetableLogType::kOfflineGrow);
    EXPECT_GT(farm.House()->Vegetable->Weight, 5000);

    EXPECT_EQ(farm.Ask(Requests::GreenhouseGenerateRewards{farm.bid}), 0);
    EXPECT_EQ(farm.Ask(Requests::GreenhouseCheckForRatingRewards{}), 0);
    EXPECT_EQ(farm.Ask(Requests::GreenhouseCheckForRatingRewards{}), 0);
    const auto places = farm.Player()->Vegetables->RatingRewards;
    ASSERT_EQ(places.size(), 1u) << "players without a reward also see their place";
    const auto& place = places[0];
    EXPECT_EQ(place.List.empty(), place.Place > GreenhouseUtils::kPrizes);
    EXPECT_EQ(place.List.empty(), place.NextScore > place.Score) << "and how much was missing for one";
    const std::int64_t water = farm.Has("water");
    EXPECT_EQ(farm.Ask(Requests::GreenhouseCollectVegetable{farm.bid}), 0);
    EXPECT_EQ(farm.Player()->Vegetables->RatingRewards.size(), places.size());
    EXPECT_EQ(farm.Player()->Vegetables->CollectedVegetablesCount, 1);
    EXPECT_GE(farm.Has("water"), water);

    Requests::GreenhouseGetRatingReward claim;
    claim.RewardIdList = {place.Id};
    const std::int64_t rubies = farm.Has("ruby");
    for (int i = 0; i < 2; ++i) EXPECT_EQ(farm.Ask(claim), 0);
    EXPECT_EQ(farm.Has("ruby"), rubies + (place.List.empty() ? 0 : place.List[0].Amount)) << "a reward is paid once";
}

TEST(GreenhouseRequests, NeighboursHelpWhileTheirFriendIsAway) {
    Gardener farm;
    for (std::int64_t neighbour = 1001; neighbour < 1005; ++neighbour) farm.Ask(Requests::FriendsAddRequest{neighbour});
    ASSERT_EQ(farm.Ask(Requests::GreenhousePlantVegetable{farm.bid, "seed_giant_carrot"}), 0);
    const auto helped = [&] {
        return std::ranges::count(farm.House()->Logs, GreenhouseUtils::VegetableLogType::kFriendHelp,
                                  &Net::AuthResponse::VegetablesLog::Type);
    };
    for (int visit = 0; visit < 30 && !helped(); ++visit) {  // not all neighbours help each time
        farm.Pass(7200);
        farm.mate.LogIn("gen_0123456789abcdef0123456789abcdef", farm.server.Key());
    }
    EXPECT_GT(helped(), 0);
}

TEST(GreenhouseRequests, AVisitorSeesTheSameWeightAsTheOwner) {
    Gardener farm;
    const std::string anns = "gen_0123456789abcdef0123456789abcdef";
    const std::int64_t ann = farm.Player()->ShortUid;
    ASSERT_EQ(farm.Ask(Requests::GreenhousePlantVegetable{farm.bid, "seed_giant_carrot"}), 0);
    farm.Pass(20 * 3600);
    Playmate bob(farm.server, "0987654321");
    bob.LogIn("gen_fedcba9876543210fedcba9876543210", farm.server.Key());
    bob.now = farm.server.Now();
    const auto shown = Read<Net::AuthResponse::Player>(bob.Send(Requests::FriendsGetFriendProfile{ann}));
    const auto& seen = *shown.Vegetables->Greenhouses.at(0)->Vegetable;
    farm.mate.LogIn(anns, farm.server.Key());
    EXPECT_NEAR(seen.Weight, farm.server.PlayerOf(anns)->Vegetables->Greenhouses.at(0)->Vegetable->Weight, 1);
    EXPECT_EQ(seen.LastUpdate, bob.now) << "the visitor's game adds the growth from this time on";
}

TEST(GreenhouseRequests, ASeasonsRatingHasPlacesFromItsFirstSecond) {
    FarmContent content({.Level = 14});
    GameServer server({.Content = content.Path, .Date = "2100-03-01T00:00"});
    Playmate mate(server, "1234567890");
    mate.LogIn("gen_0123456789abcdef0123456789abcdef", server.Key());
    mate.now = server.Now();
    const auto places = mate.Send(Requests::GreenhouseGetSeasonPlaces{"giant_carrot"});
    EXPECT_FALSE(Read<std::vector<Net::AuthResponse::VegetablesRatingPlace>>(places).empty()) << "neighbours take part, too";
    EXPECT_LE(mate.Send(Requests::GreenhouseGetSeasonPlaces{"giant_melon"}).error.Code, 0)
        << "a game may ask for a vegetable that the tables no longer have, and a refusal would restart it";
}

TEST(GreenhouseRequests, ASeasonsPlaceCountsAllPlayersAhead) {
    FarmContent content({.Level = 14,
                         .Consums = {{"seed_giant_carrot", 1}},
                         .Custom = {{"autoGrassTimer", 1}},
                         .Builds = {{50, -16, "greenhouse"}}});
    content.Write("neighbours", "[]");
    GameServer server({.Content = content.Path, .Date = kMorning});
    std::vector<Net::AuthResponse::VegetablesRatingPlace> places;
    for (int player = 0; player < 25; ++player) {  // each has a lighter vegetable than those before
        server.SkipTime(600);
        Playmate mate(server, std::to_string(1234567000 + player));
        const std::string login = "gen_0123456789abcdef0123456789abcd" + std::to_string(10 + player);
        mate.LogIn(login, server.Key());
        mate.now = server.Now();
        mate.Send(
            Requests::GreenhousePlantVegetable{server.PlayerOf(login)->Vegetables->Greenhouses.at(0)->Bid, "seed_giant_carrot"});
        server.SkipTime(600 * (25 - player));
        mate.now = server.Now();
        places = Read<std::vector<Net::AuthResponse::VegetablesRatingPlace>>(
            mate.Send(Requests::GreenhouseGetSeasonPlaces{"giant_carrot"}));
    }
    ASSERT_EQ(places.size(), 10u);
    EXPECT_EQ(places[8].Place, 9);
    EXPECT_EQ(places[9].Place, 25) << "the player's own";
}

TEST(GreenhouseRequests, ASeasonIsPaidWhenItIsOver) {
    FarmContent content({.Level = 14,
                         .Consums = {{"seed_giant_carrot", 2}},
                         .Custom = {{"autoGrassTimer", 1}},
                         .Builds = {{50, -16, "greenhouse"}}});
    content.Write("neighbours", "[]");  // without neighbours nobody has a heavier vegetable
    GameServer server({.Content = content.Path, .Date = kMorning});
    Playmate mate(server, "1234567890");
    const auto comeIn = [&](std::int64_t later) {
        server.SkipTime(later);
        mate.LogIn("gen_0123456789abcdef0123456789abcdef", server.Key());
        mate.now = server.Now();
    };
    const auto waiting = [&] {
        mate.Send(Requests::GreenhouseCheckForRatingRewards{});
        return server.PlayerOf()->Vegetables->RatingRewards;
    };
    comeIn(0);
    const std::int64_t bid = server.PlayerOf()->Vegetables->Greenhouses.at(0)->Bid;
    mate.Send(Requests::GreenhousePlantVegetable{bid, "seed_giant_carrot"});
    mate.Send(Requests::GreenhouseGetSeasonPlaces{"giant_carrot"});
    EXPECT_TRUE(waiting().empty()) << "the season still runs";
    comeIn(100 * 86400);
    const auto rewards = waiting();
    ASSERT_EQ(rewards.size(), 2u) << "one for the place among neighbours, and one for the season";
    EXPECT_EQ(rewards[1].RatingType, "vegSeason");
    EXPECT_EQ(rewards[1].Place, 1);
    EXPECT_EQ(rewards[1].Score, rewards[0].Score) << "the weight at the season's end, not that at the last login";
    mate.Send(Requests::GreenhouseGetRatingReward{{rewards[0].Id, rewards[1].Id}});
    EXPECT_EQ(server.PlayerOf()->Consums["ruby"], 40);
    EXPECT_TRUE(waiting().empty()) << "each is paid once";

    mate.Send(Requests::GreenhouseGenerateRewards{bid});
    mate.Send(Requests::GreenhouseCollectVegetable{bid});
    comeIn(41 * 86400);  // the last morning of spring
    mate.Send(Requests::GreenhousePlantVegetable{bid, "seed_giant_carrot"});
    comeIn(86400);
    const auto spring = waiting();
    ASSERT_EQ(spring.size(), 1u);
    EXPECT_GT(spring[0].Score, 1500) << "a vegetable that still grows counts with its weight at the season's end";
    EXPECT_LT(double(spring[0].Score), server.PlayerOf()->Vegetables->Greenhouses.at(0)->Vegetable->Weight - 500);
}
