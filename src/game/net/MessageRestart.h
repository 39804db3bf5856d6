#pragma once

#include <cstdint>

#include "engine/Component.h"
#include "game/core/TickTimer.h"
#include "game/core/events/ServerEvents.h"
#include "records/Consum.h"

// The notice that the server will restart: it counts down, then the game begins anew at the loading screen.
class MessageRestart final : public Component {
 public:
    // In the place that the main screen has for it; null when there is no such template. Without a duration it is half a minute.
    static Object* Show(Object& slot, EClientRestartReason reason, std::int32_t duration);

    void Init(EClientRestartReason reason, std::int32_t duration);
    void Update() override { _oneSecondTimer.Tick(); }

 private:
    void OneSecondUpdate();

    EClientRestartReason _reason = EClientRestartReason::ServerRestart;
    Net::AuthResponse::Timer _timer;
    TickTimer _oneSecondTimer{1000};
};
