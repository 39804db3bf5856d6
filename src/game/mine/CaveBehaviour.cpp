#include "game/mine/CaveBehaviour.h"

#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/map/Act.h"
#include "game/map/BuildingView.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "game/production/SlotUtils.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "records/requests/Shop.h"
#include "rules/Cave.h"

class CaveView final : public ViewAddon {
 public:
    Ref<Object> Rubys;
    void Read(const AddonParts& parts) override { Rubys = parts.Find("Rubys"); }
};

template Component& AddNamed<CaveView>(Object&);

void CaveBehaviour::Start() {
    _sign.emplace(Building, "icons/ruby", Alive(this, [this] { Activate(); }));
    OneSecondUpdate();
}

void CaveBehaviour::OneSecondUpdate() {
    const Farm farm = FarmOnScreen();
    const bool waits = !Session::OnFriendFarm() && CaveUtils::IsRewardDue(farm);
    if (_sign) _sign->Show(waits);
    if (auto* look = View().Get<CaveView>(); look && look->Rubys) look->Rubys->SetActive(waits);
    if (auto* look = View().Get<ProduceView>()) CaveUtils::IsActive(farm) ? look->ProduceStart() : look->ProduceStop();
}

void CaveBehaviour::Activate() {
    Windows::CloseAll();
    Deselect();
    const Farm farm = MyFarm();
    if (CaveUtils::IsRewardDue(farm)) return GetReward();
    if (ProjectUtils::GetConstDouble("caveEnable") >= 1) return DialogSystem::Open("DialogCave");
    ShowText(LocalizeManager::Get(CaveUtils::IsActive(farm) ? "cave.empty" : "content.disable"));
}

void CaveBehaviour::GetReward() {
    Act(Requests::PaymentsGetCaveReward{}, {.From = SlotUtils::GetCenter(Building)}, Alive(this, [this] { OneSecondUpdate(); }));
}
