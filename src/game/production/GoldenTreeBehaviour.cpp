#include "game/production/GoldenTreeBehaviour.h"

#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/map/Act.h"
#include "game/map/Windows.h"
#include "game/production/SlotUtils.h"
#include "records/requests/Player.h"
#include "rules/Days.h"

bool GoldenTreeBehaviour::IsAvailableReward() const {
    return ProjectUtils::GetPlayerCustomLong(Custom::GoldenTreeTimer) < GameClock::Today();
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
    const std::int64_t left = ProjectUtils::GetPlayerCustomLong(Custom::GoldenTreeTimer) + kDay - GameClock::Now();
    OpenActions();
    ShowText(LocalizeManager::Get("goldenTree.leftTime", {{"time", ProjectUtils::ParseTimeGood(left, true)}}));
}

void GoldenTreeBehaviour::GetReward() {
    Act(Requests::PlayerGetGoldenTreeReward{}, {.From = SlotUtils::GetCenter(Building)},
        Alive(this, [this] { OneSecondUpdate(); }));
}
