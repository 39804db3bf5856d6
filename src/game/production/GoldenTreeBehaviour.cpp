#include "game/production/GoldenTreeBehaviour.h"

#include "game/core/FlyingGoods.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/PlayerUtils.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TaskUtils.h"
#include "game/map/Bubbles.h"
#include "game/map/GameUI.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "game/production/Report.h"
#include "game/production/SlotUtils.h"
#include "rules/Days.h"

namespace {
constexpr std::string_view kTimer = "goldenTreeTimer";  // the beginning of the day on which it was picked last
}

bool GoldenTreeBehaviour::IsAvailableReward() const {
    return ProjectUtils::GetPlayerCustomLong(kTimer) < Global::Instance()->TimeDayBegin();
}

void GoldenTreeBehaviour::Start() {
    _alert = ProduceAlert::Make(AlertsView::Of(View()).AlertsContent.Get(), 1);
    _alert->Get(0)->SetIconSprite(Sprites::Get("icons/coins")).SetOnClickHandler(Alive(this, [this] { Activate(); }));
    OneSecondUpdate();
}

void GoldenTreeBehaviour::OneSecondUpdate() {
    if (!_alert) return;
    const bool ripe = IsAvailableReward();
    if (_alert->Host().ActiveSelf() == ripe && _alert->Get(0)->Host().ActiveSelf() == ripe) return;
    _alert->Host().SetActive(ripe);
    ripe ? _alert->Get(0)->Enable() : _alert->Get(0)->Disable();
    if (ripe && !_indicator && GameUI::Here()) _indicator = GameUI::Here()->AddUiIndicator(Building);
    if (_indicator) _indicator->SetActive(ripe);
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
            Farm farm = MyFarm();
            ProjectUtils::SetPlayerCustomLong(farm, kTimer, today);
            Report(ActionType::get, ActionGroup::money_tree, ActionName::money_tree, "golden_tree", coins);
            if (!self) return;
            self->_waitResponse = false;
            self->OneSecondUpdate();
        },
        [self = Ref(*this)](const OpError*) {
            if (self) self->_waitResponse = false;
        });
}
