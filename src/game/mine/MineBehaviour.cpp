#include "game/mine/MineBehaviour.h"

#include "game/core/DataStoreManager.h"
#include "game/core/Global.h"
#include "game/map/Act.h"
#include "game/map/Windows.h"
#include "game/production/SlotUtils.h"
#include "game/services/AnalyticsManager.h"
#include "game/services/Resources.h"
#include "game/ui/DialogSystem.h"
#include "records/requests/Sea.h"

namespace {

constexpr auto kMining = ActionGroup::mining;

template <class Request>
void Ask(const Request& request, How how, Callback<bool> ended, Callback<const Outcome&> done = {}) {
    const bool asked = bool(Act(request, std::move(how), [ended, done](const Outcome* outcome) {
        if (outcome) done(*outcome);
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
    CenterCamOnMe(false, true);
    Activate();
}

void MineBehaviour::AddTry(const MineUtils::Tool& tool, Callback<bool> ended) {
    const ReportedBuilding at(Building);
    const ProjectUtils::Consum price{std::string(tool.product), 1};
    const auto bought = [at](const ProjectUtils::Consums& missing) { ReportBought(kMining, missing, {.Building = at}); };
    Ask(Requests::MineAdd{price.Type}, {.From = SlotUtils::GetCenter(Building), .Bought = bought}, ended,
        [at, price](const Outcome&) { ReportSpent(kMining, ActionName::mining, {price}, {.Building = at}); });
}

void MineBehaviour::AddAdvTry(Callback<bool> ended) {
    Ask(Requests::MineAdd{"adv", true}, {.From = SlotUtils::GetCenter(Building)}, ended, [kind = StaticData()](const Outcome&) {
        if (auto* analytics = AnalyticsManager::Instance())
            analytics->Advertising(ActionType::advertising, kMining, ActionName::add_try, AdvertisingStatus::finished, kind);
    });
}

void MineBehaviour::OpenCell(std::int64_t cell, Callback<bool> ended) {
    Ask(Requests::MineOpen{cell}, {.From = SlotUtils::GetCenter(Building)}, ended, [cell](const Outcome&) {
        DataStoreManager& store = DataStoreManager::Instance();
        store.Data()->MineOpenCellTime[cell] = std::int64_t(Global::Instance()->ExactTime() * 1000);
        store.DataSave();
    });
}

void MineBehaviour::Complete(Callback<bool> ended) {
    Ask(Requests::MineComplete{}, {.From = SlotUtils::GetCenter(Building)}, ended,
        [at = ReportedBuilding(Building)](const Outcome& outcome) {
            DataStoreManager::Instance().Data()->MineOpenCellTime.clear();
            DataStoreManager::Instance().DataSave();
            const auto found = ConsumEx::MergeDuplicates(outcome.Gained);
            if (!found.empty()) ReportGained(kMining, ActionName::mining_reward, found, {.Building = at});
        });
}
