#include "game/map/GoToRules.h"

#include <algorithm>
#include <limits>

#include "base/EnumerableEx.h"
#include "base/Lookup.h"
#include "engine/Input.h"
#include "engine/draw/Screen.h"
#include "game/core/GameFarm.h"
#include "game/core/GoTo.h"
#include "game/core/LocalizeManager.h"
#include "game/core/Stage.h"
#include "game/map/ArrowAlert.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/MainCameraController.h"
#include "game/map/Windows.h"
#include "game/ui/UiInfoText.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Chests.h"
#include "rules/Kinds.h"
#include "rules/Obstacles.h"
#include "rules/Orders.h"
#include "rules/Slots.h"

namespace ProjectUtils {

namespace {

constexpr float kLook = 3;  // seconds in which the player looks at the place

// Closes all windows and keeps characters silent for a moment, so that the player can look at the place first.
void ClearTheView() {
    Windows::CloseAll();
    Stage::Hold(kLook);
}

// Shows an arrow above the building for so long, unless another one is there anyway.
void PointAt(const BuildingView& view, float seconds) {
    static Ref<ArrowAlert> arrow;
    if (arrow) arrow->Host().DestroyNow();
    if (view.Host().GetInChildren<ArrowAlert>(false)) return;
    arrow = ArrowAlert::Make(&view.Host(), view);
    arrow->Invoke("hide", seconds, [] { arrow->Host().Destroy(); });
}

// The one that is lowest on the screen, so that nothing stands in front of it.
Building* Frontmost(const BuildingUtils::BuildingList& buildings) {
    const auto height = [](const Building* building) { return building->View.Host().WorldPosition().y; };
    const auto found =
        std::min_element(buildings.begin(), buildings.end(), [&](const auto* a, const auto* b) { return height(a) < height(b); });
    return found == buildings.end() ? nullptr : *found;
}

// Words in the camera rules that differ from the building's kind.
constexpr struct {
    std::string_view word, kind;
} kWords[] = {{"submarine", "submarine_pier"}, {"tunnel", "tunnel_road"}};

constexpr std::string_view kChests[] = {"bronze_chest",      "silver_chest",      "golden_chest",
                                        "sink_bronze_chest", "sink_silver_chest", "sink_golden_chest"};

// Without a product, any chest will do.
bool MayContain(const Building& chest, std::string_view product) {
    return product.empty() || (chest.StaticData && ChestUtils::MayContain(FarmOnScreen().config, *chest.StaticData, product));
}

// A chest that may contain the product; null when there is none.
Building* FindChest(std::string_view product) {
    for (std::string_view kind : kChests)
        for (Building* chest : BuildingUtils::GetBuildingsByType(kind))
            if (MayContain(*chest, product)) return chest;
    return nullptr;
}

bool GoToChest(std::string_view product) {
    Building* chest = FindChest(product);
    if (!chest || !chest->Behavior) return false;
    if (BuildingUtils::GetCompleteSlot(*chest)) return Focus(chest);
    chest->Behavior->Activate();
    chest->Behavior->CenterCamOnMe();
    return true;
}

Building* FindWild(std::string_view group) { return Frontmost(BuildingUtils::GetBuildingsByGroup(group)); }

bool GoToTree(std::string_view) {
    Building* wild = FindWild("decor_tree");
    if (wild && wild->Behavior) wild->Behavior->Activate();
    return Focus(wild) || Focus(BuildingUtils::GetBuildingByGroup("fruit_tree"));
}

bool GoToStone(std::string_view) { return Focus(FindWild("stone")); }

// Prefers a visitor with an open order: one whose order was just filled or refused is away.
bool GoToPaddler(std::string_view) {
    for (const bool asks : {true, false})
        for (std::string_view visitor : {"lucas", "irma"}) {
            const auto order = OrderUtils::FirstOf(FarmOnScreen().player, visitor);
            if (asks && (!order || !OrderUtils::IsOpen(*order))) continue;
            if (Focus(BuildingUtils::GetBuildingByType(visitor))) return true;
        }
    return false;
}

// The kind that becomes `kind` when it is repaired; "" when there is none.
std::string_view RuinOf(std::string_view kind) {
    for (const auto& ruin : Session::Config()->BuildDatas)
        if (ruin.Group == "repair" && ruin.RemoveReplacer == kind) return ruin.Id;
    return {};
}

// Words in the camera rules that stand for several kinds, each with the function that chooses a building.
struct Choice {
    std::string_view word;
    bool (*go)(std::string_view product);
};
constexpr Choice kChoices[] = {
    {"chest", GoToChest}, {"tree", GoToTree}, {"stone", GoToStone}, {"lucas", GoToPaddler}, {"irma", GoToPaddler},
};

// Plants, stones and chests also stand on land that is not bought yet. Goes to one on the region that needs the lowest level.
bool GoToLandForSale(const std::vector<std::string>& rules, std::string_view product = {}) {
    const Ref<Game> game = Game::Here();
    const Farm farm = FarmOnScreen();
    const Building* found = nullptr;
    std::int64_t lowest = std::numeric_limits<std::int64_t>::max();
    if (!game) return false;
    for (const Ref<Building>& building : game->NotOpenedBuildings) {
        const auto* kind = building ? building->StaticData : nullptr;
        const auto* region = building ? farm.config.FindRegion(building->View.RegionId) : nullptr;
        if (!kind || !region || region->NeedLevel >= lowest) continue;
        if (kind->Group == "chest" ? !MayContain(*building, product) : !ObstacleUtils::IsWildPlant(*kind)) continue;
        const std::string_view word = kind->Group == "decor_tree" ? "tree" : std::string_view(kind->Group);
        if (!Contains(rules, kind->Id) && !Contains(rules, word)) continue;
        found = building.Get();
        lowest = region->NeedLevel;
    }
    return Focus(found);
}

const Net::Static::BuildData* ProducerOf(const Farm& farm, const std::string& product) {
    for (const auto& kind : farm.config.BuildDatas)
        if (product == "weed" ? ObstacleUtils::IsGrass(kind) : Contains(kind.Produce, product)) return &kind;
    return nullptr;
}

// The plant on which the product grows, if possible a ripe one; null when there is none.
Building* BearerOf(const std::string& product, const BuildingUtils::BuildingList& plants) {
    const std::int64_t now = GameClock::Now();
    for (const bool isRipe : {true, false})
        for (Building* plant : plants)
            if (const auto slot = plant->FirstSlot();
                slot && slot->Pid == product && (!isRipe || SlotUtils::IsComplete(*slot, now)))
                return plant;
    return nullptr;
}

// The building in which the finished product waits to be collected; null when there is none.
Building* ReadyAt(const std::string& product, const BuildingUtils::BuildingList& makers) {
    const auto isReady = [&product, now = GameClock::Now()](const auto& slot) {
        return slot->Pid == product && SlotUtils::IsComplete(*slot, now);
    };
    const auto found =
        std::ranges::find_if(makers, [&](const Building* maker) { return std::ranges::any_of(maker->Slots, isReady); });
    return found == makers.end() ? nullptr : *found;
}

bool IsWorkshop(const Building* building) {
    return building->Group() == "yard" || Kinds::Of(*building->StaticData).Work == Kinds::Work::Queue;
}

// The idle workshops, or else those with a free slot, or else all buildings. A yard without animals has no slots.
BuildingUtils::BuildingList WithRoom(const BuildingUtils::BuildingList& buildings) {
    const auto isFree = [](const auto& slot) { return slot->Pid.empty(); };
    for (const bool isIdle : {true, false}) {
        BuildingUtils::BuildingList found;
        for (Building* building : buildings)
            if (IsWorkshop(building) && std::ranges::any_of(building->Slots, isFree) &&
                (!isIdle || std::ranges::all_of(building->Slots, isFree)))
                found.push_back(building);
        if (!found.empty()) return found;
    }
    return buildings;
}

// A field on which the product grows, or else an empty one. When all fields are in use: null if any other building has a free
// slot, else the first field.
Building* FieldFor(const std::string& product) {
    const auto fields = BuildingUtils::GetBuildingsByType("field");
    if (Building* bearer = BearerOf(product, fields)) return bearer;
    for (Building* field : fields)
        if (const auto slot = field->FirstSlot(); slot && slot->Pid.empty()) return field;
    const auto& slots = FarmOnScreen().player.Slots;
    const bool anyFree = std::any_of(slots.begin(), slots.end(), [](const auto& slot) { return slot->Pid.empty(); });
    return anyFree || fields.empty() ? nullptr : fields.front();
}

}  // namespace

void GoToProduceProduct(const Net::Static::ProductData& product) {
    const auto* kind = ProducerOf(FarmOnScreen(), product.Id);
    if (!product.CamRules.empty() || !kind) {
        const bool found = CanGoToProductCamRule(product);  // false: nothing on the farm gives it yet
        if (!found) return GoToRules::TellAtFinger(product.Id == "battery" ? "products.battery.hint" : "goTo.notYet");
        const std::string name = LocalizeManager::Get("products." + product.Id + ".name");
        return GoToRules::TellBelow("goTo.found", {{"product", name}});
    }
    Building* target = nullptr;
    if (ObstacleUtils::IsGrass(*kind)) {
        ClearTheView();
        auto tufts = BuildingUtils::GetBuildingsByGroup(kind->Group);
        std::erase_if(tufts, [](const Building* tuft) { return !tuft->View.IsTouchedAt(tuft->View.CenterObject.xy()); });
        if (!Focus(Frontmost(tufts))) GoToRules::TellAtFinger("goTo.noWeeds");
        return;
    }
    if (kind->Id == "field") {
        if (!CheckExistBuildingOnMapById(kind->Id)) return;
        target = FieldFor(product.Id);
    } else {
        const auto makers = BuildingUtils::GetBuildingsByType(kind->Id);
        target = kind->Group == "fruit_tree" ? BearerOf(product.Id, makers) : ReadyAt(product.Id, makers);
        if (!target && !makers.empty()) target = WithRoom(makers).front();
        if (const auto sites = BuildingUtils::GetSitesByType(kind->Id); !target && !sites.empty()) target = sites.front();
    }
    if (target) {
        if (target->Behavior) target->Behavior->Click(&product);
        return;
    }
    GoTo::Shop(*kind);
    GoToRules::TellAtFinger("goTo.made", {{"build", LocalizeManager::Get("builds." + kind->Id)},
                                          {"product", LocalizeManager::Get("products." + product.Id + ".name")}});
}

bool CanGoToProductCamRule(const Net::Static::ProductData& product) {
    return std::ranges::any_of(product.CamRules,
                               [&product](std::string_view rule) { return CanGoToBuildingWithBuildingId(rule, product.Id); }) ||
           GoToLandForSale(product.CamRules, product.Id);
}
bool CanGoToTaskCamRule(const Net::Static::TaskData& task) {
    const auto leads = [](std::string_view rule) { return CanGoToBuildingWithBuildingId(rule); };
    return std::ranges::any_of(task.CamRules, leads) || GoToLandForSale(task.CamRules) ||
           // Kinds that count for the task, such as plants that the player has planted.
           std::ranges::any_of(task.AcceptablePayloads, leads);
}

bool CanGoToBuildingWithBuildingId(std::string_view buildingId, std::string_view product) {
    ClearTheView();
    for (const Choice& choice : kChoices)
        if (choice.word == buildingId) return choice.go(product);
    const auto word = std::ranges::find(kWords, buildingId, [](const auto& row) { return row.word; });
    const std::string_view kind = word == std::end(kWords) ? buildingId : word->kind;
    auto buildings = BuildingUtils::GetSitesByType(kind);
    if (buildings.empty()) buildings = BuildingUtils::GetBuildingsByType(kind);
    return buildings.empty() ? TryGoToNeedRepair(RuinOf(kind)) : RedirectToRandomBuilding(buildings);
}

bool TryGoToNeedRepair(std::string_view kind) {
    const Building* building = BuildingUtils::GetBuildingByType(kind);
    if (const Ref<Game> game = Game::Here(); !building && game)
        for (const Ref<Building>& waiting : game->NotOpenedBuildings)
            if (!building && waiting && waiting->Type() == kind) building = waiting.Get();
    if (!building || !building->StaticData || building->Group() != "repair") return false;
    return MyFarm().player.Level >= Buildings::NeededLevel(*building->StaticData) && Focus(building);
}

bool RedirectToRandomBuilding(const BuildingUtils::BuildingList& buildings) {
    const Building* building = EnumerableEx::PickRandom(WithRoom(buildings));
    if (!building || !building->Behavior) return false;
    if (!IsWorkshop(building)) return Focus(building);
    building->Behavior->Click();
    return true;
}

bool Focus(const Building* building) {
    if (!building || !building->Behavior) return false;
    building->Behavior->CenterCamOnMe();
    const Ref<Game> game = Game::Here();
    const float seconds = kLook + (game && game->CamController ? game->CamController->SecondsToFly() : 0);
    Stage::Hold(seconds);
    PointAt(building->View, seconds);
    return true;
}

bool GetAnyChestInProgress() { return ChestUtils::IsAnyUnlocking(FarmOnScreen()); }

bool CheckExistBuildingOnMapById(std::string_view kind) { return BuildingUtils::GetBuildingCountOnMap(kind) > 0; }

}  // namespace ProjectUtils

void GoToRules::TellBelow(std::string_view key, const LocalizeManager::Values& values) {
    GameUI::Tell({float(Screen::Width()) / 2, float(Screen::Height()) * 0.15f}, LocalizeManager::Get(key, values));
}

void GoToRules::TellAtFinger(std::string_view key, const LocalizeManager::Values& values) {
    const GameUI* screen = GameUI::Here();
    if (screen && screen->UiInfoText)
        screen->UiInfoText->Init(Input::MousePosition(), LocalizeManager::Get(key, values), 90, 2.5f);
}
