#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "game/core/Singleton.h"
#include "game/core/TickTimer.h"

namespace Net::BaseResponse {
struct BaseServerEvent;
}
namespace Requests {
struct PlayerUpdateCountersAndTimersResponse;
}

// The periodic work of a session: pings the server, raises the events that it pushes, begins a new day, and saves at the end.
class Heartbeat final : public Singleton<Heartbeat> {
 public:
    // Call at every start or restart of the game; a restart begins a new session.
    static void BeginSession();

    void RegisterServerEvent(Net::BaseResponse::BaseServerEvent event);
    void CountPlayTime();  // adds the time since the last call to the time played on this level

    Heartbeat();
    ~Heartbeat() override;
    void Start() override;
    void Update() override;

 private:
    void Ping();
    void PumpServerEvents();
    void CheckStartDayBegin();
    static void StartDay(const Requests::PlayerUpdateCountersAndTimersResponse& news);
    void OnQuit();

    TickTimer _pingTimer{5000}, _serverEventTimer{50}, _oneSecondTimer{1000};
    int _pingMainCounter = 0;
    std::int64_t _startDayBeginOnline = 0;                // the day that the counters belong to
    std::int64_t _startDayBeginOnlineCorrectionTime = 0;  // the server isn't asked for a new day before this time
    bool _newDayAsked = false;
    double _playTimeCounted = 0;
    std::vector<Net::BaseResponse::BaseServerEvent> _serverEvents;
};
