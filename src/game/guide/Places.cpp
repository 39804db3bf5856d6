#include "game/guide/Places.h"

#include "base/Lookup.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Collider.h"
#include "engine/ui/Pointer.h"
#include "game/core/DataStoreManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/guide/Supply.h"
#include "game/land/WildPlantBehaviour.h"
#include "game/map/Act.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/MapGrid.h"
#include "game/mine/ChestBehaviour.h"
#include "game/orders/BoatPierBehaviour.h"
#include "game/orders/OrderActions.h"
#include "game/orders/PaddlerBehaviour.h"
#include "game/orders/PierOrders.h"
#include "game/production/SlotUtils.h"
#include "game/production/ToolTargets.h"
#include "game/ui/WindowSystem.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "rules/Buildings.h"
#include "rules/Chests.h"
#include "rules/Orders.h"

namespace GuidePlaces {

namespace {

const DataStoreManager::SaveData& Seen() { return *DataStoreManager::Instance().Data(); }
std::int64_t Stock(std::string_view product) { return ProjectUtils::GetTotalConsumAmount(product); }

Vec2 MiddleOf(const Building& building) { return (building.View.Host().WorldPosition() + building.View.CenterObject).xy(); }

const BuildingView* TouchedAt(Vec2 point) {
    const auto touched = Collider::NearestAt(point);
    return touched.empty() ? nullptr : touched.front()->GetInParents<BuildingView>();
}

// Returns the first match that isn't covered, or else the first one that can still be tapped somewhere.
template <class Fits>
Building* Find(std::string_view kind, Fits fits) {
    Building* first = nullptr;
    for (Building* building : BuildingUtils::GetBuildingsByType(kind)) {
        if (building->IsRemoveNow || !fits(*building)) continue;
        if (!IsHidden(*building)) return building;
        if (!first && !IsBuried(*building)) first = building;
    }
    return first;
}
Building* FirstOf(std::initializer_list<std::string_view> kinds) {
    for (std::string_view kind : kinds)
        if (Building* found = First(kind)) return found;
    return nullptr;
}

}  // namespace

// ---- buildings

bool IsUnderInterface(const Building& building) {
    const Camera* camera = Camera::Main();
    return camera && EventSystem::IsOverInterface(camera->ToScreen(MiddleOf(building)));
}
bool IsBehindAnother(const Building& building) {
    const BuildingView* touched = TouchedAt(MiddleOf(building));
    return touched && touched != &building.View;
}
bool IsHidden(const Building& building) { return IsUnderInterface(building) || IsBehindAnother(building); }
bool IsBuried(const Building& building) {
    constexpr float kStep = 0.25f;
    constexpr int kFinger = 6;  // with this many free sample points the player can tap the building
    const auto* shape = building.View.Get<PolygonCollider>();
    const Rect box = shape ? shape->WorldBox() : Rect();
    int seen = 0;
    for (Vec2 at{box.x, box.y}; at.y < box.Top(); at = {box.x, at.y + kStep})
        for (; at.x < box.Right(); at.x += kStep) {
            const BuildingView* touched = shape->Contains(at) ? TouchedAt(at) : nullptr;
            const bool isCrop = touched && touched->Kind() == "field";  // crops don't bury it: they are harvested sooner or later
            if ((touched == &building.View || isCrop) && ++seen == kFinger) return false;
        }
    return shape;
}
std::int64_t Level() { return MyFarm().player.Level; }
bool IsNewcomer() { return Level() <= 3; }
std::size_t CountOf(std::string_view kind) {
    const auto& builds = MyFarm().player.Builds;
    return std::size_t(std::count_if(builds.begin(), builds.end(), [&](const auto& build) { return build->Type == kind; }));
}
Building* First(std::string_view kind) {
    return Find(kind, [](const Building&) { return true; });
}
Building* Site(std::string_view kind) {
    for (Building* site : BuildingUtils::GetSitesByType(kind))
        if (!site->IsBlockMove) return site;  // its building is about to replace it
    return nullptr;
}
bool IsFreeToHurry(const Building* building) {
    const auto work = building ? SlotUtils::GetFirstProduceSlot(*building) : nullptr;
    return work && SlotUtils::GetSkipPrice(*building, *work).Amount == 0;
}
Building* SiteToFinish(std::string_view kind) {
    Building* site = Site(kind);
    return site && (IsFreeToHurry(site) || !SlotUtils::GetFirstProduceSlot(*site)) ? site : nullptr;
}
Consums PriceOfNew(std::string_view kind) {
    const auto* data = BuildingUtils::GetBuildData(kind);
    const auto* price = data ? ProjectUtils::GetNewBuildingPrice(*data) : nullptr;
    return price ? Consums{price->Price} : Consums();
}
bool IsReady(const Building* site) { return site && BuildingUtils::GetCompleteSlot(*site); }

bool IsWindowClosed(std::string_view name) { return !IsWindowOpen(name); }
bool SeesFriends() { return Global::Instance()->FriendsListIsOpen; }

Consums PriceOfRepair(std::string_view kind) {
    const auto* data = BuildingUtils::GetBuildData(kind);
    return data ? data->RemovePrices : Consums();
}

// ---- fields

namespace {
bool IsRipe(const Building& field) {
    const auto* harvest = field.As<ICanHarvested>();
    return harvest && harvest->IsCanHarvested();
}
}  // namespace

Building* SugarCaneField() {
    Building* ripe = Find("field", [](const Building& field) {
        const auto slot = field.FirstSlot();
        return slot && slot->Pid == "sugarcane" && IsRipe(field);
    });
    return ripe ? ripe : Find("field", [](const Building& field) {
        const auto slot = field.FirstSlot();
        return slot && slot->Pid == "sugarcane";
    });
}
Building* FrontField() {
    const auto fields = BuildingUtils::GetBuildingsByType("field");
    const auto lower = [](const Building* one, const Building* other) {
        return one->View.Host().WorldPosition().y < other->View.Host().WorldPosition().y;
    };
    const auto front = std::min_element(fields.begin(), fields.end(), lower);
    return front == fields.end() ? nullptr : *front;
}
Building* FreeField() {
    return Find("field", [](const Building& field) {
        const auto* sown = field.As<ICanSowed>();
        return sown && sown->IsCanSowed();
    });
}
bool HasHarvested() { return Seen().sugarcaneHarvested >= 5 || Seen().sugarcaneReceived >= 10 || !SugarCaneField(); }
bool HasSown() { return Seen().sugarcaneSeeded >= 5 || Seen().sugarcaneSpent >= 5 || !FreeField() || Stock("sugarcane") == 0; }
bool HasSownWheat() { return Seen().wheatSeeded >= 5 || !FreeField() || Stock("wheat") == 0; }

std::string SeedToSow() {
    const auto* field = BuildingUtils::GetBuildData("field");
    std::string_view seed;
    for (const std::string& crop : field->Produce)
        if (Stock(crop) > 0 && (seed.empty() || Stock(crop) < Stock(seed))) seed = crop;
    return seed.empty() ? "" : "PanelActions/" + std::string(seed);
}
Building* IdleField() {
    Building* ripe = Find("field", [](const Building& field) {
        const auto slot = field.FirstSlot();
        return slot && IsRipe(field) && !ProjectUtils::IsStorageFull(slot->Pid);
    });
    return ripe || SeedToSow().empty() ? ripe : FreeField();
}

// ---- hens and sugar

namespace {
// Also counts hens that are being bought. Otherwise the arrow would lead to buying more of them until the server has answered.
bool HasHens(std::int64_t count) {
    const Building* yard = First("hen_house");
    const auto* hens = yard ? yard->As<IYard>() : nullptr;
    return hens && hens->CountPlaces() >= count;
}
}  // namespace

bool HasAHen() { return HasHens(1); }
bool HasThreeHens() { return HasHens(3); }
Consums PriceOfAHen() {
    const Building* yard = First("hen_house");
    const auto* hens = yard ? yard->As<IYard>() : nullptr;
    const auto* price = hens ? SlotUtils::GetSlotPrice(MyFarm().config, *yard->DynamicData, hens->CountPlaces()) : nullptr;
    return price ? Consums{*price} : Consums();
}
bool HasFedAHen() { return Seen().eggProduce > 0; }
bool HasFed() {
    const Building* yard = First("hen_house");
    const auto* hens = yard ? yard->As<IYard>() : nullptr;
    return Seen().eggProduce >= 3 || !hens || !hens->AnyHungry();
}
bool HadSugar() { return Stock("sugar") > 0 || MyFarm().player.Consums.contains("sugar"); }
bool MakesSugar() {
    const auto& slots = MyFarm().player.Slots;
    return HadSugar() || std::any_of(slots.begin(), slots.end(), [](const auto& slot) { return slot->Pid == "sugar"; });
}
Consums ABagOfSugar() { return {{"sugar", 1}}; }

// ---- visitors

bool IsVisitorComing(std::string_view who) {
    const auto* visitor = BuildingUtils::GetBehaviourByBuildingType<PaddlerBehaviour>(who);
    return visitor && visitor->HasSetOut();
}
bool IsVisitorHere(std::string_view who) {
    const auto* visitor = BuildingUtils::GetBehaviourByBuildingType<PaddlerBehaviour>(who);
    return visitor && visitor->IsHome();
}
bool HasServedLucas() { return Seen().completeFirstLucasOrder || OrderUtils::HasServed(MyFarm().player, "lucas"); }
bool HasServedThePier() {
    const auto* pier = BuildingUtils::GetBuildData(OrderUtils::kPier);
    const auto isServed = [](const auto& customer) { return OrderUtils::HasServed(MyFarm().player, customer); };
    return pier && std::ranges::any_of(pier->Customers, isServed);
}
bool IsIrmaNotExpected() { return !HasServedThePier() || OrderUtils::HasServed(MyFarm().player, "irma"); }
Consums WishOfVisitor(std::string_view who) {
    const auto* visitor = BuildingUtils::GetBehaviourByBuildingType<PaddlerBehaviour>(who);
    const auto order = visitor && visitor->IsHome() ? visitor->Order() : nullptr;
    return OrderUtils::IsToDo(order) ? order->Products : Consums();
}
std::int64_t MissingFor(const Consums& wish) {
    std::int64_t rubies = 0;
    for (const auto& [type, amount] : ProjectUtils::NeededConsumsArray(wish))
        rubies += ProjectUtils::GetConsumRubyPrice({type, amount * 100});
    return rubies;
}
namespace {
// The guide never leads the player to an order that asks for watching an advert.
bool CanBeDelivered(const PierOrders::OrderPtr& order) {
    return OrderUtils::IsToDo(order) && !OrderUtils::IsAdvert(MyFarm().player, *order);
}
// Index of the order whose missing goods are worth the least; among equals, one that leaves the player seeds. None while the
// boat is under way.
std::optional<std::size_t> EasiestAtThePier() {
    std::optional<std::size_t> easiest;
    const auto* pier = BoatPierBehaviour::Here();
    const auto orders = PierOrders::ByPlace();
    const auto trouble = [&](std::size_t i) {
        return std::pair(MissingFor(orders[i]->Products), TakesLastSeeds(orders[i]->Products));
    };
    for (std::size_t i = 0; pier && !pier->Current() && i < orders.size(); ++i)
        if (CanBeDelivered(orders[i]) && (!easiest || trouble(i) < trouble(*easiest))) easiest = i;
    return easiest;
}
}  // namespace

Consums EasiestWishAtThePier() {
    const auto easiest = EasiestAtThePier();
    return easiest ? PierOrders::ByPlace()[*easiest]->Products : Consums();
}
// If the player has selected another order that can be delivered, the guide accepts that.
std::string CardOfWishAtThePier() {
    const auto easiest = EasiestAtThePier();
    const auto orders = PierOrders::ByPlace();
    for (std::size_t i = 0; easiest && i < orders.size(); ++i) {
        const Object* card = FindWidget("DialogBoatPier", "Order" + std::to_string(i + 1));
        const bool selected = !card || card->Need("Selected").ActiveSelf();
        const bool ready =
            CanBeDelivered(orders[i]) && OrderUtils::IsCovered(MyFarm(), *orders[i]) && !TakesLastSeeds(orders[i]->Products);
        if (selected && (i == *easiest || ready)) return {};
    }
    return easiest ? "DialogBoatPier/Order" + std::to_string(*easiest + 1) : "";
}
bool IsBoatBack() {
    const auto* pier = BoatPierBehaviour::Here();
    return pier && pier->IsReward();
}
bool HasHeard(std::int32_t phrase) { return Contains(Seen().EndedTutorialSteps, phrase); }

// ---- wild plants, stones and chests

Building* Bush() { return FirstOf({"bush_1", "bush_2", "bush_3"}); }
Building* Stone() { return First("small_stone_1"); }
Building* Tree() { return FirstOf({"small_tree_1", "small_tree_2"}); }  // small_tree_3 takes two saws
bool LacksToolFor(const Building* wild) { return wild && !ProjectUtils::CheckIsCanBuy(wild->StaticData->RemovePrices); }

Building* WildWithCoins() {
    const Building* field = FrontField();
    if (!field) return nullptr;
    auto wild = Game::Here()->Buildings.All([](const Building& building) {
        const auto* plant = building.As<WildPlantBehaviour>();
        const auto isCoins = [](const auto& reward) { return reward.Type == "coins"; };
        return plant && plant->AvailableForUse() && !building.IsRemoveNow &&
               Level() >= Buildings::NeededLevel(*building.StaticData) &&
               ProjectUtils::CheckIsCanBuy(building.StaticData->RemovePrices) &&
               std::ranges::any_of(building.StaticData->RemoveRewards, isCoins);
    });
    std::ranges::sort(wild, {}, [field](const Building* one) { return (MiddleOf(*one) - MiddleOf(*field)).Length(); });
    const auto found = std::ranges::find_if_not(wild, [](const Building* one) { return IsBuried(*one); });
    return found == wild.end() ? nullptr : *found;
}

namespace {
// Counts the free cells around the building. The script also asks the player to move a chest, which needs room.
int RoomAround(const Building& building) {
    const MapGrid& map = *Game::Here()->Map;
    const Cell at = CoordUtils::DataToGrid(building.DynamicData->X, building.DynamicData->Y);
    constexpr int kReach = 2;
    int room = 0;
    for (int x = -kReach; x <= kReach; ++x)
        for (int y = -kReach; y <= kReach; ++y) room += map.CanBuildHere(at + Cell{x, y});
    return room;
}

// The best chest to explain. The most important thing is that it isn't being unlocked: meanwhile neither a key nor a lock pick
// works on it. Next comes that nothing covers it, and then the number of free cells around it.
Building* Chest(bool open) {
    Building* best = nullptr;
    int most = -1;
    for (Building* building : BuildingUtils::GetBuildingsByGroup("chest")) {
        const auto* chest = building->As<ChestBehaviour>();
        if (!chest || !chest->AvailableForUse() || building->IsRemoveNow || chest->IsComplete() != open) continue;
        constexpr int kInSight = 100, kHasUse = 1000;
        const int worth =
            RoomAround(*building) + (IsBehindAnother(*building) ? 0 : kInSight) + (chest->IsInProgress() ? 0 : kHasUse);
        if (worth > most) most = worth, best = building;
    }
    return best;
}
}  // namespace

Building* AnyChest() {
    if (Building* open = Chest(true)) return open;
    Building* locked = LockedChest();
    return locked && !locked->As<ChestBehaviour>()->IsInProgress() ? locked : nullptr;
}
Building* LockedChest() { return Chest(false); }
bool NoLockedChest() { return !LockedChest(); }
bool PicksALock() { return ChestUtils::IsAnyUnlocking(MyFarm()); }
bool LacksKey() { return Stock("golden_key") == 0 && !Chest(true) && !IsAsked("openChest"); }

}  // namespace GuidePlaces
