#include "engine/ui/Templates.h"
#include "game/core/DataStoreManager.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TickTimer.h"
#include "game/seasons/Seasons.h"
#include "game/seasons/ThemePart.h"
#include "game/ui/DefaultElement.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/static/Progress.h"
#include "rules/Inventory.h"

using namespace SeasonUtils;

// The window with news about seasons: one begins or is announced, or one has ended and its remaining rewards can be taken.
class DialogSeasonInfo final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonOk", [this] { ButtonOk_Click(); });
        OnClick("ButtonGetReward", [this] { ButtonGetReward_Click(); });
        _updateTimer.Add<&DialogSeasonInfo::ShowCountdown>(this);
        _updateTimer.Start();
    }
    void Update() override { _updateTimer.Tick(); }

    // Opens the window when its turn has come, unless the player has opened it meanwhile.
    void ToQueue() {
        _isQueued = true;
        DialogSystem::ToQueue<DialogSeasonInfo>([](DialogSeasonInfo& dialog) {
            if (dialog._isQueued) dialog.Activate();
        });
    }

    void Activate() {
        _isQueued = false;
        auto* saved = DataStoreManager::Instance().Data();
        if (Session::OnFriendFarm() || !saved) return;
        const Farm farm = MyFarm();
        const ActualSeason actual = GetActualSeasonData(farm);
        const auto* season = actual.Data;
        if (!season) return;
        SeasonInfoState state = SeasonInfoState::NextSeasonInfo;
        if (actual.Type == SeasonDataType::PlayerSeason) {
            if (!IsPlayerSeasonActive(farm))
                state = SeasonInfoState::LastSeasonRewards;
            else if (std::exchange(saved->ActiveSeasonId, season->Id) == season->Id)
                return;  // it has been shown for this season
        } else if (actual.Type == SeasonDataType::LastSeason) {
            state = SeasonInfoState::LastSeasonInfo;
        } else if (actual.Type == SeasonDataType::NextSeason) {
            // The season that was announced last has ended without the player. Tells that first; the next time it tells about
            // the next season.
            const std::string before = std::exchange(saved->LastSeasonId, season->Id);
            const auto* missed = before.empty() || before == season->Id ? nullptr : GetSeasonDataById(farm, before);
            if (missed) season = missed, state = SeasonInfoState::LastSeasonInfo;
        }
        DataStoreManager::Instance().DataSave(true);
        Redraw(*season, state);
        Open();
    }
    void Leave() override { _isFarewell ? ButtonGetReward_Click() : Close(); }

 private:
    enum class SeasonInfoState { LastSeasonRewards, LastSeasonInfo, NextSeasonInfo };

    void Redraw(const Net::Static::SeasonData& season, SeasonInfoState state) {
        using enum SeasonInfoState;
        _startTime = state == NextSeasonInfo ? season.StartTime : 0;
        const bool owes = state == LastSeasonRewards && !CalcRewards(MyFarm()).empty();
        _isFarewell = state == LastSeasonRewards && !owes;
        SetActive("LastSeasonRewards", owes);
        SetActive("LastSeasonInfo", state != NextSeasonInfo && !owes);
        SetActive("NextSeasonInfo", state == NextSeasonInfo);
        SetActive("ButtonGetReward", state == LastSeasonRewards);
        SetActive("ButtonOk", state != LastSeasonRewards);
        SetKey("ButtonGetReward", owes ? "ui.collect" : "confirm.ok");
        SetKey("ButtonOk", MyFarm().player.Season ? "window.DialogSeason.go" : "confirm.ok");
        const std::string name = "season." + season.Id + ".title";
        if (state == LastSeasonInfo)
            SetText("Title", [name] {
                return LocalizeManager::Get("season.info.complete.title", {{"name", LocalizeManager::Get(name)}});
            });
        else
            SetKey("Title", name);
        SetKey("NextText", "season.info." + season.Id + ".nextSeason");
        ShowTopRewards(season);
        if (owes) ShowRewards();
        Dress(Host(), season.DesignId);
        ShowCountdown();
    }

    static void AddReward(Object& row, const char* cell, const Consum& reward, std::string_view count = {}) {
        Templates::Make(cell, &row)->Get<DefaultElement>()->Init(reward, count);
    }

    void ShowTopRewards(const Net::Static::SeasonData& season) {
        Object& row = Need("TopRewards");
        row.DestroyChildren();
        for (const std::int64_t level : season.TopRewardStage)
            if (const auto* stage = FindStageData(season, level); stage && !stage->Xrewards.empty())
                AddReward(row, "SeasonTopReward", {stage->Xrewards.front().Type, 1}, " ");
    }

    // One cell for each type of goods. It is golden if some of them come from the season pass.
    void ShowRewards() {
        const auto owed = CalcRewards(MyFarm());
        Consums sums;
        for (const auto& one : owed) Inventory::AddTo(sums, one.Reward);
        for (const char* name : {"Rewards", "FewRewards"}) Need(name).DestroyChildren();
        Object& grid = Need(sums.size() > 5 ? "Rewards" : "FewRewards");
        for (const auto& sum : sums) {
            const bool ofPass =
                std::ranges::any_of(owed, [&](const auto& one) { return one.IsXReward && one.Reward.Type == sum.Type; });
            AddReward(grid, ofPass ? "SeasonPassReward" : "SeasonFreeReward", sum);
        }
    }

    void ShowCountdown() {
        const std::int64_t left = _startTime - GameClock::Now();
        SetActive("BeginsIn", left > 0);
        if (left > 0)
            Need("BeginsIn").Need<Label>("Time").SetKey("season.info.begins", {{"time", ProjectUtils::ParseTimeGood(left)}});
    }

    void ButtonOk_Click() {
        Close();
        if (MyFarm().player.Season) DialogSeason_Open(DialogSeasonType::Level);
    }

    void ButtonGetReward_Click() {
        auto* saved = DataStoreManager::Instance().Data();
        saved->LastSeasonId.clear();
        saved->ActiveSeasonId.clear();
        DataStoreManager::Instance().DataSave(true);
        GetRewards(Need("Rewards").WorldPosition(), Alive(this, [this](bool taken) {
                       Close();
                       if (taken) DialogSeason_Open(DialogSeasonType::Info);  // the next season's news
                   }));
    }

    std::int64_t _startTime = 0;  // of the season that is announced
    bool _isFarewell = false;     // no rewards are left, so closing the window does the same as its button
    bool _isQueued = false;
    TickTimer _updateTimer{1000};
};

void OpenSeasonInfo(bool isAsked) {
    if (auto* dialog = DialogSystem::Get<DialogSeasonInfo>()) isAsked ? dialog->Activate() : dialog->ToQueue();
}

template Component& AddNamed<DialogSeasonInfo>(Object&);
