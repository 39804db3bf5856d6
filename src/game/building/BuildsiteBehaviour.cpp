#include "game/building/BuildsiteBehaviour.h"

#include <algorithm>

#include "game/building/DialogSiteRepair.h"
#include "game/building/SeenPrices.h"
#include "game/core/DebugX.h"
#include "game/core/EventManager.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/core/Stage.h"
#include "game/core/Vibration.h"
#include "game/core/events/GreenhouseEvents.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/Act.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Celebration.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "game/production/PanelSlotProcess.h"
#include "game/production/SlotUtils.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/FarmReplies.h"
#include "records/Player.h"
#include "records/requests/Buildings.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"

class SiteView final : public ViewAddon {
 public:
    void BuildsiteSetProcessing() { _looks.Show(true); }
    void BuildsiteSetReady(bool baloon) {
        _looks.Show(false);
        if (!baloon && _baloons) _baloons->SetActive(false);
    }
    void Read(const AddonParts& parts) override {
        _looks.Read(parts);
        _baloons = parts.Find("baloons");
    }

 private:
    TwoLooks _looks;
    Ref<Object> _baloons;
};

template Component& AddNamed<SiteView>(Object&);

// ---- its state -------------------------------------------------------------------------------------------

void BuildsiteBehaviour::Start() {
    EventManager::AddListener<&BuildsiteBehaviour::OnChangeTotalConsum>(this);
    _alert = ProduceAlert::Make(AlertsView::Of(View()).AlertsContent.Get(), 1);
    _alert->ResetAll();
    UpdateState();
    if (IsInProgress()) return DebugX::Log("Building set processing!");
    SetReadyState();
    DebugX::Log("Building set ready!");
}

void BuildsiteBehaviour::OneSecondUpdate() { UpdateState(); }

void BuildsiteBehaviour::UpdateState() {
    const auto slot = Building.FirstSlot();
    if (!slot || Session::OnFriendFarm()) return;
    if (!IsInProgress() && SlotUtils::InProgress(*slot)) {
        SetState(BuildingBehaviourState::IsProgress);
        if (auto* site = View().Get<SiteView>()) site->BuildsiteSetProcessing();
    } else if (!IsComplete() && SlotUtils::IsComplete(*slot)) {
        constexpr float kLook = 1.5f;  // seconds in which no character speaks, so that the player sees the finished site first
        Stage::Hold(kLook);
        SetState(BuildingBehaviourState::IsComplete);
        SetReadyState();
    } else {
        return;
    }
    EventManager::TriggerEvent(E_BuildingBehaviourChangeState{Building});
}

void BuildsiteBehaviour::SetReadyState() {
    if (_isReady) return;
    if (auto* site = View().Get<SiteView>()) site->BuildsiteSetReady(!SeenPrices::Has(Building.Id()));
    AlertItem* bubble = _alert ? _alert->Get(0) : nullptr;
    if (!bubble) return;
    _isReady = true;
    if (Session::OnFriendFarm()) return;
    bubble->SetIconSprite(Sprites::Get("icons/helmet")).SetOnClickHandler(Alive(this, [this] { Activate(); })).Enable();
    bubble->SetCompletionMark(CheckUpgradeAvailability());
}

bool BuildsiteBehaviour::CheckUpgradeAvailability() const {
    return ProjectUtils::CheckIsCanBuy(BuildingUtils::GetSitePrices(Building.ReplacerID()));
}

void BuildsiteBehaviour::OnChangeTotalConsum(const E_ChangeTotalConsum& change) {
    if (!_isReady || _endStage) return;
    const auto* kind = BuildingUtils::GetBuildData(Building.ReplacerID());
    const auto isIt = [&](const auto& price) { return price.Type == change.Consum.Type; };
    const auto asksFor = [&](const auto& row) { return std::any_of(row.SitePrices.begin(), row.SitePrices.end(), isIt); };
    if (kind && std::any_of(kind->Prices.begin(), kind->Prices.end(), asksFor))
        _alert->Get(0)->SetCompletionMark(CheckUpgradeAvailability());
}

// ---- taps ------------------------------------------------------------------------------------------------

void BuildsiteBehaviour::Activate() {
    if (_endStage) return;
    Select();
    Windows::CloseAll();
    if (IsComplete()) {
        StayInView();
        return EndBuild();
    }
    if (IsInProgress()) {
        UIUtils::PlayOneShot("build");
        if (auto* process = PanelSystem::Get<PanelSlotProcess>()) process->Activate(Building.FirstSlot(), Building);
    }
    StayInView(Zoom::Near);
}

void BuildsiteBehaviour::Click(const Net::Static::ProductData*) {
    if (_endStage) return;
    Select();
    Windows::CloseAll();
    CenterCamOnMe(Zoom::Near);
}

void BuildsiteBehaviour::Axelerate() {
    const auto slot = Building.FirstSlot();
    if (IsInProgress() && slot) SlotUtils::Accelerate(slot, Building, Alive(this, [this] { Quicker(); }));
}

void BuildsiteBehaviour::AdvAxelerate() {
    const auto slot = Building.FirstSlot();
    if (IsInProgress() && slot) SlotUtils::AdvAxelerate(slot, Building, Alive(this, [this] { Quicker(); }));
}

void BuildsiteBehaviour::Quicker() {
    if (IsSelected()) {
        Windows::ClosePanels();
        Game::Here()->CamController->ResetZoom();
    }
    UpdateState();
}

// ---- finishing it ----------------------------------------------------------------------------------------

void BuildsiteBehaviour::EndBuild() {
    auto* dialog = IsComplete() ? DialogSystem::Get<DialogSiteRepair>() : nullptr;
    if (dialog)
        dialog->Activate(Building, Alive(this, [this](const Consums& price) { Finish(price); }),
                         Alive(this, [this] { FlyBaloons(); }));
}

void BuildsiteBehaviour::FlyBaloons() {
    if (SeenPrices::Has(Building.Id())) return;
    SeenPrices::Add(Building.Id());
    View().SetSkeletonPlayAnimation("fly", false);
}

void BuildsiteBehaviour::Finish(const Consums& price) {
    if (_endStage) return;
    _kind = Building.ReplacerID();
    _before = BuildingUtils::GetBuildingCountTotal(_kind);
    _price = price;
    ProjectUtils::RemoveConsum(_price);
    ProjectUtils::AddWaitableBuilding(_kind);
    _alert->ResetAll();
    _endStage = _sends = Building.IsBlockMove = true;
    // First the balloons fly away. A timer waits for that, because animations don't play while they are out of view.
    const float seconds = SeenPrices::Has(Building.Id()) ? 0 : View().GetSkeletonAnimationDuration("fly");
    FlyBaloons();
    if (seconds <= 0) return Send();
    Celebration::BeforeOpening(View(), seconds);
    View().Invoke("finish the site", seconds, [this] { Send(); });
}

void BuildsiteBehaviour::Send() {
    Vibration::VibrateShort();
    Spinner::ShowWaiting(View(), true);
    _sends = false;
    ProjectUtils::AddConsum(_price);  // Act takes the price itself
    const auto ended = [site = Ref(this), id = Building.Id(), kind = _kind](const Outcome* outcome) {
        ProjectUtils::RemoveWaitableBuilding(kind);
        if (!outcome) return site ? site->WaitAgain() : void();
        SeenPrices::Remove(id);
        EventManager::TriggerEvent(E_VegetablesUpdate{});  // the new building may be a greenhouse
        if (Session::OnFriendFarm()) return;
        for (const auto& built : outcome->Built)
            if (const ::Building* house = BuildingUtils::GetBuildingById(built->Id)) Celebration::OfOpening(house->View);
    };
    if (!Act(Requests::BuildsReplaceBuildingSite{{.Bid = Building.Id(), .T = Building.Type()}, _before},
             {.From = SlotUtils::GetCenter(Building), .Leaves = Building}, ended))
        ended(nullptr);
}

// The server has refused: the player can finish the site another time.
void BuildsiteBehaviour::WaitAgain() {
    Building.IsBlockMove = _endStage = false;
    Spinner::ShowWaiting(View(), false);
}

// If the player leaves the farm while the balloons fly, the server has not been asked yet. So this returns the price.
void BuildsiteBehaviour::Destroy() {
    if (!std::exchange(_sends, false) || !Global::Existing()) return;
    ProjectUtils::AddConsum(_price);
    ProjectUtils::RemoveWaitableBuilding(_kind);
}
