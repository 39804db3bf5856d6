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

// What a session does by itself: it pings, passes on the server's news, notices a new day, and says goodbye.
class Heartbeat final : public Singleton<Heartbeat> {
 public:
    // At the start of every run of the start-up chain; from the second on a new session begins.
    static void BeginSession();

    void RegisterServerEvent(Net::BaseResponse::BaseServerEvent event);
    void CountPlayTime();  // adds what was played since the last time to the level's time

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
    std::int64_t _startDayBeginOnlineCorrectionTime = 0;  // no question for a new day before this time
    bool _newDayAsked = false;
    double _playTimeCounted = 0;
    std::vector<Net::BaseResponse::BaseServerEvent> _serverEvents;
};
