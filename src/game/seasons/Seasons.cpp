#include "game/seasons/Seasons.h"

#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/events/ProductionEvents.h"
#include "game/core/events/ProgressEvents.h"
#include "game/map/Act.h"
#include "game/seasons/ThemePart.h"
#include "game/services/AnalyticsManager.h"
#include "game/services/Resources.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/requests/Progress.h"
#include "records/static/Progress.h"
#include "rules/Buffs.h"

namespace SeasonUtils {

namespace {

void ReportProgress(AnalyticEventSeasonStatus status, std::int64_t stage) {
    const auto season = MyFarm().player.Season;
    if (auto* analytics = AnalyticsManager::Instance(); analytics && season)
        analytics->Events_EventSeasonProgress(*season, status, stage);
}

void ReportReward(const Net::AuthResponse::Consum& reward, bool ofPass, std::int64_t stage) {
    ReportGained(ActionGroup::event_season, ofPass ? ActionName::special : ActionName::free, {reward}, {.Number = stage});
    ReportGained(ActionGroup::event_season, ActionName::reward, {reward}, {.Number = stage});
}

void SetBuffs(bool active) {
    OwnFarm farm = MyFarm();
    BuffUtils::SetStateSeasonBuffs(farm, active);
    EventManager::TriggerEvent(E_BuffUpdate{});
}

}  // namespace

void DialogSeason_Open(DialogSeasonType type) {
    const auto* season = GetActualSeasonData(FarmOnScreen()).Data;
    if (!season || !HasTheme(season->DesignId)) return;
    switch (type) {
        case DialogSeasonType::Level: return OpenSeasonLevel();
        case DialogSeasonType::Pass: return OpenSeasonPass();
        case DialogSeasonType::Info: return OpenSeasonInfo();
    }
}

void UpdateSeasons(Callback<bool> ended) {
    if (!GetActiveSeasonData(MyFarm())) return ended(false);
    const auto joined = [ended](const Outcome* outcome) {
        const bool begins = outcome && MyFarm().player.Season;
        if (begins) {
            ReportProgress(AnalyticEventSeasonStatus::unlock, 0);
            ReportProgress(AnalyticEventSeasonStatus::collect, 0);
        }
        if (outcome) EventManager::TriggerEvent(E_SeasonUpdate{});
        ended(begins);
    };
    if (!Act(Requests::SeasonUpdateSeasons{}, {}, joined)) ended(false);
}

void GetReward(const SeasonStage& stage, bool ofPass, Vec3 from, Callback<bool> ended) {
    const auto taken = [=, level = stage.Level](const Outcome* outcome) {
        if (outcome) {
            ReportReward(outcome->Gained.at(0), ofPass, level);
            ReportProgress(ofPass ? AnalyticEventSeasonStatus::collect_premium : AnalyticEventSeasonStatus::collect, level);
            EventManager::TriggerEvent(E_SeasonRewardGet{});
        }
        ended(outcome != nullptr);
    };
    const Requests::SeasonGetReward request{.Stage = stage.Level, .Reward = !ofPass, .Xreward = ofPass};
    if (!Act(request, {.From = from, .IsUI = true}, taken)) ended(false);
}

// Its buffs don't work any more while the server is asked.
void GetRewards(Vec3 from, Callback<bool> ended) {
    const auto owed = CalcRewards(MyFarm());
    const auto taken = [=](const Outcome* outcome) {
        if (outcome) {
            for (const auto& one : owed) ReportReward(one.Reward, one.IsXReward, one.StageLevel);
            EventManager::TriggerEvent(E_SeasonRewardGet{});
            EventManager::TriggerEvent(E_SeasonUpdate{});
        } else {
            SetBuffs(true);
        }
        ended(outcome != nullptr);
    };
    SetBuffs(false);
    if (Act(Requests::SeasonGetRewards{}, {.From = from, .IsUI = true}, taken))
        EventManager::TriggerEvent(E_SeasonStartComplete{});
    else
        taken(nullptr);
}

void SkipTask(std::int64_t tid, bool useTicket, Vec3 from, Callback<bool> ended) {
    const Requests::SeasonSkipTask request{std::to_string(tid), useTicket};
    const auto price = request.Price(MyFarm());
    const auto done = [=](const Outcome* outcome) {
        if (outcome) {
            ReportSpent(ActionGroup::event_season, ActionName::skip_task, price);
            EventManager::TriggerEvent(E_SeasonTaskSkip{});
        }
        ended(outcome != nullptr);
    };
    if (!Act(request, {.From = from, .IsUI = true}, done)) ended(false);
}

void SeasonPassBuyTicket(Vec3 from, Callback<bool> ended) {
    const Requests::SeasonBuySeasonByTicket request;
    const auto price = request.Price(MyFarm());
    const auto bought = [=](const Outcome* outcome) {
        if (outcome) {
            ReportSpent(ActionGroup::event_season, ActionName::event_season, price);
            EventManager::TriggerEvent(E_SeasonPassBuy{std::string(BANK_DATA_SEASON_PASS)});
        }
        ended(outcome != nullptr);
    };
    if (!Act(request, {.From = from, .IsUI = true}, bought)) ended(false);
}

}  // namespace SeasonUtils
