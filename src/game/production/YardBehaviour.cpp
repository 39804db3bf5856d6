#include "game/production/YardBehaviour.h"

#include <algorithm>

#include "engine/Tween.h"
#include "game/core/EventManager.h"
#include "game/core/FlyingGoods.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/Vibration.h"
#include "game/core/events/ProductionEvents.h"
#include "game/map/Act.h"
#include "game/map/ActionPanel.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/SelectorBuild.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "game/production/PanelActions.h"
#include "game/production/PanelSlotProcess.h"
#include "game/production/SlotUtils.h"
#include "game/production/YardAnimal.h"
#include "game/production/YardView.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/UIUtils.h"
#include "records/Slots.h"
#include "records/requests/Production.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"

namespace {

void RedrawPanel() {
    if (PanelSystem::Has<PanelActions>()) PanelSystem::Get<PanelActions>()->Redraw();
}

}  // namespace

YardBehaviour::YardBehaviour(::Building& building) : BuildingBehaviour(building) {}

const Net::Static::ProductData* YardBehaviour::Product() const {
    const auto& goods = Building.StaticData->Produce;
    return goods.empty() ? nullptr : ProjectUtils::GetProductDataById(goods.front());
}

// ---- the animals

void YardBehaviour::Start() {
    _look = View().Get<YardView>();
    if (_look && _look->YardContent && !_look->Cells.empty()) {
        Cells = YardCells(*_look);
        for (Object* animal : _look->YardContent->Children()) _animals.emplace_back(animal->Add<YardAnimal>());
    }
    _alert = ProduceAlert::Make(AlertsView::Of(View()).AlertsContent.Get(), 1);
    OneSecondUpdate();
}

void YardBehaviour::ReInitSlots() {
    for (const Slot& slot : Building.Slots) {
        if (AnimalOf(slot)) continue;
        const auto next = std::find_if(_animals.begin(), _animals.end(), [](const auto& one) { return one && !one->Inited(); });
        if (next == _animals.end()) return;
        (*next)->Init(*this, slot);
    }
}

YardAnimal* YardBehaviour::AnimalOf(const Slot& slot) const {
    for (const Ref<YardAnimal>& animal : _animals)
        if (animal && animal->Inited() && animal->SlotID() == slot->Id) return animal.Get();
    return nullptr;
}

void YardBehaviour::ReState(const Slot& slot) {
    if (YardAnimal* animal = AnimalOf(slot)) animal->ReState();
    UpdateProduceAlerts();
}

void YardBehaviour::UpdateAnimalsZPos() {
    std::vector<Object*> standing;
    for (const Ref<YardAnimal>& animal : _animals)
        if (animal && animal->Inited()) standing.push_back(&animal->Host());
    std::sort(standing.begin(), standing.end(),
              [](const Object* a, const Object* b) { return a->Position().y < b->Position().y; });
    int nearness = 9;
    for (Object* animal : standing) animal->SetPosition({animal->Position().xy(), float(nearness--) * -0.001f});
}

void YardBehaviour::OneSecondUpdate() {
    ReInitSlots();  // a yard on land that is for sale gets its animals when the player buys the land
    UpdateProduceAlerts();
    for (const Ref<YardAnimal>& animal : _animals)
        if (animal) animal->ReState();
}

void YardBehaviour::UpdateProduceAlerts() {
    if (!_alert) return;
    const bool ready = IsCanHarvest();
    if (AlertItem* item = ready ? _alert->Get(0) : nullptr) {
        item->SetIconSprite(Sprites::Get("icons/" + (_look ? _look->Tool : "")), true).Enable();
        item->SetOnClickHandler(Alive(this, [this] { Activate(); }));
        item->SetCompletionMark(true);
    }
    _alert->Show(ready ? 1 : 0);
}

// ---- taps

void YardBehaviour::Activate() {
    Select();
    Windows::CloseAll();
    TryInitProcessPanel();
    ActionPanel::Show(Building);
    StayInView(Zoom::Near);
}

void YardBehaviour::Click(const ProductData*) {
    Select();
    Windows::CloseAll();
    CenterCamOnMe(Zoom::Near);
    ActionPanel::Show(Building, _look ? std::string_view(_look->Tool) : "");
}

bool YardBehaviour::TryInitProcessPanel() {
    RedrawPanel();
    const Slot first = SlotUtils::GetFirstProduceSlot(Building);
    YardAnimal* animal = first ? AnimalOf(first) : nullptr;
    if (animal)
        PanelSystem::Get<PanelSlotProcess>()->Activate(first, Building, &animal->Host());
    else
        PanelSystem::Close<PanelSlotProcess>();
    return animal;
}

// Called after the server's answer: by then the player may have left the yard. As long as they haven't, the action panel is open.
// It may belong to another yard of the same kind, because feed can be dragged over several.
void YardBehaviour::ShowProcess() {
    const Ref<Game> game = Game::Here();
    const bool isLeft = game && game->SelectorBuild && game->SelectorBuild->LiesAroundAnother(View());
    const auto* panel = PanelSystem::Get<PanelActions>();
    const ::Building* shown = panel && !panel->IsClose() && !panel->IsCloseProcessing() ? panel->ActiveBuilding() : nullptr;
    if (!isLeft && shown && shown->Type() == Building.Type() && !Windows::IsDialogOpen()) TryInitProcessPanel();
}

// ---- feed

bool YardBehaviour::AnyHungry() const {
    return std::any_of(Building.Slots.begin(), Building.Slots.end(), [](const Slot& slot) { return slot->Pid.empty(); });
}

void YardBehaviour::RunProduce(const ProductData& product) {
    if (const Slot slot = BuildingUtils::GetFirstFreeSlot(&Building)) RunProduce(product, slot);
}

void YardBehaviour::RunProduce(const ProductData& product, const Slot& slot) {
    const auto update = [this, slot] {
        ReState(slot);
        RedrawPanel();
    };
    const auto fed = [this, slot, &product, update] {
        UIUtils::PlayOneShot("feed");
        if (YardAnimal* animal = AnimalOf(slot)) LoadProducts(product.Prices, animal->Host());
        update();
    };
    const auto ended = [this, update](const Outcome* outcome) { outcome ? ShowProcess() : update(); };
    SlotUtils::Produce(slot, Building, product.Id, Alive(this, ended), Alive(this, fed));
}

// ---- gather

bool YardBehaviour::IsCanHarvest() const { return BuildingUtils::GetFirstCompleteSlot(Building) != nullptr; }

void YardBehaviour::CollectSlot() {
    if (const Slot slot = BuildingUtils::GetFirstCompleteSlot(Building)) CollectSlot(slot);
}

// The animal is hungry at once; after a refusal it has its product back.
void YardBehaviour::CollectSlot(const Slot& slot) {
    if (!slot || slot->NetworkWait || !SlotUtils::IsComplete(*slot)) return;
    const auto* product = ProjectUtils::GetProductDataById(slot->Pid);
    // Empty for an unknown product: the animal just gets hungry again.
    const Consums goods = product ? SlotUtils::GetHarvest(*product) : Consums();
    if (!ProjectUtils::CheckIsCanGet(goods)) return;

    const Callback<> update = Alive(this, [this, slot] {
        ReState(slot);
        RedrawPanel();
    });
    if (!SlotUtils::Collect(slot, Building, update)) return;
    Vibration::VibrateShort();
    if (_look) UIUtils::PlayOneShot(_look->Sound);
    update();
}

// ---- finishing for rubies

void YardBehaviour::Axelerate() {
    const Slot slot = SlotUtils::GetFirstProduceSlot(Building);
    if (!slot || !AnimalOf(slot)) return;
    const auto ended = [this, slot] {
        ReState(slot);
        ShowProcess();
    };
    SlotUtils::Accelerate(slot, Building, Alive(this, ended));
}

// ---- one more animal

void YardBehaviour::BuySlot() {
    const auto bought = [this](const Outcome* outcome) {
        if (!outcome) return;
        const Slot slot = Building.Slots.back();
        ReInitSlots();
        if (const YardAnimal* animal = AnimalOf(slot)) {
            if (_look) UIUtils::PlayOneShot(_look->Sound);
            JumpTo(animal->Host(), animal->Host().Position().xy(), 0.4f, 1, 0.4f);
        }
        RedrawPanel();
        EventManager::TriggerEvent(E_BuySlot{Building});
    };
    SlotUtils::Buy(Building, Alive(this, bought), CountPlaces());
    RedrawPanel();  // with the price of the next one
}

std::int64_t YardBehaviour::CountPlaces() const {
    std::int64_t count = std::ssize(SlotUtils::SlotsOf(MyFarm().player, Building.Id()));
    while (IsAsked(Requests::SlotsBuy{Building.Id(), count}.Alone())) ++count;
    return count;
}

// Called while the player drags the animal from the action panel over the yard. Buys one whenever the finger has moved far
// enough.
void YardBehaviour::TryBuySlotNear(Vec2 world) {
    constexpr float kApart = 1.25f;
    if (!Cells.HasFree() || (world - _lastPos).Length() < kApart) return;
    _lastPos = world;
    BuySlot();
}
