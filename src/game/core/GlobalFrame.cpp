#include "engine/App.h"
#include "engine/World.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/PlayerUtils.h"
#include "game/core/events/AppEvents.h"
#include "game/data/DataStoreManager.h"
#include "game/net/Operation.h"
#include "game/net/RequestManager.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Replies.h"
#include "records/requests/Player.h"
#include "rules/Constants.h"
#include "rules/Days.h"

// What the session does by itself: pings, the server's news, a new day, the end.

void Global::Start() {
    DataStoreManager::Instance().Tick();
    _pingTimer.Start();
    _serverEventTimer.Start();
    _oneSecondTimer.Start();
    CheckStartDayBegin();
}

void Global::Update() {
    DataStoreManager::Instance().Tick();
    _pingTimer.Tick();
    _serverEventTimer.Tick();
    _oneSecondTimer.Tick();
}

void Global::Ping() {
    constexpr int kSkippedWhileInactive = 20;
    if (Scenes::ActiveName() == "Loading" || IsNeedReset) return;
    if (_pingMainCounter < (GameActive ? 0 : kSkippedWhileInactive)) return void(++_pingMainCounter);
    if (FullData) SendOperation(Requests::PlayerPing{});
    _pingMainCounter = 0;
}

void Global::RegisterServerEvent(Net::BaseResponse::BaseServerEvent event) { _serverEvents.push_back(std::move(event)); }

void Global::PumpServerEvents() {
    for (std::size_t i = 0; i < _serverEvents.size(); ++i) {
        const auto event = std::move(_serverEvents[i]);
        DebugX::Log("<color=#f7a604><b>[ServerEvent] Received ('" + event.Type +
                    "') event from server.</b></color> Data: " + event.Data.Text);
        EventManager::TriggerEvent(E_ServerEvent{event.Type, event.Data});
    }
    _serverEvents.clear();
}

// ---- a new day of the server

void Global::CheckStartDayBegin() {
    if (IsFriendFarm || IsNeedReset || _newDayAsked || !MyProfile) return;
    const std::int64_t today = TimeDayBegin();
    if (today <= 0 || Time() < _startDayBeginOnlineCorrectionTime) return;
    if (_startDayBeginOnline <= 0) _startDayBeginOnline = today;
    if (_startDayBeginOnline >= today) return;

    _newDayAsked = true;
    PlayerUtils::UpdateCountersAndTimers(
        Alive(this,
              [this, session = MyProfile](const std::string& reply) {
                  _newDayAsked = false;
                  if (session != MyProfile) return;  // another login has begun meanwhile and brought its own counters
                  UpdateCountersAndTimers(reply);
                  EventManager::TriggerEvent(E_StartNewDayOnline{});
                  _startDayBeginOnline = TimeDayBegin();
                  _startDayBeginOnlineCorrectionTime = 0;
              }),
        Alive(this, [this](const OpError* error) {
            _newDayAsked = false;
            if (!error || error->Code != ErrorConsts::Player::DAY_NOT_CHANGED) return;
            Requests::PlayerUpdateCountersAndTimersResponse answer;
            if (FromJson(error->Data, answer))
                _startDayBeginOnlineCorrectionTime = Time() + answer.Correction;
            else
                DebugX::LogWarning("Error in [CheckStartDayBegin] DeserializeObject CorrectionTimeFromServer " +
                                   std::to_string(error->Code));
        }));
}

void Global::UpdateCountersAndTimers(const std::string& reply) {
    OwnFarm farm = MyFarm();
    ProjectUtils::StartDay(farm);
    Requests::PlayerUpdateCountersAndTimersResponse answer;
    if (std::string error; FromJson(reply, answer, &error)) {
        if (farm.player.Level >= ProjectUtils::GetConstLong(farm, "advTheaterMinLevel"))
            ProjectUtils::SetPlayerCustomLong(farm, "theaterGiftSlot", answer.TheaterGiftSlot);
        if (answer.DailyBonus) farm.player.DailyBonus = *answer.DailyBonus;
    } else {
        DebugX::LogError("Error in [UpdateCountersAndTimers] DeserializeObject UpdateCountersAndTimersReciveDataFromServer: " +
                         error);
    }
}

// ---- the end

void Global::CountPlayTime() {
    const double now = ClockSeconds();
    if (auto* data = DataStoreManager::Instance().Data()) data->LevelUpIngameTime += now - _playTimeCounted;
    _playTimeCounted = now;
}

void Global::OnQuit() {
    CountPlayTime();
    DataStoreManager::Instance().DataSave(true);
    DebugX::Log("<b>Application Quit</b>");
    if (!FullData) return;
    SendOperation(Requests::SessionSave{});
    RequestManager::Instance()->Flush(3);
}

void Global::ReleaseOnDestroy() {
    _pingTimer.Stop();
    _oneSecondTimer.Stop();
    DataStoreManager::Instance().DataSave(true);
    DataStoreManager::Instance().OptionsSave();
    Singleton::ReleaseOnDestroy();
}
