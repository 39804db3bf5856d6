#include "game/guide/Script.h"

#include <algorithm>

#include "base/Fault.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/MineEvents.h"
#include "game/core/events/ProductionEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/guide/Ends.h"
#include "game/guide/Places.h"
#include "game/guide/Supply.h"
#include "game/map/Building.h"
#include "game/map/BuildingUtils.h"
#include "game/orders/BoatRentalBehaviour.h"
#include "game/shop/DialogShop.h"
#include "game/ui/DialogSystem.h"
#include "rules/GuideSteps.h"

using namespace GuidePlaces;
using namespace GuideEnds;

namespace {

using enum ArrowSide;

// ---- called at the end of a step (GuideStep::Then)

// Also called when the step is skipped, for players who have built the market before.
void OfferDelivery(bool /*skipped*/) {
    auto* boat = BoatRentalBehaviour::Here();
    if (boat && !ProjectUtils::GetPlayerCustomBool(Custom::FreeDelivery)) boat->ShowDialogBoatRentalBegin();
}
void ShowCatalyst(bool skipped) {
    const auto* kind = skipped || IsBought<"catalyst">() ? nullptr : BuildingUtils::GetBuildData("catalyst");
    auto* shop = kind ? DialogSystem::Get<DialogShop>() : nullptr;
    if (shop) shop->Activate(kind);
}

constexpr std::string_view kSeedPicture = "guide/seed", kHouse = "guest_house";

// ---- the farm: from the first harvest to the first workshop

std::vector<GuideStep> Farm() {
    const GuidePart::Press skip{"PanelSlotProcess/ButtonSkip", RIGHT}, skipOk{"PanelSlotProcess/ButtonOK", RIGHT};
    return {
        {.Id = "harvest",
         .UpTo = 3,
         .Parts = {{.Id = 10, .Says = "tutor.intro.1", .At = kHouse},
                   {.Id = 20, .Says = "tutor.intro.2", .At = kHouse},
                   {.Id = 30, .Says = "tutor.intro.3", .At = kHouse},
                   {.Id = 40, .Says = "tutor.harvest.1", .Find = SugarCaneField},
                   {.Id = 45, .Hint = "harvest"},
                   {.Id = 50,
                    .Done = HasHarvested,
                    .Asks = "tutor.harvest.2",
                    .Presses = {{"PanelActions/sickle", RIGHT}},
                    .Find = SugarCaneField}}},
        {.Id = "seed",
         .UpTo = 3,
         .Parts =
             {{.Id = 60, .Says = "tutor.seed.1"},
              {.Id = 61, .Says = kSeedPicture},
              {.Id = 62, .Hint = "seed"},
              {.Id = 70, .Done = HasSown, .Asks = "tutor.seed.2", .Presses = {{"PanelActions/sugarcane"}}, .Find = FreeField}}},
        {.Id = "barn",
         .UpTo = 3,
         .SkipIf = Lacks<"barn_repair">,
         .Parts = {{.Id = 80, .Says = "tutor.brush.1", .At = "barn_repair", .Zoom = 2},
                   {.Id = 81,
                    .Done = Has<"barn">,
                    .Asks = "tutor.brush.2",
                    .Presses = {{"PanelActions/brush", RIGHT}},
                    .At = "barn_repair",
                    .Zoom = 2}}},
        {.Id = "silo",
         .UpTo = 3,
         .SkipIf = Lacks<"silo_repair">,
         .Parts = {{.Id = 90,
                    .Done = Has<"silo">,
                    .Asks = "tutor.brush.2",
                    .Presses = {{"PanelActions/brush", RIGHT}},
                    .At = "silo_repair",
                    .Zoom = 2}}},
        {.Id = "build_chicken",
         .UpTo = 3,
         .SkipIf = Has<"hen_house">,
         .Parts = {{.Id = 100, .Says = "tutor.chicken.1", .At = kHouse},
                   {.Id = 101, .Done = IsBought<"hen_house">, .Buys = "hen_house", .Asks = "tutor.chicken.2"},
                   {.Id = 104,
                    .Done = IsSiteReady<"hen_house">,
                    .Asks = "tutor.chicken.1-0",
                    .Presses = {skip, skipOk},
                    .Find = SiteOf<"hen_house">},
                   {.Id = 105, .Says = "tutor.chicken.1-1", .SkipIf = IsUnwrapped<"hen_house">},
                   {.Id = 110,
                    .Done = Has<"hen_house">,
                    .Asks = "tutor.chicken.1-2",
                    .Presses = {{"DialogSiteRepair/ButtonRepair", LEFT}},
                    .Find = SiteOf<"hen_house">}}},
        {.Id = "buy_chicken",
         .UpTo = 3,
         .SkipIf = Lacks<"hen_house">,
         .Parts = {{.Id = 120, .Hint = "buyChicken", .SkipIf = HasAHen},
                   {.Id = 121,
                    .Done = HasThreeHens,
                    .Asks = "tutor.chicken.3",
                    .Needs = PriceOfAHen,
                    .Presses = {{"PanelActions/place"}},
                    .At = "hen_house",
                    .IsSmall = true}}},
        {.Id = "eat_chicken",
         .UpTo = 3,
         .SkipIf = Lacks<"hen_house">,
         .Parts = {{.Id = 125, .Hint = "feedChicken", .SkipIf = HasFedAHen},
                   {.Id = 126,
                    .Done = HasFed,
                    .Asks = "tutor.chicken.5",
                    .Presses = {{"PanelActions/feed_chicken"}},
                    .At = "hen_house",
                    .IsSmall = true}}},
        {.Id = "fields",
         .UpTo = 3,
         .Parts = {{.Id = 130, .Says = "tutor.newFields.1"},
                   {.Id = 131, .Done = HasFields<6>, .Buys = "field", .Asks = "tutor.newFields.2"},
                   {.Id = 132, .Done = HasFields<7>, .Buys = "field", .Asks = "tutor.newFields.2"},
                   {.Id = 133, .Done = HasFields<8>, .Buys = "field", .Asks = "tutor.newFields.2"},
                   {.Id = 134, .Done = HasFields<9>, .Buys = "field", .Asks = "tutor.newFields.2"},
                   {.Id = 140, .Done = HasFields<10>, .Buys = "field", .Asks = "tutor.newFields.2"}}},
        {.Id = "wheat",
         .UpTo = 3,
         .Parts = {{.Id = 150, .Says = "tutor.wheat.1"},
                   {.Id = 160,
                    .Done = HasSownWheat,
                    .Asks = "tutor.wheat.2",
                    .Presses = {{"PanelActions/wheat"}},
                    .Find = FreeField}}},
        {.Id = "mill",
         .UpTo = 3,
         .SkipIf = Has<"mill">,
         .Parts = {{.Id = 170, .Says = "tutor.mill.1"},
                   {.Id = 180, .Done = IsBought<"mill">, .Buys = "mill", .Asks = "tutor.mill.2"},
                   {.Id = 181, .Says = "tutor.mill.3", .SkipIf = IsTooLateToHurry<"mill">},
                   {.Id = 190,
                    .Done = Has<"mill">,
                    .Asks = "tutor.mill.2-1",
                    .Presses = {skip, skipOk, {"DialogSiteRepair/ButtonRepair", LEFT}},
                    .Find = SiteOf<"mill">}}},
        {.Id = "sugar_start",
         .UpTo = 3,
         .SkipIf = Lacks<"mill">,
         .Parts = {{.Id = 200, .Says = "tutor.mill.4", .At = "mill", .Zoom = 2},
                   {.Id = 210, .Done = MakesSugar, .Asks = "tutor.mill.5", .Needs = ABagOfSugar, .At = "mill", .Zoom = 2},
                   {.Id = 220, .Done = HadSugar, .Asks = "tutor.mill.6", .Needs = ABagOfSugar, .At = "mill", .Zoom = 2}}},
        {.Id = "lucas",
         .UpTo = 3,
         .Parts = {{.Id = 229, .Done = IsComing<"lucas">, .ComesSoon = true},
                   {.Id = 230, .Says = "tutor.lucas.1", .At = "lucas", .Zoom = 3},
                   {.Id = 239, .Done = IsHere<"lucas">, .Asks = "tutor.lucas.2", .ComesSoon = true},
                   {.Id = 240, .Says = "tutor.lucas.3", .Who = "lucas", .At = "lucas", .Zoom = 3},
                   {.Id = 241,
                    .Done = HasServedLucas,
                    .Asks = "tutor.lucas.2",
                    .Needs = WishOf<"lucas">,
                    .Presses = {{"DialogLucas/ButtonComplete"}},
                    .Find = VisitorWithWish<"lucas">,
                    .Zoom = 3}}},
        {.Id = "autoCompleteProduction", .UpTo = 3, .Parts = {{.Id = 255, .Says = "tutor.autoCompleteProduction.1"}}},
    };
}

// ---- the sea, wild plants, stones and chests

std::vector<GuideStep> SeaAndLand() {
    return {
        {.Id = "pier_repair",
         .UpTo = 3,
         .SkipIf = Lacks<"pier_repair">,
         .Parts = {{.Id = 260, .Says = "tutor.pier.1", .At = "pier_repair", .Zoom = 3},
                   {.Id = 261, .Ends = OpeningRepairOf<"pier_repair">(), .Asks = "tutor.pier.1-1", .At = "pier_repair"},
                   {.Id = 262,
                    .Done = Has<"pier">,
                    .Asks = "tutor.pier.1-1",
                    .Needs = PriceOf<"pier_repair">,
                    .Presses = {{"DialogRepair/ButtonRepair", LEFT}},
                    .At = "pier_repair",
                    .Zoom = 3}}},
        {.Id = "pier_start",
         .UpTo = 3,
         .SkipIf = Lacks<"pier">,
         .Parts = {{.Id = 270, .Says = "tutor.pier.2", .At = "pier", .Zoom = 3},
                   {.Id = 275, .Ends = Opening<"DialogBoatPier">(), .Asks = "tutor.pier.3", .At = "pier", .Zoom = 3},
                   {.Id = 280,
                    .Ends = On<E_CompletePierOrder>(),
                    .Asks = "tutor.pier.3",
                    .Needs = EasiestWishAtThePier,
                    .Presses = {{"DialogBoatPier/ButtonComplete"}},
                    .Choice = CardOfWishAtThePier,
                    .At = "pier",
                    .Zoom = 3}}},
        {.Id = "pier_complete",
         .UpTo = 3,
         .SkipIf = Lacks<"pier">,
         .Parts = {{.Id = 290, .Says = "tutor.pier.4", .SkipIf = IsBoatBack, .At = "pier", .Zoom = 3},
                   {.Id = 291, .Done = IsBoatBack},
                   {.Id = 292,
                    .Ends = On<E_RecreatePierOrder>(),
                    .Presses = {{"DialogBoatPier/ButtonGetReward"}},
                    .At = "pier",
                    .Zoom = 3}}},
        {.Id = "irma",
         .UpTo = 4,
         .SkipIf = IsIrmaNotExpected,
         .Parts = {{.Id = 300, .Says = "tutor.pier.5", .At = "irma", .Zoom = 3},
                   {.Id = 301, .Done = IsComing<"irma">, .ComesSoon = true},
                   {.Id = 302, .Done = IsHere<"irma">, .ComesSoon = true}}},
        {.Id = "level_4",
         .UpTo = 4,
         .Parts = {{.Id = 310, .Says = "tutor.irma.1", .Who = "irma", .SkipIf = IsIrmaNotExpected, .At = "irma", .Zoom = 3},
                   {.Id = 311, .Done = Above<3>}}},
        {.Id = "bush",
         .UpTo = 4,
         .AtLeisure = true,
         .Parts = {{.Id = 320, .Says = "tutor.removePlants.1", .Find = Bush},
                   {.Id = 330,
                    .Done = LacksTool<Bush>,
                    .Ends = Clearing<"bush_">(),
                    .Asks = "tutor.removePlants.2",
                    .Presses = {{"PanelActions/axe", RIGHT}},
                    .Find = Bush}}},
        {.Id = "grass",
         .UpTo = 4,
         .Parts = {{.Id = 340, .Ends = Clearing<"Grass">(), .Asks = "tutor.removePlants.3", .At = "autoGrass"}}},
        {.Id = "gifts",
         .UpTo = 4,
         .SkipIf = Lacks<"pier">,
         .AtLeisure = true,
         .Parts = {{.Id = 350, .Says = "tutor.pierGifts.1", .At = "pier", .Zoom = 3},
                   {.Id = 355, .Done = IsOpen<"DialogBoatPier">, .At = "pier", .Zoom = 3},
                   {.Id = 360, .Says = "tutor.pierGifts.2", .Over = "DialogBoatPier", .Presses = {{"DialogBoatPier/Gift"}}},
                   {.Id = 361, .Done = IsClosed<"DialogBoatPier">, .Presses = {{"DialogBoatPier/ButtonClose", LEFT}}},
                   {.Id = 370, .Says = "tutor.pierGifts.3"}}},
        {.Id = "level_5", .UpTo = 5, .Parts = {{.Id = 375, .Done = Above<4>}}},
        {.Id = "stone",
         .UpTo = 5,
         .AtLeisure = true,
         .Parts = {{.Id = 380, .Says = "tutor.removeStones.1", .Find = Stone},
                   {.Id = 390,
                    .Done = LacksTool<Stone>,
                    .Ends = Clearing<"stone">(),
                    .Asks = "tutor.removeStones.2",
                    .Presses = {{"PanelActions/pickaxe", RIGHT}},
                    .Find = Stone}}},
        {.Id = "chest",
         .UpTo = 5,
         .AtLeisure = true,
         .Parts = {{.Id = 400, .Says = "tutor.chests.1", .Find = AnyChest},
                   {.Id = 410,
                    .Done = LacksKey,
                    .Ends = Clearing<"chest">(),
                    .Asks = "tutor.chests.2",
                    .Presses = {{"PanelActions/golden_key"}},
                    .Forbids = "unlock",
                    .Find = AnyChest}}},
        {.Id = "tree",
         .UpTo = 5,
         .AtLeisure = true,
         .Parts = {{.Id = 420, .Says = "tutor.chests.3", .Find = Tree},
                   {.Id = 430,
                    .Done = LacksTool<Tree>,
                    .Ends = Clearing<"_tree_">(),
                    .Asks = "tutor.chests.4",
                    .Presses = {{"PanelActions/saw", RIGHT}},
                    .Find = Tree}}},
        {.Id = "chest_unlock",
         .UpTo = 5,
         .SkipIf = NoLockedChest,
         .AtLeisure = true,
         .Parts = {{.Id = 440, .Says = "tutor.chests.4-2", .Find = LockedChest},
                   {.Id = 441,
                    .Done = PicksALock,
                    .Ends = On<E_OpenChest>([](const auto& chest) { return !chest.Fast; }),
                    .Presses = {{"PanelActions/unlock", RIGHT}},
                    .Find = LockedChest}}},
        {.Id = "move",
         .UpTo = 5,
         .SkipIf = NoLockedChest,
         .AtLeisure = true,
         .Parts = {{.Id = 450, .Says = "tutor.chests.5", .Find = LockedChest, .Zoom = 3},
                   {.Id = 455, .Hint = "chest"},
                   {.Id = 461,
                    .Ends = On<E_BuildingMove>(
                        [](const auto& moved) { return moved.Building && moved.Building->Group() == "chest"; }),
                    .Asks = "tutor.chests.6",
                    .Find = LockedChest,
                    .Zoom = 3}}},
        {.Id = "move_end",
         .UpTo = 5,
         .Parts = {{.Id = 470, .Says = "tutor.chests.8"}, {.Id = 480, .Says = "tutor.chests.9"}},
         .Closing = true},
    };
}

// ---- the neighbours, and what later levels bring

std::vector<GuideStep> Later() {
    return {
        {.Id = "friend_invitation",
         .UpTo = 6,  // players who level up fast had no time for it before
         .AtLeisure = true,
         .Parts = {{.Id = 481, .Says = "tutor.friendInvitation.1"},
                   {.Id = 482, .Done = SeesFriends, .Presses = {{"ButtonFriends"}}},
                   {.Id = 483,
                    .Says = "tutor.friendInvitation.2",
                    .SkipIf = [] { return !SeesFriends(); },
                    .OverFriends = true,
                    .Presses = {{"ButtonDialogAddFriend"}}},
                   {.Id = 484, .Ends = Opening<"DialogAddFriends">(), .Presses = {{"ButtonDialogAddFriend"}, {"ButtonFriends"}}},
                   {.Id = 485, .Says = "tutor.friendInvitation.3", .Over = "DialogAddFriends"},
                   {.Id = 486, .Says = "tutor.friendInvitation.4", .Over = "DialogAddFriends"}},
         .Story = "friendInvitation"},
        {.Id = "level_6", .UpTo = 6, .Parts = {{.Id = 489, .Done = Above<5>}}, .Rests = true},
        {.Id = "market_buy",
         .UpTo = 6,
         .Parts = {{.Id = 490, .Says = "tutor.market.1-0"},
                   {.Id = 500, .Done = IsBought<"market">, .Buys = "market", .Asks = "tutor.market.1"},
                   {.Id = 510, .Says = "tutor.market.2"}},
         .Then = OfferDelivery},
        {.Id = "level_7", .UpTo = 7, .Parts = {{.Id = 519, .Done = Above<6>}}, .Rests = true},
        {.Id = "radio_repair",
         .UpTo = 7,
         .SkipIf = Lacks<"radio_repair">,
         .Parts = {{.Id = 520, .Says = "tutor.radioMarket.1", .At = "radio_repair", .Zoom = 3},
                   {.Id = 525, .Ends = OpeningRepairOf<"radio_repair">(), .Asks = "tutor.radioMarket.2", .At = "radio_repair"},
                   {.Id = 530,
                    .Done = Has<"radio">,
                    .Asks = "tutor.radioMarket.2",
                    .Needs = PriceOf<"radio_repair">,
                    .Presses = {{"DialogRepair/ButtonRepair", LEFT}},
                    .At = "radio_repair",
                    .Zoom = 3},
                   {.Id = 540, .Says = "tutor.radioMarket.3", .At = "radio", .Zoom = 3}},
         .IsMilestone = true},
        {.Id = "level_8", .UpTo = 8, .Parts = {{.Id = 550, .Done = Above<7>}}, .Rests = true},
        {.Id = "lighthouse_repair",
         .UpTo = 8,
         .SkipIf = Lacks<"lighthouse_repair">,
         .Parts = {{.Id = 560, .Says = "tutor.lighthouse.1", .At = "lighthouse_repair", .Zoom = 3},
                   {.Id = 570,
                    .Ends = OpeningRepairOf<"lighthouse_repair">(),
                    .Asks = "tutor.lighthouse.1-1",
                    .At = "lighthouse_repair",
                    .Zoom = 3},
                   {.Id = 580, .Says = "tutor.lighthouse.2", .Over = "DialogRepair"}},
         .Story = "lighthouse tutorial"},
        {.Id = "level_10", .UpTo = 10, .Parts = {{.Id = 590, .Done = Above<9>}}, .Story = ""},
        {.Id = "wooden_bridge_repair",
         .UpTo = 10,
         .SkipIf = Lacks<"wooden_bridge_repair">,
         .Parts = {{.Id = 600, .Says = "tutor.bridge.1", .At = "wooden_bridge_repair", .Zoom = 2},
                   {.Id = 610,
                    .Ends = OpeningRepairOf<"wooden_bridge_repair">(),
                    .Asks = "tutor.bridge.1-1",
                    .At = "wooden_bridge_repair",
                    .Zoom = 2},
                   {.Id = 620, .Says = "tutor.bridge.2", .Over = "DialogRepair"}},
         .Story = "bridge"},
        {.Id = "level_15", .UpTo = 15, .Parts = {{.Id = 630, .Done = Above<14>}}, .Story = ""},
        {.Id = "rating",
         .UpTo = 15,
         .SkipIf = Lacks<"billboard">,
         .Parts = {{.Id = 640, .Says = "tutor.rating.1", .At = "billboard", .Zoom = 2},
                   {.Id = 650, .Ends = Opening<"DialogDailyRating">(), .At = "billboard", .Zoom = 2},
                   {.Id = 660, .Says = "tutor.rating.2", .Over = "DialogDailyRating"}},
         .Story = "rating"},
        {.Id = "level_34", .UpTo = 34, .Parts = {{.Id = 670, .Done = Above<33>}}, .Story = ""},
        {.Id = "catalyst",
         .UpTo = 34,
         // The text keys and the statistics spell "catalyst" with a Cyrillic first letter.
         .Parts = {{.Id = 680, .Says = "tutor.\u0441atalyst.1", .At = kHouse},
                   {.Id = 690,
                    .Done = IsBought<"catalyst">,
                    .Ends = DuringStep<E_DialogOpen>(
                        [](const auto& window) { return window.DialogType == "DialogShop" && HasHeard(680); }),
                    .Presses = {{"ButtonShop"}}},
                   {.Id = 700, .Says = "tutor.\u0441atalyst.2", .SkipIf = IsBought<"catalyst">, .Over = "DialogShop"}},
         .Then = ShowCatalyst,
         .Story = "\u0441atalyst"},
    };
}

std::vector<GuideStep> All() {
    std::vector<GuideStep> all = Farm();
    for (auto& steps : {SeaAndLand(), Later()}) all.insert(all.end(), steps.begin(), steps.end());

    Assert(std::ranges::equal(all, kGuideSteps, {}, &GuideStep::Id),
           "the script has the steps of GuideSteps.h in the same order");
    std::int32_t last = 0;
    for (const GuideStep& step : all)
        for (const GuidePart& part : step.Parts) Assert(std::exchange(last, part.Id) < part.Id, "the Ids of the parts rise");
    return all;
}

}  // namespace

std::span<const GuideStep> GuideScript() {
    static const std::vector<GuideStep> kAll = All();
    return kAll;
}

bool GuidePart::LacksGoods() const {
    const Consums goods = Needs ? Needs() : Consums();
    return !ProjectUtils::CheckIsCanBuy(goods) || TakesLastSeeds(goods);
}
Building* GuidePart::Place() const { return LacksGoods() ? NextSupply(Needs()).At : Find ? Find() : First(At); }
bool GuidePart::LacksCoins() const {
    const Consums price = !Buys.empty() ? PriceOfNew(Buys) : Needs ? Needs() : Consums();
    return ProjectUtils::NeededConsumsArray(price).contains("coins");
}
bool GuidePart::MustWait() const {
    if (Buys.empty()) return HasPlace() && !Place();
    const Consums price = PriceOfNew(Buys);
    return price.empty() || !ProjectUtils::CheckIsCanBuy(price);
}

const GuideStep* FindGuideStep(std::string_view id) {
    for (const GuideStep& step : GuideScript())
        if (step.Id == id) return &step;
    return nullptr;
}

namespace {
enum { OfLucas, OfIrma, AtThePier, Unloading, Wilds, Fields };  // indexes of the rows below
}

std::span<const GuidePart> GuideSideTasks() {
    static const std::vector<GuidePart> kSideTasks = {
        {.Id = -1,
         .Ends = On<E_CompleteOrder>(),
         .Needs = WishOf<"lucas">,
         .Presses = {{"DialogLucas/ButtonComplete"}},
         .At = "lucas",
         .Zoom = 3},
        {.Id = -2,
         .Ends = On<E_CompleteOrder>(),
         .Needs = WishOf<"irma">,
         .Presses = {{"DialogIrma/ButtonComplete"}},
         .At = "irma",
         .Zoom = 3},
        {.Id = -3,
         .Ends = On<E_CompletePierOrder>(),
         .Needs = EasiestWishAtThePier,
         .Presses = {{"DialogBoatPier/ButtonComplete"}},
         .Choice = CardOfWishAtThePier,
         .At = "pier",
         .Zoom = 3},
        {.Id = -4, .Ends = On<E_RecreatePierOrder>(), .Presses = {{"DialogBoatPier/ButtonGetReward"}}, .At = "pier", .Zoom = 3},
        {.Id = -5,
         .Ends = On<E_BuildingRemove>([](const auto&) { return !WildWithCoins(); }),
         .Presses = {{"PanelActions/axe", RIGHT},
                     {"PanelActions/saw", RIGHT},
                     {"PanelActions/pickaxe", RIGHT},
                     {"PanelActions/shovel", RIGHT},
                     {"PanelActions/dynamite_barrel", RIGHT}},
         .Find = WildWithCoins},
        {.Id = -6,
         .Ends = On<E_SeedField>([](const auto&) { return !IdleField(); }),
         .Presses = {{"PanelActions/sickle", RIGHT}},
         .Choice = SeedToSow,
         .Find = IdleField},
    };
    return kSideTasks;
}

const GuidePart* EasiestSideTask(bool lacksCoins) {
    const auto customers = GuideSideTasks().first(Unloading);
    for (const GuidePart& wish : customers) {  // if the player has opened an order that can be completed, take that one
        const std::string_view button = wish.Presses.front().Widget;
        const auto goods = wish.Needs();
        if (DialogSystem::IsOpen(button.substr(0, button.find('/'))) && !goods.empty() && !wish.LacksGoods()) return &wish;
    }
    if (IsBoatBack()) return &GuideSideTasks()[Unloading];
    const GuidePart* easiest = nullptr;
    for (const GuidePart& wish : customers) {
        const auto goods = wish.Needs();
        if (goods.empty() || (wish.LacksGoods() && !wish.Place())) continue;  // the player can't do anything for it now
        if (!easiest || MissingFor(goods) < MissingFor(easiest->Needs())) easiest = &wish;
    }
    if (easiest) return easiest;
    for (const GuidePart& work : GuideSideTasks().subspan(lacksCoins ? Wilds : Fields))
        if (work.Place()) return &work;
    return nullptr;
}
