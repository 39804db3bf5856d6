#include <set>

#include "engine/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/GoTo.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TickTimer.h"
#include "game/core/events/ProgressEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/ShopEvents.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/Windows.h"
#include "game/seasons/Seasons.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/GetterController.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/static/Progress.h"

using namespace SeasonUtils;

// The season's icon on the main screen. By the server's clock it joins a season that begins, tells when it ends, and counts the
// time until the next one. On a friend's farm it offers the season pass as a gift.
class SeasonGUI final : public Component {
 public:
    void Start() override {
        EventManager::AddListener<E_SeasonUpdate, &SeasonGUI::OneSecondUpdate>(this);
        EventManager::AddListener<E_SeasonRewardGet, &SeasonGUI::UpdateIconReward>(this);
        EventManager::AddListener<E_SeasonPassBuy, &SeasonGUI::OnBuy>(this);
        EventManager::AddListener<E_SeasonTaskSkip, &SeasonGUI::OnBuy>(this);
        EventManager::AddListener<E_SeasonStageComplete, &SeasonGUI::OnStageComplete>(this);
        EventManager::AddListener<E_IAPPurchaseBlock, &SeasonGUI::OnPurchaseBlock>(this);
        EventManager::AddListener<E_IAPPurchaseUnblock, &SeasonGUI::OnPurchaseUnblock>(this);
        EventManager::AddListener<&SeasonGUI::OnChangeMainConsum>(this);
        EventManager::AddListener<E_ChangeLevel, &SeasonGUI::OnChangeLevel>(this);
        GetterController::AddDroppedItemGetter("season", &Host().Need("Slot"));
        Host().Need<Button>("ButtonSeason").OnClick.Listen(*this, [this] { ButtonOpen_Click(); });
        GoTo::SeasonReward = Alive(this, [this](std::string_view decoration) { ShowReward(decoration); });
        _updateTimer.Add<&SeasonGUI::OneSecondUpdate>(this);
    }
    void Update() override { _updateTimer.Tick(); }

    void ShowOnStart() {
        _updateTimer.Start();
        MarkAsReported();
        OneSecondUpdate();
    }

 private:
    enum class SeasonState { Empty, Progress, WaitReward, WaitNewSeason, NoMoreSesons };

    static bool IsVisit() { return Session::OnFriendFarm(); }

    static bool IsShown(const Net::Static::SeasonData* season) {
        if (!season || Session::NeedsReset()) return false;
        if (MyFarm().player.Level < ProjectUtils::GetConstLong("seasonMinLevel")) return false;
        return !IsVisit() || (IsPlayerSeasonActive(MyFarm()) && IsPassOnOfferFor(FarmOnScreen()));
    }

    static SeasonState StateOf(const Farm& farm, SeasonDataType type) {
        using enum SeasonState;
        if (farm.player.Season) return IsPlayerSeasonActive(farm) ? Progress : WaitReward;
        return type == SeasonDataType::LastSeason ? NoMoreSesons : WaitNewSeason;
    }

    void OneSecondUpdate() {
        const Farm farm = FarmOnScreen();
        const ActualSeason actual = GetActualSeasonData(farm);
        const bool shown = IsShown(actual.Data);
        Host().Need("Content").SetActive(shown);
        if (!shown) return Leave();
        ShowIcon(*actual.Data);
        SeasonState state = StateOf(farm, actual.Type);
        if (state == SeasonState::WaitReward && _blocker) state = _seasonState;  // the purchase may be for this season
        const bool ends = state == SeasonState::WaitReward && _seasonState != state;
        _seasonState = state;
        ShowTime(farm, *actual.Data);
        if (ends) {
            UpdateIconReward();
            EventManager::TriggerEvent(E_SeasonTimerFinished{});
            DialogSeason_Open(DialogSeasonType::Info);
        }
        if (actual.Type == SeasonDataType::ActiveSeason && !IsVisit()) Join(farm.now);
    }

    // When the icon disappears, as it does on a friend's farm at the end of the season, the season's windows close.
    void Leave() {
        if (!_blocker && std::exchange(_seasonState, SeasonState::Empty) != SeasonState::Empty)
            EventManager::TriggerEvent(E_SeasonTimerFinished{});
    }

    void Join(std::int64_t now) {
        constexpr std::int64_t kAskAgain = 60;
        if (now < _nextQuery) return;
        _nextQuery = now + kAskAgain;
        UpdateSeasons([](bool begins) {
            if (begins) DialogSeason_Open(DialogSeasonType::Info);
        });
    }

    void ShowIcon(const Net::Static::SeasonData& season) {
        const std::string look = season.Id + " " + season.DesignId;
        if (look == _look) return;
        _look = look;
        Object& slot = Host().Need("Slot");
        slot.DestroyChildren();
        Objects::Factory::Instance().GetSeasonGuiIcon("gui_icon_" + season.DesignId, &slot);
        Host().Need<Label>("FirstName").SetKey("season." + season.Id + ".title.first");
        Host().Need<Label>("SecondName").SetKey("season." + season.Id + ".title.second");
        UpdateIconReward();
    }

    void ShowTime(const Farm& farm, const Net::Static::SeasonData& season) {
        using enum SeasonState;
        Net::AuthResponse::Timer timer = TimerOf(farm, season);
        if (_seasonState == WaitNewSeason) {
            const auto* last = GetLastSeasonData(farm, farm.now);
            const std::int64_t since = last ? last->EndTime : farm.now;
            timer = {since, season.StartTime - since};
        }
        const bool counts =
            (_seasonState == Progress || _seasonState == WaitNewSeason) && ProjectUtils::IsInProgress(timer, farm.now);
        const bool over = _seasonState == WaitReward || _seasonState == NoMoreSesons;
        const char* words = !over ? "season.soon" : CalcRewards(farm).empty() ? "season.close" : "season.closedReward";
        Host().Need<Image>("TimerFill").Fill.amount = counts ? 1 - ProjectUtils::Progress(timer, farm.now) : 1;
        Host().Need<Label>("Timer").SetText(counts ? ProjectUtils::ParseTimeGood(ProjectUtils::Remaining(timer, farm.now))
                                                   : LocalizeManager::Get(words));
    }

    // Shows whether there is a reward to take.
    void UpdateIconReward() {
        const Farm farm = MyFarm();
        const auto& season = farm.player.Season;
        const auto isDue = [&](const SeasonStage& stage) {
            return IsRewardDue(*season, stage, false) || IsRewardDue(*season, stage, true);
        };
        const bool waits = IsPlayerSeasonActive(farm) ? std::ranges::any_of(season->Stages, isDue) : !CalcRewards(farm).empty();
        Host().Need("NewIcon").SetActive(waits && !IsVisit());
    }

    static std::vector<const SeasonStage*> Completed() {
        std::vector<const SeasonStage*> stages;
        if (const auto& season = MyFarm().player.Season)
            for (const SeasonStage& stage : season->Stages)
                if (stage.Completed) stages.push_back(&stage);
        return stages;
    }

    void MarkAsReported() {
        for (const SeasonStage* stage : Completed()) _reported.emplace(MyFarm().player.Season->Id, stage->Level);
    }

    void OnStageComplete() {
        const auto& season = MyFarm().player.Season;
        for (const SeasonStage* stage : Completed())
            if (_reported.emplace(season->Id, stage->Level).second)
                AnalyticsManager::Events_EventSeasonProgress(*season, AnalyticEventSeasonStatus::unlock, stage->Level);
        UpdateIconReward();
    }

    // The player has bought the pass, stages or a task. Stages that this completed are not reported.
    void OnBuy() {
        MarkAsReported();
        OneSecondUpdate();
        UpdateIconReward();
    }

    // At the needed level, tells about the next season. A running one is joined in OneSecondUpdate.
    void OnChangeLevel() {
        const Farm farm = MyFarm();
        const bool mayNow = farm.player.Level == ProjectUtils::GetConstLong("seasonMinLevel");
        if (mayNow && !GetActiveSeasonData(farm)) DialogSeason_Open(DialogSeasonType::Info);
    }

    void OnPurchaseBlock() { _blocker = true; }
    void OnPurchaseUnblock() { _blocker = false; }

    void OnChangeMainConsum(const E_ChangeMainConsum& change) {
        if (change.Consum.Type != "seasonExp" || change.DeltaAmount <= 0) return;
        Object& slot = Host().Need("Slot");
        ScaleTo(slot, 1.2f, 0.1f).From({1, 1}).SetLoops(2, LoopType::Yoyo);
    }

    void ButtonOpen_Click() {
        const Ref<Game> game = Game::Here();
        if (!game || game->GameMode != GameMode::Normal) return;
        if (IsVisit()) return OfferGift();
        DialogSeason_Open(KnowsSeason() ? DialogSeasonType::Level : DialogSeasonType::Info, true);
    }

    // Whether the window with news has told the player about their current season.
    static bool KnowsSeason() {
        const auto& mine = MyFarm().player.Season;
        const auto* saved = DataStoreManager::Instance().Data();
        return mine && saved && saved->ActiveSeasonId == mine->Id && IsPlayerSeasonActive(MyFarm());
    }

    // Called from a shop for a decoration of the season: leads to it among the stages, or on a friend's farm offers the season
    // pass as a gift.
    void ShowReward(std::string_view decoration) {
        NeedSelectRewardId = IsVisit() ? "" : decoration;
        if (!IsVisit() && !KnowsSeason()) Windows::CloseAll();
        ButtonOpen_Click();
    }

    void OfferGift() {
        const Farm theirs = FarmOnScreen();
        const auto* season = GetActualSeasonData(theirs).Data;
        if (!IsShown(season)) return;
        OpenSeasonPassConfirm(*season, ProjectUtils::Remaining(TimerOf(theirs, *season), theirs.now));
    }

    TickTimer _updateTimer{1000};
    SeasonState _seasonState = SeasonState::Empty;
    std::int64_t _nextQuery = 0;
    bool _blocker = false;                                     // a purchase is under way
    std::string _look;                                         // what the icon shows
    std::set<std::pair<std::string, std::int64_t>> _reported;  // completed stages, by season and level
};

void CheckSeasonOnStart() {
    if (const GameUI* screen = GameUI::Here()) screen->Host().GetInChildren<SeasonGUI>()->ShowOnStart();
}

template Component& AddNamed<SeasonGUI>(Object&);
