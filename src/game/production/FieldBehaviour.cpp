#include "game/production/FieldBehaviour.h"

#include "game/core/EventManager.h"
#include "game/core/FlyingGoods.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Vibration.h"
#include "game/core/events/ProductionEvents.h"
#include "game/map/ActionPanel.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "game/map/MovedElement.h"
#include "game/map/SelectorBuild.h"
#include "game/map/Windows.h"
#include "game/production/HarvestBurst.h"
#include "game/production/PanelSlotProcess.h"
#include "game/production/SlotUtils.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/UIUtils.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"

namespace {

Game& TheGame() { return *Game::Here(); }
// False while a tool is dragged over the fields.
bool IsTapped() { return TheGame().GameMode == GameMode::Normal; }

}  // namespace

bool FieldBehaviour::IsCanPlant() const {
    const Slot slot = Building.FirstSlot();
    return slot && SlotUtils::IsEmpty(*slot);
}

void FieldBehaviour::ShowGrowth(const Net::AuthResponse::PlayerSlot& slot) {
    const bool grows = !_harvesting && !SlotUtils::IsEmpty(slot);
    const std::int64_t left = SlotUtils::GetEndTime(slot) - GameClock::Now();
    if (!grows)
        ShowLook("default");
    else if (_seeds && left > 0)
        ShowLook("sown");
    else
        ShowLook(slot.Pid + (left <= 0 ? "3" : float(slot.Duration) * 0.5f > float(left) ? "2" : "1"));
    const bool ripe = grows && left <= 0;
    if (std::exchange(_ripe, ripe) != ripe && ripe)
        EventManager::TriggerEvent(E_ProduceComplete{Building, ProjectUtils::GetProductDataById(slot.Pid)});
}

// ---- taps

void FieldBehaviour::SelectInBlock() {
    Select();
    if (TheGame().SelectorBuild) TheGame().SelectorBuild->LieOnNeighbours();
}

void FieldBehaviour::Activate(bool nextField) {
    SelectInBlock();
    UIUtils::PlayOneShot("field");
    View().SetSkeletonPlayAnimation("touch3", false);
    if (nextField)
        PanelSystem::CloseAll(true, {"PanelActions"});
    else
        PanelSystem::CloseAll(true);
    DialogSystem::CloseAll(true);
    TheGame().ResetToolMode();
    if (_harvesting) return;
    PanelOpen(nullptr, false);
    StayInView();  // keeps the zoom: players who see many fields want to drag a tool over them
}

void FieldBehaviour::ActivateAgain() {
    if (!IsSelected()) return;
    View().Active() ? Activate() : Deselect();
}

void FieldBehaviour::Click(const ProductData* product) {
    SelectInBlock();
    Windows::CloseAll();
    TheGame().ResetToolMode();
    PanelOpen(product, true);
    CenterCamOnMe(Zoom::Near);
}

void FieldBehaviour::PanelOpen(const ProductData* product, bool needAnim) {
    const Slot slot = Building.FirstSlot();
    if (!slot) return;
    if (IsCanPlant()) return ActionPanel::Show(Building, product ? std::string_view(product->Id) : "");
    if (IsCanHarvest()) return ActionPanel::Show(Building, needAnim ? "sickle" : "");
    if (!slot->Fertilized) ActionPanel::Show(Building);
    if (auto* panel = PanelSystem::Get<PanelSlotProcess>()) panel->Activate(slot, Building);
}

// ---- sow

void FieldBehaviour::RunProduce(const ProductData& product) {
    const Slot slot = Building.FirstSlot();
    if (!slot) return;
    const auto sown = [this, &product] {
        if (IsTapped()) SelectNextField();
        LoadProducts(product.Prices, View().Host());
        _seeds = true;
        UIUtils::PlayOneShot("seed");
        View().SetSkeletonPlayAnimation("touch3", false);
        OneSecondUpdate();
    };
    const Callback<> answered = Alive(this, [this] {
        _seeds = false;
        OneSecondUpdate();
    });
    const auto ended = [crop = product.Id, id = Building.Id(), answered](const Outcome* outcome) {
        answered();
        if (!outcome) return;
        EventManager::TriggerEvent(E_SeedField{crop});
        DataStoreManager::Remember([&](auto& data) { data.BuildingLastProduct[id] = crop; });
    };
    SlotUtils::Produce(slot, Building, product.Id, ended, Alive(this, sown));
}

void FieldBehaviour::SelectNextField() {
    const Cell here = CoordUtils::DataToGrid(Building.DynamicData->X, Building.DynamicData->Y);
    for (const Cell step : {Cell{0, -1}, Cell{1, 0}, Cell{0, 1}, Cell{-1, 0}}) {
        BuildingView* view = TheGame().Map->ViewAt({here.x + step.x, here.y + step.y});
        auto* field = view && view->Owned() ? view->Owned()->As<FieldBehaviour>() : nullptr;
        if (field && field->IsCanPlant()) return field->Activate(true);
    }
    PanelSystem::CloseAll();
    if (TheGame().SelectorBuild) TheGame().SelectorBuild->Hide();
}

// ---- reap

void FieldBehaviour::Harvest() {
    if (!IsCanHarvest() || Building.FirstSlot()->NetworkWait) return;
    Game& game = TheGame();
    const bool tapped = IsTapped();
    if (!ProjectUtils::CheckIsCanGet(GetHarvest())) {
        if (game.GameMode != GameMode::UseTool) return;
        game.SetGMNormal();
        Windows::ClosePanels();
        if (game.SelectorBuild) game.SelectorBuild->Hide();
        if (game.CamController) game.CamController->ResetZoom();
        return;
    }
    const std::string crop = Building.FirstSlot()->Pid;
    Reap([this, tapped, crop](bool reaped) {
        OneSecondUpdate();
        if (!reaped) return;
        EventManager::TriggerEvent(E_HarvestField{crop});
        if (tapped) ActivateAgain();
    });
    if (!_harvesting) return;
    // Sound, vibration and animation don't wait for the server.
    if (DraggedElement* cursor = tapped ? nullptr : DraggedElement::Instance()) cursor->StartSickleAnimation();
    Vibration::VibrateShort();
    UIUtils::PlayOneShot("sickle");
    OneSecondUpdate();
    HarvestBurst(View(), crop);
    if (tapped)
        Activate();
    else
        View().SetSkeletonPlayAnimation("touch3", false);
}

void FieldBehaviour::Fertilized() {
    if (IsTapped()) ActivateAgain();
}
