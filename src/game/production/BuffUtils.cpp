#include "game/production/BuffUtils.h"

#include <algorithm>

#include "game/core/EventManager.h"
#include "game/core/FlagOfThisRun.h"
#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ProductionEvents.h"
#include "game/core/events/ShopEvents.h"
#include "game/net/Operation.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/requests/Production.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"

namespace BuffUtils {

namespace {
FlagOfThisRun waitResponse;
}

bool ExistPlayerBuffs() {
    const Farm farm = MyFarm();
    return std::ranges::any_of(farm.player.Buffs,
                               [&](const BuffPtr& buff) { return buff->IsActive && farm.config.FindBuff(buff->BuffInfoId); });
}

bool ExistPlayerAdsBuff() { return ExistPlayerAdsBuff(MyFarm()); }

void BuffExpire(const BuffPtr& buff, Callback<> end, Failure failed) {
    using ProjectUtils::CallbackCheck;
    if (CallbackCheck(waitResponse, ErrorConsts::ALREADY_WAITING, failed) || CallbackCheck(!buff, "buff == null", failed) ||
        CallbackCheck(Session::OnFriendFarm(), ErrorConsts::ON_FRIEND_FARM, failed))
        return;
    const auto* data = MyFarm().config.FindBuff(buff->BuffInfoId);
    if (CallbackCheck(!data, "buffData == null", failed) ||
        CallbackCheck(data->ExpirationType == "timer" && ProjectUtils::IsInProgress(buff->ExpirationTimer), "buff active now!",
                      failed))
        return;
    waitResponse = true;
    buff->IsActive = false;
    EventManager::TriggerEvent(E_BuffUpdate{buff});
    SendOperation(
        Requests::BuffsDisable{{buff->BuffInfoId}},
        [buff, end, adverts = data->Type == "noads"] {
            waitResponse = false;
            std::erase(MyFarm().player.Buffs, buff);
            EventManager::TriggerEvent(E_BuffUpdate{buff});
            if (adverts) EventManager::TriggerEvent(E_BankUpdate{});
            end();
        },
        [buff, failed](const OpError* error) {
            waitResponse = false;
            buff->IsActive = true;
            EventManager::TriggerEvent(E_BuffUpdate{buff});
            failed(error);
        });
}

}  // namespace BuffUtils
