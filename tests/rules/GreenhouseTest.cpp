/*
 * Checks how a vegetable in a greenhouse gains weight, meets events and is looked after. Glass
 * holds the tables, a player and a greenhouse of level 1 in which a carrot was planted at kStart;
 * a test changes the fields it is about, calls a rule with a time of its choice and compares the
 * numbers. Grow covers time with the game open, while ComeBack also covers the time away, in which
 * a hired helper may answer events. Glass keeps its greenhouse apart from the player's list, so
 * tests that reach it through the player put a copy there first.
 */
#include "rules/Greenhouse.h"

#include <gtest/gtest.h>

#include "base/Dice.h"
#include "base/Json.h"
#include "records/FarmReplies.h"
#include "records/Player.h"
#include "records/Social.h"
#include "records/requests/Buildings.h"
#include "records/requests/Greenhouse.h"
#include "records/static/Static.h"
#include "rules/Action.h"
#include "rules/BotStore.h"
#include "rules/Days.h"

using namespace GreenhouseUtils;

namespace {

// A vegetable that was planted at the beginning of a day. The weather doesn't change its growth.
struct Glass {
    // The first argument fills the table of constants, the second names the parameter that the
    // first answer of aphids, the only event, changes. That answer costs 999 energy and 5 coins
    // and takes 50 away; the second one is for the helper and gives 10 grams for 2 energy.
    explicit Glass(const char* constants = "[]", const std::string& changes = "vegetable.weight")
        : config(Net::Static::Load(R"({"constDatas": )" + std::string(constants) + R"(,
        "buildDatas": [{"id": "greenhouse", "group": "greenhouse"}],
        "vegHouseDatas": [{"level": 1, "maxEnergy": 100, "refillEnergy": 6, "booster1Enabled": true},
                          {"level": 2, "maxEnergy": 120, "refillEnergy": 12, "booster1Enabled": true, "booster2Enabled": true}],
        "vegetablesDatas": [{"id": "giant_carrot", "startWeight": 100, "startGrowSecPerUnitOnline": 40, "startGrowSecPerUnitOffline": 80,
                             "startCorruptionSecPerUnit": 1000}],
        "vegEventsDatas": [{"id": "aphids", "isEnabled": "true", "type": "interactive", "group": "pests", "prob": 1, "toLevel": 99,
                            "toHouseLevel": 99, "corruptionMax": 100, "temperatureMin": -50, "temperatureMax": 60, "humidityMax": 100,
                            "cloudinessMax": 100, "answers": [
                                {"energyPrice": 999, "prices": [{"type": "coins", "amount": 5}], "results": [{"parameter": ")" +
                                   changes + R"(", "amount": -50, "context": "weight_booster"}]},
                                {"chooseWorker": true, "energyPrice": 2, "results": [{"parameter": "vegetable.weight", "amount": 10}]}]}]})")) {
        // This has to wait for the body, because building and planting need the finished farm and
        // its tables. Level 1 brings 100 energy and 6 an hour, which is one in 600 seconds.
        greenhouse = Build(farm, 7);
        Plant(farm, greenhouse, *config->FindVegetable("giant_carrot"), dice);
        // Growth ends with this timer, so a vegetable gains nothing after its tenth day.
        greenhouse.Vegetable->ExpirationTimer.Duration = 10 * kDay;
    }

    static constexpr std::int64_t kDay = 86400, kStart = 20000 * kDay;
    std::shared_ptr<const Net::Static::Static> config;
    Net::AuthResponse::Player player;
    Dice dice{1};
    Effects effects;
    // The farm refers to the player, the tables and the effects, and the climate is made from the
    // farm, so the order of these members matters.
    OwnFarm farm{player, *config, kStart, effects};
    Greenhouse greenhouse;
    Climate climate{farm};
    Vegetable& vegetable = *greenhouse.Vegetable;
};

}  // namespace

TEST(Greenhouse, GrowsBySecondsUntilThePestsReachTheirMaximum) {
    struct Case {
        const char* why;
        bool pests;
        float corruption;
        std::int64_t seconds;
        double gained;
        float after;
    };
    // One gram takes 40 seconds, so an hour brings 3600 / 40 = 90. Pests add one point in 1000
    // seconds and stop the growth at 100: from 98 that takes 2000 seconds, which bring 2000 / 40 =
    // 50. Eleven days count as ten, 864000 / 40 = 21600.
    constexpr Case kCases[] = {
        {"an hour", false, 0, 3600, 90, 0},
        {"pests only count when they are there", false, 50, 3600, 90, 50},
        {"an hour with pests", true, 0, 4000, 100, 4},
        {"pests reach their maximum after 2000 seconds", true, 98, 4000, 50, 100},
        {"it stops growing after ten days", false, 0, 11 * 86400, 21600, 0},
    };
    for (const Case& one : kCases) {
        Glass test;
        test.vegetable.IsCorruptionEnabled = one.pests;
        test.vegetable.Corruption = one.corruption;
        // A float of this size moves in steps of four, so the tolerance below is only met if the
        // weight is kept as a double.
        test.vegetable.Weight = 50'000'000;  // heavy ones gain as much as light ones
        Grow(test.climate, test.greenhouse, Glass::kStart + one.seconds);
        EXPECT_NEAR(test.vegetable.Weight - 50'000'000, one.gained, 1e-6) << one.why;
        EXPECT_NEAR(test.vegetable.Corruption, one.after, 1e-6) << one.why;
        // The date moves on to the asked time even if pests stopped the growth earlier, so that
        // time isn't made up for later. Only the end of the timer holds it back.
        EXPECT_EQ(test.vegetable.LastUpdate, Glass::kStart + std::min<std::int64_t>(one.seconds, 10 * 86400)) << one.why;
    }
}

TEST(Greenhouse, TheWeightDoesNotDependOnHowOftenItIsUpdated) {
    // The copy has a greenhouse of its own, but its reference to the vegetable is still bound to
    // the first one's. That is why the results are read through the greenhouse.
    Glass often(R"([{"key": "vegetablesTempOnlineC2", "value": 0.01}, {"key": "vegetablesHumidityOnlineC1", "value": 0.001}])"),
        once(often);
    // A day is no multiple of 997 seconds, so some steps cross midnight, and 260 of them end at
    // 259220, just after the third day. The single call below has to split the same time at each
    // midnight to reach the same weight.
    std::int64_t now = Glass::kStart;
    while (now < Glass::kStart + 3 * Glass::kDay) Grow(often.climate, often.greenhouse, now += 997);
    Grow(often.climate, once.greenhouse, now);
    EXPECT_NEAR(often.greenhouse.Vegetable->Weight, once.greenhouse.Vegetable->Weight, 1e-6);
    // Without weather the weight would be 100 + 259220 / 40 = 6580 in whole grams. A different
    // number shows that the constants had an effect and that the comparison above wasn't one of
    // two plain growths.
    EXPECT_NE(std::int64_t(once.greenhouse.Vegetable->Weight), 100 + (now - Glass::kStart) / 40) << "each day's weather counts";
}

TEST(Greenhouse, TheGameUsesTheWeatherThatItsServerHasAnnounced) {
    Glass test(R"([{"key": "vegetablesTempOnlineC2", "value": 0.01}])");
    auto& weather = test.player.Vegetables->Weather;
    // The first entry is the weather of today, the second one the forecast for tomorrow.
    weather = {{.Temperature = 50, .SeasonType = "Summer"}, {.Temperature = 20, .SeasonType = "Summer"}};
    WeatherUtils::Announce(weather, Glass::kStart + 3600);
    const Requests::BuildBuy purchase{.Type = "greenhouse", .Cost = Net::AuthResponse::Consum()};
    purchase.Do(test.farm, {{Net::AuthResponse::Vegetables()}});  // the reply replaces the record
    // Starting a day turns the forecast into the current weather, so the clock must have reached
    // the next day before. The forecast of 20 has to survive the empty record in the reply above.
    test.farm.now = Glass::kStart + Glass::kDay;
    Days::Start(test.farm);
    EXPECT_EQ(weather.Current.Temperature, 20) << "yesterday's forecast";
    // Pests would end the growth after 100 * 1000 seconds at the latest, before the second day is
    // over.
    test.vegetable.IsCorruptionEnabled = false;
    // Both days grow in one call although the current weather is already that of the second, so
    // the climate must still know the first. 50 * 0.01 takes half of the 40 seconds and leaves 20,
    // and 20 * 0.01 leaves 32: 100 + 4320 + 2700 = 7120.
    Grow(Climate(test.farm), test.greenhouse, Glass::kStart + 2 * Glass::kDay);
    EXPECT_NEAR(test.vegetable.Weight, 100 + 86400. / 20 + 86400. / 32, 1e-3) << "40 seconds for a gram, less 50 and 20 percent";
    // This reply has a forecast of its own, and the next day must begin with that one.
    purchase.Do(test.farm, {{Net::AuthResponse::Vegetables{{weather.Current, {.Temperature = 30, .SeasonType = "Summer"}}}}});
    test.farm.now += Glass::kDay;
    Days::Start(test.farm);
    EXPECT_EQ(weather.Current.Temperature, 30) << "the forecast that came with another greenhouse";
}

TEST(Greenhouse, ANewOneBringsTheWeatherOfTheDayOnWhichItWasBought) {
    Glass test;
    auto& weather = test.player.Vegetables->Weather;
    weather.Current = {.Temperature = 99, .SeasonType = "Summer"};  // yesterday's: the game hasn't begun the new day yet
    const Requests::BuildBuy purchase{.Type = "greenhouse", .Cost = Net::AuthResponse::Consum()};
    // Here the reply comes from Draw, so the game makes the weather itself. Starting the same day
    // afterwards must leave it as it is.
    purchase.Do(test.farm, purchase.Draw(test.farm, test.dice));
    Days::Start(test.farm);
    EXPECT_EQ(weather.Current.Temperature, WeatherUtils::OfDay(Glass::kStart).Temperature);
}

TEST(Greenhouse, EnergyComesBackUpToItsLimit) {
    struct Case {
        const char* why;
        float current, seconds, gained;
    };
    constexpr Case kCases[] = {{"six an hour", 10, 3600, 6},
                               {"parts are kept", 10.5f, 300, 0.5f},
                               {"no more than there is room for", 99, 7200, 1},
                               {"a refill may lie above the limit", 150, 3600, 0}};
    for (const Case& one : kCases) {
        // 3600 / 600 = 6 and 300 / 600 = 0.5. 7200 seconds would bring 12, but from 99 there is
        // room for 1. Above the limit nothing is added, and nothing is taken away either.
        Energy energy{.Current = one.current, .Max = 100, .RegenerationSecPerUnit = 600, .LastUpdate = 1000};
        EXPECT_FLOAT_EQ(Recover(energy, 1000 + std::int64_t(one.seconds)), one.gained) << one.why;
        EXPECT_FLOAT_EQ(energy.Current, one.current + one.gained) << one.why;
        // The time is used up even if the energy was full, so nobody can spend some later and get
        // it back for hours that have already passed.
        EXPECT_EQ(energy.LastUpdate, 1000 + std::int64_t(one.seconds)) << one.why;
    }
}

TEST(Greenhouse, PricesFollowWhatEarlierAnswersHaveChanged) {
    Glass test(R"([{"key": "coinsMultiplierPerLevel", "value": 0}])");
    const Answer answer{.Prices = {{"ruby", 3}, {"water", 3}, {"honey", 2}}};
    // As JSON, the type, the amount and the order of the prices are compared together.
    const auto price = [&] { return ToJson(CalculateEventAnswerPrice(test.farm, test.greenhouse, answer)); };
    const auto expected = [](Consums amounts) { return ToJson(amounts); };
    EXPECT_EQ(price(), expected({{"ruby", 3}, {"water", 3}, {"honey", 2}}));
    // Corrections of currencies are factors, while those of items are added. The rubies cost 3 *
    // 0.75 = 2.25, rounded up to 3. Water comes to 3 + 2 - 5 = 0 and honey to 2 - 5 = -3, and both
    // are raised to 1.
    auto& changed = test.greenhouse.UniqueEffects.ReqCorrections;
    changed.Currencies["ruby"] = 0.75f;
    changed.Items["water"] = 2;
    changed.AllItems = -5;
    EXPECT_EQ(price(), expected({{"ruby", 3}, {"water", 1}, {"honey", 1}})) << "rounded up, but at least one";
    // A factor of 0 would make the rubies free, but the lower limit of 1 holds for currencies too.
    changed.AllCurrencies = 0;
    EXPECT_EQ(price()[0], '[');
    EXPECT_EQ(CalculateEventAnswerPrice(test.farm, test.greenhouse, answer)[0].Amount, 1);
}

TEST(Greenhouse, AnswersChangeWhatTheContentSays) {
    // Each case applies an answer with a single result and then reads one field. The lambdas
    // capture nothing, so they turn into plain function pointers and fit into a constexpr table.
    struct Case {
        const char* parameter;
        float amount;
        const char* context;
        double (*value)(const Greenhouse&);
        double expected;
    };
    // The grow and regen percentages change the speed and not the seconds: a quarter faster makes
    // 40 / 1.25 = 32, a fifth slower makes 80 / 0.8 = 100. The weight doesn't fall below 1 and the
    // corruption doesn't pass 100, but energy.current may exceed its maximum. Factors of
    // currencies and probabilities start at 1, so -0.5 gives 0.5, and -2 ends at 0; corrections of
    // items start at 0.
    static constexpr Case kCases[] = {
        {"vegetable.weight", -500, "", [](const Greenhouse& g) { return g.Vegetable->Weight; }, 1},
        {"vegetable.weightPercent", 0.5f, "", [](const Greenhouse& g) { return g.Vegetable->Weight; }, 150},
        {"vegetable.growPercentOnline", 0.25f, "", [](const Greenhouse& g) { return double(g.Vegetable->GrowSecPerUnitOnline); },
         32},
        {"vegetable.growPercentOffline", -0.2f, "",
         [](const Greenhouse& g) { return double(g.Vegetable->GrowSecPerUnitOffline); }, 100},
        {"vegetable.corruption", 130, "", [](const Greenhouse& g) { return g.Vegetable->Corruption; }, 100},
        {"vegetable.corruptionGrowPercent", -0.2f, "",
         [](const Greenhouse& g) { return double(g.Vegetable->CorruptionSecPerUnit); }, 1250},
        {"energy.current", 12, "", [](const Greenhouse& g) { return double(g.Energy.Current); }, 112},
        {"energy.max", 15, "", [](const Greenhouse& g) { return double(g.Energy.Max); }, 115},
        {"energy.regen", 0.25f, "", [](const Greenhouse& g) { return double(g.Energy.RegenerationSecPerUnit); }, 480},
        {"booster.lock", 0, "weight_booster", [](const Greenhouse& g) { return double(g.Boosters[0].IsAvailable); }, 0},
        {"booster.unlock", 0, "corruption_remover_booster", [](const Greenhouse& g) { return double(g.Boosters[3].IsAvailable); },
         1},
        {"booster.price", -5, "weight_booster", [](const Greenhouse& g) { return double(g.Boosters[0].EnergyNeeded); }, 0},
        {"worker.price", -2, "", [](const Greenhouse& g) { return double(g.Worker->HirePriceCorrection); }, -2},
        {"worker.events", 1, "", [](const Greenhouse& g) { return double(g.Worker->Events); }, 1},
        {"event.allReq", -1, "", [](const Greenhouse& g) { return double(g.UniqueEffects.ReqCorrections.AllItems); }, -1},
        {"event.allCurrencyReq", 1, "", [](const Greenhouse& g) { return double(g.UniqueEffects.ReqCorrections.AllCurrencies); },
         2},
        {"event.specificReq", 2, "water",
         [](const Greenhouse& g) { return double(g.UniqueEffects.ReqCorrections.Items.at("water")); }, 2},
        {"event.groupProb", -2, "pests",
         [](const Greenhouse& g) { return double(g.UniqueEffects.EventCorrections.Group.at("pests")); }, 0},
        {"event.typeProb", 0.5f, "interactive",
         [](const Greenhouse& g) { return double(g.UniqueEffects.EventCorrections.Type.at("interactive")); }, 1.5},
        {"event.specificProb", 1, "goat",
         [](const Greenhouse& g) { return double(g.UniqueEffects.EventCorrections.Specific.at("goat")); }, 2},
        {"event.specificCurrencyReq", -0.5f, "coins",
         [](const Greenhouse& g) { return double(g.UniqueEffects.ReqCorrections.Currencies.at("coins")); }, 0.5},
        {"event.setNext", 0, "professor",
         [](const Greenhouse& g) { return double(g.UniqueEffects.EventCorrections.NextEvent == "professor"); }, 1},
    };
    for (const Case& one : kCases) {
        // Changes add up within a greenhouse, so each case needs a fresh one.
        Glass test;
        Answer answer;
        answer.Results.push_back({.Parameter = one.parameter, .Amount = one.amount, .Context = one.context});
        Apply(test.greenhouse, answer);
        EXPECT_NEAR(one.value(test.greenhouse), one.expected, 1e-4) << one.parameter;
    }
}

TEST(Greenhouse, EventsOnlyChangeThingsThatThePlayerKnows) {
    struct Case {
        const char* changes;
        std::int64_t harvests;
        bool comes;
    };
    // Corruption is known after 1 harvest, boosters and consumables after 2 and the helper after
    // 3, as the constants below say. The parameter belongs to the only event in the tables, so
    // when the player doesn't know it yet, no event is left to draw.
    constexpr Case kCases[] = {
        {"vegetable.weight", 0, true}, {"vegetable.corruption", 0, false}, {"vegetable.corruption", 1, true},
        {"booster.price", 1, false},   {"booster.price", 2, true},         {"worker.price", 2, false},
        {"worker.price", 3, true},     {"consumable.add", 1, false},       {"consumable.add", 2, true},
    };
    for (const Case& one : kCases) {
        Glass test(
            R"([{"key": "vegetablesCorruptionMinPlanting", "value": 1}, {"key": "vegetablesUpgradeMinPlanting", "value": 2},
                       {"key": "vegetablesWorkerMinPlanting", "value": 3}])",
            one.changes);
        test.player.Vegetables->CollectedVegetablesCount = one.harvests;
        test.player.Vegetables->Greenhouses = {std::make_shared<Greenhouse>(test.greenhouse)};
        // Planting draws the next event. The one from the constructor was drawn before the
        // harvests were set, so the vegetable is planted again.
        Plant(test.farm, test.greenhouse, *test.config->FindVegetable("giant_carrot"), test.dice);
        EXPECT_EQ(!test.greenhouse.NextEventType.empty(), one.comes) << one.changes << " after " << one.harvests;
    }
}

TEST(Greenhouse, ChasingInsectsAwayIsFree) {
    Glass test;
    test.player.Vegetables->Greenhouses = {std::make_shared<Greenhouse>(test.greenhouse)};
    // The event is due in exactly this second, and the request must already be allowed.
    test.farm.now = test.greenhouse.NextEventTime;
    // The request names the greenhouse but no answer, which is how insects are chased away. So
    // neither the coins nor the energy of the answers in the tables are charged, and all 100
    // energy remain.
    const Requests::GreenhouseResolveEvent request{.Bid = test.greenhouse.Bid};
    EXPECT_FALSE(request.May(test.farm));
    EXPECT_TRUE(request.Price(test.farm).empty());
    EXPECT_EQ(request.Draw(test.farm, test.dice).Energy.Current, 100);
}

TEST(Greenhouse, EventsAndVegetablesWithoutTablesAreDropped) {
    Glass test;
    // The tables don't know a goat, and aphids are the only event that can take its place.
    test.greenhouse.NextEventType = "goat";
    test.farm.now = Glass::kStart + 100;
    ComeBack(test.farm, test.greenhouse, Glass::kStart, test.dice);
    EXPECT_EQ(test.greenhouse.NextEventType, "aphids");
    // Unlike the event, a vegetable without tables isn't exchanged for another one; its place is
    // cleared.
    test.vegetable.Type = "giant_onion";
    ComeBack(test.farm, test.greenhouse, Glass::kStart, test.dice);
    EXPECT_FALSE(test.greenhouse.Vegetable) << "something else can grow there";
}

TEST(Greenhouse, AFedHelperAnswersEventsWhileThePlayerIsAway) {
    struct Case {
        const char* why;
        std::int64_t hired, fed;
        std::int32_t events;
        std::int64_t answered;
        float energy = 100;
    };
    // Events come every 1000 seconds here, so a hiring of 2500 seconds covers the two at 1000 and
    // 2000. In the third case both timers outlast the 8000 seconds, and it is the number in events
    // that stops her after three.
    constexpr Case kCases[] = {
        {"nobody was hired", 0, 0, 3, 0},
        {"she is hungry", 86400, 0, 3, 0},
        {"until she is hungry again", 86400, 86400, 3, 3},
        {"until her time is over", 2500, 86400, 9, 2},
        {"she leaves alone what she could only make worse", 86400, 86400, 3, 0, 0},
    };
    for (const Case& one : kCases) {
        Glass test(R"([{"key": "vegetablesEventInterval", "value": 1000}, {"key": "vegetablesEventIntervalPoint1Prc", "value": 1},
                       {"key": "vegetablesEventIntervalPoint2Prc", "value": 1}])");
        test.greenhouse.Worker->Events = one.events;
        test.greenhouse.Energy.Current = one.energy;
        // Otherwise one energy would come back every 600 seconds and soon pay the 2 that her
        // answer costs. The answer that remains without it reduces the weight, so she gives none.
        if (one.energy <= 0) test.greenhouse.Energy.RegenerationSecPerUnit = 0;
        if (one.hired) test.greenhouse.Worker->HiringTimer = {Glass::kStart, one.hired};
        if (one.fed) test.greenhouse.Worker->FeedingTimer = {Glass::kStart, one.fed};
        test.farm.now = Glass::kStart + 8000;
        // The player left after 800 seconds and returns after 8000. That makes 800 / 40 = 20 grams
        // with the game open, 7200 / 80 = 90 without it, and 10 more for each answer of the
        // helper.
        ComeBack(test.farm, test.greenhouse, Glass::kStart + 800, test.dice);
        const auto answered = std::count_if(test.greenhouse.Logs.begin(), test.greenhouse.Logs.end(),
                                            [](const auto& entry) { return entry.Type == VegetableLogType::kWorkerEvent; });
        EXPECT_EQ(answered, one.answered) << one.why;
        EXPECT_NEAR(test.greenhouse.Vegetable->Weight, 100 + 20 + 90 + 10 * double(one.answered), 1e-6) << one.why;
        // The growth of the time away is the last entry of the log, behind the answers.
        EXPECT_EQ(test.greenhouse.Logs.back().Type, VegetableLogType::kOfflineGrow);
        EXPECT_NEAR(test.greenhouse.Logs.back().WeightDelta, 90, 1e-3) << "each of her answers has an entry of its own";
    }
}

TEST(Greenhouse, AHundredFriendsHelpOnceADay) {
    Glass glass;
    // The clock is read at each call, so moving it below is enough to begin a new day.
    const auto help = [&](std::int64_t friendsSeq) {
        return NoteHelp(glass.greenhouse, 150, HelpOf(glass.farm, friendsSeq, "Ann"));
    };
    for (std::int64_t seq = 1; seq <= 100; ++seq) EXPECT_TRUE(MayHelp(glass.greenhouse, seq, glass.farm.now) && help(seq)) << seq;
    // Friend 1 has helped already, and 101 is one too many. NoteHelp runs here because MayHelp has
    // refused, and it must refuse by itself as well.
    for (const std::int64_t seq : {1, 101}) EXPECT_FALSE(MayHelp(glass.greenhouse, seq, glass.farm.now) || help(seq)) << seq;
    glass.farm.now += Glass::kDay;
    EXPECT_TRUE(help(101)) << "on the next day";
}

TEST(Greenhouse, GustavSellsOnlyBoostersThatHaveAPlace) {
    // Both gifts are equally likely, so the draw alone would allow either. The greenhouse was
    // built at level 1, where the tables of Glass enable only the first booster.
    const auto config = Net::Static::Load(R"({"productDatas": [{"id": "weight_booster"}, {"id": "growPercentOnline_booster"}],
        "giftDatas": [{"id": "bot_store", "toLevel": 99, "gifts": [{"type": "weight_booster", "min": 1, "max": 1, "prob": 1},
                                                                   {"type": "growPercentOnline_booster", "min": 1, "max": 1, "prob": 1}]}]})");
    Glass test;
    test.player.Vegetables->Greenhouses.push_back(std::make_shared<Greenhouse>(test.greenhouse));
    const auto offers = BotStoreUtils::DrawOffers({test.player, *config, Glass::kStart, test.effects}, test.dice);
    ASSERT_EQ(offers.size(), 1) << "the other one needs a greenhouse of level 2";
    EXPECT_EQ(offers[0]->Consum.Type, "weight_booster");
}

TEST(Greenhouse, AHelperEatsWhatTheFarmMakes) {
    // The carrot is listed because ComeBack clears a vegetable that has no tables.
    const auto config = Net::Static::Load(R"({"productDatas": [{"id": "bread"}, {"id": "yoghurt"}],
        "vegetablesDatas": [{"id": "giant_carrot"}],
        "buildDatas": [{"id": "bakery", "produce": ["bread"]}, {"id": "dairy", "produce": ["yoghurt"]}],
        "giftDatas": [{"id": "worker_food", "toLevel": 99, "gifts": [{"type": "bread", "min": 1, "max": 1, "prob": 1},
                                                                     {"type": "yoghurt", "min": 1, "max": 1, "prob": 99}]}]})");
    Glass test;
    const Farm farm{test.player, *config, Glass::kStart, test.effects};
    // With nothing to narrow the choice, yoghurt is favoured by 99 to 1. Once there is a bakery,
    // bread must come in spite of its small chance, because only products of the player's own
    // buildings are left.
    EXPECT_EQ(DrawFood(farm, test.dice), "yoghurt") << "if the farm makes neither, any of them may be asked for";
    test.player.Builds.push_back(std::make_shared<Net::AuthResponse::Build>(Net::AuthResponse::Build{.Type = "bakery"}));
    EXPECT_EQ(DrawFood(farm, test.dice), "bread");
    test.greenhouse.Worker->NextFoodType = "pancakes";
    ComeBack(farm, test.greenhouse, farm.now, test.dice);
    EXPECT_EQ(test.greenhouse.Worker->NextFoodType, "bread") << "a product without tables is replaced";
}

TEST(Greenhouse, ChangesByEventsOutlastAnUpgradeButNotTheHarvest) {
    Glass test;
    // This is 15 more than level 1 gives, as after an event. The upgrade keeps the difference and
    // adds it to the new level: 120 + 15 = 135.
    test.greenhouse.Energy.Max = 115;
    test.greenhouse.Boosters[0].IsAvailable = false;
    Upgrade(test.farm, test.greenhouse);
    EXPECT_EQ(test.greenhouse.Level, 2);
    EXPECT_FLOAT_EQ(test.greenhouse.Energy.Max, 135);
    // 12 an hour is one in 3600 / 12 = 300 seconds.
    EXPECT_FLOAT_EQ(test.greenhouse.Energy.RegenerationSecPerUnit, 300);
    // The first booster stays locked, the second comes with level 2, and the third isn't enabled
    // in the tables of either level.
    EXPECT_FALSE(test.greenhouse.Boosters[0].IsAvailable);
    EXPECT_TRUE(test.greenhouse.Boosters[1].IsAvailable);
    EXPECT_FALSE(test.greenhouse.Boosters[2].IsAvailable);
    // Emptying sets the greenhouse back to what its level says, so the extra 15 and the lock are
    // gone, but level 2 remains.
    Empty(test.farm, test.greenhouse);
    EXPECT_FLOAT_EQ(test.greenhouse.Energy.Max, 120);
    EXPECT_TRUE(test.greenhouse.Boosters[0].IsAvailable);
}
