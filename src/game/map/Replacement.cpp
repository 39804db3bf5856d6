#include "game/map/Replacement.h"

#include "base/Log.h"
#include "game/core/EventManager.h"
#include "game/core/FlyingGoods.h"
#include "game/core/Global.h"
#include "game/core/TaskUtils.h"
#include "game/core/events/MapEvents.h"
#include "game/map/Building.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/SelectorBuild.h"
#include "game/ui/UIUtils.h"
#include "records/static/Farm.h"
#include "rules/TaskType.h"

void CompleteRemoval(Building& building, const Removal& removal) {
    const std::string kind = building.Type();
    const Vec3 center = building.View.Host().WorldPosition() + building.View.CenterObject;
    const auto step = [&](const char* what, const std::function<void()>& run) {
        Guarded(std::string(what) + " of " + kind, run);
    };

    step("The sound", [&] {
        if (building.StaticData) UIUtils::PlayOneShot(building.StaticData->RemoveSound);
    });
    step("The price", [&] { TaskUtils::RemoveConsum(removal.Price, center); });
    step("The camera", [] {
        const Ref<Game> game = Global::Instance()->Game;
        if (game && game->SelectorBuild) game->SelectorBuild->Hide();
        if (game && game->CamController) game->CamController->ResetZoom();
    });
    const auto tell = [&] { building.TellRemoval(); };
    if (!removal.Stays) step("The news", tell);
    float flight = 0;
    step("The rewards", [&] { flight = AnimateReward(removal.Rewards, center, false, removal.CanDropLuckyCoin); });
    step("The progress", [&] {
        TaskUtils::AddConsum(removal.Rewards, center);
        TaskUtils::ProcessByType(removal.Task, 1, center, false, removal.Task == TaskType::BUILDS_REMOVE ? kind : "");
    });
    step("The successor", [&] {
        if (removal.Replacer.empty()) return;
        Building* successor = BuildingUtils::CreateItem(removal.Replacer, building.DynamicData->X, building.DynamicData->Y);
        if (successor && removal.Created) removal.Created(*successor);
    });
    step("The removal", [&] { building.RemoveFinally(removal.Replacer, removal.Stays ? flight : 0); });
    if (removal.Stays) step("The news", tell);
}
