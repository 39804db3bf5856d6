#include "game/mine/MineBehaviour.h"

#include "game/core/DataStoreManager.h"
#include "game/core/GameClock.h"
#include "game/map/Act.h"
#include "game/map/Windows.h"
#include "game/production/SlotUtils.h"
#include "game/ui/DialogSystem.h"
#include "records/requests/Sea.h"

namespace {

template <class Request>
void Ask(const Request& request, How how, Callback<bool> ended, Callback<> done = {}) {
    const bool asked = bool(Act(request, std::move(how), [ended, done](const Outcome* outcome) {
        if (outcome) done();
        ended(outcome != nullptr);
    }));
    if (!asked) ended(false);
}

}  // namespace

void MineBehaviour::Activate() {
    Windows::CloseAll();
    Deselect();
    DialogSystem::Open("DialogMine");
}

void MineBehaviour::Click(const Net::Static::ProductData*) {
    CenterCamOnMe();
    Activate();
}

void MineBehaviour::AddTry(const MineUtils::Tool& tool, Callback<bool> ended) {
    Ask(Requests::MineAdd{std::string(tool.product)}, {.From = SlotUtils::GetCenter(Building)}, ended);
}

void MineBehaviour::AddAdvTry(Callback<bool> ended) {
    Ask(Requests::MineAdd{"adv", true}, {.From = SlotUtils::GetCenter(Building)}, ended);
}

void MineBehaviour::OpenCell(std::int64_t cell, Callback<bool> ended) {
    Ask(Requests::MineOpen{cell}, {.From = SlotUtils::GetCenter(Building)}, ended, [cell] {
        DataStoreManager::Remember(
            [cell](auto& data) { data.MineOpenCellTime[cell] = std::int64_t(GameClock::ExactNow() * 1000); });
    });
}

void MineBehaviour::Complete(Callback<bool> ended) {
    Ask(Requests::MineComplete{}, {.From = SlotUtils::GetCenter(Building)}, ended,
        [] { DataStoreManager::Remember([](auto& data) { data.MineOpenCellTime.clear(); }); });
}
