#include "game/production/GoldenTreeBehaviour.h"

#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/map/Act.h"
#include "game/map/Windows.h"
#include "game/production/SlotUtils.h"
#include "records/requests/Player.h"
#include "rules/Days.h"

namespace {
constexpr std::string_view kTimer = "goldenTreeTimer";  // the beginning of the day on which it was picked last
}

bool GoldenTreeBehaviour::IsAvailableReward() const { return ProjectUtils::GetPlayerCustomLong(kTimer) < GameClock::Today(); }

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
    const std::int64_t left = ProjectUtils::GetPlayerCustomLong(kTimer) + kDay - GameClock::Now();
    OpenActions();
    ShowText(LocalizeManager::Get("goldenTree.leftTime", {{"time", ProjectUtils::ParseTimeGood(left, true)}}));
}

void GoldenTreeBehaviour::GetReward() {
    Act(Requests::PlayerGetGoldenTreeReward{}, {.From = SlotUtils::GetCenter(Building)},
        Alive(this, [this] { OneSecondUpdate(); }));
}
