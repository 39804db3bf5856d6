#include "game/mine/BoxChestBehaviour.h"

#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/Vibration.h"
#include "game/map/BuildingView.h"
#include "game/mine/ChestAnimator.h"
#include "game/production/SlotUtils.h"
#include "game/ui/UIUtils.h"
#include "records/requests/Buildings.h"
#include "records/static/Farm.h"
#include "rules/Chests.h"

void BoxChestBehaviour::Start() {
    if (auto* lid = ChestAnimator::Of(View())) lid->SetStateStand();
}

void BoxChestBehaviour::Activate() {
    UIUtils::PlayOneShot("touch");  // the chest's own sound follows when its goods appear
    if (auto* lid = ChestAnimator::Of(View())) lid->PlayOver();
    if (!_shakes) _shakes = StartRoutine(View(), Shaking());
}

// Opens the chest soon after the first tap. Further taps only shake it again, so players who tap quickly don't wait longer.
Routine BoxChestBehaviour::Shaking() {
    constexpr float kShake = 0.46f;  // seconds, like the animation "over"
    co_await Seconds(kShake);
    Remove();
}

void BoxChestBehaviour::Remove() {
    if (!ProjectUtils::CheckIsCanGet(ChestUtils::TakeFromBox(MyFarm(), *Building.DynamicData).Taken)) return;
    const How how{.From = SlotUtils::GetCenter(Building), .CanDropLuckyCoin = true, .Leaves = Building, .Stays = true};
    const auto asked = Act(Requests::BuildsRemoveSubmarineBox{{.Bid = Building.Id(), .T = Building.Type()}}, how);
    if (!asked) return;
    Vibration::VibrateShort();
    StartRoutine(View(), Opening(asked));
}

// Opens the lid. If goods are left, they can be taken when the lid has closed again.
Routine BoxChestBehaviour::Opening(std::shared_ptr<const Acting> asked) {
    co_await Answered(asked);
    if (!asked->Ok) co_return;
    if (auto* lid = ChestAnimator::Of(View())) lid->SetStateOpened();
    if (Building.IsRemoveNow) {
        ChestBurst(View());
        co_return;
    }
    Building.IsRemoveNow = true;
    co_await Seconds(asked->Flight);
    Start();
    Building.IsRemoveNow = false;
}
