#include "records/requests/Player.h"

#include "base/Lookup.h"
#include "records/requests/Production.h"
#include "records/static/Orders.h"
#include "rules/Buffs.h"
#include "rules/GuideSteps.h"
#include "rules/Names.h"
#include "rules/Timers.h"
#include "server/Days.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

using namespace ProjectUtils;

Refusal Ping(Call&, const Requests::PlayerPing&) { return {}; }

Refusal Save(Call& call, const Requests::SessionSave&) {
    call.farm.player.Service.LastExit = call.world.clock.Now();
    return {};
}

Answer<Requests::PlayerUpdateCountersAndTimers> UpdateCountersAndTimers(Call& call,
                                                                        const Requests::PlayerUpdateCountersAndTimers&) {
    Requests::PlayerUpdateCountersAndTimersResponse news;
    if (Refusal refusal = Days::Start(call.world, call.account, call.farm, news)) return refusal;
    return news;
}

Refusal CacheCleared(Call& call, const Requests::PlayerCacheCleared&) {
    call.farm.player.Service.ClearPlayerData = call.farm.player.Service.ClearStaticData = false;
    return {};
}

// Moves a guest's farm to the store account that has just signed in.
Refusal ChangeID(Call& call, const Requests::PlayerChangeID& request) {
    if (!call.world.store.Vouches(request.NewUid, call.token)) return ErrorConsts::REFUSED;
    const Account* owner = call.world.FindByLogin(request.NewUid);
    if (!owner) call.world.ChangeLogin(call.account, request.NewUid);
    return owner && owner != &call.account ? ErrorConsts::Player::ID_TAKEN : Refusal();
}

Refusal ChangeName(Call& call, const Requests::PlayerChangeName& request) {
    if (!Names::IsAllowed(request.Name)) return ErrorConsts::REFUSED;
    call.farm.player.Name = request.Name;
    return {};
}

Refusal Step(Call& call, const Requests::PlayerStep& request) {
    if (!IsGuideStep(request.Id)) return ErrorConsts::REFUSED;
    auto& done = call.farm.player.Oneoff;
    if (!Contains(done, request.Id)) done.push_back(request.Id);
    return {};
}

Refusal DisableBuffs(Call& call, const Requests::BuffsDisable& request) {
    OwnFarm later = call.farm;
    later.now += Timers::kClockGrace;
    for (const std::string& id : request.BuffIdList) BuffUtils::Expire(later, id);
    return {};
}

Refusal NullMe(Call& call, const Requests::PlayerNullMe&) {
    call.world.Delete(call.account);
    return {};
}

constexpr Handler kHandlers[] = {
    On<Ping, Access::Reads>,
    On<Save>,
    On<UpdateCountersAndTimers>,
    On<CacheCleared>,
    On<ChangeID, Access::Owner>,
    On<ChangeName>,
    On<Step>,
    On<DisableBuffs>,
    On<NullMe, Access::Owner>,
};

}  // namespace

std::span<const Handler> PlayerHandlers() { return kHandlers; }

}  // namespace Server
