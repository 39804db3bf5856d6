#include "game/production/GoldenTreeBehaviour.h"

#include "game/core/FlyingGoods.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TaskUtils.h"
#include "game/map/Windows.h"
#include "game/net/PlayerUtils.h"
#include "game/production/SlotUtils.h"
#include "game/services/Resources.h"
#include "rules/Days.h"

namespace {
constexpr std::string_view kTimer = "goldenTreeTimer";  // the beginning of the day on which it was picked last
}

bool GoldenTreeBehaviour::IsAvailableReward() const {
    return ProjectUtils::GetPlayerCustomLong(kTimer) < Global::Instance()->TimeDayBegin();
}

void GoldenTreeBehaviour::Start() {
    _sign.emplace(Building, "icons/coins", Alive(this, [this] { Activate(); }));
    OneSecondUpdate();
}

void GoldenTreeBehaviour::OneSecondUpdate() {
    if (_sign) _sign->Show(IsAvailableReward());
}

void GoldenTreeBehaviour::Activate() {
    if (IsAvailableReward()) return GetReward();
    Windows::CloseAll();
    const std::int64_t left = ProjectUtils::GetPlayerCustomLong(kTimer) + ProjectUtils::kDay - Global::Instance()->Time();
    ShowText(LocalizeManager::Get("goldenTree.leftTime", {{"time", ProjectUtils::ParseTimeGood(left, true)}}));
    OpenActions();
}

void GoldenTreeBehaviour::GetReward() {
    if (std::exchange(_waitResponse, true)) return;
    const ProjectUtils::Consums coins{
        {"coins", ProjectUtils::GetCoinsWithCoinsMultiplierPerLevel(ProjectUtils::GetConstInt("goldenTreeReward"))}};
    const Vec3 center = SlotUtils::GetCenter(Building);
    const std::int64_t today = Global::Instance()->TimeDayBegin();
    PlayerUtils::GetGoldenTreeReward(
        [self = Ref(*this), coins, center, today](const std::string&) {
            AnimateReward(coins, center);
            TaskUtils::AddConsum(coins, center);
            OwnFarm farm = MyFarm();
            ProjectUtils::SetPlayerCustomLong(farm, kTimer, today);
            ReportGained(ActionGroup::money_tree, ActionName::money_tree, coins);
            if (!self) return;
            self->_waitResponse = false;
            self->OneSecondUpdate();
        },
        [self = Ref(*this)](const OpError*) {
            if (self) self->_waitResponse = false;
        });
}
