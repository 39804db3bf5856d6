#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TickTimer.h"
#include "game/core/events/ProgressEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/seasons/SeasonStageElement.h"
#include "game/seasons/Seasons.h"
#include "game/seasons/ThemePart.h"
#include "game/ui/BaseElement.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/Scrollers.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/static/Progress.h"

using namespace SeasonUtils;

// The window with all stages of the player's season.
class DialogSeasonLevel final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonPass", [] { DialogSeason_Open(DialogSeasonType::Pass); });
        _updateTimer.Add<&DialogSeasonLevel::ShowTime>(this);
        _updateTimer.Start();
    }
    void OnEnable() override {
        EventManager::AddListener<E_SeasonTimerFinished, &DialogSeasonLevel::End>(this, WhileShown);
        EventManager::AddListener<E_SeasonRewardGet, &DialogSeasonLevel::Redraw>(this, WhileShown);
        EventManager::AddListener<E_SeasonTaskSkip, &DialogSeasonLevel::RedrawAndScroll>(this, WhileShown);
        EventManager::AddListener<E_SeasonPassBuy, &DialogSeasonLevel::RedrawAndScroll>(this, WhileShown);
        EventManager::AddListener<E_SeasonStageComplete, &DialogSeasonLevel::Redraw>(this, WhileShown);
        EventManager::AddListener<&DialogSeasonLevel::OnChangeMainConsum>(this, WhileShown);
    }
    void Update() override { _updateTimer.Tick(); }

    void Activate() {
        if (!Redraw()) return;
        Open();
        UpdateLayout(Host());
        if (!SelectReward()) ScrollToPresent(false);
    }

 private:
    bool Redraw() {
        const Farm farm = MyFarm();
        const auto& mine = farm.player.Season;
        const auto* season = mine ? GetSeasonDataById(farm, mine->Id) : nullptr;
        if (!season) return false;
        _shownProgress = Progress();
        SetKey("Title", "season." + season->Id + ".title");
        const bool lacksPass = MayTakePass(farm, BANK_DATA_SEASON_PASS);
        SetActive("ButtonPass", IsPassOnOffer(lacksPass ? BANK_DATA_SEASON_PASS : BANK_DATA_SEASON_LEVELS));
        SetKey("ButtonPass", lacksPass ? "window.DialogSeason.pass" : "window.DialogSeason.stages");
        Object& strip = Need("Stages").Need("Content");
        while (strip.Children().size() < mine->Stages.size()) Templates::Make("SeasonStage", &strip);
        for (std::size_t i = 0; i < strip.Children().size(); ++i) {
            Object& cell = *strip.Children()[i];
            cell.SetActive(i < mine->Stages.size());
            if (i >= mine->Stages.size()) continue;
            cell.Name = "Stage" + std::to_string(mine->Stages[i].Level);
            cell.Get<SeasonStageElement>()->Init(mine->Stages[i].Level, *season);
        }
        Dress(Host(), season->DesignId);
        ShowTime();
        return true;
    }

    void ShowTime() {
        const Farm farm = MyFarm();
        const auto* season = GetActualSeasonData(farm).Data;
        if (!season) return;
        const std::int64_t left = ProjectUtils::GetTimeLeft(TimerOf(farm, *season), farm.now);
        Need("TimeLeft").Need<Label>("Time").SetText(ProjectUtils::ParseTimeGood(left));
        for (SeasonStageElement* cell : Need("Stages").AllInChildren<SeasonStageElement>()) cell->UpdateTimer();
    }

    // A task may make progress while the window is open, because the server answers late.
    void OnChangeMainConsum(const E_ChangeMainConsum& change) {
        if (change.Consum.Type == "seasonExp" && Progress() != _shownProgress) Redraw();
    }
    static std::int64_t Progress() {
        std::int64_t sum = 0;
        if (const auto& mine = MyFarm().player.Season)
            for (const SeasonStage& stage : mine->Stages)
                for (const auto& task : stage.Tasks) sum += task.Counter;
        return sum;
    }

    HorizontalScroller& Strip() { return Need<HorizontalScroller>("Stages"); }

    // After a skipped task or a purchase the player may have reached the next stage.
    void RedrawAndScroll() {
        if (Redraw()) ScrollToPresent(true);
    }

    // Scrolls to the first stage that isn't completed, or else to the first one with a reward to take.
    void ScrollToPresent(bool animated) {
        const auto& season = *MyFarm().player.Season;
        const auto find = [&](auto&& fits) {
            const auto found = std::ranges::find_if(season.Stages, fits);
            return found == season.Stages.end() ? nullptr : &*found;
        };
        const SeasonStage* stage = find([](const SeasonStage& one) { return !one.Completed; });
        if (!stage)
            stage =
                find([&](const SeasonStage& one) { return IsRewardDue(season, one, false) || IsRewardDue(season, one, true); });
        if (stage) Strip().ScrollToObject(*Need("Stage" + std::to_string(stage->Level)).Rect, animated);
        Strip().UpdateControlButtons();
    }

    // Scrolls to the reward that the player has chosen in the shop. False when there is none.
    bool SelectReward() {
        const std::string wanted = std::exchange(NeedSelectRewardId, {});
        if (wanted.empty()) return false;
        for (SeasonStageElement* cell : Need("Stages").AllInChildren<SeasonStageElement>()) {
            BaseElement* reward = cell->FindReward(wanted);
            if (!reward) continue;
            Strip().ScrollToObject(*cell->Host().Rect, false);
            Strip().UpdateControlButtons();
            reward->RotateBlink(0.3f);
            return true;
        }
        return false;
    }

    void End() { Close(); }

    TickTimer _updateTimer{1000};
    std::int64_t _shownProgress = 0;
};

void OpenSeasonLevel() {
    if (auto* dialog = DialogSystem::Get<DialogSeasonLevel>()) dialog->Activate();
}

template Component& AddNamed<DialogSeasonLevel>(Object&);
