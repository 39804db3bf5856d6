#include "game/net/MessageRestart.h"

#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/net/Operation.h"

Object* MessageRestart::Show(Object& slot, EClientRestartReason reason, std::int32_t duration) {
    Object* message = Templates::Make("message_restart", &slot);
    if (message) message->Add<MessageRestart>().Init(reason, duration);
    return message;
}

void MessageRestart::Init(EClientRestartReason reason, std::int32_t duration) {
    _reason = reason;
    if (reason != EClientRestartReason::ServerRestart) duration = ProjectUtils::GetConstInt("restartTimerDuration");
    _timer = {GameClock::Now(), duration == 0 ? 30 : duration};
    _oneSecondTimer.Add<&MessageRestart::OneSecondUpdate>(this);
    _oneSecondTimer.Start();
    OneSecondUpdate();
}

void MessageRestart::OneSecondUpdate() {
    const bool known = _reason == EClientRestartReason::ServerRestart;
    constexpr std::string_view kOther = "restart.other.message";
    Host()
        .Need<Label>("Description")
        .SetText(known                          ? LocalizeManager::Get("restart.server.message", {{"time", ""}})
                 : LocalizeManager::Has(kOther) ? LocalizeManager::Get(kOther)
                                                : "No Reason");
    Host().Need<Label>("Timer").SetText(known ? ProjectUtils::ParseTimeGood(ProjectUtils::Remaining(_timer), true) : "");
    if (!ProjectUtils::IsExpired(_timer)) return;
    _oneSecondTimer.Stop();
    Operations::Restart();
}
