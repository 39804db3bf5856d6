#include "game/net/Heartbeat.h"

#include "engine/App.h"
#include "engine/World.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/TaskUtils.h"
#include "game/core/events/AppEvents.h"
#include "game/net/Operation.h"
#include "game/net/PlayerUtils.h"
#include "game/net/RequestManager.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Replies.h"
#include "records/requests/Player.h"
#include "rules/Constants.h"
#include "rules/Days.h"
#include "rules/Rewards.h"

namespace {
Global& The() { return *Global::Instance(); }

bool IsFarmThere() { return Scenes::ActiveName() != "Loading" && !The().IsNeedReset; }
}  // namespace

Heartbeat::Heartbeat() {
    _pingTimer.Add<&Heartbeat::Ping>(this);
    _serverEventTimer.Add<&Heartbeat::PumpServerEvents>(this);
    _oneSecondTimer.Add<&Heartbeat::CheckStartDayBegin>(this);
    App::Quitting.Listen(*this, [this] { OnQuit(); });
}
Heartbeat::~Heartbeat() = default;

void Heartbeat::BeginSession() {
    // Closes the open pack, so that its requests still belong to the last session.
    if (auto* requests = RequestManager::Existing()) requests->SendPack();
    The().Init();
    Heartbeat& heartbeat = *Instance();
    heartbeat._startDayBeginOnline = 0;
    heartbeat._newDayAsked = false;
}

void Heartbeat::Start() {
    _pingTimer.Start();
    _serverEventTimer.Start();
    _oneSecondTimer.Start();
    CheckStartDayBegin();
}

void Heartbeat::Update() {
    _pingTimer.Tick();
    _serverEventTimer.Tick();
    _oneSecondTimer.Tick();
}

void Heartbeat::Ping() {
    constexpr int kSkippedWhileInactive = 20;
    if (!IsFarmThere()) return;
    if (_pingMainCounter < (The().GameActive ? 0 : kSkippedWhileInactive)) return void(++_pingMainCounter);
    // Pings only when no request is under way: any reply brings server events, and pings must not pile up while the connection
    // is lost.
    if (The().FullData && RequestManager::Instance()->IsIdle()) SendOperation(Requests::PlayerPing{});
    _pingMainCounter = 0;
}

void Heartbeat::RegisterServerEvent(Net::BaseResponse::BaseServerEvent event) { _serverEvents.push_back(std::move(event)); }

void Heartbeat::PumpServerEvents() {
    if (_serverEvents.empty()) return;
    for (std::size_t i = 0; i < _serverEvents.size(); ++i) {
        const auto event = std::move(_serverEvents[i]);
        DebugX::Log("<color=#f7a604><b>[ServerEvent] Received ('" + event.Type +
                    "') event from server.</b></color> Data: " + event.Data.Text);
        EventManager::TriggerEvent(E_ServerEvent{event.Type, event.Data});
    }
    _serverEvents.clear();
    // A reply carries only one server event, so there may be more.
    _pingTimer.Start();
    Ping();
}

// ---- a new day of the server

void Heartbeat::CheckStartDayBegin() {
    Global& global = The();
    if (!global.MyProfile) return;
    if (_startDayBeginOnline <= 0) _startDayBeginOnline = ProjectUtils::GetDayBegin(global.LoginTime());
    // Midnight may come during the start-up, before the configuration is loaded that StartDay needs.
    if (!IsFarmThere() || global.IsFriendFarm || _newDayAsked) return;
    if (global.Time() < _startDayBeginOnlineCorrectionTime || _startDayBeginOnline >= global.TimeDayBegin()) return;

    _newDayAsked = true;
    const auto begins = [this, session = global.MyProfile](const auto& news) {
        _newDayAsked = false;
        if (session != The().MyProfile) return;  // another login has begun meanwhile and brought its own counters
        StartDay(news);
        EventManager::TriggerEvent(E_StartNewDayOnline{});
        _startDayBeginOnline = The().TimeDayBegin();
        _startDayBeginOnlineCorrectionTime = 0;
    };
    const auto refused = [this](const OpError* error) {
        _newDayAsked = false;
        if (!error || error->Code != ErrorConsts::Player::DAY_NOT_CHANGED) return;
        const auto told = DataOf<Requests::PlayerUpdateCountersAndTimersResponse>(*error);
        _startDayBeginOnlineCorrectionTime = The().Time() + told.Correction;
    };
    PlayerUtils::UpdateCountersAndTimers(Alive(this, begins), Alive(this, refused));
}

void Heartbeat::StartDay(const Requests::PlayerUpdateCountersAndTimersResponse& news) {
    OwnFarm farm = MyFarm();
    TaskUtils::Place = {};  // a new day also counts as a login, which has no place on the map
    Days::Start(farm);
    if (Rewards::HasTheater(farm)) ProjectUtils::SetPlayerCustomLong(farm, Custom::TheaterGiftSlot, news.TheaterGiftSlot);
    if (news.DailyBonus) farm.player.DailyBonus = *news.DailyBonus;
}

// ---- quitting

void Heartbeat::CountPlayTime() {
    const double now = ClockSeconds();
    if (auto* data = DataStoreManager::Instance().Data()) data->LevelUpIngameTime += now - _playTimeCounted;
    _playTimeCounted = now;
}

void Heartbeat::OnQuit() {
    CountPlayTime();
    DataStoreManager::Instance().DataSave(true);
    DebugX::Log("<b>Application Quit</b>");
    if (!The().FullData) return;
    SendOperation(Requests::SessionSave{});
    RequestManager::Instance()->Flush(3);
}
