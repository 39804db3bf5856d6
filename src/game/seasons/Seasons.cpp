#include "game/seasons/Seasons.h"

#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/events/ProductionEvents.h"
#include "game/core/events/ProgressEvents.h"
#include "game/map/Act.h"
#include "game/seasons/ThemePart.h"
#include "platform/AppStoreClient.h"
#include "records/Player.h"
#include "records/requests/Progress.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Buffs.h"
#include "rules/Tickets.h"

namespace SeasonUtils {

namespace {

void SetBuffs(bool active) {
    OwnFarm farm = MyFarm();
    BuffUtils::SetStateSeasonBuffs(farm, active);
    EventManager::TriggerEvent(E_BuffUpdate{});
}

}  // namespace

void ReplaceMissingLooks(const Net::Static::Static& config) {
    for (const auto& season : config.SeasonDatas)
        if (!HasTheme(season.DesignId)) season.DesignId = Net::Static::SeasonData().DesignId;
}

void DialogSeason_Open(DialogSeasonType type, bool isAsked) {
    if (!GetActualSeasonData(FarmOnScreen()).Data) return;
    switch (type) {
        case DialogSeasonType::Level: return OpenSeasonLevel();
        case DialogSeasonType::Pass: return OpenSeasonPass();
        case DialogSeasonType::Info: return OpenSeasonInfo(isAsked);
    }
}

bool IsPassOnOffer(std::string_view bankId) {
    const bool ticket = bankId == BANK_DATA_SEASON_PASS && ProjectUtils::GetTotalConsumAmount(TicketUtils::TicketSeasonPass) > 0;
    return MayTakePass(MyFarm(), bankId) && (ticket || AppStoreClient::IsThere());
}

bool IsPassOnOfferFor(const Farm& theirs) {
    return IsPlayerSeasonActive(theirs) && !theirs.player.Season->SeasonPass && AppStoreClient::IsThere();
}

void UpdateSeasons(Callback<bool> ended) {
    if (!GetActiveSeasonData(MyFarm())) return ended(false);
    const auto joined = [ended](const Outcome* outcome) {
        const bool begins = outcome && MyFarm().player.Season;
        if (outcome) EventManager::TriggerEvent(E_SeasonUpdate{});
        ended(begins);
    };
    if (!Act(Requests::SeasonUpdateSeasons{}, {}, joined)) ended(false);
}

void GetReward(const SeasonStage& stage, bool ofPass, Vec3 from, Callback<bool> ended) {
    const auto taken = [ended](const Outcome* outcome) {
        if (outcome) EventManager::TriggerEvent(E_SeasonRewardGet{});
        ended(outcome != nullptr);
    };
    const Requests::SeasonGetReward request{.Stage = stage.Level, .Reward = !ofPass, .Xreward = ofPass};
    if (!Act(request, {.From = from, .IsUI = true}, taken)) ended(false);
}

// The season's buffs end when the request is sent. If it fails, they start again.
void GetRewards(Vec3 from, Callback<bool> ended) {
    const auto taken = [=](const Outcome* outcome) {
        if (outcome) {
            EventManager::TriggerEvent(E_SeasonRewardGet{});
            EventManager::TriggerEvent(E_SeasonUpdate{});
        } else {
            SetBuffs(true);
        }
        ended(outcome != nullptr);
    };
    const auto sent = [] {
        SetBuffs(false);
        EventManager::TriggerEvent(E_SeasonStartComplete{});
    };
    if (!Act(Requests::SeasonGetRewards{}, {.From = from, .IsUI = true, .Sent = sent}, taken)) ended(false);
}

void SkipTask(std::int64_t tid, bool useTicket, Vec3 from, Callback<bool> ended) {
    const Requests::SeasonSkipTask request{std::to_string(tid), useTicket};
    const auto done = [=](const Outcome* outcome) {
        if (outcome) EventManager::TriggerEvent(E_SeasonTaskSkip{});
        ended(outcome != nullptr);
    };
    if (!Act(request, {.From = from, .IsUI = true}, done)) ended(false);
}

void SeasonPassBuyTicket(Vec3 from, Callback<bool> ended) {
    const Requests::SeasonBuySeasonByTicket request;
    const auto bought = [=](const Outcome* outcome) {
        if (outcome) EventManager::TriggerEvent(E_SeasonPassBuy{std::string(BANK_DATA_SEASON_PASS)});
        ended(outcome != nullptr);
    };
    if (!Act(request, {.From = from, .IsUI = true}, bought)) ended(false);
}

}  // namespace SeasonUtils
