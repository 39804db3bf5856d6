/*
 * Checks how a voyage is drawn, timed, called home and turned into a haul. Voyage bundles the
 * tables, a player with one filled box and a farm whose clock the tests move by hand. A request's
 * Draw makes the random part and its Do applies that to the player, so a test can draw with a
 * fixed seed first and apply the result afterwards. May returns an error when a step is refused,
 * so EXPECT_TRUE on it expects a refusal.
 */
#include "rules/Expeditions.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

#include "base/Dice.h"
#include "records/Buildings.h"
#include "records/Player.h"
#include "records/requests/Sea.h"
#include "records/static/Static.h"
#include "rules/Action.h"
#include "rules/Timers.h"

using namespace ExpeditionUtils;

namespace {

struct HaulCase {
    const char* why;
    std::size_t chests, goods;
    std::vector<std::size_t> crates;  // the number of goods in each
    std::size_t chestsAshore;
};
// The shore has seven places. Two chests leave five of them, so 9 goods go into crates of 2, 2, 2,
// 2 and 1; without chests, 8 goods still take only four crates.
const HaulCase kHauls[] = {
    {"nothing but coins", 0, 0, {}, 0},
    {"the crates share what the chests leave room for", 2, 9, {2, 2, 2, 2, 1}, 2},
    {"no more crates than needed", 0, 8, {2, 2, 2, 2}, 0},
    {"one place is kept for the goods", 7, 3, {3}, 6},
    {"without goods the chests get all places", 7, 0, {}, 7},
};

TEST(Expeditions, ChestsAndCratesShareThePlacesOnTheShore) {
    for (const HaulCase& one : kHauls) {
        SCOPED_TRACE(one.why);
        Expedition expedition;
        // The two coin notes must end in one entry of the purse, 5 + 7 = 12, and the note that has
        // only a text must bring nothing ashore.
        expedition.Notes = {{.Reward = {"coins", 5}}, {.Message = "exped.note.1"}, {.Reward = {"coins", 7}}};
        expedition.Notes.insert(expedition.Notes.end(), one.chests, {.Reward = {"sink_golden_chest", 3}});
        expedition.Notes.insert(expedition.Notes.end(), one.goods, {.Reward = {"bolt", 2}});
        const Haul haul = HaulOf(expedition);
        std::vector<std::size_t> crates;
        for (const auto& find : haul.Ashore)
            if (find.Kind == "box_chest") crates.push_back(find.Contents.size());
        EXPECT_EQ(crates, one.crates);
        // Whatever isn't a crate is counted as a chest, so coins left on the shore would fail here
        // too.
        EXPECT_EQ(haul.Ashore.size() - crates.size(), one.chestsAshore);
        ASSERT_EQ(haul.Purse.size(), 1u);
        EXPECT_EQ(haul.Purse[0].Amount, 12);
    }
}

struct Voyage {
    std::shared_ptr<const Net::Static::Static> config = Net::Static::Load(
        R"({"constDatas": [{"key": "axelExpedPrice", "value": 5.9}], "giftDatas": [{"id": "expedition", "fromLevel": 1, "toLevel": 99,
            "gifts": [{"type": "sink_golden_chest", "min": 1, "max": 1, "prob": 1, "decor": true}]}]})");
    Net::AuthResponse::Player player;
    Effects effects;
    // The farm refers to the members above it, so they have to be declared first.
    OwnFarm farm{player, *config, 100'000, effects};

    explicit Voyage(std::int64_t seconds) {
        player.Expedition->Timer.emplace();
        // Only the filled box counts for the duration, so the 1800 seconds of the second one must
        // not show up in the time left.
        player.Expedition->Boxes = {{.Time = seconds, .Filled = true}, {.Time = 1800, .Order = 1}};
    }
    std::int64_t Left() const { return ProjectUtils::Remaining(*player.Expedition->Timer, farm.now); }
};

TEST(Expeditions, TheWayHomeIsHalfAsLongAndCanBeHalvedAgain) {
    // Calling back rounds the half down, 7 to 3, while hurrying rounds it up: 16200 - 16099 leaves
    // 101 seconds, which become 51, and a single second stays 1.
    struct {
        const char* why;
        std::int64_t out, home, sailed, hurried;
    } const cases[] = {
        {"nine hours", 32400, 16200, 0, 8100},
        {"an odd second is kept", 32400, 16200, 16099, 51},
        {"the last second cannot be halved", 7, 3, 2, 1},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.why);
        Voyage voyage(one.out);
        Dice dice(1);
        const Requests::ExpeditionStart start;
        start.Do(voyage.farm, start.Draw(voyage.farm, dice));
        EXPECT_EQ(voyage.Left(), one.out);
        EXPECT_TRUE(Requests::ExpeditionComeback{}.May(voyage.farm)) << "it is still searching";
        voyage.farm.now += one.out;
        EXPECT_TRUE(Requests::ExpeditionAxelerate{}.May(voyage.farm)) << "it wasn't called back yet";
        Requests::ExpeditionComeback{}.Do(voyage.farm);
        EXPECT_EQ(voyage.Left(), one.home);
        voyage.farm.now += one.sailed;
        // The table says 5.9, and the price drops the fraction.
        EXPECT_EQ(Requests::ExpeditionAxelerate{}.Price(voyage.farm)[0].Amount, 5);
        Requests::ExpeditionAxelerate{}.Do(voyage.farm);
        EXPECT_EQ(voyage.Left(), one.hurried);
    }
}

TEST(Expeditions, MissingBoxesAreDrawnOnceTheTablesHaveThem) {
    Voyage voyage(60);
    Dice dice(1);
    voyage.player.Builds.push_back(
        std::make_shared<Net::AuthResponse::Build>(Net::AuthResponse::Build{.Type = "submarine_pier"}));
    *voyage.player.Expedition = DrawBoxes(voyage.farm, dice);
    ASSERT_TRUE(voyage.player.Expedition->Boxes.empty()) << "the tables have none for this player";
    const auto mended = Net::Static::Load(R"({"productDatas": [{"id": "egg"}],
        "boxDatas": [{"order": 0, "time": 60, "prices": [{"type": "egg", "min": 2, "max": 2, "prob": 1}]}]})");
    // The same player gets a farm with other tables and a later clock, so the box can only come
    // from the update at login.
    OwnFarm farm{voyage.player, *mended, 200'000, voyage.effects};
    UpdateAtLogin(farm, dice);
    EXPECT_EQ(voyage.player.Expedition->Boxes.size(), 1u);
}

TEST(Expeditions, TheLogFitsTheTimeAndItsChestsFitOnTheShore) {
    for (std::uint64_t seed = 0; seed < 50; ++seed) {
        Voyage voyage(7 * 3600);
        Dice dice(seed);
        const Expedition drawn = DrawVoyage(voyage.farm, dice);
        std::int64_t chests = 0, before = 0;
        std::map<std::string, std::size_t> told;  // the line in which each text came last
        for (const Note& note : drawn.Notes) {
            // The only gift in the tables is a chest, so a note with a reward stands for one
            // chest.
            chests += !note.Reward.Type.empty();
            EXPECT_GE(note.Time, before);
            EXPECT_LT(note.Time, 7 * 3600);
            before = note.Time;
            const std::size_t line = std::size_t(&note - drawn.Notes.data());
            if (const auto last = told.find(note.Message); last != told.end() && note.Reward.Type.empty())
                EXPECT_GT(line, last->second + 10) << note.Message << " again";
            told[note.Message] = line;
        }
        EXPECT_LE(chests, 6);
        EXPECT_EQ(NotesSoFar(drawn, voyage.farm.now + 3600).size(), 5u) << "the departure, and the notes of two watches";
    }
}

TEST(Expeditions, TheNextVoyageHasOtherStories) {
    Voyage voyage(3 * 3600);
    std::set<std::string> told;
    for (int trip = 0; trip < 2; ++trip) {
        // Both trips use the same seed, so their logs can only differ through what Do has recorded
        // of the first one.
        Dice dice(7);
        const Expedition drawn = DrawVoyage(voyage.farm, dice);
        for (const Note& note : drawn.Notes)
            if (note.Message.starts_with("exped.note")) EXPECT_TRUE(told.insert(note.Message).second) << note.Message;
        Requests::ExpeditionStart{}.Do(voyage.farm, drawn);
    }
    // Without this count, two logs that have no stories at all would pass the loop.
    EXPECT_EQ(told.size(), 12u);
}

}  // namespace
