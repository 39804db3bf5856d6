#include "game/farm/FarmReports.h"

#include "base/MathUtils.h"
#include "game/core/DataStoreManager.h"
#include "game/core/DebugX.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/Game.h"
#include "game/net/Heartbeat.h"
#include "game/services/AnalyticsManager.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Days.h"

namespace {

constexpr const char* kAnalytics = "Error in send analytics events";

class FarmReports final : public Component {
 public:
    void Awake() override {
        ReportStart();
        EventManager::AddListener<&FarmReports::OnChangeLevel>(this);
        EventManager::AddListener<&FarmReports::OnChangeTotalConsum>(this);
        EventManager::AddListener<E_ChangeTotalXP, &FarmReports::OnChangeTotalXP>(this);
    }

 private:
    static void ReportStart();
    void OnChangeTotalConsum(const E_ChangeTotalConsum& change);
    void OnChangeLevel(const E_ChangeLevel& change);
    void OnChangeTotalXP();
};

void FarmReports::ReportStart() {
    const auto& service = MyFarm().player.Service;
    auto* data = DataStoreManager::Instance().Data();
    DebugX::Log("Farm create check: InstallTime = " + std::to_string(service.InstallTime) +
                "  LastVisit = " + std::to_string(service.LastVisit));
    AnalyticsManager* analytics = AnalyticsManager::Instance();
    if (!analytics) return;
    // The time is set during the start-up only. So the farm that opens after a visit to a friend reports no loading time.
    if (const double began = std::exchange(Global::Instance()->SWatchTimer, 0.0); began > 0)
        Guarded(kAnalytics, [&] { analytics->Events_Loading(LoadingStage::game_screen_opened, Time::RealNow() - began); });
    const bool isFirst = data && data->LastRun < 1;
    if (isFirst && service.InstallTime == service.LastVisit) {
        DebugX::Log("Farm created. It's new farm.");
        Guarded(kAnalytics, [&] { analytics->Attribution_FarmCreate(), analytics->Events_FarmCreate(); });
    }
    constexpr double kPause = 5 * 60;  // a shorter one doesn't begin a new session
    if (!data || (data->LastRun >= 1 && std::abs(UtcSeconds() - double(data->LastRun)) <= kPause)) return;
    data->LastRun = std::int64_t(UtcSeconds());
    DataStoreManager::Instance().DataSave();
    Guarded(kAnalytics, [&] { analytics->Events_FarmStart(); });
}

void FarmReports::OnChangeTotalConsum(const E_ChangeTotalConsum& change) {
    auto* data = DataStoreManager::Instance().Data();
    if (!data || change.DeltaAmount == 0) return;
    auto& amounts = change.DeltaAmount < 0 ? data->SessionSpentConsums : data->SessionGetConsums;
    amounts[change.Consum.Type] += std::abs(change.DeltaAmount);
}

// Reports how long the last level took, in days and in hours of play.
void FarmReports::OnChangeLevel(const E_ChangeLevel& change) {
    auto* data = DataStoreManager::Instance().Data();
    if (!data) return;
    const double now = UtcSeconds(), since = data->LevelUpTime < 1 ? now - ClockSeconds() : double(data->LevelUpTime);
    data->LevelUpTime = std::int64_t(now);
    Heartbeat::Instance()->CountPlayTime();
    const double played = std::exchange(data->LevelUpIngameTime, 0.0);
    Guarded(kAnalytics, [&] {
        AnalyticsManager::Instance()->Attribution_SendLevelComplete(change.value);
        AnalyticsManager::Instance()->Events_LevelUp(MathUtils::TrueMathRound((now - since) / kDay, 1),
                                                     MathUtils::TrueMathRound(played / 3600, 1));
    });
}

// Logs once per level that the player has earned a good part of its experience.
void FarmReports::OnChangeTotalXP() {
    const Farm farm = MyFarm();
    auto* data = DataStoreManager::Instance().Data();
    const auto* level = farm.config.FindLevel(std::min(farm.player.Level, ProjectUtils::GetConstLong("capLevel")));
    if (!data || data->LastTestXPEventLevel >= farm.player.Level || !level) return;
    constexpr std::int64_t kDividers[] = {2, 10, 20, 40, 60, 80, 100, 120};  // one for each ten levels
    const std::int64_t tens = (farm.player.Level - 1) / 10,
                       divider = tens >= 0 && tens < std::ssize(kDividers) ? kDividers[tens] : 1;
    const std::int64_t needed = MathUtils::TrueMathRoundToLong(double(level->XpForUp) / double(divider)),
                       now = ProjectUtils::GetTotalConsumAmount("xp");
    if (now < needed) return;
    DebugX::Log("Test XP Event data: needXP = " + std::to_string(needed) + ", nowXP = " + std::to_string(now) +
                ", divider = " + std::to_string(divider));
    data->LastTestXPEventLevel = farm.player.Level;
    DataStoreManager::Instance().DataSave();
}

}  // namespace

void ReportFarm(Game& game) { game.Host().Add<FarmReports>(); }
