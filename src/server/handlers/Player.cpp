#include "records/requests/Player.h"

#include <algorithm>

#include "server/Days.h"
#include "server/handlers/Handlers.h"

namespace {

Refusal Ping(Call&, const Requests::PlayerPing&) { return {}; }

Refusal Save(Call& call, const Requests::SessionSave&) {
    call.farm.player.Service.LastExit = call.world.clock.Now();
    return {};
}

Refusal UpdateCountersAndTimers(Call& call, const Requests::PlayerUpdateCountersAndTimers&) {
    Requests::PlayerUpdateCountersAndTimersResponse news;
    if (Refusal refusal = Days::Start(call.world, call.account, call.farm, news)) return refusal;
    call.Reply(news);
    return {};
}

Refusal CacheCleared(Call& call, const Requests::PlayerCacheCleared&) {
    call.farm.player.Service.ClearPlayerData = call.farm.player.Service.ClearStaticData = false;
    return {};
}

// A guest's farm goes to the store account that has just signed in.
Refusal ChangeID(Call& call, const Requests::PlayerChangeID& request) {
    if (!call.world.store.HasSignedIn(request.NewUid)) return ErrorConsts::REFUSED;
    if (call.world.FindByLogin(request.NewUid)) return ErrorConsts::Player::ID_TAKEN;
    call.world.ChangeLogin(call.account, request.NewUid);
    return {};
}

Refusal ChangeName(Call& call, const Requests::PlayerChangeName& request) {
    constexpr std::size_t kLongest = 80;
    const auto& name = request.Name;
    const bool printable =
        std::none_of(name.begin(), name.end(), [](unsigned char letter) { return letter < 0x20 || letter == 0x7f; });
    if (name.find_first_not_of(' ') == name.npos || name.size() > kLongest || !printable) return ErrorConsts::REFUSED;
    call.farm.player.Name = name;
    return {};
}

Refusal NullMe(Call& call, const Requests::PlayerNullMe&) {
    call.world.Delete(call.account);
    return {};
}

constexpr Handler kHandlers[] = {
    On<Ping, Access::Reads>, On<Save>, On<UpdateCountersAndTimers>, On<CacheCleared>, On<ChangeID>, On<ChangeName>, On<NullMe>,
};

}  // namespace

std::span<const Handler> PlayerHandlers() { return kHandlers; }
