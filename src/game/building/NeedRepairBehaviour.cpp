#include "game/building/NeedRepairBehaviour.h"

#include <algorithm>

#include "base/Lookup.h"
#include "game/building/DialogRepair.h"
#include "game/building/SeenPrices.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Vibration.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/map/Act.h"
#include "game/map/ActionPanel.h"
#include "game/map/ArrowAlert.h"
#include "game/map/BehaviourTable.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Celebration.h"
#include "game/map/RegionGate.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "game/production/SlotUtils.h"
#include "game/ui/DialogSystem.h"
#include "records/FarmReplies.h"
#include "records/Player.h"
#include "records/requests/Buildings.h"
#include "records/static/Farm.h"
#include "rules/Buildings.h"
#include "rules/Repairs.h"

using Buildings::NeededLevel;

namespace {

// The broken buildings at which an arrow may point.
constexpr std::string_view kPointedAt[] = {"tunnel_road_repair",  "submarine_pier_repair", "mine_repair",
                                           "cave_repair",         "bot_store_repair",      "wooden_bridge_repair",
                                           "stone_bridge_repair", "stone_stairs_repair",   "metal_bridge_repair"};

bool IsStorage(const std::string& kind) { return kind == "barn_repair" || kind == "silo_repair"; }

}  // namespace

// ---- what it needs ---------------------------------------------------------------------------------------

void NeedRepairBehaviour::Start() {
    EventManager::AddListener<E_RegionBuy, &NeedRepairBehaviour::UpdateArrows>(this);
    EventManager::AddListener<E_ChangeLevel, &NeedRepairBehaviour::UpdateArrows>(this);
    UpdateArrows();
}

std::string NeedRepairBehaviour::Closed() const {
    const std::string& kind = Building.Type();
    if (IsUpcoming(*StaticData())) return "content.upcoming";
    const char* enabled = kind == "cave_repair" ? "caveEnable" : kind == "lighthouse_repair" ? "lighthouseEnable" : nullptr;
    return enabled && ProjectUtils::GetConstDouble(enabled) == 0 ? "content.disable" : "";
}

std::string NeedRepairBehaviour::Region() const {
    const std::string_view region = Repairs::RegionOf(Building.Type());
    return region.empty() ? View().RegionId : std::string(region);
}

bool NeedRepairBehaviour::MayBePointedAt() const {
    if (!Contains(kPointedAt, Building.Type())) return false;
    const auto* whole = BuildingUtils::GetBuildData(StaticData()->RemoveReplacer);
    if (whole && IsUpcoming(*whole)) return false;  // the repaired building would have no function yet
    return Closed().empty() && !SeenPrices::Has(Building.Id()) && RegionGate::IsOwned(Region()) &&
           FarmOnScreen().player.Level >= NeededLevel(*StaticData());
}

// Shows an arrow above each building that may be pointed at. Only the one that needs the lowest level also gets a sign at the
// screen's edge.
void NeedRepairBehaviour::UpdateArrows() {
    std::vector<NeedRepairBehaviour*> sites;
    for (const ::Building* building : BuildingUtils::GetBuildingsByGroup("repair"))
        if (auto* site = building->As<NeedRepairBehaviour>()) sites.push_back(site);
    const NeedRepairBehaviour* next = nullptr;
    for (const auto* site : sites)
        if (site->MayBePointedAt() && (!next || NeededLevel(*site->StaticData()) < NeededLevel(*next->StaticData()))) next = site;
    for (auto* site : sites) site->Point(site->MayBePointedAt(), site == next);
}

void NeedRepairBehaviour::Point(bool shown, bool fromEdge) {
    if (shown && !_arrow) _arrow = ArrowAlert::Make(AlertsView::Of(View()).AlertsContent.Get(), View());
    if (!_arrow) return;
    _arrow->Host().SetActive(shown);
    _arrow->PointFromEdge(Building, fromEdge);
}

// ---- taps ------------------------------------------------------------------------------------------------

void NeedRepairBehaviour::Activate() {
    Windows::CloseAll();
    Select();
    if (const std::string closed = Closed(); !closed.empty()) return ShowText(LocalizeManager::Get(closed));
    const RegionGate gate{.Region = Region(), .Level = NeededLevel(*StaticData()), .LevelForLand = true};
    if (!gate.Passes(View())) return;
    if (IsStorage(Building.Type())) {
        ActionPanel::Show(Building);
        return StayInView(Zoom::Near);
    }
    Repair();
    SeenPrices::Add(Building.Id());
    UpdateArrows();
}

void NeedRepairBehaviour::Click(const Net::Static::ProductData*) {
    Windows::CloseAll();
    Select();
    ActionPanel::Show(Building);
    CenterCamOnMe(Zoom::Near);
}

// ---- the repair ------------------------------------------------------------------------------------------

void NeedRepairBehaviour::Repair() {
    if (auto* dialog = DialogSystem::Get<DialogRepair>()) dialog->Activate(Building);
}

void NeedRepairBehaviour::Remove() {
    const bool blasts =
        std::ranges::any_of(StaticData()->RemovePrices, [](const auto& tool) { return tool.Type == "dynamite_barrel"; });
    const auto repaired = [blasts, before = Building.Type()](const Outcome* outcome) {
        if (!outcome) return;
        EventManager::TriggerEvent(E_BoxesUpdate{});  // the boxes of the submarine
        const ::Building* whole = BuildingUtils::GetBuildingById(outcome->Built.front()->Id);
        if (whole) Celebration::OfRepair(whole->View, before, LocalizeManager::Get("repair.done"), blasts);
    };
    Act(Requests::BuildsRepairBuilding{{.Bid = Building.Id(), .T = Building.Type()}},
        {.From = SlotUtils::GetCenter(Building), .Leaves = Building, .Sent = [] { Vibration::VibrateShort(); }}, repaired);
}
