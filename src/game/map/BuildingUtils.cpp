#include "game/map/BuildingUtils.h"

#include <algorithm>
#include <limits>

#include "base/Fault.h"
#include "base/Lookup.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/core/events/MapEvents.h"
#include "game/map/Game.h"
#include "game/map/MapGrid.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "records/requests/Buildings.h"
#include "records/requests/Production.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Replacement.h"
#include "rules/Slots.h"

void BuildingRegistry::Add(Building& building) {
    Assert(!Find(building.Id()), "a building's id is new");
    _byId[building.Id()] = building;
    _all.emplace_back(building);
    _byKind[building.StaticData].emplace_back(building);
}
void BuildingRegistry::Remove(std::int64_t id) {
    const auto gone = [&](const Ref<Building>& building) { return !building || building->Id() == id; };
    if (const Building* building = Find(id)) std::erase_if(_byKind[building->StaticData], gone);
    _byId.erase(id);
    std::erase_if(_all, gone);
}
const std::vector<Ref<Building>>& BuildingRegistry::OfKind(const Net::Static::BuildData* kind) const {
    static const std::vector<Ref<Building>> none;
    const auto found = _byKind.find(kind);
    return found == _byKind.end() ? none : found->second;
}
Building* BuildingRegistry::Find(std::int64_t id) const {
    const auto found = _byId.find(id);
    return found == _byId.end() ? nullptr : found->second.Get();
}

namespace BuildingUtils {

namespace {

BuildingRegistry& All() {
    static BuildingRegistry none;  // outside the farm there are no buildings
    const Ref<Game> game = Game::Here();
    return game ? game->Buildings : none = {};
}

std::int64_t Now() { return GameClock::Now(); }

}  // namespace

void AddBuilding(Building& building) { All().Add(building); }
void RemoveBuilding(std::int64_t id) { All().Remove(id); }
Building* GetBuildingById(std::int64_t id) { return All().Find(id); }

Building* GetBuildingByGroup(std::string_view group) {
    return All().First([&](const Building& building) { return building.StaticData && building.StaticData->Group == group; });
}
BuildingList GetBuildingsByGroup(std::string_view group) {
    return All().All([&](const Building& building) { return building.StaticData && building.StaticData->Group == group; });
}
Building* GetBuildingByType(std::string_view kind) {
    const auto* data = GetBuildData(kind);
    if (data)
        for (const Ref<Building>& building : All().OfKind(data))
            if (building) return building.Get();
    return nullptr;
}
BuildingList GetBuildingsByType(std::string_view kind) {
    const auto* data = GetBuildData(kind);
    BuildingList found;
    if (data)
        for (const Ref<Building>& building : All().OfKind(data))
            if (building) found.push_back(building.Get());
    return found;
}

BuildingList GetSitesByType(std::string_view kind) {
    for (bool complete : {false, true}) {
        BuildingList sites = All().All([&](const Building& building) {
            return building.StaticData && std::any_of(building.Slots.begin(), building.Slots.end(), [&](const auto& slot) {
                       return slot->Pid == kind && SlotUtils::IsComplete(*slot, Now()) == complete;
                   });
        });
        if (!sites.empty()) return sites;
    }
    return {};
}

const Net::Static::BuildData* GetBuildData(std::string_view kind) {
    const auto& config = Session::Config();
    return config ? config->FindBuild(kind) : nullptr;
}

// ---- counts

std::int64_t GetBuildingCount(std::string_view kind) {
    return kind.empty() ? 0 : ProjectUtils::GetTotalConsumAmount(kind) + Buildings::Count(FarmOnScreen().player, kind);
}

std::int64_t GetBuildingCountAvailabelForBuild(std::string_view kind) {
    const auto* data = GetBuildData(kind);
    if (!data) return 0;
    const auto* price = ProjectUtils::GetNewBuildingPrice(*data);
    if (!price) price = ProjectUtils::GetLastBuildingPrice(*data);
    if (!price) return 0;
    return (price->Limit < 0 ? std::numeric_limits<std::int32_t>::max() : price->Limit) - GetBuildingCount(kind);
}

std::int64_t GetBuildingCountOnMap(std::string_view kind) { return Buildings::CountStanding(FarmOnScreen().player, kind); }

std::int64_t GetBuildingCountTotal(std::string_view kind) {
    return GetBuildingCountOnMap(kind) + ValueOf(Global::Instance()->Waitable_Buildings, kind);
}

std::vector<Net::AuthResponse::Consum> GetSitePrices(std::string_view kind) {
    const auto* data = GetBuildData(kind);
    return data ? Buildings::SitePrices(*data, GetBuildingCountTotal(kind)) : Consums();
}

// ---- slots

namespace {
template <class Holds>
Slot First(const Building& building, Holds&& holds) {
    const auto found = std::find_if(building.Slots.begin(), building.Slots.end(), holds);
    return found == building.Slots.end() ? nullptr : *found;
}
}  // namespace

Slot GetCompleteSlot(const Building& building) {
    return First(building, [now = Now()](const Slot& slot) { return SlotUtils::IsComplete(*slot, now); });
}
Slot GetFirstCompleteSlot(const Building& building) {
    return First(building, [now = Now()](const Slot& slot) {
        const std::int64_t end = slot->StartTime + slot->Duration;
        return end >= 1 && end <= now && !slot->NetworkWait;
    });
}
std::int64_t GetCompleteSlotCount(const Building& building) {
    return std::count_if(building.Slots.begin(), building.Slots.end(),
                         [now = Now()](const Slot& slot) { return SlotUtils::IsComplete(*slot, now); });
}
Slot GetFirstFreeSlot(const Building* building) {
    return building ? First(*building, [](const Slot& slot) { return slot->Pid.empty() && !slot->NetworkWait; }) : nullptr;
}
bool HasFreeSlots(const Building* building) { return GetFirstFreeSlot(building) != nullptr; }

}  // namespace BuildingUtils

namespace ProjectUtils {

const Net::Static::BuildDataPrice* GetCurrentBuildingPrice(const Net::Static::BuildData& kind, bool afterCreating) {
    return GetCurrentBuildingPrice(FarmOnScreen(), kind, afterCreating);
}
std::int64_t GetBuildingLimitMax(const Net::Static::BuildData& kind) { return GetBuildingLimitMax(MyFarm(), kind); }

}  // namespace ProjectUtils
