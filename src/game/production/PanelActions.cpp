#include "game/production/PanelActions.h"

#include <algorithm>
#include <utility>

#include "base/Lookup.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/Stage.h"
#include "game/core/events/ProductionEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/production/APElements.h"
#include "game/production/ActionPanelElement.h"
#include "game/production/FieldBehaviour.h"
#include "game/production/FruitTreeBehaviour.h"
#include "game/production/ToolTargets.h"
#include "game/production/YardView.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/Scrollers.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Kinds.h"
#include "rules/Slots.h"

namespace {
constexpr std::size_t kSideBySide = 5;
constexpr int kLeaves = 3;  // the most that are shown, one for each harvest left
}  // namespace

// The first row that fits decides what the panel offers.
const PanelActions::Offer PanelActions::kOffers[] = {
    {.group = "sprinkle", .fill = &PanelActions::FillElementsForNothing},
    {.group = "repair", .fill = &PanelActions::FillElementsForRepair},
    {.kind = "field", .fill = &PanelActions::FillElementsForField},
    {.group = "fruit_tree", .fill = &PanelActions::FillElementsForFruitTree},
    {.group = "hive", .fill = &PanelActions::FillElementsForNothing},
    {.kind = "honey_bush", .fill = &PanelActions::FillElementsForHoneyBush},
    {.group = "chest", .fill = &PanelActions::FillElementsForChests},
    {.group = "yard", .fill = &PanelActions::FillElementsForYards},
    {.fill = &PanelActions::FillElementsForProducts},
};

void PanelActions::Awake() {
    for (int i = 0; i < kLeaves; ++i) Templates::Make("TreeLeafElement", &Need("HeaderTree"));
    EventManager::AddListener<E_ChangeStorageCapacity, &PanelActions::Redraw>(this);
    EventManager::AddListener<&PanelActions::OnProduceComplete>(this);
}

void PanelActions::OnEnable() {
    if (const Ref<Game> game = Game::Here()) game->ResetToolMode();
    auto& group = Need("Content").GetOrAdd<CanvasGroup>();
    group.Alpha = 1;
    group.BlocksRaycasts = true;
    PanelSystem::Close<PanelProductDescription>();
}

void PanelActions::OnDisable() { SaveLeft(); }

// While a tool is dragged, the panel must neither close nor be filled anew: the tool would lose the cell from which it was
// taken.
static bool IsToolDragged() {
    const Ref<Game> game = Game::Here();
    return game && game->GameMode == GameMode::UseTool;
}

void PanelActions::OnProduceComplete(const E_ProduceComplete& event) {
    if (Host().Active() && !IsToolDragged() && _activeBuilding && event.Building == _activeBuilding) Activate(*_activeBuilding);
}

void PanelActions::ActionsHide() {
    auto& group = Need("Content").GetOrAdd<CanvasGroup>();
    group.Alpha = 0;
    group.BlocksRaycasts = false;
}

void PanelActions::Redraw() {
    if (!Host().Active() || !_activeBuilding || Need("Content").GetOrAdd<CanvasGroup>().Alpha <= 0) return;
    for (std::size_t i = 0; i < _used; ++i) _actionElements[i]->Redraw();
}

// ---- filling

void PanelActions::Activate(::Building& building, std::string_view selectProductId) {
    constexpr float kReach = 1.5f;  // seconds without other windows, so that the player can take a tool
    Stage::Hold(kReach);
    SaveLeft();
    _selectProductId = selectProductId;
    _activeBuilding = building;
    _selected = nullptr;
    _made.clear();
    _used = 0;
    _scrolls = false;
    for (const auto& cell : _actionElements) cell->Host().SetActive(false);
    SetActive("HeaderTree", false);
    SetKey("Caption", "builds." + building.Type());

    const Kinds::Abilities abilities = building.StaticData ? Kinds::Of(*building.StaticData) : Kinds::Abilities();
    if (abilities.CanBeStored) {
        FillElementsForStorable();
    } else if (abilities.IsWild) {
        AddRemover();
    } else {
        const auto fits = [&](const Offer& offer) {
            return (offer.group.empty() || offer.group == building.Group()) &&
                   (offer.kind.empty() || offer.kind == building.Type());
        };
        (this->*std::find_if(std::begin(kOffers), std::end(kOffers), fits)->fill)();
    }
    if (_used == 0 && building.Type() == "field") return;  // fertilizer needs a higher level
    SetBuffIcon();
    _accelerated = CountAccelerated();
    SetActive("LessOr5", _used > 0 && !_scrolls);
    SetActive("More5", _scrolls);
    Open();
    UpdateLayout(Host());
    Host().Rect->SetWidth(std::max(Need("Header").Rect->Width(), Need(_scrolls ? "More5" : "LessOr5").Rect->Width()));
    GotoProduct();
    Place();
}

ActionPanelElement& PanelActions::NextCell() {
    Object& row = _scrolls ? Need("More5").Need("Viewport").Need("Content") : Need("LessOr5");
    if (_used == _actionElements.size())
        _actionElements.emplace_back(*Templates::Make("ActionCell", &row)->Get<ActionPanelElement>());
    ActionPanelElement& cell = *_actionElements[_used++];
    if (cell.Host().Parent() != &row) cell.Host().SetParent(&row);
    cell.Host().SetSiblingIndex(int(_used));
    cell.Host().SetActive(false);
    return cell;
}

template <class T, class... Values>
void PanelActions::Add(std::string_view id, Values&&... values) {
    ActionPanelElement& cell = NextCell();
    cell.Host().Name = id;
    T& entry = cell.Become<T>();
    // If nothing scrolls, a drag in any direction pulls the entry out.
    ScrollRect* list = _scrolls ? Need("More5").GetInChildren<ScrollRect>() : nullptr;
    if constexpr (std::is_same_v<T, VegetableRatingAPElement>)
        entry.Init(*_activeBuilding, list);
    else
        entry.Init(*_activeBuilding, std::forward<Values>(values)..., list, !_scrolls, true);
    if (id != _selectProductId || id.empty() || std::is_same_v<T, FuturedAPElement>) return;
    entry.RotateBlink(1);
    _selected = cell.Host().Rect;
}

std::vector<const Net::Static::ProductData*> PanelActions::Products(bool reached) const {
    const Farm farm = MyFarm();
    const auto& made = _activeBuilding->StaticData->Produce;
    std::vector<const ProductData*> products;
    for (const auto& product : farm.config.ProductDatas)
        if (Contains(made, product.Id) && (product.NeedLevel <= farm.player.Level) == reached) products.push_back(&product);
    return products;
}

template <class T>
void PanelActions::List() {
    const auto products = Products(true), later = Products(false);
    _scrolls = products.size() + (later.empty() ? 0 : 1) > kSideBySide;
    for (const ProductData* product : products) {
        Add<T>(product->Id, product);
        _made.push_back(product);
    }
    const auto next = std::min_element(later.begin(), later.end(), [](auto* a, auto* b) { return a->NeedLevel < b->NeedLevel; });
    if (next != later.end()) Add<FuturedAPElement>((*next)->Id, *next);
}

void PanelActions::AddRemover() {
    const auto& prices = _activeBuilding->StaticData->RemovePrices;
    if (!prices.empty()) Add<RemoverAPElement>(prices.front().Type, ProjectUtils::GetProductDataById(prices.front().Type));
}

void PanelActions::FillElementsForProducts() { List<ProductAPElement>(); }
void PanelActions::FillElementsForRepair() { Add<ToolAPElement>("brush", "brush"); }

void PanelActions::FillElementsForStorable() {
    Add<ToolAPElement>("box", "box");
    if (_activeBuilding->As<IHasRating>()) Add<VegetableRatingAPElement>("rating");
}

void PanelActions::FillElementsForField() {
    const auto* field = _activeBuilding->As<FieldBehaviour>();
    if (!field || field->IsCanPlant()) return List<FieldAPElement>();
    if (field->IsCanHarvest()) return Add<ToolAPElement>("sickle", "sickle");
    AddFertilizer();
}

void PanelActions::AddFertilizer() {
    const Farm farm = MyFarm();
    const auto* product = farm.config.FindProduct(SlotUtils::GetFertilizer(farm.config, *_activeBuilding->DynamicData));
    if (product && product->NeedLevel <= farm.player.Level) Add<FertilizerAPElement>(product->Id, product);
}

void PanelActions::FillElementsForFruitTree() {
    const auto* tree = _activeBuilding->As<FruitTreeBehaviour>();
    if (!tree) return;
    const auto* fruit = ProjectUtils::GetProductDataById(FirstOf(_activeBuilding->StaticData->Produce));
    ShowLeaves((fruit ? fruit->CollectLimit : 0) - tree->slotCount());
    const auto slot = _activeBuilding->FirstSlot();
    if (!slot || tree->IsCanHarvest()) return;
    if (!slot->Fertilized) tree->IsDry() ? AddRemover() : AddFertilizer();
    if (tree->IsDry()) return;
    if (const auto products = Products(true); !products.empty()) _made.push_back(products.front());
}

void PanelActions::FillElementsForHoneyBush() {
    if (!Buildings::MayRemoveFruitTree(MyFarm(), *_activeBuilding->DynamicData)) AddRemover();
}

void PanelActions::FillElementsForChests() {
    Add<UnlockerAPElement>("golden_key", ProjectUtils::GetProductDataById("golden_key"));
    Add<ToolAPElement>("unlock", "unlock");
}

void PanelActions::FillElementsForYards() {
    Add<YardSlotAPElement>("place");
    const auto& made = _activeBuilding->StaticData->Produce;
    if (const auto* good = made.empty() ? nullptr : ProjectUtils::GetProductDataById(made.front()))
        for (const auto& feed : good->Prices) Add<FeedAPElement>(feed.Type, ProjectUtils::GetProductDataById(feed.Type));
    const auto* yard = _activeBuilding->As<IYard>();
    if (const YardView* look = yard ? yard->Look() : nullptr) Add<ToolAPElement>(look->Tool, look->Tool);
    if (const auto products = Products(true); !products.empty()) _made.push_back(products.front());
}

// ---- harvests left, and buffs

void PanelActions::ShowLeaves(std::int64_t lit) {
    Object& header = Need("HeaderTree");
    for (std::size_t i = 0; i < header.Children().size(); ++i) {
        header.Children()[i]->Need("Active").SetActive(std::int64_t(i) < lit);
        header.Children()[i]->Need("Inactive").SetActive(std::int64_t(i) >= lit);
    }
    header.SetActive(true);
}

// Shows a buff that ends with the season, and the rarest one of those with a timer.
void PanelActions::SetBuffIcon() {
    const Net::Static::BuffData *season = nullptr, *rarest = nullptr;
    for (const ProductData* product : _made)
        for (const auto* buff : SlotUtils::GetProduceBuffs(MyFarm(), *product, _activeBuilding->Type())) {
            if (buff->ExpirationType == "endOfSeason" && !season) season = buff;
            if (buff->ExpirationType == "timer" && (!rarest || buff->Rarity < rarest->Rarity)) rarest = buff;
        }
    const auto show = [this](std::string_view image, const Net::Static::BuffData* buff) {
        SetActive(image, buff);
        if (buff) SetSprite(image, ProjectUtils::GetProductIconById(buff->Id));
    };
    show("SeasonBuff", season);
    show("RarestBuff", rarest);
    SetActive("Buffs", season || rarest);
}

std::int64_t PanelActions::CountAccelerated() const {
    return std::ranges::count_if(_made, [&](const auto* one) { return SlotUtils::IsProductAccelerate(MyFarm(), one->Id); });
}

// Called in each frame, because buffs and the catalyst's effect may end while the panel is open.
void PanelActions::UpdateBonuses() {
    if (const std::int64_t now = MyFarm().now; std::exchange(_second, now) == now) return;
    SetBuffIcon();
    if (const std::int64_t count = CountAccelerated(); std::exchange(_accelerated, count) != count) Redraw();
}

// ---- position

void PanelActions::SaveLeft() {
    const auto* list = _scrolls && _activeBuilding ? Need("More5").GetInChildren<ScrollRect>() : nullptr;
    if (list && list->Content) _scrolledTo[_activeBuilding->Type()] = list->Content->AnchoredPosition().x;
}

void PanelActions::GotoProduct() {
    auto* list = _scrolls ? Need("More5").GetInChildren<ScrollRect>() : nullptr;
    if (!list || !list->Content) return;
    if (_selected) return Need("More5").GetInChildren<HorizontalScroller>()->ScrollToObject(*_selected, false);
    const auto kept = _scrolledTo.find(_activeBuilding->Type());
    list->Velocity = {};
    list->Content->SetAnchoredPosition({kept == _scrolledTo.end() ? 0 : kept->second, list->Content->AnchoredPosition().y});
}

void PanelActions::LateUpdate() {
    if (_activeBuilding) {
        Place();
        UpdateBonuses();
    } else if (_used > 0 && !IsToolDragged()) {
        Close();  // the building has been removed
    }
}

void PanelActions::Place() {
    const Ref<Game> game = Game::Here();
    if (!game || !game->CamController) return;
    const BuildingView& view = _activeBuilding->View;
    const float unit = Host().GetInParents<Canvas>() ? Host().GetInParents<Canvas>()->ScaleFactor() : 1;
    const float high = view.CenterTopObject.y;
    // How far the panel reaches into the picture.
    const float into = _activeBuilding->Group() == "sprinkle" ? 90 : high >= 2.4f ? 50 : high >= 1.8f ? 20 : 0;
    // Without entries, the name alone stands right above the building.
    const float empty = _used == 0 ? Need("LessOr5").Rect->Height() - 6 : 0;
    const Vec2 top = game->CamController->Eye().ToScreen((view.Host().WorldPosition() + view.CenterTopObject).xy());
    PutAt(top - Vec2{0, (into + empty - 100 * game->CamController->ZoomRatio()) * unit});
}

template Component& AddNamed<PanelActions>(Object&);
