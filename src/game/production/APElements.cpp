#include "game/production/APElements.h"

#include <algorithm>

#include "base/Lookup.h"
#include "base/StringUtils.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TimeTexts.h"
#include "game/core/events/ProductionEvents.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingUtils.h"
#include "game/map/Game.h"
#include "game/map/GoToRules.h"
#include "game/map/Windows.h"
#include "game/production/ProduceBehaviour.h"
#include "game/production/SlotElement.h"
#include "game/production/SlotUtils.h"
#include "game/production/ToolTargets.h"
#include "game/production/YardView.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/UIUtils.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Slots.h"

namespace {

PanelProductDescription* Description() { return PanelSystem::Get<PanelProductDescription>(); }

bool IsReached(const Net::Static::ProductData& product) { return MyFarm().player.Level >= product.NeedLevel; }

bool IsReached(const Building& building) { return MyFarm().player.Level >= Buildings::NeededLevel(*building.StaticData); }

bool IsSameYard(const Building* building, const Ref<Building>& panels) {
    return building && panels && building->Type() == panels->Type();
}

// The price of a place for one more animal; null when the yard is full.
const Consum* NextPrice(const Building& yard) {
    return SlotUtils::GetSlotPrice(MyFarm().config, *yard.DynamicData, yard.As<IYard>()->CountPlaces());
}

}  // namespace

// ---- products

void ProductEntry::Init(::Building& building, const ProductData* product, ScrollRect* list, bool anyAnglesDrag, bool moveable) {
    _product = product;
    Host().SetActive(false);
    if (product) Fill(building, list, anyAnglesDrag, moveable, ProjectUtils::GetIcon(*product), product->Id);
}
void ProductEntry::OnShortTap() {
    if (auto* panel = Description(); panel && _product && _building) Describe(*panel);
}
void ProductEntry::Describe(PanelProductDescription& panel) { panel.OpenWithDescription(*Host().Rect, *_product); }
std::int64_t ProductEntry::Stock() const { return ProjectUtils::GetTotalConsumAmount(_product->Id); }

void ProductAPElement::OnClick() {
    auto* workshop = _building ? _building->As<ProduceBehaviour>() : nullptr;
    if (workshop) workshop->RunProduce(*_product);
}
void ProductAPElement::Describe(PanelProductDescription& panel) {
    panel.OpenForProduct(*Host().Rect, *_product, _building->Type());
}
void ProductAPElement::OnDragMove(PointerEvent& event) {
    SlotElement* card = nullptr;
    for (Object* object : EventSystem::At(event.Position))
        if ((card = object->GetInParents<SlotElement>())) break;
    if (_lastSlotElement == card) return;
    _lastSlotElement = card;
    const auto slot = card ? card->PlayerSlot() : nullptr;
    if (!slot || !SlotUtils::IsEmpty(*slot)) return;
    _wasPlaced = true;
    OnClick();
}
// The workshop itself stands between the panel and the free slots, so only the place where the finger is lifted counts. If the
// workshop is full, lifting the finger over one of its slots says so.
void ProductAPElement::OnEndMove(PointerEvent* event) {
    const bool onFull = _lastSlotElement && !_wasPlaced && _building && !BuildingUtils::GetFirstFreeSlot(_building.Get());
    _lastSlotElement = nullptr;
    _wasPlaced = false;
    if (event && (onFull || IsDroppedOnIt(event))) OnClick();
}
void ProductAPElement::Redraw() {
    Icon->SetAlpha(ProjectUtils::CheckIsCanBuy(_product->Prices) ? 1 : 0.5f);
    Catalyst->SetActive(SlotUtils::IsProductAccelerate(MyFarm(), _product->Id));
    EventManager::TriggerEvent(E_ProductAPElementRedraw{*this, _product});
}

void FuturedAPElement::Describe(PanelProductDescription& panel) {
    panel.OpenForProduct(*Host().Rect, *_product, _building->Type());
}
void FuturedAPElement::Redraw() {
    Moveable = false;
    SetGrey(!IsReached(*_product));
    EventManager::TriggerEvent(E_FuturedAPElementRedraw{*this});
}

// ---- seeds

void FieldAPElement::InitOnCreate() {
    APElement::InitOnCreate();
    _descriptionMove = true;
}
void FieldAPElement::OnHidden() {
    APElement::OnHidden();
    Host().Need("Price").SetActive(false);
}
void FieldAPElement::Describe(PanelProductDescription& panel) {
    panel.OpenForFieldProduct(*Host().Rect, *_product, _building->Type());
}
void FieldAPElement::OnClick() {
    if (auto* field = _building ? _building->As<ICanSowed>() : nullptr) field->Sow(*_product);
}
void FieldAPElement::Redraw() {
    const auto price = SlotUtils::GetProducePrice(MyFarm(), *_product);
    const auto coins = std::ranges::find(price, "coins", &Consum::Type);
    const bool costs = IsReached(*_product) && coins != price.end();
    Object& tag = Host().Need("Price");
    tag.SetActive(costs);
    if (costs) UIUtils::ShowPrice(tag, *coins);
    SetCount(IsReached(*_product) ? StringUtils::PrettyBigNumber(Stock()) : "");
    SetGrey(!IsReached(*_product));
    Catalyst->SetActive(SlotUtils::IsProductAccelerate(MyFarm(), _product->Id));
    EventManager::TriggerEvent(E_FieldAPElementRedraw{*this, _product});
}
void FieldAPElement::ShowStock() {
    if (DraggedElement* cursor = DraggedElement::Instance()) cursor->CounterText->SetText(Stock());
}
void FieldAPElement::OnBeginMove(PointerEvent& event) {
    APElement::OnBeginMove(event);
    _hadSeeds = Stock() > 0;
    ShowStock();
    if (DraggedElement* cursor = DraggedElement::Instance()) cursor->CounterPanel->SetActive(true);
}
bool FieldAPElement::Use(const Hit& hit) {
    auto* field = hit.building ? hit.building->As<ICanSowed>() : nullptr;
    if (!field || !field->IsCanSowed()) return false;
    if (_hadSeeds && Stock() <= 0) return false;  // sowing would cost coins now, and the player hasn't agreed to that
    field->Sow(*_product);
    ShowStock();
    HidePanels();
    return true;
}

// ---- fertilizer

void FertilizerAPElement::OnClick() {
    auto* plant = _building ? _building->As<ICanFertilized>() : nullptr;
    if (!plant) return;
    plant->Fertilize(false);
    if (_building->Group() == "fruit_tree") Windows::ClosePanels();
}
void FertilizerAPElement::Redraw() {
    SetStock(Stock(), 1);
    Moveable = _product->Id == "fertilizer_crop" || Stock() > 0;
}
void FertilizerAPElement::OnBeginMove(PointerEvent& event) {
    APElement::OnBeginMove(event);
    _beginStock = Stock();
}
bool FertilizerAPElement::Use(const Hit& hit) {
    auto* plant = hit.building ? hit.building->As<ICanFertilized>() : nullptr;
    if (!plant || SlotUtils::GetFertilizer(MyFarm().config, *hit.building->DynamicData) != _product->Id) return false;
    // If the player had none when the drag began, some are offered. If they ran out on the way, nothing happens.
    const bool offers = Stock() <= 0 && _beginStock <= 0;
    if (!offers && (Stock() <= 0 || !plant->IsCanFertilized())) return false;
    plant->Fertilize(!offers);
    if (offers) EndMove();
    Redraw();
    HidePanels();
    return true;
}

// ---- clearing

void RemoverAPElement::OnClick() {
    auto* object = _building ? _building->As<ICanRemoved>() : nullptr;
    if (!object) return;
    object->Remove();
    Windows::ClosePanels();
}
void RemoverAPElement::Redraw() {
    if (!_building) return;  // the object has been removed while its tool was dragged
    const auto& prices = _building->StaticData->RemovePrices;
    const auto price = std::find_if(prices.begin(), prices.end(), [&](const auto& one) { return one.Type == _product->Id; });
    if (price == prices.end()) return;
    SetStock(Stock(), price->Amount);
    SetGrey(!IsReached(*_product));
    EventManager::TriggerEvent(E_RemoverAPElementRedraw{*this, _building});
}
bool RemoverAPElement::Use(const Hit& hit) {
    if (!hit.building || !hit.building->StaticData || !IsReached(*hit.building)) return false;
    const auto& prices = hit.building->StaticData->RemovePrices;
    if (std::none_of(prices.begin(), prices.end(), [&](const auto& one) { return one.Type == _product->Id; })) return false;
    if (auto* object = hit.building->As<ICanRemoved>()) object->Remove();
    Redraw();
    HidePanels();
    return false;
}

// ---- chests

void UnlockerAPElement::OnClick() {
    if (auto* chest = _building ? _building->As<ICanUnlocked>() : nullptr)
        chest->Unlock(true, StillOpen(GetInParents<BaseWindow>(), [] { Windows::ClosePanels(); }));
}
void UnlockerAPElement::Redraw() {
    SetStock(Stock(), 1);
    EventManager::TriggerEvent(E_UnlockerAPElementRedraw{*this, Stock()});
}
bool UnlockerAPElement::Use(const Hit& hit) {
    auto* chest = hit.building ? hit.building->As<ICanUnlocked>() : nullptr;
    if (!chest) return false;
    chest->Unlock(true);
    EndMove();  // keys are valuable: one drag uses only one
    HidePanels();
    return true;
}

// ---- yards

void FeedAPElement::OnClick() {
    auto* yard = _building ? _building->As<IYard>() : nullptr;
    const auto* good = yard ? ProjectUtils::GetProductDataById(FirstOf(_building->StaticData->Produce)) : nullptr;
    if (good) yard->RunProduce(*good);
}
void FeedAPElement::Redraw() {
    SetCount(StringUtils::PrettyBigNumber(Stock()));
    const auto* yard = _building->As<IYard>();
    Moveable = yard && yard->AnyHungry();
    SetGrey(!Moveable);
    EventManager::TriggerEvent(E_FeedAPElementRedraw{*this, _product});
}
bool FeedAPElement::Use(const Hit& hit) {
    auto* animal = hit.thing.Get<IYardAnimal>();
    if (!animal || !animal->IsHungry() || !IsSameYard(&animal->Yard(), _building)) return false;
    animal->RunProduce();
    return true;
}

void FeedAPElement::OnEndMove(PointerEvent* event) {
    auto* yard = IsDroppedOnIt(event) ? _building->As<IYard>() : nullptr;
    if (yard && Stock() <= 0) return OnClick();  // offers to buy some
    for (std::size_t i = 0; yard && i < _building->Slots.size() && yard->AnyHungry() && Stock() > 0; ++i) OnClick();
}

void YardSlotAPElement::Init(::Building& building, ScrollRect* list, bool anyAnglesDrag, bool moveable) {
    const auto* yard = building.As<IYard>();
    const YardView* look = yard ? yard->Look() : nullptr;
    Fill(building, list, anyAnglesDrag, moveable, look ? std::string_view(look->Animal) : "");
}
void YardSlotAPElement::OnClick() {
    if (auto* yard = _building ? _building->As<IYard>() : nullptr) yard->BuySlot();
}
void YardSlotAPElement::OnShortTap() {
    if (auto* panel = Description(); panel && _building)
        panel->OpenForSlotBuy(*Host().Rect, *_building->DynamicData, std::size_t(_building->As<IYard>()->CountPlaces()));
}
void YardSlotAPElement::Redraw() {
    const auto& kind = *_building->StaticData;
    const std::int64_t count = _building->As<IYard>()->CountPlaces(), places = kind.StartSlots + std::ssize(kind.SlotPrices);
    const auto* price = NextPrice(*_building);
    SetCount(std::to_string(std::min(count, places)) + "/" + std::to_string(places));
    SetGrey(!price);
    Moveable = price;
    Object& tag = Host().Need("Price");
    tag.SetActive(price);
    if (price) UIUtils::ShowPrice(tag, *price);
    // The open tooltip still shows the price of the last place.
    if (auto* panel = Description(); panel && panel->TellsAbout(Host())) OnShortTap();
    EventManager::TriggerEvent(E_YardSlotAPElementRedraw{*this, _building});
}
void YardSlotAPElement::OnHidden() {
    APElement::OnHidden();
    Host().Need("Price").SetActive(false);
}
void YardSlotAPElement::OnBeginMove(PointerEvent& event) {
    APElement::OnBeginMove(event);
    const Consum* price = NextPrice(*_building);
    _agreed = price ? price->Amount : 0;
}
bool YardSlotAPElement::Use(const Hit& hit) {
    const auto* animal = hit.thing.Get<IYardAnimal>();
    const ::Building* building = animal ? &animal->Yard() : hit.building;
    auto* yard = IsSameYard(building, _building) ? building->As<IYard>() : nullptr;
    const Consum* price = yard ? NextPrice(*building) : nullptr;
    if (!price || price->Amount != _agreed) return false;
    yard->TryBuySlotNear(hit.at);
    return true;
}

// A drop buys a place even close to the last one, where TryBuySlotNear refuses.
void YardSlotAPElement::OnEndMove(PointerEvent* event) {
    if (IsDroppedOnIt(event)) OnClick();
}

// ---- tools

namespace {

template <class Kind, void (Kind::*Work)()>
void Do(::Building& building) {
    if (auto* thing = building.As<Kind>()) (thing->*Work)();
}
void Unlock(::Building& building) {
    if (auto* chest = building.As<ICanUnlocked>()) chest->Unlock(false);
}

}  // namespace

// A tool that works on buildings. The tools of yards aren't listed: they work on animals, and each yard has its own.
struct ToolAPElement::Tool {
    std::string_view Name;
    void (*Work)(::Building&);
    bool (*Fits)(::Building&) = nullptr;  // whether a drag can use it there; null: it can't be dragged out of the panel
    void (*Before)() = nullptr;           // Before and After are called for a tap, not for a drag
    void (*After)() = nullptr;
    bool IsDescribed = true;
};
constexpr ToolAPElement::Tool ToolAPElement::kTools[] = {
    {.Name = "sickle",
     .Work = Do<ICanHarvested, &ICanHarvested::Harvest>,
     .Fits =
         [](::Building& building) {
             auto* field = building.As<ICanHarvested>();
             return field && field->IsCanHarvested();
         }},
    {.Name = "unlock",
     .Work = Unlock,
     .Fits = [](::Building& building) { return building.As<ICanUnlocked>() != nullptr; },
     .Before = [] { Windows::CloseAll(); }},
    {.Name = "brush",
     .Work = Do<ICanRepaired, &ICanRepaired::Repair>,
     .Fits =
         [](::Building& building) {
             auto* ruin = building.As<ICanRepaired>();
             return ruin && IsReached(building) && ruin->IsCanRepaired();
         },
     .Before = [] { Windows::ClosePanels(); },
     .IsDescribed = false},
    {.Name = "box", .Work = Do<ICanRemoved, &ICanRemoved::Remove>, .After = [] { Windows::ClosePanels(); }},
};

void ToolAPElement::Init(::Building& building, std::string_view tool, ScrollRect* list, bool anyAnglesDrag, bool moveable) {
    _name = tool;
    const auto* found = std::ranges::find(kTools, tool, &Tool::Name);
    _tool = found == std::end(kTools) ? nullptr : found;
    Fill(building, list, anyAnglesDrag, moveable, "icons/" + _name, tool);
}

void ToolAPElement::Redraw() {
    bool usable = true;
    if (!_tool) {
        const auto* yard = _building->As<IYard>();
        usable = yard && yard->IsCanHarvest();
        const std::int64_t ready = BuildingUtils::GetCompleteSlotCount(*_building);
        SetCount(ready > 0 ? std::to_string(ready) : "");
    }
    if (_name == "unlock") {
        usable = !ProjectUtils::GetAnyChestInProgress();
        if (const auto* lock = ProjectUtils::GetProductDataById(FirstOf(_building->StaticData->Produce)))
            SetCount(ProjectUtils::ParseTimeGood(lock->Duration));
    }
    SetGrey(!usable);
    Moveable = usable && (!_tool || _tool->Fits);
    EventManager::TriggerEvent(E_ToolAPElementRedraw{*this, _name});
}
void ToolAPElement::Block() {
    SetGrey(true);
    Moveable = false;
}
void ToolAPElement::OnShortTap() {
    if (auto* panel = Description(); panel && (!_tool || _tool->IsDescribed)) panel->OpenForTool(*Host().Rect, _name);
}

void ToolAPElement::OnClick() {
    const Ref<::Building> building = _building;
    if (!building || BlockUnlock) return;
    if (!_tool) return Do<IYard, &IYard::CollectSlot>(*building);
    if (_tool->Before) _tool->Before();
    _tool->Work(*building);
    if (_tool->After) _tool->After();
}

bool ToolAPElement::Use(const Hit& hit) {
    if (!_tool) {
        auto* animal = hit.thing.Get<IYardAnimal>();
        if (!animal || !animal->IsCanCollect() || !IsSameYard(&animal->Yard(), _building)) return false;
        animal->Collect();
        return true;
    }
    if (!hit.building || BlockUnlock || !_tool->Fits || !_tool->Fits(*hit.building)) return false;
    _tool->Work(*hit.building);
    HidePanels();
    return true;
}

void ToolAPElement::OnEndMove(PointerEvent* event) {
    auto* yard = !_tool && IsDroppedOnIt(event) ? _building->As<IYard>() : nullptr;
    for (std::int64_t left = yard ? BuildingUtils::GetCompleteSlotCount(*_building) : 0; left > 0; --left) {
        yard->CollectSlot();
        if (BuildingUtils::GetCompleteSlotCount(*_building) >= left) return;  // the storage is full
    }
}

// ---- the stand of a vegetable

void VegetableRatingAPElement::Init(::Building& building, ScrollRect* list) {
    Fill(building, list, false, false, "icons/rating");
}
void VegetableRatingAPElement::OnClick() {
    if (auto* decoration = _building ? _building->As<IHasRating>() : nullptr) decoration->OpenRating();
    Windows::CloseAll();
}
