#pragma once

#include <cstdint>

#include "engine/Component.h"
#include "game/core/TickTimer.h"
#include "game/core/events/ServerEvents.h"
#include "records/Consum.h"

// Says that the game has to restart, and later returns to the loading screen. Before a restart of the server it counts down.
class MessageRestart final : public Component {
 public:
    // Adds the message to `slot`, the place for it on the main screen. Returns null when its template is missing. `duration`
    // tells in how many seconds the server restarts; 0 means 30. For other reasons "restartTimerDuration" is used instead.
    static Object* Show(Object& slot, EClientRestartReason reason, std::int32_t duration);

    void Init(EClientRestartReason reason, std::int32_t duration);
    void Update() override { _oneSecondTimer.Tick(); }

 private:
    void OneSecondUpdate();

    EClientRestartReason _reason = EClientRestartReason::ServerRestart;
    Net::AuthResponse::Timer _timer;
    TickTimer _oneSecondTimer{1000};
};
