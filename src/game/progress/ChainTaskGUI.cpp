#include <algorithm>

#include "base/EnumName.h"
#include "base/Format.h"
#include "base/StringUtils.h"
#include "engine/Tween.h"
#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/GoTo.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ProgressEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/Act.h"
#include "game/map/Game.h"
#include "game/map/GoToRules.h"
#include "game/ui/Dialog.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/Slots.h"
#include "records/requests/Progress.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/ChainTasks.h"
#include "rules/Obstacles.h"
#include "rules/Slots.h"

using ChainTaskUtils::Shown;

namespace {

// Returns a product that can be collected, or else one in production, or else the first.
const std::string& Readiest(const std::vector<std::string>& products) {
    const Farm farm = MyFarm();
    for (const bool isReady : {true, false})
        for (const std::string& product : products)
            if (std::ranges::any_of(farm.player.Slots, [&](const auto& slot) {
                    return slot->Pid == product && (!isReady || SlotUtils::IsComplete(*slot, farm.now));
                }))
                return product;
    return products.front();
}

// Returns the first kind of building that the shop still sells to the player, or else the first.
const std::string& Buyable(const std::vector<std::string>& kinds) {
    const Farm farm = MyFarm();
    const auto found = std::ranges::find_if(kinds, [&](const std::string& id) {
        const auto* kind = farm.config.FindBuild(id);
        return kind && ProjectUtils::GetCurrentBuildingPrice(farm, *kind);
    });
    return found == kinds.end() ? kinds.front() : *found;
}

// Leads to where the task can be done. False for tasks that are not covered here: their camera rules are used instead.
bool LeadToPlaceOf(const Net::Static::TaskData& task) {
    if (task.AcceptablePayloads.empty()) return false;
    const auto is = [&](TaskType type) { return StringUtils::EqualsIgnoreCase(EnumName(type), task.Type); };
    const bool buys = is(TaskType::BUILDS_BUY) || is(TaskType::BUILDS_BUY_MAX);
    const std::string& payload = is(TaskType::SLOTS_COLLECT) ? Readiest(task.AcceptablePayloads)
                                 : buys                      ? Buyable(task.AcceptablePayloads)
                                                             : task.AcceptablePayloads.front();
    const auto& config = MyFarm().config;
    const auto* kind = config.FindBuild(payload);
    const auto* product = config.FindProduct(kind && ObstacleUtils::IsGrass(*kind) ? "weed" : payload);
    if (kind && buys) return GoTo::Shop(*kind), true;
    if (is(TaskType::ORDERS_COMPLETE) || is(TaskType::MINE_COMPLETE)) return ProjectUtils::CanGoToBuildingWithBuildingId(payload);
    if (product && (is(TaskType::SLOTS_COLLECT) || is(TaskType::BUILDS_REMOVE)))
        return ProjectUtils::GoToProduceProduct(*product), true;
    return false;
}

// Leads to the shop for a building that the task needs and that the player can buy.
bool LeadToShopFor(const Net::Static::TaskData& task) {
    const Farm farm = MyFarm();
    for (const std::string& rule : task.CamRules)
        if (const auto* kind = farm.config.FindBuild(rule);
            kind && kind->Salable && Buildings::NeededLevel(*kind) <= farm.player.Level)
            return GoTo::Shop(*kind), true;
    return false;
}

}  // namespace

// The card of a chain task: what to do and the progress, or its rewards once it is completed.
class ChainTaskElement final : public Component {
 public:
    void Show(const Shown& shown) {
        const auto& [task, data] = shown;
        const bool done = task->IsCompleted;
        Host().Need("Progress").SetActive(!done);
        Host().Need("Complete").SetActive(done);
        Host().Need<Label>("Text").SetKey("task." + data->TaskId, {{"need", StringUtils::PrettyBigNumber(data->Amount)}});
        Host().Need<Label>("Count").SetText(Format("{0}/{1}", task->Count, data->Amount));
        Host().Need<Image>("Fill").Fill.amount =
            std::clamp(float(task->Count) / float(std::max<std::int64_t>(1, data->Amount)), 0.f, 1.f);
        const auto* brings = done ? data : nullptr;
        if (std::exchange(_brings, brings) == brings) return;
        Object& rewards = Host().Need("Rewards");
        rewards.DestroyChildren();
        if (!done) return;
        for (const auto& reward : data->Rewards) {
            Object& cell = *Templates::Make("ChainTaskRewardElement", &rewards);
            UIUtils::ShowConsum(cell, reward);
            TurnTo(cell.Need("Shine"), -360, 18).SetEase(Ease::Linear).SetLoops(-1).AtHalfRate();
        }
    }

 private:
    const Net::Static::ChainTaskData* _brings = nullptr;  // the task whose rewards are shown
};

// The current chain task on the main screen. A tap leads to where it can be done, or takes the reward if it is completed.
class ChainTaskGUI final : public Component {
 public:
    void Start() override {
        Host().Need<Button>("ChainTask").OnClick.Listen(*this, [this] { Click(); });
        EventManager::AddListener<E_ChainTaskUpdate, &ChainTaskGUI::Changed>(this);
        EventManager::AddListener<E_ChangeLevel, &ChainTaskGUI::Changed>(this);
        Redraw();
    }
    // Redraws at most once per frame, as a harvest may change many tasks of the chain. Hidden while buildings are placed or
    // moved, as the main screen shows hints about that in this place.
    void Update() override {
        const Game* game = Game::Here();
        const bool moves = game && (game->GameMode == GameMode::BuildingMove || game->GameMode == GameMode::ConstructionBuilding);
        const bool changed = std::exchange(_changed, false);
        if (moves != std::exchange(_moves, moves) || changed) Redraw();
    }

 private:
    void Changed() { _changed = true; }
    void Redraw() {
        const Shown shown = ChainTaskUtils::GetActualChainTask(MyFarm());
        const bool shows = shown.Task && shown.Data && !_moves && !Session::OnFriendFarm();
        UIUtils::ShowSign(Host(), shows);
        if (!shows) return;
        Host().Need<ChainTaskElement>("ChainTask").Show(shown);
        const bool waits = shown.Task->IsCompleted;
        if (waits == std::exchange(_waits, waits)) return;
        Object& content = Host().Need("ChainTask");
        Tweens::Kill(content);
        content.SetScale(1);
        if (waits) ScaleTo(content, 1.05f, 0.6f).SetEase(Ease::InOutSine).SetLoops(-1, LoopType::Yoyo).AtHalfRate();
    }

    void Click() {
        const Game* game = Game::Here();
        const auto [task, data] = ChainTaskUtils::GetActualChainTask(MyFarm());
        if (!game || game->GameMode != GameMode::Normal || !task || !data) return;
        if (task->IsCompleted) return GetReward(*data);
        const auto* counted = MyFarm().config.FindTask(data->TaskId);
        if (counted && !LeadToPlaceOf(*counted) && !ProjectUtils::CanGoToTaskCamRule(*counted) && !LeadToShopFor(*counted))
            GoToRules::TellAtFinger("goTo.notYet");
    }

    void GetReward(const Net::Static::ChainTaskData& data) {
        Act(Requests::ChainTasksGetReward{data.Id}, {.From = Host().Need("Rewards").WorldPosition(), .IsUI = true},
            Alive(this, [this, id = data.Id](const Outcome* outcome) {
                if (!outcome) return;
                UIUtils::PlayOneShot("reward");
                EventManager::TriggerEvent(E_ChainTaskGetReward{&MyFarm().player.ChainTasks->InProgress.at(id)});
                Redraw();
            }));
    }

    bool _waits = false, _moves = false, _changed = false;
};

// For developers: all tasks of the chain that have begun, the current one first.
class DialogChainTasks final : public Dialog {
 public:
    void OnEnable() override {
        const Farm farm = MyFarm();
        const auto& chain = *farm.player.ChainTasks;
        std::vector<Shown> all;
        for (const auto& [id, task] : chain.InProgress)
            if (const auto* data = farm.config.FindChainTask(id)) all.push_back({&task, data});
        std::ranges::sort(all, {},
                          [&](const Shown& one) { return std::pair(one.Task->Id != chain.CurrentChainTaskId, one.Data->Order); });
        const auto done = std::ranges::count_if(all, [](const Shown& one) { return one.Task->IsCompleted; });
        SetText("Info", Format("Level {0} (from {1} on), {2}/{3}", chain.MinLevel,
                               ProjectUtils::GetConstLong("chainTasksMinLevel"), done, all.size()));
        Object& content = Need("Tasks").Need("Content");
        content.DestroyChildren();
        for (const Shown& one : all) {
            Object& row = *Templates::Make("ChainTaskDebugElement", &content);
            row.Need<ChainTaskElement>("Card").Show(one);
            const char* place = one.Task->Id == chain.CurrentChainTaskId ? "Now: {0}, up to level {1}" : "{0}, up to level {1}";
            row.Need<Label>("Place").SetText(Format(place, one.Data->Order, one.Data->ToLevel));
        }
    }
};

template Component& AddNamed<ChainTaskElement>(Object&);
template Component& AddNamed<ChainTaskGUI>(Object&);
template Component& AddNamed<DialogChainTasks>(Object&);
