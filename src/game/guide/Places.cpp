#include "game/guide/Places.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Collider.h"
#include "engine/ui/Pointer.h"
#include "game/core/DataStoreManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/mine/ChestBehaviour.h"
#include "game/orders/BoatPierBehaviour.h"
#include "game/orders/PaddlerBehaviour.h"
#include "game/production/SlotUtils.h"
#include "game/production/ToolTargets.h"
#include "records/Player.h"

namespace GuidePlaces {

namespace {

const DataStoreManager::SaveData& Seen() { return *DataStoreManager::Instance().Data(); }
std::int64_t Stock(std::string_view product) { return ProjectUtils::GetTotalConsumAmount(product); }

// By the crop before it, or by the panel above its neighbour.
bool IsCovered(const Building& building) {
    const Camera* camera = Camera::Main();
    const Vec2 middle = (building.View.Host().WorldPosition() + building.View.CenterObject).xy();
    const auto touched = Collider::NearestAt(middle);
    return (!touched.empty() && touched.front()->GetInParents<BuildingView>() != &building.View) ||
           (camera && EventSystem::IsOverInterface(camera->ToScreen(middle)));
}

// One that can be touched goes first.
template <class Fits>
Building* Find(std::string_view kind, Fits fits) {
    Building* first = nullptr;
    for (Building* building : BuildingUtils::GetBuildingsByType(kind)) {
        if (!building->View.RegionId.empty() || building->IsRemoveNow || !fits(*building)) continue;
        if (!IsCovered(*building)) return building;
        if (!first) first = building;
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

std::int64_t Level() { return MyFarm().player.Level; }
std::size_t CountOf(std::string_view kind) {
    const auto& builds = MyFarm().player.Builds;
    return std::size_t(std::count_if(builds.begin(), builds.end(), [&](const auto& build) { return build->Type == kind; }));
}
Building* First(std::string_view kind) {
    return Find(kind, [](const Building&) { return true; });
}
Building* Site(std::string_view kind) {
    for (Building* site : BuildingUtils::GetSitesByType(kind))
        if (!site->IsBlockMove) return site;  // else its last touch is done
    return nullptr;
}
bool IsReady(const Building* site) { return site && BuildingUtils::GetCompleteSlot(*site); }

// ---- fields

Building* RipeField() {
    Building* ripe = Find("field", [](const Building& field) {
        const auto slot = field.FirstSlot();
        const auto* harvest = field.As<ICanHarvested>();
        return slot && slot->Pid == "sugarcane" && harvest && harvest->IsCanHarvested();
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
bool HasHarvested() { return Seen().sugarcaneHarvested >= 5 || Seen().sugarcaneReceived >= 10 || !RipeField(); }
bool HasSown() { return Seen().sugarcaneSeeded >= 5 || Seen().sugarcaneSpent >= 5 || !FreeField() || Stock("sugarcane") == 0; }
bool HasSownWheat() { return Seen().wheatSeeded >= 5 || !FreeField() || Stock("wheat") == 0; }

// ---- hens and sugar

bool HasThreeHens() {
    const Building* yard = First("hen_house");
    return yard && yard->Slots.size() >= 3;
}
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
Building* MillOrCane() {
    constexpr std::int64_t kNeeded = 3;
    Building* field = Stock("sugarcane") < kNeeded ? RipeField() : nullptr;
    return field ? field : First("mill");
}

// ---- visitors

bool IsVisitorComing(std::string_view who) {
    const auto* visitor = BuildingUtils::GetBehaviourByBuildingType<PaddlerBehaviour>(who);
    return visitor && visitor->HasSetOut();
}
bool IsVisitorHere(std::string_view who) {
    const auto* visitor = BuildingUtils::GetBehaviourByBuildingType<PaddlerBehaviour>(who);
    return visitor && visitor->IsHome();
}
bool HasServedLucas() { return Seen().completeFirstLucasOrder; }
Building* LucasOrMill() {
    const auto* lucas = BuildingUtils::GetBehaviourByBuildingType<PaddlerBehaviour>("lucas");
    const auto order = lucas ? lucas->Order() : nullptr;
    const bool waits = order && !lucas->IsInTheWay() && !ProjectUtils::CheckIsCanBuy(order->Products);
    return waits && First("mill") ? MillOrCane() : First("lucas");
}
bool IsBoatBack() {
    const auto* pier = BoatPierBehaviour::Here();
    return pier && pier->IsReward();
}

// ---- what grows wild

Building* Bush() { return FirstOf({"bush_1", "bush_2", "bush_3"}); }
Building* Stone() { return FirstOf({"small_stone_1", "small_stone_2"}); }
Building* Tree() { return FirstOf({"small_tree_1", "small_tree_2", "small_tree_3"}); }

namespace {
Building* Chest(bool open) {
    for (Building* building : BuildingUtils::GetBuildingsByGroup("chest")) {
        const auto* chest = building->As<ChestBehaviour>();
        if (chest && chest->AvailableForUse() && !building->IsRemoveNow && chest->IsComplete() == open) return building;
    }
    return nullptr;
}
}  // namespace

Building* AnyChest() {
    Building* open = Chest(true);
    return open ? open : LockedChest();
}
Building* LockedChest() { return Chest(false); }
bool NoLockedChest() { return !LockedChest(); }

}  // namespace GuidePlaces
