#include "FarmContent.h"
#include "PlayedTest.h"
#include "base/Clock.h"
#include "base/Dice.h"
#include "base/Lookup.h"
#include "game/building/BuildsiteBehaviour.h"
#include "game/building/DialogStorage.h"
#include "game/core/GameClock.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/Session.h"
#include "game/land/GrassBehaviour.h"
#include "game/land/MyGiftBehaviour.h"
#include "game/land/RegionUtils.h"
#include "game/map/Act.h"
#include "game/map/BuildingMover.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/CursorBuild.h"
#include "game/map/Game.h"
#include "game/map/MapGrid.h"
#include "game/mine/BoxChestBehaviour.h"
#include "game/mine/ChestBehaviour.h"
#include "game/mine/MineBehaviour.h"
#include "game/mine/TunnelBehaviour.h"
#include "game/net/RequestManager.h"
#include "game/production/FieldBehaviour.h"
#include "game/production/FruitTreeBehaviour.h"
#include "game/production/HiveBehaviour.h"
#include "game/production/ProduceBehaviour.h"
#include "game/production/SlotUtils.h"
#include "game/production/YardBehaviour.h"
#include "game/shop/DialogBuyItem.h"
#include "game/ui/DialogSystem.h"
#include "played/OtherTables.h"
#include "records/Sea.h"
#include "records/Slots.h"
#include "records/requests/Production.h"
#include "records/requests/Sea.h"
#include "records/requests/Shop.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Chests.h"
#include "rules/Orders.h"
#include "rules/Storage.h"

namespace {

// A player in a hurry, who does whatever is possible on the farm without waiting for answers.
struct BusyHour : PlayedTest {
    static Game& TheGame() { return *Game::Here(); }
    template <class T>
    T* Any(const std::function<bool(T&)>& fits) {
        std::vector<T*> all;
        for (const auto& build : Player().Builds) {
            Building* building = BuildingUtils::GetBuildingById(build->Id);
            T* one = building && !building->IsRemoveNow ? building->As<T>() : nullptr;
            if (one && fits(*one)) all.push_back(one);
        }
        return all.empty() ? nullptr : all[std::size_t(dice.Below(0, std::ssize(all)))];
    }
    // One of the products that can be made there now.
    const Net::Static::ProductData* Choose(const Building& building, const SlotUtils::Slot& slot) {
        std::vector<const Net::Static::ProductData*> all;
        for (const std::string& id : building.StaticData->Produce)
            if (const auto* product = ProjectUtils::GetProductDataById(id);
                product && !SlotUtils::MayProduce(MyFarm(), slot, *building.DynamicData, *product) &&
                ProjectUtils::CheckIsCanBuy(product->Prices))
                all.push_back(product);
        return all.empty() ? nullptr : all[std::size_t(dice.Below(0, std::ssize(all)))];
    }
    SlotUtils::SlotPtr SlotOf(const Building& building, const std::function<bool(const SlotUtils::Slot&)>& fits) {
        std::vector<SlotUtils::SlotPtr> all;
        for (const auto& slot : building.Slots)
            if (!slot->NetworkWait && fits(*slot)) all.push_back(slot);
        return all.empty() ? nullptr : all[std::size_t(dice.Below(0, std::ssize(all)))];
    }

    // Tells whether the button was there. The window of a new level may have opened first.
    bool TapIfThere(const char* button) {
        Wait(0.6f);
        const bool there = CanTouch(button);
        if (there) Tap(button);
        return there;
    }

    bool Sow() {
        auto* field = Any<FieldBehaviour>([](auto& one) { return one.IsCanSowed() && !one.Building.FirstSlot()->NetworkWait; });
        const auto* crop = field ? Choose(field->Building, *field->Building.FirstSlot()) : nullptr;
        if (crop) field->Sow(*crop);
        return crop;
    }
    bool Reap() {
        auto* field = Any<FieldBehaviour>([](auto& one) { return one.IsCanHarvested(); });
        auto* tree = Any<FruitTreeBehaviour>([](auto& one) { return one.IsCanHarvest(); });
        if (field) field->Harvest();
        if (tree) tree->Harvest();
        return field && tree;
    }
    bool Fertilize() {
        auto* plant = Any<PlantBehaviour>([](auto& one) { return one.IsCanFertilized(); });
        if (plant) plant->Fertilize(true);
        return plant;
    }
    bool Feed() {
        auto* yard = Any<YardBehaviour>([](auto& one) { return one.AnyHungry(); });
        const auto* product = yard ? ProjectUtils::GetProductDataById(FirstOf(yard->Building.StaticData->Produce)) : nullptr;
        if (!product || !ProjectUtils::CheckIsCanBuy(product->Prices)) return false;
        yard->RunProduce(*product);
        return true;
    }
    bool Gather() {
        auto* yard = Any<YardBehaviour>([](auto& one) { return one.IsCanHarvest(); });
        auto* hive = Any<HiveBehaviour>([](auto& one) { return one.IsCanHarvest(); });
        if (yard) yard->CollectSlot();
        if (hive) hive->Collect();
        return yard || hive;
    }
    bool Make() {
        auto* shop = Any<ProduceBehaviour>([](auto& one) { return BuildingUtils::HasFreeSlots(&one.Building); });
        const auto* product = shop ? Choose(shop->Building, *BuildingUtils::GetFirstFreeSlot(&shop->Building)) : nullptr;
        if (product) shop->RunProduce(*product);
        return product;
    }
    bool Take() {
        auto* shop = Any<ProduceBehaviour>([](auto& one) { return bool(BuildingUtils::GetFirstCompleteSlot(one.Building)); });
        return shop && shop->CollectSlot(BuildingUtils::GetFirstCompleteSlot(shop->Building));
    }
    bool CancelWork() {
        const auto queued = [](const Building& building) {
            return [&building](const auto& slot) { return !SlotUtils::MayCancel(MyFarm(), slot, *building.DynamicData); };
        };
        auto* shop = Any<ProduceBehaviour>([&](auto& one) { return bool(SlotOf(one.Building, queued(one.Building))); });
        if (shop)
            shop->ProduceCancel(SlotOf(shop->Building, queued(shop->Building)), {700, 400, 0});
        else
            Make();  // so that there is more to cancel the next time
        return shop;
    }
    bool SpeedUp() {
        const auto works = [](const ProduceBehaviour& one) {
            const auto first = SlotUtils::GetFirstProduceSlot(one.Building);
            return first && !first->NetworkWait ? first : nullptr;
        };
        auto* shop = Any<ProduceBehaviour>([&](auto& one) { return bool(works(one)); });
        if (!shop) return false;
        switch (dice.Below(0, 3)) {
            case 0: shop->AxelerateSlot(works(*shop), false); break;
            case 1: shop->AxelerateSlot(works(*shop), true); break;
            default: shop->AdvAxelerate(works(*shop), {});
        }
        return true;
    }
    bool GrowFaster() {
        auto* thing = Any<ICanAxelerated>([](auto& one) {
            const auto slot = dynamic_cast<BuildingBehaviour&>(one).Building.FirstSlot();
            return slot && SlotUtils::GetTimeLeft(*slot) > 0;
        });
        if (thing) thing->Axelerate();
        return thing;
    }
    bool BuyAnimal() {
        auto* yard = Any<YardBehaviour>([](auto&) { return true; });
        if (yard) yard->BuySlot();
        return yard;
    }
    bool UseCatalyst() {
        const auto& offer = Player().Service.AxelProducts;
        return offer.empty() ? bool(Act(Requests::SlotsRandAxel{})) : bool(Act(Requests::SlotsSelectAxel{offer.front()}));
    }
    bool BuySlot() {
        auto* shop = Any<ProduceBehaviour>([](auto&) { return true; });
        if (shop) shop->BuySlot({});
        return shop;
    }
    bool Clear() {
        auto* plant = Any<ICanRemoved>([](auto& one) {
            const auto& kind = *dynamic_cast<BuildingBehaviour&>(one).StaticData();
            return kind.Group != "repair" && kind.Group != "sprinkle" && kind.Group != "yard";
        });
        if (plant) plant->Remove();
        return plant;
    }
    bool Unlock() {
        const bool key = dice.Below(0, 2);
        auto* chest =
            Any<ChestBehaviour>([&](auto& one) { return !ChestUtils::MayUnlock(MyFarm(), *one.Building.DynamicData, key); });
        if (chest) chest->Unlock(key);
        return chest;
    }
    bool OpenCrate() {
        auto* crate = Any<BoxChestBehaviour>([](auto&) { return true; });
        if (crate) crate->Activate();
        return crate;
    }
    bool Dig() {
        auto* mine = Any<MineBehaviour>([](auto&) { return true; });
        if (!mine) return false;
        const auto& field = *Player().Mine;
        if (!Requests::MineAdd{"adv", true}.May(MyFarm()))
            mine->AddAdvTry({});
        else if (MineUtils::IsOver(field))
            mine->Complete({});
        else if (!field.Started)
            mine->AddTry(MineUtils::kTools[std::size_t(dice.Below(0, std::ssize(MineUtils::kTools)))], {});
        else
            mine->OpenCell(dice.Below(0, MineUtils::kCells), {});
        return true;
    }
    bool ServeTheRoad() {
        auto* road = Any<TunnelBehaviour>([](auto& one) { return bool(one.CurrentOrder()); });
        if (!road) return false;
        if (!OrderUtils::IsOpen(*road->CurrentOrder()))
            road->Axelerate();
        else if (OrderUtils::IsCovered(MyFarm(), *road->CurrentOrder()))
            road->Complete();
        else
            road->Skip();
        return true;
    }
    bool RentTheCave() { return Act(Requests::PaymentsBuyCaveSoft{}) || Act(Requests::PaymentsGetCaveReward{}); }
    bool Mow() {
        auto* grass = Any<GrassBehaviour>([](auto&) { return true; });
        if (grass) grass->Activate();
        return grass;
    }
    bool OpenPresent() {
        Building* box = BuildingUtils::GetBuildingByType("my_gift_box");
        if (box) box->Behavior->Activate();
        return box;
    }
    bool BuyBuilding() {
        static constexpr const char* kKinds[] = {"field", "apple_tree",  "white_fence", "bench",     "honey_bush",
                                                 "hive",  "juice_press", "sprinkle",    "flag_peace"};
        const auto* kind = Session::Config()->FindBuild(kKinds[dice.Below(0, std::ssize(kKinds))]);
        if (!kind || TheGame().MovedBuilding || !TheGame().Mover->TryBuyBuilding(*kind)) return false;
        TheGame().Mover->ApplyMoveBuilding();
        TheGame().SetGMNormal();
        return true;
    }
    bool MoveBuilding() {
        auto* one = Any<BuildingBehaviour>([](auto& one) { return one.Building.Moveable(); });
        const Cells free = TheGame().Map->GetFreeMapCells(1);
        if (!one || free.empty() || TheGame().MovedBuilding) return false;
        TheGame().Mover->Grab(one->Building);
        TheGame().CursorBuild->MoveTo(*TheGame().Map->GetCellCoordinates(free[0]));
        TheGame().Mover->Up();
        TheGame().SetGMNormal();
        return true;
    }
    bool FinishSite() {
        auto* site = Any<BuildsiteBehaviour>([](auto& one) { return one.IsComplete() && one.CheckUpgradeAvailability(); });
        if (!site) return false;
        site->EndBuild();
        return TapIfThere("DialogSiteRepair/ButtonRepair");
    }
    bool BuyMissing() {
        DialogBuyItem::Ask({{"egg", 2}, {"nail", 1}}, {});
        Wait(1);
        return TapIfThere("DialogBuyItem/BtnRuby");
    }
    bool Extend() {
        const auto storage = dice.Below(0, 2) ? StorageType::Barn : StorageType::Silo;
        const auto upgrade = Storage::NextUpgrade(MyFarm(), storage);
        if (!upgrade || !ProjectUtils::CheckIsCanBuy(upgrade->Price)) return false;
        DialogSystem::Get<DialogStorageExtend>()->Activate(storage, {});
        return TapIfThere("DialogStorageExtend/ButtonUpgrade");
    }
    bool BuyLand() {
        for (const auto& region : Session::Config()->RegionDatas)
            for (const RegionUtils::Parts parts : {RegionUtils::Parts{true, false}, RegionUtils::Parts{false, true}})
                if (!RegionUtils::MayPay(MyFarm(), &region, parts) &&
                    ProjectUtils::CheckIsCanBuy(RegionUtils::GetPrice(region, parts)))
                    return RegionUtils::Unlock(region, parts, {}, {}), true;
        return false;
    }
    void Play();  // plays for an hour of the game
    void ChangeTables(int quarter) {
        if (!tables) return;
        CloseServer();
        tables->Draw(Setting("SEED", 7), quarter);
        OpenServer(0, content.Path, farms.Path);
    }
    void RiseWhenDue() {
        if (!DialogSystem::IsOpen("DialogNewLevel")) return;
        DialogSystem::Close("DialogBuyItem");  // the offer of missing goods may lie over it
        Tap("ButtonTake");
        Until("the next level", [] { return !DialogSystem::IsOpen("DialogNewLevel"); });
    }

    FarmContent content{{.Level = 9,
                         .Consums = {{"xp", 1000},
                                     {"coins", 90000},
                                     {"ruby", 9000},
                                     {"wheat", 200},
                                     {"corn", 200},
                                     {"sugarcane", 200},
                                     {"egg", 200},
                                     {"milk", 200},
                                     {"sugar", 200},
                                     {"nail", 60},
                                     {"plank", 60},
                                     {"hammer", 60},
                                     {"bolt", 60},
                                     {"paint", 60},
                                     {"brick", 60},
                                     {"axe", 50},
                                     {"saw", 50},
                                     {"pickaxe", 50},
                                     {"shovel", 50},
                                     {"map_piece", 20},
                                     {"stake", 20},
                                     {"deed", 20},
                                     {"golden_key", 10},
                                     {"feed_chicken", 100},
                                     {"fertilizer_crop", 50},
                                     {"fertilizer_tree", 50},
                                     {"produce_speedup_ticket", 20},
                                     {"ny_axel", 100}},
                         .Custom = {{"barnCapacity", 5000},
                                    {"barnLevel", 1},
                                    {"siloCapacity", 5000},
                                    {"siloLevel", 1},
                                    {"barnFilled", 1060},
                                    {"siloFilled", 600},
                                    {"giftTimer", 1}},
                         .Builds = {{44, -22, "mill"},
                                    {47, -22, "bakery"},
                                    {50, -22, "dairy"},
                                    {53, -22, "barn"},
                                    {44, -18, "field"},
                                    {45, -18, "field"},
                                    {46, -18, "field"},
                                    {47, -18, "field"},
                                    {49, -18, "apple_tree", "apple", 0},
                                    {50, -18, "cherry_tree"},
                                    {52, -17, "small_stone_1"},
                                    {54, -17, "small_stone_1"},
                                    {56, -17, "bush_1"},
                                    {58, -17, "bush_1"},
                                    {58, -15, "old_fence"},
                                    {.X = 44, .Y = -12, .Type = "hen_house", .Slots = 2},
                                    {48, -12, "hive"},
                                    {50, -12, "honey_bush"},
                                    {52, -13, "catalyst"},
                                    {58, -20, "small_tree_1"},
                                    {60, -20, "bronze_chest"},
                                    {60, -18, "silver_chest"},
                                    {.X = 62, .Y = -20, .Type = "box_chest", .Holds = {{"coins", 9000}, {"nail", 70}}},
                                    {54, -10, "mine"},
                                    {44, -7, "tunnel_road"},
                                    {49, -7, "cave"}}}};
    Dice dice{std::uint64_t(Setting("SEED", 7))};
    const TempFolder farms;
    std::unique_ptr<OtherTables> tables;  // others in each quarter
};

// SEED=8 is another player with other lost answers.
void BusyHour::Play() {
    seed = std::uint64_t(Setting("SEED", 7));
    OpenServer(0, content.Path);
    ChangeTables(0);
    EnterFarm();
    struct Deed {
        const char* name;
        bool (BusyHour::*run)();
        int done = 0;
    };
    Deed deeds[] = {{"sow", &BusyHour::Sow},
                    {"reap", &BusyHour::Reap},
                    {"fertilize", &BusyHour::Fertilize},
                    {"feed", &BusyHour::Feed},
                    {"gather", &BusyHour::Gather},
                    {"make", &BusyHour::Make},
                    {"take", &BusyHour::Take},
                    {"cancel", &BusyHour::CancelWork},
                    {"speed up", &BusyHour::SpeedUp},
                    {"grow faster", &BusyHour::GrowFaster},
                    {"buy a slot", &BusyHour::BuySlot},
                    {"buy an animal", &BusyHour::BuyAnimal},
                    {"use the catalyst", &BusyHour::UseCatalyst},
                    {"clear", &BusyHour::Clear},
                    {"unlock a chest", &BusyHour::Unlock},
                    {"open a crate", &BusyHour::OpenCrate},
                    {"dig", &BusyHour::Dig},
                    {"serve the road", &BusyHour::ServeTheRoad},
                    {"rent the cave", &BusyHour::RentTheCave},
                    {"mow", &BusyHour::Mow},
                    {"open the present", &BusyHour::OpenPresent},
                    {"buy a building", &BusyHour::BuyBuilding},
                    {"move a building", &BusyHour::MoveBuilding},
                    {"finish a site", &BusyHour::FinishSite},
                    {"buy what is missing", &BusyHour::BuyMissing},
                    {"extend a storage", &BusyHour::Extend},
                    {"buy land", &BusyHour::BuyLand}};
    const std::int64_t level = Player().Level;
    const bool isSlow = Setting("SLOW", 0) > 0;
    bool wasTold = false;
    int told = 0;
    for (int quarter = 0; quarter < 4; ++quarter) {
        const std::int64_t end = GameClock::Now() + 900;
        while (GameClock::Now() < end) {
            RiseWhenDue();
            const bool isTold = DialogSystem::IsOpen("DialogNetworkError");
            told += isTold && !wasTold;
            wasTold = isTold;
            Deed& deed = deeds[dice.Below(0, std::ssize(deeds))];
            const bool done = (this->*deed.run)();
            deed.done += done;
            if (done) log += std::to_string(GameClock::Now()) + ": " + deed.name + "\n";
            Frames(1 + int(dice.Below(0, 4)));
            // This test isn't about answers that are a minute late. With SLOW a request is always under way, so the
            // player waits for the answers now and then.
            if (isSlow && dice.Below(0, 15) == 0) UntilAnswered(), AdvanceClock(20);
            if (RequestManager::Instance()->IsIdle()) AdvanceClock(double(dice.Below(1, 8)));
            ASSERT_FALSE(DialogSystem::IsOpen("DialogAlfredError")) << deed.name << ", or the deed before it, was refused\n"
                                                                    << log;
        }
        DialogSystem::CloseAll(true);
        Wait(3);  // the balloons of a finished site still fly
        ExpectTheServerAgrees();
        ASSERT_FALSE(HasFailure()) << "in quarter " << quarter + 1 << "\n" << log;
        Reopen([&] { ChangeTables(quarter + 1); });
        Until("farm");
    }
    if (tables) return;  // not everything can be done by them
    for (const Deed& deed : deeds) EXPECT_GT(deed.done, 0) << deed.name;
    EXPECT_GT(Player().Level, level);
    EXPECT_LE(told, 1) << "times that a window told of a lost connection";
}

}  // namespace

TEST_F(BusyHour, LeavesTheGameAndTheServerWithTheSameFarm) { Play(); }

TEST_F(BusyHour, LosesAndDoublesNothingWhenAnswersAreLost) {
    losesOneOf = 10;
    Play();
    EXPECT_GT(lost, 50);
}

TEST_F(BusyHour, LeavesBothRecordsEqualWithOtherTables) {
    tables = std::make_unique<OtherTables>(content);
    Play();
}
