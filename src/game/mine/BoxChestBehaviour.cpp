#include "game/mine/BoxChestBehaviour.h"

#include "game/core/FlyingGoods.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/TaskUtils.h"
#include "game/core/Vibration.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/Removal.h"
#include "game/map/Replacement.h"
#include "game/mine/ChestAnimator.h"
#include "game/production/SlotUtils.h"
#include "game/ui/UIUtils.h"
#include "records/static/Farm.h"
#include "rules/Chests.h"
#include "rules/Constants.h"

void BoxChestBehaviour::Start() {
    if (auto* lid = ChestAnimator::Of(View())) lid->SetStateStand();
}

void BoxChestBehaviour::Activate() {
    if (auto* lid = ChestAnimator::Of(View())) lid->PlayOver(Alive(this, [this] { Remove(); }));
}

void BoxChestBehaviour::Remove(Callback<>, Callback<>) {
    if (Building.IsRemoveNow || !ProjectUtils::CheckIsCanGet(ChestUtils::TakeFromBox(MyFarm(), *Building.DynamicData).Taken))
        return;
    Vibration::VibrateShort();
    RequestRemoval(Building, {.Send = BuildingUtils::RemoveSubmarineBox}, [this](const std::string&) { Taken(); });
}

void BoxChestBehaviour::Taken() {
    const auto [taken, left] = ChestUtils::TakeFromBox(MyFarm(), *Building.DynamicData);
    if (auto* lid = ChestAnimator::Of(View())) lid->SetStateOpened();
    for (const auto& one : taken) ProjectUtils::IncPlayerDrops(MyFarm().player, one.Type, one.Amount);
    if (left.empty()) {
        ChestBurst(View());
        return CompleteRemoval(Building, {.Rewards = taken, .CanDropLuckyCoin = true, .Stays = true});
    }
    Building.DynamicData->RemoveRewards = left;
    const Vec3 center = SlotUtils::GetCenter(Building);
    float flight = 0;
    Guarded("The contents of a crate", [&] {
        UIUtils::PlayOneShot(StaticData()->RemoveSound);
        flight = AnimateReward(taken, center, false, true);
        TaskUtils::AddConsum(taken, center);
        Deselect();
        if (const Ref<Game> game = Global::Instance()->Game; game && game->CamController) game->CamController->ResetZoom();
    });
    View().Invoke("close", flight, [this] {
        Start();
        Building.IsRemoveNow = false;
    });
}
