#include "rules/Greenhouse.h"

#include "base/Lookup.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/requests/Greenhouse.h"
#include "records/static/Static.h"
#include "rules/Action.h"
#include "rules/AdvertLimits.h"
#include "rules/Inventory.h"
#include "rules/Rewards.h"
#include "rules/Slots.h"

namespace Requests {

using namespace GreenhouseUtils;
using namespace ProjectUtils;
namespace Errors = ErrorConsts::Vegetables;

namespace {

// A copy of the greenhouse, updated to the current time.
Greenhouse Now(const Farm& farm, std::int64_t bid) {
    Greenhouse greenhouse = *Find(farm.player, bid);
    Grow(Climate(farm), greenhouse, farm.now);
    greenhouse.Energy.OfflineDelta = 0;
    return greenhouse;
}

Refusal MayTend(const Farm& farm, std::int64_t bid) {
    const auto greenhouse = Find(farm.player, bid);
    if (!greenhouse) return Errors::GREENHOUSE_NOT_EXISTS;
    if (!greenhouse->Vegetable) return Errors::GREENHOUSE_IS_EMPTY;
    return IsGrowing(*greenhouse, farm.now) ? Refusal() : Refusal(Errors::GROWING_IS_FINISHED);
}

Outcome Put(OwnFarm& farm, const Greenhouse& greenhouse) {
    // Null if the server's answer has an unknown id.
    if (const auto mine = Find(farm.player, greenhouse.Bid)) *mine = greenhouse;
    return {};
}

const Event* CurrentEvent(const Farm& farm, std::int64_t bid) {
    const auto greenhouse = Find(farm.player, bid);
    return greenhouse ? farm.config.FindEvent(greenhouse->NextEventType) : nullptr;
}

}  // namespace

// ---- planting

Refusal GreenhousePlantVegetable::May(const Farm& farm) const {
    const auto greenhouse = Find(farm.player, Bid);
    if (!greenhouse) return Errors::GREENHOUSE_NOT_EXISTS;
    if (greenhouse->Vegetable) return Errors::GREENHOUSE_IS_OCCUPIED;
    return IsSeed(farm.config, SeedId) ? Refusal() : Refusal(Errors::VEGETABLE_NOT_EXISTS);
}
Consums GreenhousePlantVegetable::Price(const Farm&) const { return {{SeedId, 1}}; }
Greenhouse GreenhousePlantVegetable::Draw(const Farm& farm, Dice& dice) const {
    Greenhouse greenhouse = Now(farm, Bid);
    Plant(farm, greenhouse, *VegetableOf(farm.config, SeedId), dice);
    return greenhouse;
}
Outcome GreenhousePlantVegetable::Do(OwnFarm& farm, const Greenhouse& planted) const { return Put(farm, planted); }

// ---- energy and boosters

Refusal GreenhouseUseBooster::May(const Farm& farm) const {
    if (Refusal refusal = MayTend(farm, Bid)) return refusal;
    const Greenhouse greenhouse = Now(farm, Bid);
    if (Slot < 0 || std::size_t(Slot) >= greenhouse.Boosters.size()) return Errors::NO_SUCH_BOOSTER;
    const Booster& booster = greenhouse.Boosters[std::size_t(Slot)];
    if (!booster.IsAvailable) return Errors::BOOSTER_UNAVAILABLE;
    if (greenhouse.Energy.Current < float(booster.EnergyNeeded)) return Errors::NOT_ENOUGH_ENERGY;
    return IsAds ? AdvertLimits::MayWatch(farm, Advert::Booster) : Refusal();
}
Consums GreenhouseUseBooster::Price(const Farm& farm) const {
    return IsAds ? Consums() : Consums{{Find(farm.player, Bid)->Boosters[std::size_t(Slot)].Type, 1}};
}
Greenhouse GreenhouseUseBooster::Draw(const Farm& farm, Dice&) const {
    Greenhouse greenhouse = Now(farm, Bid);
    const Booster& booster = greenhouse.Boosters[std::size_t(Slot)];
    greenhouse.Energy.Current -= float(booster.EnergyNeeded);
    UseBooster(greenhouse, booster);
    greenhouse.Logs.push_back({.Type = std::string(VegetableLogType::kBooster), .Time = farm.now, .BoosterType = booster.Type});
    return greenhouse;
}
Outcome GreenhouseUseBooster::Do(OwnFarm& farm, const Greenhouse& changed) const {
    if (IsAds) AdvertLimits::CountWatched(farm, Advert::Booster);
    return Put(farm, changed);
}

// An advert can only pay for kWaterForAdvert.
Refusal GreenhouseRefillEnergy::May(const Farm& farm) const {
    if (Refusal refusal = MayTend(farm, Bid)) return refusal;
    if (!IsWater(ItemType) || (IsAds && ItemType != kWaterForAdvert)) return ErrorConsts::Trades::INCORRECT_PRODUCT;
    return IsAds ? AdvertLimits::MayWatch(farm, Advert::Energy) : Refusal();
}
Consums GreenhouseRefillEnergy::Price(const Farm&) const { return IsAds ? Consums() : Consums{{ItemType, 1}}; }
Outcome GreenhouseRefillEnergy::Do(OwnFarm& farm) const {
    Greenhouse greenhouse = Now(farm, Bid);
    greenhouse.Energy.Current += float(EnergyIn(farm, ItemType));  // may exceed the maximum
    if (IsAds) AdvertLimits::CountWatched(farm, Advert::Energy);
    return Put(farm, greenhouse);
}

// ---- events

Refusal GreenhouseResolveEvent::May(const Farm& farm) const {
    if (Refusal refusal = MayTend(farm, Bid)) return refusal;
    const Greenhouse greenhouse = Now(farm, Bid);
    const Event* event = farm.config.FindEvent(greenhouse.NextEventType);
    if (!event) return Errors::NO_CURRENT_EVENT;
    if (!IsEventDue(greenhouse, farm.now)) return Errors::INCORRECT_EVENT_TIMING;
    if (event->Type == kInteractive) return OptionIndex == 0 ? Refusal() : Refusal(Errors::INCORRECT_EVENT_OPTION);
    const Answer* answer = AnswerOf(*event, OptionIndex);
    if (!answer) return Errors::INCORRECT_EVENT_OPTION;
    return greenhouse.Energy.Current < float(answer->EnergyPrice) ? Refusal(Errors::NOT_ENOUGH_ENERGY) : Refusal();
}
Consums GreenhouseResolveEvent::Price(const Farm& farm) const {
    const Event* event = CurrentEvent(farm, Bid);
    const Answer* answer = event && event->Type != kInteractive ? AnswerOf(*event, OptionIndex) : nullptr;
    return answer ? CalculateEventAnswerPrice(farm, *Find(farm.player, Bid), *answer) : Consums();
}
Greenhouse GreenhouseResolveEvent::Draw(const Farm& farm, Dice& dice) const {
    Greenhouse greenhouse = Now(farm, Bid);
    Resolve(farm, greenhouse, OptionIndex, VegetableLogType::kPlayerEvent, farm.now, dice);
    return greenhouse;
}
Outcome GreenhouseResolveEvent::Do(OwnFarm& farm, const Greenhouse& changed) const {
    Outcome outcome;
    const Event* event = CurrentEvent(farm, Bid);
    if (const Answer* answer = event ? AnswerOf(*event, OptionIndex) : nullptr) {
        const Consequences consequences = GoodsOf(*answer);
        outcome.Gained = consequences.Gained;
        if (consequences.FinishesProduction) SlotUtils::FinishAllProduction(farm);
    }
    Put(farm, changed);
    return outcome;
}

// ---- the helper

Refusal GreenhouseHireWorker::May(const Farm& farm) const {
    if (Refusal refusal = MayTend(farm, Bid)) return refusal;
    if (!IsUnlocked(farm, Feature::Worker)) return Errors::WORKER_IS_NOT_AVAILABLE_YET;
    const Greenhouse& greenhouse = *Find(farm.player, Bid);
    if (!greenhouse.Worker || OfferOf(farm, greenhouse, OfferId).Seconds <= 0) return Errors::WORKER_UNAVAILABLE;
    return IsHired(greenhouse, farm.now) ? Refusal(Errors::WORKER_ALREADY_HIRED) : Refusal();
}
Consums GreenhouseHireWorker::Price(const Farm& farm) const { return {OfferOf(farm, *Find(farm.player, Bid), OfferId).Price}; }
Worker GreenhouseHireWorker::Draw(const Farm& farm, Dice& dice) const {
    const Greenhouse& greenhouse = *Find(farm.player, Bid);
    Worker worker = *greenhouse.Worker;
    worker.HiringTimer = {farm.now, OfferOf(farm, greenhouse, OfferId).Seconds};
    worker.FeedingTimer = {};  // the helper must be fed before she works
    if (worker.NextFoodType.empty()) worker.NextFoodType = DrawFood(farm, dice);
    return worker;
}
Outcome GreenhouseHireWorker::Do(OwnFarm& farm, const Worker& hired) const {
    Find(farm.player, Bid)->Worker = hired;
    return {};
}

Refusal GreenhouseFeedWorker::May(const Farm& farm) const {
    if (Refusal refusal = MayTend(farm, Bid)) return refusal;
    const Greenhouse& greenhouse = *Find(farm.player, Bid);
    if (!IsHired(greenhouse, farm.now) || greenhouse.Worker->NextFoodType.empty()) return Errors::WORKER_NOT_HIRED;
    return IsFed(greenhouse, farm.now) ? Refusal(Errors::WORKER_ALREADY_FED) : Refusal();
}
Consums GreenhouseFeedWorker::Price(const Farm& farm) const { return {{Find(farm.player, Bid)->Worker->NextFoodType, 1}}; }
Worker GreenhouseFeedWorker::Draw(const Farm& farm, Dice& dice) const {
    Worker worker = *Find(farm.player, Bid)->Worker;
    Feed(farm, worker, dice);
    return worker;
}
Outcome GreenhouseFeedWorker::Do(OwnFarm& farm, const Worker& fed) const {
    Find(farm.player, Bid)->Worker = fed;
    return {};
}

// ---- upgrading the greenhouse

Refusal GreenhouseUpgrade::May(const Farm& farm) const {
    const auto greenhouse = Find(farm.player, Bid);
    if (!greenhouse) return Errors::GREENHOUSE_NOT_EXISTS;
    if (!IsUnlocked(farm, Feature::Upgrade)) return Errors::GREENHOUSE_UPGRADE_NOT_AVAILABLE_YET;
    const auto* next = NextLevel(farm.config, *greenhouse);
    return next && !next->Prices.empty() ? Refusal() : Refusal(Errors::GREENHOUSE_AT_MAX_LEVEL);
}
Consums GreenhouseUpgrade::Price(const Farm& farm) const { return NextLevel(farm.config, *Find(farm.player, Bid))->Prices; }
Greenhouse GreenhouseUpgrade::Draw(const Farm& farm, Dice&) const {
    Greenhouse greenhouse = Now(farm, Bid);
    GreenhouseUtils::Upgrade(farm, greenhouse);
    return greenhouse;
}
Outcome GreenhouseUpgrade::Do(OwnFarm& farm, const Greenhouse& upgraded) const { return Put(farm, upgraded); }

// ---- the harvest

Refusal GreenhouseGenerateRewards::May(const Farm& farm) const {
    const auto greenhouse = Find(farm.player, Bid);
    if (!greenhouse) return Errors::GREENHOUSE_NOT_EXISTS;
    if (!greenhouse->Vegetable) return Errors::GREENHOUSE_IS_EMPTY;
    if (greenhouse->Rewards) return Errors::REWARDS_ALREADY_CALCULATED;
    return IsGrowing(*greenhouse, farm.now) ? Refusal(Errors::GROWING_IS_NOT_FINISHED) : Refusal();
}
Consums GreenhouseGenerateRewards::Draw(const Farm& farm, Dice& dice) const { return DrawRewards(farm, Now(farm, Bid), dice); }
Outcome GreenhouseGenerateRewards::Do(OwnFarm& farm, const Consums& rewards) const {
    Greenhouse greenhouse = Now(farm, Bid);
    greenhouse.Rewards = rewards;
    return Put(farm, greenhouse);
}

Refusal GreenhouseCollectVegetable::May(const Farm& farm) const {
    const auto greenhouse = Find(farm.player, Bid);
    if (!greenhouse) return Errors::GREENHOUSE_NOT_EXISTS;
    if (!greenhouse->Vegetable) return Errors::GREENHOUSE_IS_EMPTY;
    return greenhouse->Rewards ? Refusal() : Refusal(Errors::REWARDS_NOT_AVAILABLE);
}
Net::AuthResponse::ReciveDataCollectVegetable GreenhouseCollectVegetable::Draw(const Farm& farm, Dice&) const {
    const auto& known = farm.player.Vegetables;
    Reply reply{Now(farm, Bid), known->PersonalBest, std::int32_t(known->CollectedVegetablesCount + 1)};
    const Vegetable& vegetable = *reply.Greenhouse.Vegetable;
    auto& best = reply.PersonalBest[vegetable.Type];
    if (const auto weight = std::int64_t(vegetable.Weight); weight > best.Weight)
        best = {weight, farm.now, std::string(WeatherUtils::SeasonName(WeatherUtils::SeasonNumber(vegetable.LastUpdate)))};
    Empty(farm, reply.Greenhouse);
    return reply;
}
Outcome GreenhouseCollectVegetable::Do(OwnFarm& farm, const Reply& reply) const {
    Outcome outcome;
    outcome.Gained = Find(farm.player, Bid)->Rewards.value_or(Consums());
    farm.player.Vegetables->PersonalBest = reply.PersonalBest;
    farm.player.Vegetables->CollectedVegetablesCount = reply.CollectedVegetablesCount;
    Put(farm, reply.Greenhouse);
    return outcome;
}

// ---- ratings

Refusal GreenhouseGetRatingReward::May(const Farm&) const { return {}; }
Outcome GreenhouseGetRatingReward::Do(OwnFarm& farm) const {
    Outcome outcome;
    std::erase_if(farm.player.Vegetables->RatingRewards, [&](const auto& reward) {
        if (!Contains(RewardIdList, reward.Id)) return false;
        for (const auto& one : reward.List) Inventory::AddTo(outcome.Gained, one);
        for (const auto& greenhouse : farm.player.Vegetables->Greenhouses)  // ends its part in that contest
            if (!reward.LocalRatingId.empty() && greenhouse->LocalRatingId == reward.LocalRatingId)
                greenhouse->LocalRatingId.clear();
        return true;
    });
    return outcome;
}

}  // namespace Requests
