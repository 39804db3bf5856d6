#include "game/market/BotStoreBehaviour.h"

#include <algorithm>

#include "base/Lookup.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/SocialEvents.h"
#include "game/map/Act.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/RegionGate.h"
#include "game/map/Windows.h"
#include "game/ui/DialogSystem.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Social.h"
#include "records/requests/Social.h"
#include "rules/BotStore.h"
#include "rules/Buildings.h"
#include "rules/Tickets.h"

BotStoreBehaviour* BotStoreBehaviour::Here() { return BuildingUtils::GetBehaviourByBuildingType<BotStoreBehaviour>("bot_store"); }

void BotStoreBehaviour::Start() {
    _sign.emplace(Building, "icons/sale", Alive(this, [this] { Activate(); }));
    ProduceAlertUpdate();
}

void BotStoreBehaviour::ProduceAlertUpdate() {
    const auto* data = DataStoreManager::Instance().Data();
    const bool news = data && !data->IsBotStoreVisit && !MyFarm().player.NyMarket.empty();
    if (_sign) _sign->Show(news && !Session::OnFriendFarm(), false);
}

void BotStoreBehaviour::Activate() {
    Windows::CloseAll();
    Deselect();
    if (!RegionGate{View().RegionId, Buildings::NeededLevel(*StaticData())}.Passes(View())) return;
    Select();
    DialogSystem::Open("DialogBotStore");
}

// ---- new offers by the clock

std::int64_t BotStoreBehaviour::SecondsLeft() const {
    const Farm farm = MyFarm();
    const std::int64_t next = ProjectUtils::GetPlayerCustomLong(farm.player, BotStoreUtils::NY_MARKET_TIMER);
    return std::max<std::int64_t>(0, std::max(next, _notBefore) - farm.now);
}

void BotStoreBehaviour::OneSecondUpdate() {
    if (!Session::OnFriendFarm() && SecondsLeft() == 0) TimerRefreshNyMarket();
}

void BotStoreBehaviour::TimerRefreshNyMarket() {
    Act(Requests::BotStoreTimerRefreshBotStore{}, {}, Alive(this, [this](const Outcome* outcome, const Acting& asked) {
            if (!outcome) return Refused(asked.Error);
            _notBefore = _pause = 0;
            if (auto* data = DataStoreManager::Instance().Data()) data->IsBotStoreVisit = false;
            DataStoreManager::Instance().DataSave(true);
            ProduceAlertUpdate();
            EventManager::TriggerEvent(E_BotStoreUpdate{});
        }));
}

// If the server says when new offers are due, waits until then. After other errors it waits longer each time.
void BotStoreBehaviour::Refused(const OpError& error) {
    constexpr std::int64_t kFirstPause = 5, kLongestPause = 600;
    _pause = std::clamp(_pause * 2, kFirstPause, kLongestPause);
    Requests::BotStoreTimerRefreshBotStoreResponse answer{_pause};
    if (error.Code == ErrorConsts::BoatStore::ALREADY_UPDATED) answer = DataOf(error, answer);
    _notBefore = MyFarm().now + answer.Correction;
}

// ---- what its window asks for

void BotStoreBehaviour::BuySlot(std::int64_t slot, Vec3 place, Callback<> done) {
    const auto offer = FindById(MyFarm().player.NyMarket, slot);
    if (!offer || !ProjectUtils::CheckIsCanGet(offer->Consum)) return;
    Act(Requests::BotStoreBuyNyConsum{slot}, {.From = place, .IsUI = true}, [done](const Outcome* outcome) {
        if (outcome) done();
    });
}

void BotStoreBehaviour::RubyRefreshNyMarket() {
    const bool ticket = ProjectUtils::IsEnough(TicketUtils::TicketNyMarket, 1);
    Act(Requests::BotStoreRubyRefreshBotStore{ticket}, {.From = View().Host().WorldPosition() + View().CenterObject},
        [](const Outcome* outcome) {
            if (outcome) EventManager::TriggerEvent(E_BotStoreUpdate{});
        });
}
