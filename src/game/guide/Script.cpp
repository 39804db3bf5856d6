#include "game/guide/Script.h"

#include "game/guide/Places.h"
#include "game/guide/Supply.h"

using namespace GuidePlaces;

namespace {

using enum ArrowSide;

constexpr std::string_view kSeedPicture = "guide/seed", kHouse = "guest_house";

// ---- the farm: from the first harvest to the first workshop

std::vector<GuideStep> Farm() {
    const GuidePart::Press skip{"PanelSlotProcess/ButtonSkip", RIGHT}, skipOk{"PanelSlotProcess/ButtonOK", RIGHT};
    return {
        {"harvest",
         3,
         nullptr,
         {{.Id = 10, .Says = "tutor.intro.1", .At = kHouse},
          {.Id = 20, .Says = "tutor.intro.2", .At = kHouse},
          {.Id = 30, .Says = "tutor.intro.3", .At = kHouse},
          {.Id = 40, .Says = "tutor.harvest.1", .Find = RipeField},
          {.Id = 50,
           .Hint = "harvest",
           .Done = HasHarvested,
           .Asks = "tutor.harvest.2",
           .Presses = {{"PanelActions/sickle", RIGHT}},
           .Find = RipeField}}},
        {"seed",
         3,
         nullptr,
         {{.Id = 60, .Says = "tutor.seed.1"},
          {.Id = 61, .Says = kSeedPicture},
          {.Id = 62, .Hint = "seed"},
          {.Id = 70, .Done = HasSown, .Asks = "tutor.seed.2", .Presses = {{"PanelActions/sugarcane"}}, .Find = FreeField}}},
        {"barn",
         3,
         Lacks<"barn_repair">,
         {{.Id = 80, .Says = "tutor.brush.1", .At = "barn_repair", .Zoom = 2},
          {.Id = 81,
           .Until = "barn",
           .Asks = "tutor.brush.2",
           .Presses = {{"PanelActions/brush", RIGHT}},
           .At = "barn_repair",
           .Zoom = 2}}},
        {"silo",
         3,
         Lacks<"silo_repair">,
         {{.Id = 90,
           .Until = "silo",
           .Asks = "tutor.brush.2",
           .Presses = {{"PanelActions/brush", RIGHT}},
           .At = "silo_repair",
           .Zoom = 2}}},
        {"build_chicken",
         3,
         Has<"hen_house">,
         {{.Id = 100, .Says = "tutor.chicken.1", .At = kHouse},
          {.Id = 101, .Done = IsBought<"hen_house">, .Buys = "hen_house", .Asks = "tutor.chicken.2"},
          {.Id = 104,
           .Done = IsSiteReady<"hen_house">,
           .Asks = "tutor.chicken.2",
           .Presses = {skip, skipOk},
           .Find = SiteOf<"hen_house">,
           .Zoom = 2},
          {.Id = 105, .Says = "tutor.chicken.1-1", .Find = SiteOf<"hen_house">, .Zoom = 2},
          {.Id = 110,
           .Until = "hen_house",
           .Asks = "tutor.chicken.2",
           .Presses = {{"DialogSiteRepair/ButtonRepair", LEFT}},
           .Find = SiteOf<"hen_house">,
           .Zoom = 2}}},
        {"buy_chicken",
         3,
         Lacks<"hen_house">,
         {{.Id = 120, .Hint = "buyChicken"},
          {.Id = 121,
           .Done = HasThreeHens,
           .Asks = "tutor.chicken.3",
           .Presses = {{"PanelActions/place"}},
           .At = "hen_house",
           .Zoom = 2}}},
        {"eat_chicken",
         3,
         Lacks<"hen_house">,
         {{.Id = 125, .Hint = "feedChicken"},
          {.Id = 126,
           .Done = HasFed,
           .Asks = "tutor.chicken.5",
           .Presses = {{"PanelActions/feed_chicken"}},
           .At = "hen_house",
           .Zoom = 2}}},
        {"fields",
         3,
         nullptr,
         {{.Id = 130, .Says = "tutor.newFields.1", .At = "field"},
          {.Id = 131, .Done = HasFields<6>, .Buys = "field", .Asks = "tutor.newFields.2"},
          {.Id = 132, .Done = HasFields<7>, .Buys = "field", .Asks = "tutor.newFields.2"},
          {.Id = 133, .Done = HasFields<8>, .Buys = "field", .Asks = "tutor.newFields.2"},
          {.Id = 134, .Done = HasFields<9>, .Buys = "field", .Asks = "tutor.newFields.2"},
          {.Id = 140, .Done = HasFields<10>, .Buys = "field", .Asks = "tutor.newFields.2"}}},
        {"wheat",
         3,
         nullptr,
         {{.Id = 150, .Says = "tutor.wheat.1"},
          {.Id = 160, .Done = HasSownWheat, .Asks = "tutor.wheat.2", .Presses = {{"PanelActions/wheat"}}, .Find = FreeField}}},
        {"mill",
         3,
         Has<"mill">,
         {{.Id = 170, .Says = "tutor.mill.1", .At = kHouse},
          {.Id = 180, .Done = IsBought<"mill">, .Buys = "mill", .Asks = "tutor.mill.2"},
          {.Id = 181, .Says = "tutor.mill.3", .Find = SiteOf<"mill">, .Zoom = 2},
          {.Id = 190,
           .Until = "mill",
           .Asks = "tutor.mill.2-1",
           .Presses = {skip, skipOk, {"DialogSiteRepair/ButtonRepair", LEFT}},
           .Find = SiteOf<"mill">,
           .Zoom = 2}}},
        {"sugar_start",
         3,
         Lacks<"mill">,
         {{.Id = 200, .Says = "tutor.mill.4", .At = "mill", .Zoom = 2},
          {.Id = 210, .Done = MakesSugar, .Asks = "tutor.mill.5", .Needs = ABagOfSugar, .At = "mill", .Zoom = 2},
          {.Id = 220,
           .Done = HadSugar,
           .Asks = "tutor.mill.6",
           .Presses = {{"PanelSlots/slot1/ButtonSkip", BOTTOM}, {"PanelSlots/slot1/SlotContent"}},
           .At = "mill",
           .Zoom = 2}}},
        {"lucas",
         3,
         nullptr,
         {{.Id = 229, .Done = IsComing<"lucas">, .Asks = "tutor.lucas.2"},
          {.Id = 230, .Says = "tutor.lucas.1", .At = "lucas", .Zoom = 3},
          {.Id = 239, .Done = IsHere<"lucas">, .Asks = "tutor.lucas.2"},
          {.Id = 240, .Says = "tutor.lucas.3", .Who = "lucas", .At = "lucas", .Zoom = 3},
          {.Id = 241,
           .Done = HasServedLucas,
           .Asks = "tutor.lucas.2",
           .Needs = WishOf<"lucas">,
           .Presses = {{"DialogLucas/buttonComplete"}},
           .At = "lucas",
           .Zoom = 3}}},
        {"autoCompleteProduction", 3, nullptr, {{.Id = 255, .Says = "tutor.autoCompleteProduction.1", .At = kHouse}}},
    };
}

// ---- the sea, and what grows wild

std::vector<GuideStep> SeaAndLand() {
    return {
        {"pier_repair",
         3,
         Lacks<"pier_repair">,
         {{.Id = 260, .Says = "tutor.pier.1", .At = "pier_repair", .Zoom = 3},
          {.Id = 262, .Until = "pier", .Presses = {{"DialogRepair/ButtonRepair", LEFT}}, .At = "pier_repair", .Zoom = 3}}},
        {"pier_start",
         3,
         Lacks<"pier">,
         {{.Id = 270, .Says = "tutor.pier.2", .At = "pier", .Zoom = 3},
          {.Id = 275, .Opens = "DialogBoatPier", .Before = 280, .Asks = "tutor.pier.3", .At = "pier", .Zoom = 3},
          {.Id = 280,
           .Waits = true,
           .Asks = "tutor.pier.3",
           .Needs = EasiestWishAtThePier,
           .Presses = {{"DialogBoatPier/ButtonComplete"}},
           .Choice = CardOfWishAtThePier,
           .At = "pier",
           .Zoom = 3}}},
        {"pier_complete",
         3,
         Lacks<"pier">,
         {{.Id = 290, .Says = "tutor.pier.4", .At = "pier", .Zoom = 3},
          {.Id = 291, .Done = IsBoatBack, .Before = 292},
          {.Id = 292, .Waits = true, .At = "pier", .Zoom = 3}}},
        {"irma",
         3,
         nullptr,
         {{.Id = 300, .Says = "tutor.pier.5", .At = "irma", .Zoom = 3},
          {.Id = 301, .Done = IsComing<"irma">},
          {.Id = 302, .Done = IsHere<"irma">}}},
        {"level_4",
         3,
         nullptr,
         {{.Id = 310, .Says = "tutor.irma.1", .Who = "irma", .At = "irma", .Zoom = 3}, {.Id = 311, .Done = Above<3>}}},
        {"bush",
         4,
         nullptr,
         {{.Id = 320, .Says = "tutor.removePlants.1", .Find = Bush},
          {.Id = 330, .Waits = true, .Asks = "tutor.removePlants.2", .Presses = {{"PanelActions/axe", RIGHT}}, .Find = Bush}}},
        {"grass", 4, nullptr, {{.Id = 340, .Waits = true, .Asks = "tutor.removePlants.3", .At = "autoGrass"}}},
        {"gifts",
         4,
         Lacks<"pier">,
         {{.Id = 350, .Says = "tutor.pierGifts.1", .At = "pier", .Zoom = 3},
          {.Id = 355, .Opens = "DialogBoatPier", .At = "pier", .Zoom = 3},
          {.Id = 360, .Says = "tutor.pierGifts.2", .Over = "DialogBoatPier", .Presses = {{"DialogBoatPier/CustomerSlider"}}},
          {.Id = 361, .Waits = true, .Presses = {{"DialogBoatPier/ButtonClose", LEFT}}},
          {.Id = 370, .Says = "tutor.pierGifts.3"}}},
        {"level_5", 5, nullptr, {{.Id = 375, .Done = Above<4>}}},
        {"stone",
         5,
         nullptr,
         {{.Id = 380, .Says = "tutor.removeStones.1", .Find = Stone},
          {.Id = 390,
           .Waits = true,
           .Asks = "tutor.removeStones.2",
           .Presses = {{"PanelActions/pickaxe", RIGHT}},
           .Find = Stone}}},
        {"chest",
         5,
         nullptr,
         {{.Id = 400, .Says = "tutor.chests.1", .Find = AnyChest},
          {.Id = 410,
           .Waits = true,
           .Done = LacksKey,
           .Asks = "tutor.chests.2",
           .Presses = {{"PanelActions/golden_key"}},
           .Find = AnyChest}}},
        {"tree",
         5,
         nullptr,
         {{.Id = 420, .Says = "tutor.chests.3", .Find = Tree},
          {.Id = 430, .Waits = true, .Asks = "tutor.chests.4", .Presses = {{"PanelActions/saw", RIGHT}}, .Find = Tree}}},
        {"chest_unlock",
         5,
         NoLockedChest,
         {{.Id = 440, .Says = "tutor.chests.4-2", .Find = LockedChest},
          {.Id = 441, .Waits = true, .Presses = {{"PanelActions/unlock", RIGHT}}, .Find = LockedChest}}},
        {"move",
         5,
         NoLockedChest,
         {{.Id = 450, .Says = "tutor.chests.5", .Find = LockedChest},
          {.Id = 455, .Hint = "chest"},
          {.Id = 461, .Waits = true, .Asks = "tutor.chests.6", .Find = LockedChest}}},
        {.Id = "move_end",
         .UpTo = 5,
         .Parts = {{.Id = 470, .Says = "tutor.chests.8"}, {.Id = 480, .Says = "tutor.chests.9"}},
         .Closing = true},
    };
}

// ---- the neighbours, and what later levels bring

std::vector<GuideStep> Later() {
    return {
        {"friend_invitation",
         5,
         nullptr,
         {{.Id = 481, .Says = "tutor.friendInvitation.1"},
          {.Id = 482, .Waits = true, .Presses = {{"ButtonFriends"}}},
          {.Id = 483, .Says = "tutor.friendInvitation.2"},
          {.Id = 484, .Waits = true, .Presses = {{"ButtonDialogAddFriend"}, {"ButtonFriends"}}},
          {.Id = 485, .Says = "tutor.friendInvitation.3", .Over = "DialogAddFriends"},
          {.Id = 486, .Says = "tutor.friendInvitation.4", .Over = "DialogAddFriends"}},
         "friendInvitation"},
        {"level_6", 6, nullptr, {{.Id = 489, .Done = Above<5>}}},
        {"market_buy",
         6,
         nullptr,
         {{.Id = 490, .Says = "tutor.market.1-0"},
          {.Id = 500, .Done = IsBought<"market">, .Buys = "market", .Asks = "tutor.market.1"},
          {.Id = 510, .Says = "tutor.market.2"}}},
        {"level_7", 7, nullptr, {{.Id = 519, .Done = Above<6>}}},
        {"radio_repair",
         7,
         Lacks<"radio_repair">,
         {{.Id = 520, .Says = "tutor.radioMarket.1", .At = "radio_repair", .Zoom = 3},
          {.Id = 530,
           .Until = "radio",
           .Asks = "tutor.radioMarket.2",
           .Presses = {{"DialogRepair/ButtonRepair", LEFT}},
           .At = "radio_repair",
           .Zoom = 3},
          {.Id = 540, .Says = "tutor.radioMarket.3", .At = "radio", .Zoom = 3}}},
        {"level_8", 8, nullptr, {{.Id = 550, .Done = Above<7>}}},
        {"lighthouse_repair",
         8,
         Lacks<"lighthouse_repair">,
         {{.Id = 560, .Says = "tutor.lighthouse.1", .At = "lighthouse_repair", .Zoom = 3},
          {.Id = 570, .Opens = "DialogRepair", .Asks = "tutor.lighthouse.1", .At = "lighthouse_repair", .Zoom = 3},
          {.Id = 580, .Says = "tutor.lighthouse.2", .Over = "DialogRepair"}},
         "lighthouse tutorial"},
        {"level_10", 10, nullptr, {{.Id = 590, .Done = Above<9>}}, ""},
        {"wooden_bridge_repair",
         10,
         Lacks<"wooden_bridge_repair">,
         {{.Id = 600, .Says = "tutor.bridge.1", .At = "wooden_bridge_repair", .Zoom = 2},
          {.Id = 610, .Opens = "DialogRepair", .At = "wooden_bridge_repair", .Zoom = 2},
          {.Id = 620, .Says = "tutor.bridge.2", .Over = "DialogRepair"}},
         "bridge"},
        {"level_15", 15, nullptr, {{.Id = 630, .Done = Above<14>}}, ""},
        {"rating",
         15,
         Lacks<"billboard">,
         {{.Id = 640, .Says = "tutor.rating.1", .At = "billboard", .Zoom = 2},
          {.Id = 650, .Opens = "DialogDailyRating", .At = "billboard", .Zoom = 2},
          {.Id = 660, .Says = "tutor.rating.2", .Over = "DialogDailyRating"}},
         "rating"},
        {"level_34", 34, nullptr, {{.Id = 670, .Done = Above<33>}}, ""},
        {"catalyst",
         34,
         Has<"catalyst">,
         {{.Id = 680, .Says = "tutor.catalyst.1", .At = kHouse},
          {.Id = 690, .Opens = "DialogShop", .Presses = {{"ButtonShop"}}},
          {.Id = 700, .Says = "tutor.catalyst.2", .Over = "DialogShop"}},
         "catalyst"},
    };
}

// What brings him on meanwhile.
const std::vector<GuidePart>& Wishes() {
    static const std::vector<GuidePart> kWishes = {
        {.Id = -1,
         .Waits = true,
         .Needs = WishOf<"lucas">,
         .Presses = {{"DialogLucas/buttonComplete"}},
         .At = "lucas",
         .Zoom = 3},
        {.Id = -2, .Waits = true, .Needs = WishOf<"irma">, .Presses = {{"DialogIrma/buttonComplete"}}, .At = "irma", .Zoom = 3},
        {.Id = -3,
         .Waits = true,
         .Needs = EasiestWishAtThePier,
         .Presses = {{"DialogBoatPier/ButtonComplete"}},
         .Choice = CardOfWishAtThePier,
         .At = "pier",
         .Zoom = 3},
    };
    return kWishes;
}

std::vector<GuideStep> All() {
    std::vector<GuideStep> all = Farm();
    for (auto& steps : {SeaAndLand(), Later()}) all.insert(all.end(), steps.begin(), steps.end());
    return all;
}

}  // namespace

std::span<const GuideStep> GuideScript() {
    static const std::vector<GuideStep> kAll = All();
    return kAll;
}

const GuideStep* FindGuideStep(std::string_view id) {
    for (const GuideStep& step : GuideScript())
        if (step.Id == id) return &step;
    return nullptr;
}

const GuidePart* EasiestWish() {
    static const GuidePart kUnload{.Id = -4, .Waits = true, .At = "pier", .Zoom = 3};
    if (IsBoatBack()) return &kUnload;
    const GuidePart* easiest = nullptr;
    for (const GuidePart& wish : Wishes()) {
        const auto goods = wish.Needs();
        if (goods.empty() || (!ProjectUtils::CheckIsCanBuy(goods) && !NextSupply(goods).At)) continue;  // it takes its time
        if (!easiest || MissingFor(goods) < MissingFor(easiest->Needs())) easiest = &wish;
    }
    return easiest;
}
