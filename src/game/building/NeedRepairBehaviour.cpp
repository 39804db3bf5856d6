#include "game/building/NeedRepairBehaviour.h"

#include "base/Json.h"
#include "base/Lookup.h"
#include "game/building/DialogRepair.h"
#include "game/building/NoBaloons.h"
#include "game/core/DebugX.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Vibration.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/map/ActionPanel.h"
#include "game/map/ArrowAlert.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Celebration.h"
#include "game/map/RegionGate.h"
#include "game/map/Removal.h"
#include "game/map/Replacement.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "game/services/Resources.h"
#include "game/ui/DialogSystem.h"
#include "records/Player.h"
#include "records/Replies.h"
#include "records/Sea.h"
#include "records/static/Farm.h"
#include "rules/Buildings.h"
#include "rules/Orders.h"
#include "rules/Repairs.h"

using ProjectUtils::Consums;

namespace {

// An arrow points at these.
constexpr std::string_view kPointedAt[] = {"tunnel_road_repair",  "submarine_pier_repair", "mine_repair",
                                           "cave_repair",         "bot_store_repair",      "wooden_bridge_repair",
                                           "stone_bridge_repair", "stone_stairs_repair",   "metal_bridge_repair"};

bool IsStorage(const std::string& kind) { return kind == "barn_repair" || kind == "silo_repair"; }

}  // namespace

// ---- what it wants ---------------------------------------------------------------------------------------

void NeedRepairBehaviour::Start() {
    EventManager::AddListener<E_RegionBuy, &NeedRepairBehaviour::TryShowArrowAlert>(this);
    EventManager::AddListener<E_ChangeLevel, &NeedRepairBehaviour::TryShowArrowAlert>(this);
    TryShowArrowAlert();
}

std::string NeedRepairBehaviour::Closed() const {
    const std::string& kind = Building.Type();
    if (IsUpcoming(*StaticData())) return "content.upcoming";
    const char* enabled = kind == "cave_repair" ? "caveEnable" : kind == "lighthouse_repair" ? "lighthouseEnable" : nullptr;
    return enabled && ProjectUtils::GetConstDouble(enabled) == 0 ? "content.disable" : "";
}

std::string NeedRepairBehaviour::Region() const {
    const std::string_view region = ProjectUtils::RepairRegion(Building.Type());
    return region.empty() ? View().RegionId : std::string(region);
}

bool NeedRepairBehaviour::AlertArrowExist() const {
    const auto* whole = BuildingUtils::GetBuildData(StaticData()->RemoveReplacer);
    if (whole && IsUpcoming(*whole)) return false;  // it would be of no use yet
    return Closed().empty() && !NoBaloons::Has(Building.Id()) && RegionGate::IsOwned(Region()) &&
           FarmOnScreen().player.Level >= ProjectUtils::NeededLevel(*StaticData());
}

void NeedRepairBehaviour::TryShowArrowAlert() {
    if (!Contains(kPointedAt, Building.Type()) || !AlertArrowExist()) return;
    if (!_arrow) _arrow = ArrowAlert::Make(AlertsView::Of(View()).AlertsContent.Get());
    _arrow->Init(Building);
    _arrow->Host().SetActive(true);
}

// ---- taps ------------------------------------------------------------------------------------------------

void NeedRepairBehaviour::Activate() {
    Windows::CloseAll();
    Select();
    if (const std::string closed = Closed(); !closed.empty()) return ShowText(LocalizeManager::Get(closed));
    const RegionGate gate{.Region = Region(), .Level = ProjectUtils::NeededLevel(*StaticData()), .LevelForLand = true};
    if (!gate.Passes(View())) return;
    if (IsStorage(Building.Type())) {
        ActionPanel::Show(Building);
        return CenterCamOnMe(true, true);
    }
    Repair();
    NoBaloons::Add(Building.Id());
    if (_arrow) _arrow->Host().SetActive(false);
}

void NeedRepairBehaviour::Click(const Net::Static::ProductData*) {
    Windows::CloseAll();
    Select();
    ActionPanel::Show(Building);
    CenterCamOnMe(true, true);
}

// ---- the repair ------------------------------------------------------------------------------------------

void NeedRepairBehaviour::Repair() {
    if (auto* dialog = DialogSystem::Get<DialogRepair>()) dialog->Activate(Building);
}

void NeedRepairBehaviour::Remove() {
    if (Building.IsRemoveNow) return;
    const auto bought = [at = ReportedBuilding(Building)](const Consums& missing) {
        ReportBought(ActionGroup::buildings_repair, missing, {.Building = at});
    };
    if (ProjectUtils::CheckIsCanBuy(StaticData()->RemovePrices)) Vibration::VibrateShort();
    RequestRemoval(Building, {.Price = StaticData()->RemovePrices, .Send = BuildingUtils::RepairBuilding, .Bought = bought},
                   Alive(this, [this](const std::string& reply) { Done(reply); }));
}

namespace {

template <class T>
bool Read(const std::string& data, T& record, const char* name) {
    T read{};
    if (data.empty() || !FromJson(data, read))
        return DebugX::Log("Error on CreateItem : Can't  DeserializeObject<" + std::string(name) + "> from Data"), false;
    record = std::move(read);
    return true;
}

// What the repaired building begins with.
void TakeOpening(const Building& building, const std::string& data) {
    Net::AuthResponse::Player& player = MyFarm().player;
    const std::string& kind = building.Type();
    if (kind == "mine") Read(data, *player.Mine, "Mine");
    if (kind == "lighthouse") Read(data, *player.Lighthouse, "Lighthouse");
    if (kind == "submarine_pier") {
        Read(data, *player.Expedition, "Expedition");
        EventManager::TriggerEvent(E_BoxesUpdate{});
    }
    if (!building.StaticData || building.StaticData->Customers.empty()) return;
    Net::AuthResponse::ReciveDataOrderRecreate orders;
    OwnFarm farm = MyFarm();
    if (Read(data, orders, "ReciveDataOrderRecreate")) OrderUtils::File(farm, orders, nullptr, false);
}

}  // namespace

void NeedRepairBehaviour::Done(const std::string& reply) {
    const Consums price = StaticData()->RemovePrices;
    ReportSpent(ActionGroup::buildings_repair, ActionName::buildings_repair, price, {.Building = Building});
    Net::AuthResponse::ReciveDataRemoveBuilding data;
    if (!FromJson(reply, data)) {
        data = {};
        DebugX::Log("Error on RepairBuilding : Can't  DeserializeObject<ReciveDataRemoveBuilding> from data = '" + reply + "'");
    }
    CompleteRemoval(
        Building,
        {.Price = price, .Rewards = data.Rewards, .Replacer = Building.ReplacerID(), .Created = [&data](::Building& whole) {
             TakeOpening(whole, data.Data.Text);
             Celebration::OfBuilding(whole.View, LocalizeManager::Get("repair.done"));
         }});
}
