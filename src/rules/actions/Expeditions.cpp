#include "rules/Expeditions.h"

#include <algorithm>
#include <cmath>

#include "records/Buildings.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/requests/Sea.h"
#include "rules/Action.h"
#include "rules/AdvertLimits.h"
#include "rules/Constants.h"
#include "rules/Placing.h"
#include "rules/Replacement.h"
#include "rules/Tickets.h"
#include "rules/Timers.h"

namespace Requests {

using namespace ExpeditionUtils;
using namespace ProjectUtils;

namespace {
Refusal Only(bool may) { return may ? Refusal() : ErrorConsts::REFUSED; }
Phase Now(const Farm& farm) { return PhaseOf(*farm.player.Expedition, farm.now); }
}  // namespace

// ---- filling the boxes

Refusal ExpeditionFill::May(const Farm& farm) const {
    const auto* box = FindBox(*farm.player.Expedition, Order);
    return Only(Now(farm) == Phase::StayHome && box && !box->Filled);
}
Consums ExpeditionFill::Price(const Farm& farm) const {
    if (UseTicket) return {{std::string(TicketUtils::TicketSubmarine), 1}};
    return {FindBox(*farm.player.Expedition, Order)->Price};
}
Outcome ExpeditionFill::Do(OwnFarm& farm) const {
    Expedition& expedition = *farm.player.Expedition;
    for (auto& box : expedition.Boxes) {
        if (box.Order != Order) continue;
        box.Filled = true;
        expedition.IsProbModified |= box.IsProbModified;
    }
    return {};
}

// ---- the way out

Refusal ExpeditionStart::May(const Farm& farm) const {
    return Only(Now(farm) == Phase::StayHome && FilledTime(*farm.player.Expedition) > 0);
}
Expedition ExpeditionStart::Draw(const Farm& farm, Dice& dice) const { return DrawVoyage(farm, dice); }
Outcome ExpeditionStart::Do(OwnFarm& farm, const Expedition& voyage) const {
    Outcome outcome;
    const std::int64_t hours = FilledTime(*farm.player.Expedition) / 3600;
    if (hours > farm.player.Service.ExpeditionTime) {
        farm.player.Service.ExpeditionTime = hours;
        outcome.Steps.push_back({TaskType::EXPEDITION_HOURS, hours});
    }
    outcome.Steps.push_back({TaskType::EXPEDITION_START});
    *farm.player.Expedition = voyage;
    SetPlayerCustomLong(farm, Custom::AdvSubAxelCounter, 0);
    const std::int64_t watches = std::ranges::count_if(voyage.Notes, &Note::IsDrop);
    SetPlayerCustomLong(farm, Custom::ExpeditionWatches, GetPlayerCustomLong(farm.player, Custom::ExpeditionWatches) + watches);
    return outcome;
}

// ---- the way home takes half as long, and each acceleration halves the remaining time

Refusal ExpeditionComeback::May(const Farm& farm) const { return Only(Now(farm) == Phase::InWaiting); }
Outcome ExpeditionComeback::Do(OwnFarm& farm) const {
    Expedition& expedition = *farm.player.Expedition;
    expedition.Comeback = true;
    expedition.Notes.push_back({.Time = farm.now - expedition.Timer->StartTime, .Message = "exped.returnMsg"});
    expedition.Timer = {farm.now, WayHome(expedition.Timer->Duration)};
    return {};
}

Refusal ExpeditionAxelerate::May(const Farm& farm) const {
    if (Now(farm) != Phase::InComeback) return ErrorConsts::REFUSED;
    return Adv ? AdvertLimits::MayWatch(farm, Advert::Submarine) : Refusal();
}
Consums ExpeditionAxelerate::Price(const Farm& farm) const {
    if (Adv) return {};
    return {{"ruby", std::int64_t(GetConstDouble(farm, "axelExpedPrice"))}};
}
Outcome ExpeditionAxelerate::Do(OwnFarm& farm) const {
    auto& timer = *farm.player.Expedition->Timer;
    timer.StartTime -= Remaining(timer, farm.now) / 2;
    if (Adv) AdvertLimits::CountWatched(farm, Advert::Submarine);
    return {};
}

// ---- unloading

Refusal ExpeditionComplete::May(const Farm& farm) const { return Only(Now(farm) == Phase::InHome && IsShoreFree(farm)); }
Expedition ExpeditionComplete::Draw(const Farm& farm, Dice& dice) const { return DrawBoxes(farm, dice); }
Outcome ExpeditionComplete::Do(OwnFarm& farm, const Expedition& next) const {
    const Haul haul = HaulOf(*farm.player.Expedition);
    Outcome outcome{.Gained = haul.Purse, .Steps = {{TaskType::EXPEDITION_COMPLETE}}};
    for (std::size_t i = 0; i < haul.Ashore.size(); ++i) {
        const Placing::Tile& tile = Placing::kSubmarineDropTiles[i];
        outcome.Built.push_back(Replacement::Create(farm, haul.Ashore[i].Kind, tile.x, tile.y));
        outcome.Built.back()->RemoveRewards = haul.Ashore[i].Contents;
    }
    *farm.player.Expedition = next;
    return outcome;
}

// ---- for developers: ends the search or the way home at once

Refusal ExpeditionAdmin::May(const Farm& farm) const {
    return Only(Now(farm) == Phase::InSearching || Now(farm) == Phase::InComeback);
}
Outcome ExpeditionAdmin::Do(OwnFarm& farm) const {
    auto& timer = *farm.player.Expedition->Timer;
    timer.StartTime = farm.now - timer.Duration;
    return {};
}

}  // namespace Requests
