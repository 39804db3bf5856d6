#include "AnalyticsTest.h"
#include "game/services/Resources.h"
#include "records/Greenhouse.h"
#include "records/Progress.h"
#include "records/Slots.h"
#include "records/Social.h"

namespace {

using G = ActionGroup;
using N = ActionName;

using ResourceTest = AnalyticsTest;

ReportedBuilding At(const std::string& kind, const std::string& group = {}, std::int64_t number = 7) {
    ReportedBuilding building;
    building.Kind = kind, building.Group = group, building.Number = number;
    return building;
}

}  // namespace

TEST_F(ResourceTest, BeforeTheLoginNothingIsReported) {
    ReportGained(G::daily_raiting, N::daily_raiting, {{"coins", 10}});
    EXPECT_EQ(Told(), "");
}

TEST_F(ResourceTest, EachCaseReportsItsAmountsWithItsDetails) {
    LogIn();
    Told();
    const auto order = std::make_shared<Net::AuthResponse::Order>();
    order->Customer = "baker";
    const auto stall = std::make_shared<Net::AuthResponse::Market>();
    stall->Id = 12;
    Net::AuthResponse::PlayerSlot work;
    work.Id = 3, work.Pid = "bread";

    struct Case {
        const char* why;
        bool gain;
        G group;
        N name;
        Consums goods;
        ResourceDetails details;
        const char* told;
    };
    const Case kCases[] = {
        {"experience and ordinary goods are not worth a report",
         true,
         G::daily_raiting,
         N::daily_raiting,
         {{"coins", 10}, {"xp", 5}, {"wheat", 3}},
         {},
         "\"Gold\" [Action type = get] [Action group = daily raiting] [Action name = daily raiting]"
         " [Object name = daily raiting] [Gold = 10]\n"},
        {"goods from a piggy bank are all reported as rubies",
         true,
         G::pig_bank,
         N::pig_bank,
         {{"coins", 5}},
         {},
         "\"Diamonds\" [Action type = get] [Action group = pig bank] [Action name = pig bank] [Diamonds = 5]\n"},
        {"special goods are reported with name and type",
         true,
         G::mining,
         N::mining_reward,
         {{"golden_key", 1}},
         {},
         "\"Special\" [Action type = get] [Action group = mining] [Action name = mining reward]"
         " [Additional name = golden_key] [Additional type = key] [Special = 1]\n"},
        {"a present from a friend",
         true,
         G::gift_map,
         N::gift_map,
         {{"ruby", 1}},
         {.Building = At("gift_box_1")},
         "\"Diamonds\" [Action type = get] [Action group = gift map] [Action name = gift map]"
         " [Object name = gift map friend area] [Diamonds = 1]\n"},
        {"a present without a building", true, G::gift_map, N::gift_map, {{"ruby", 1}}, {}, ""},
        {"an unknown chest from the sea",
         true,
         G::chest,
         N::chest_open,
         {{"coins", 9}},
         {.Building = At("sink_old_chest")},
         "\"Gold\" [Action type = get] [Action group = chest] [Action name = chest open] [Object name = sink_old_chest]"
         " [Additional type = underwater] [Gold = 9]\n"},
        {"no greenhouse, no report", true, G::gh_grow, N::stages_reward, {{"coins", 1}, {"ruby", 2}}, {}, ""},
        {"a season's goods count as its progress", true, G::event_season, N::free, {{"wheat", 1}}, {}, "sv8n4d season\n"},
        {"an unknown sale", true, G::in__app, N::sale, {{"ruby", 5}}, {.Name = "no such sale"}, ""},
        {"an order's missing goods",
         false,
         G::boat,
         N::add_res,
         {{"ruby", 7}},
         {.Bought = Net::AuthResponse::Consum{"bread", 2}, .Order = order},
         "\"Diamonds\" [Action type = spent] [Action group = boat] [Action name = add res] [Object name = baker]"
         " [Additional name = bread] [Additional type = products] [Diamonds = 7]\n"},
        {"rubies spent on unknown goods", false, G::boat, N::add_res, {{"ruby", 7}}, {.Order = order}, ""},
        {"boxes are counted from one",
         false,
         G::lighthouse,
         N::add_res,
         {{"ruby", 4}},
         {.Number = 2},
         "\"Diamonds\" [Action type = spent] [Action group = lighthouse] [Action name = add res] [Object name = 3]"
         " [Diamonds = 4]\n"},
        {"a stall's slot for friends",
         false,
         G::buildings_build,
         N::build_add_slot,
         {{"ruby", 6}},
         {.Building = At("market", "market"), .Market = stall, .ForFriends = true},
         "\"Diamonds\" [Action type = spent] [Action group = buildings build] [Action name = build add slot]"
         " [Object name = market for friend] [Detail 1 = 7] [Detail 2 = 12] [Additional type = market for friend]"
         " [Diamonds = 6]\n"},
        {"quicker work",
         false,
         G::buildings_produce,
         N::speed_up,
         {{"ruby", 3}},
         {.Building = At("bakery", "produce"), .Slot = work},
         "\"Diamonds\" [Action type = spent] [Action group = buildings produce] [Action name = speed up]"
         " [Object name = bakery] [Detail 1 = 7] [Detail 2 = 3] [Detail 3 = produce] [Additional name = bread]"
         " [Additional type = products] [Diamonds = 3]\n"},
        {"a ticket is reported with its name",
         false,
         G::produce,
         N::speed_up,
         {{"produce_speedup_ticket", 1}, {"coins", 5}},
         {},
         "\"Ticket\" [Action type = spent] [Action group = produce] [Action name = speed up]"
         " [Object name = produce_speedup_ticket] [Ticket = 1]\n"},
    };
    for (const Case& one : kCases) {
        (one.gain ? ReportGained : ReportSpent)(one.group, one.name, one.goods, one.details);
        EXPECT_EQ(Told(), one.told) << one.why;
    }
}

// Callers must pass what their case reads. Otherwise a fault is logged, which fails any test.
TEST_F(ResourceTest, ACaseWithoutWhatItNeedsIsAFault) {
    LogIn();
    Told();
    expectedFaults = 1;
    ReportSpent(G::market__on__the__radio, N::market__on__the__radio_buy, {{"coins", 5}, {"coins", 6}});
    EXPECT_EQ(Told(), "");
    EXPECT_TRUE(Logged("this case needs Trade"));
}
