#include "records/requests/Production.h"

#include "records/requests/Buildings.h"
#include "rules/Buffs.h"
#include "rules/Timers.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

using namespace ProjectUtils;

Refusal DisableBuffs(Call& call, const Requests::BuffsDisable& request) {
    OwnFarm later = call.farm;
    later.now += Timers::kClockGrace;
    for (const std::string& id : request.BuffIdList) BuffUtils::Expire(later, id);
    return {};
}

constexpr Handler kHandlers[] = {
    Does<Requests::SlotsProduce>,
    Does<Requests::SlotsCollect>,
    Does<Requests::SlotsCancel>,
    Does<Requests::SlotsAccelerate>,
    Does<Requests::SlotsAdvAccelerate>,
    Does<Requests::SlotsFertilize>,
    Does<Requests::SlotsBuy>,
    Does<Requests::BuildsRemoveFruitTree>,
    Does<Requests::SlotsRandAxel>,
    Does<Requests::SlotsSelectAxel>,
    On<DisableBuffs>,
};

}  // namespace

std::span<const Handler> ProductionHandlers() { return kHandlers; }

}  // namespace Server
