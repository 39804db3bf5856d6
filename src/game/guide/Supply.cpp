#include "game/guide/Supply.h"

#include <algorithm>

#include "base/Lookup.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/Session.h"
#include "game/guide/Places.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/production/SlotUtils.h"
#include "game/production/ToolTargets.h"
#include "game/production/YardView.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"

namespace {

constexpr int kDeepest = 4;  // eggs need feed, feed needs wheat, ...

bool IsField(const Building& building) { return building.Type() == "field"; }

BuildingUtils::BuildingList MakersOf(const std::string& product) {
    BuildingUtils::BuildingList makers;
    for (const auto& kind : Session::Config()->BuildDatas)
        if (Contains(kind.Produce, product))
            std::ranges::copy(BuildingUtils::GetBuildingsByType(kind.Id), std::back_inserter(makers));
    std::erase_if(makers, [](const Building* one) { return GuidePlaces::IsHidden(*one) && GuidePlaces::IsBuried(*one); });
    std::stable_partition(makers.begin(), makers.end(), [](Building* one) { return !GuidePlaces::IsHidden(*one); });
    return makers;
}

bool HasRoom(const Building& building) {
    if (const auto* yard = building.As<IYard>()) return yard->AnyHungry();
    const auto* field = building.As<ICanSowed>();
    return field ? field->IsCanSowed() : BuildingUtils::HasFreeSlots(&building);
}

bool IsYard(const Building& building) { return building.As<IYard>(); }

std::string SkipOf(const Building& building) {
    return IsField(building) || IsYard(building) ? "PanelSlotProcess/ButtonSkip" : "PanelSlots/ButtonSkip";
}
// Returns the tool's widget. A workshop has none: a tap on it collects what is ready, or, while its panels are open and may cover
// it, a tap on the card with the check mark.
std::string CollectOf(const Building& building) {
    const auto* yard = building.As<IYard>();
    if (yard && yard->Look()) return "PanelActions/" + yard->Look()->Tool;
    return IsField(building) ? "PanelActions/sickle" : "PanelSlots/Success";
}

// True if paying this would use up the seeds of a crop. Crops are sown from their own harvest: with too few left and none
// growing, the player could never sow it again.
bool UsesUpSeeds(const Consum& price) {
    constexpr std::int64_t kEnough = 4;
    const auto* crop = Session::Config()->FindProduct(price.Type);
    const bool isSown = crop && std::ranges::any_of(crop->Prices, [&](const auto& one) { return one.Type == price.Type; });
    if (!isSown || ProjectUtils::GetTotalConsumAmount(price.Type) - price.Amount >= kEnough) return false;
    return std::ranges::none_of(MyFarm().player.Slots, [&](const auto& slot) { return slot->Pid == price.Type; });
}

SupplyStep Make(const Consum& missing, int depth) {
    const std::string& id = missing.Type;
    const auto* product = Session::Config()->FindProduct(id);
    if (!product || depth > kDeepest || ProjectUtils::IsStorageFull(id)) return {};
    const auto makers = MakersOf(id);
    std::int64_t coming = 0;
    SupplyStep hurry;
    for (Building* building : makers)
        for (const auto& slot : building->Slots) {
            if (slot->Pid != id) continue;
            if (SlotUtils::IsComplete(*slot)) return {building, CollectOf(*building)};
            if (!hurry.At && GuidePlaces::IsFreeToHurry(building)) hurry = {building, SkipOf(*building)};
            for (const auto& goods : SlotUtils::GetHarvest(*product)) coming += goods.Amount;
        }
    if (hurry.At || coming >= missing.Amount) return hurry;
    const auto maker = std::find_if(makers.begin(), makers.end(), [](Building* building) { return HasRoom(*building); });
    if (maker == makers.end()) return {};
    for (const auto& [type, amount] : ProjectUtils::NeededConsumsArray(product->Prices))
        return type == id ? SupplyStep() : Make({type, amount}, depth + 1);
    for (const auto& price : product->Prices)
        if (price.Type != id && UsesUpSeeds({price.Type, price.Amount}))
            if (SupplyStep sow = Make({price.Type, price.Amount}, depth + 1); sow.At) return sow;
    const std::string& tool = IsYard(**maker) ? FirstOf(product->Prices).Type : id;  // an animal's feed, or what is to be made
    return {*maker, tool.empty() ? "" : "PanelActions/" + tool};
}

}  // namespace

bool IsWithinReach(const std::string& product) {
    return std::ranges::any_of(MakersOf(product), [&](const Building* maker) {
        return HasRoom(*maker) || std::ranges::any_of(maker->Slots, [&](const auto& slot) { return slot->Pid == product; });
    });
}

bool TakesLastSeeds(const Consums& price) { return std::ranges::any_of(price, UsesUpSeeds); }

SupplyStep NextSupply(const Consums& wanted) {
    for (const auto& [type, amount] : ProjectUtils::NeededConsumsArray(wanted))
        if (SupplyStep step = Make({type, amount}, 0); step.At) return step;
    for (const Consum& goods : wanted)
        if (UsesUpSeeds(goods))
            if (SupplyStep sow = Make(goods, 0); sow.At) return sow;
    return {};
}
