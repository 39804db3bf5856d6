#include <algorithm>
#include <cmath>

#include "base/Dice.h"
#include "base/Log.h"
#include "base/Lookup.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Orders.h"
#include "records/static/Static.h"
#include "rules/Constants.h"
#include "rules/Greenhouse.h"
#include "rules/Inventory.h"
#include "rules/Rewards.h"

// Events in the greenhouse: drawing the next one, and applying the answers.

namespace GreenhouseUtils {

using namespace ProjectUtils;

namespace {

using Result = Net::Static::VegetableEventAnswerResult;

// The parameters that an answer can change, by their names in the configuration. content/README.md explains their units.
struct Parameter {
    std::string_view name;
    void (*change)(Greenhouse& greenhouse, const Result& result);
};

// Makes a rate faster by that share. `seconds` is the time for one unit.
void Hasten(float& seconds, float share) { seconds /= std::max(0.1f, 1 + share); }
// Adds to the factor of result.Context, which is 1 at first.
void Shift(Dictionary<float>& factors, const Result& result) {
    const auto [factor, isNew] = factors.try_emplace(result.Context, 1.f);
    factor->second = std::max(0.f, factor->second + result.Amount);
}
std::int64_t Whole(const Result& result) { return std::int64_t(result.Amount); }

template <class Change>
void ChangeBooster(Greenhouse& greenhouse, const Result& result, Change change) {
    for (Booster& booster : greenhouse.Boosters)
        if (booster.Type == result.Context) change(booster);
}
template <class Change>
void ChangeWorker(Greenhouse& greenhouse, Change change) {
    if (greenhouse.Worker) change(*greenhouse.Worker);
}

constexpr Parameter kParameters[] = {
    {"booster.effect",
     [](Greenhouse& g, const Result& r) { ChangeBooster(g, r, [&](Booster& b) { b.Effect *= 1 + r.Amount; }); }},
    {"booster.lock", [](Greenhouse& g, const Result& r) { ChangeBooster(g, r, [](Booster& b) { b.IsAvailable = false; }); }},
    {"booster.price",
     [](Greenhouse& g, const Result& r) {
         ChangeBooster(g, r, [&](Booster& b) { b.EnergyNeeded = std::max<std::int64_t>(0, b.EnergyNeeded + Whole(r)); });
     }},
    {"booster.unlock", [](Greenhouse& g, const Result& r) { ChangeBooster(g, r, [](Booster& b) { b.IsAvailable = true; }); }},
    {"consumable.add", [](Greenhouse&, const Result&) {}},  // see GoodsOf
    {"energy.current", [](Greenhouse& g, const Result& r) { g.Energy.Current = std::max(0.f, g.Energy.Current + r.Amount); }},
    {"energy.max", [](Greenhouse& g, const Result& r) { g.Energy.Max = std::max(0.f, g.Energy.Max + r.Amount); }},
    {"energy.regen", [](Greenhouse& g, const Result& r) { Hasten(g.Energy.RegenerationSecPerUnit, r.Amount); }},
    {"event.allCurrencyReq",
     [](Greenhouse& g, const Result& r) {
         auto& factor = g.UniqueEffects.ReqCorrections.AllCurrencies;
         factor = std::max<std::int64_t>(0, factor + Whole(r));
     }},
    {"event.allReq", [](Greenhouse& g, const Result& r) { g.UniqueEffects.ReqCorrections.AllItems += Whole(r); }},
    {"event.groupProb", [](Greenhouse& g, const Result& r) { Shift(g.UniqueEffects.EventCorrections.Group, r); }},
    {"event.setNext", [](Greenhouse& g, const Result& r) { g.UniqueEffects.EventCorrections.NextEvent = r.Context; }},
    {"event.specificCurrencyReq", [](Greenhouse& g, const Result& r) { Shift(g.UniqueEffects.ReqCorrections.Currencies, r); }},
    {"event.specificProb", [](Greenhouse& g, const Result& r) { Shift(g.UniqueEffects.EventCorrections.Specific, r); }},
    {"event.specificReq", [](Greenhouse& g, const Result& r) { g.UniqueEffects.ReqCorrections.Items[r.Context] += Whole(r); }},
    {"event.typeProb", [](Greenhouse& g, const Result& r) { Shift(g.UniqueEffects.EventCorrections.Type, r); }},
    {"finish.production", [](Greenhouse&, const Result&) {}},  // see GoodsOf
    {"vegetable.corruption",
     [](Greenhouse& g, const Result& r) {
         g.Vegetable->Corruption = std::clamp(g.Vegetable->Corruption + double(r.Amount), 0., kMaxCorruption);
     }},
    {"vegetable.corruptionGrowPercent",
     [](Greenhouse& g, const Result& r) { Hasten(g.Vegetable->CorruptionSecPerUnit, r.Amount); }},
    {"vegetable.growPercentOffline",
     [](Greenhouse& g, const Result& r) { Hasten(g.Vegetable->GrowSecPerUnitOffline, r.Amount); }},
    {"vegetable.growPercentOnline", [](Greenhouse& g, const Result& r) { Hasten(g.Vegetable->GrowSecPerUnitOnline, r.Amount); }},
    {"vegetable.weight",
     [](Greenhouse& g, const Result& r) { g.Vegetable->Weight = std::max(1., g.Vegetable->Weight + double(r.Amount)); }},
    {"vegetable.weightPercent",
     [](Greenhouse& g, const Result& r) { g.Vegetable->Weight = std::max(1., g.Vegetable->Weight * (1 + double(r.Amount))); }},
    {"worker.events",
     [](Greenhouse& g, const Result& r) { ChangeWorker(g, [&](Worker& w) { w.Events += std::int32_t(r.Amount); }); }},
    {"worker.price",
     [](Greenhouse& g, const Result& r) {
         ChangeWorker(g, [&](Worker& w) { w.HirePriceCorrection += std::int32_t(r.Amount); });
     }},
};

bool IsWithin(double value, double least, double most) { return least <= value && value <= most; }

// Whether the player can use everything that the answer changes or gives. Pests, boosters and the helper come only after some
// harvests.
bool CanApply(const Farm& farm, const Vegetable& vegetable, const Answer& answer) {
    return std::ranges::all_of(answer.Results, [&](const Result& result) {
        if (result.Parameter.starts_with("vegetable.corruption")) return vegetable.IsCorruptionEnabled;
        if (result.Parameter.starts_with("booster.")) return IsUnlocked(farm, Feature::Upgrade);
        if (result.Parameter == "consumable.add" && Contains(kBoosters, result.Context)) return IsUsable(farm, result.Context);
        return !result.Parameter.starts_with("worker.") || IsUnlocked(farm, Feature::Worker);
    });
}

// The weight of the event in the draw; 0 when it can't happen now.
double Chance(const Farm& farm, const Greenhouse& greenhouse, const Event& event, const WeatherUtils::Weather& weather) {
    const Vegetable& vegetable = *greenhouse.Vegetable;
    const auto canApply = [&](const Answer& answer) { return CanApply(farm, vegetable, answer); };
    const bool fits = event.IsEnabled == "true" && Net::Static::AppliesAt(event, farm.player.Level) &&
                      event.FromHouseLevel <= greenhouse.Level && greenhouse.Level < event.ToHouseLevel &&
                      (event.VegTypes.empty() || Contains(event.VegTypes, vegetable.Type)) &&
                      IsWithin(vegetable.Corruption, event.CorruptionMin, event.CorruptionMax) &&
                      IsWithin(weather.Temperature, event.TemperatureMin, event.TemperatureMax) &&
                      IsWithin(weather.Humidity, event.HumidityMin, event.HumidityMax) &&
                      IsWithin(weather.Cloudiness, event.CloudinessMin, event.CloudinessMax) &&
                      std::ranges::all_of(event.Answers, canApply);
    if (!fits) return 0;
    const auto& changed = greenhouse.UniqueEffects.EventCorrections;
    const auto factor = [](const Dictionary<float>& factors, const std::string& key) {
        const auto found = factors.find(key);
        return found == factors.end() ? 1. : double(found->second);
    };
    return event.Prob * factor(changed.Group, event.Group) * factor(changed.Type, event.Type) *
           factor(changed.Specific, event.Id);
}

// The helper's answer to the current event. She chooses only answers that the configuration allows for her and that cost only
// energy. Empty when there is none: then the event waits for the player.
std::optional<std::int64_t> HelpersAnswer(const Farm& farm, const Greenhouse& greenhouse) {
    const Event* event = farm.config.FindEvent(greenhouse.NextEventType);
    if (!event) return {};
    if (event->Answers.empty()) return 0;
    const auto answer = std::ranges::find_if(event->Answers, [&](const Answer& one) {
        return one.ChooseWorker && one.Prices.empty() && greenhouse.Energy.Current >= float(one.EnergyPrice);
    });
    if (answer == event->Answers.end()) return {};
    return answer - event->Answers.begin();
}

}  // namespace

const Answer* AnswerOf(const Event& event, std::int64_t option) {
    return option >= 0 && std::size_t(option) < event.Answers.size() ? &event.Answers[std::size_t(option)] : nullptr;
}

void SetNextEvent(const Farm& farm, Greenhouse& greenhouse, std::int64_t from, Dice& dice) {
    const double share = GetConstDouble(farm, "vegetablesEventIntervalPoint1Prc"),
                 range = GetConstDouble(farm, "vegetablesEventIntervalPoint2Prc") - share;
    const double seconds = double(GetConstLong(farm, "vegetablesEventInterval")) * (share + range * dice.Share());
    greenhouse.NextEventTime = from + std::max<std::int64_t>(60, std::int64_t(seconds));
    greenhouse.NextEventType = std::exchange(greenhouse.UniqueEffects.EventCorrections.NextEvent, {});
    if (farm.config.FindEvent(greenhouse.NextEventType)) return;

    greenhouse.NextEventType.clear();
    const auto weather = WeatherUtils::OfDay(greenhouse.NextEventTime);
    double all = 0;
    for (const Event& event : farm.config.EventDatas) all += Chance(farm, greenhouse, event, weather);
    double place = dice.Share() * all;
    for (const Event& event : farm.config.EventDatas) {
        const double chance = Chance(farm, greenhouse, event, weather);
        if (chance <= 0) continue;
        greenhouse.NextEventType = event.Id;
        if ((place -= chance) < 0) break;
    }
}

Consequences GoodsOf(const Answer& answer) {
    Consequences consequences;
    for (const Result& result : answer.Results) {
        if (result.Parameter == "consumable.add") consequences.Gained.push_back({result.Context, Whole(result)});
        if (result.Parameter == "finish.production") consequences.FinishesProduction = true;
    }
    return consequences;
}

void Apply(Greenhouse& greenhouse, const Answer& answer) {
    for (const Result& result : answer.Results) {
        const auto* row = std::find_if(std::begin(kParameters), std::end(kParameters),
                                       [&](const Parameter& one) { return one.name == result.Parameter; });
        if (row == std::end(kParameters))
            LogLine(LogLevel::Warning, "Unknown parameter in an answer to a greenhouse event: " + result.Parameter);
        else
            row->change(greenhouse, result);
    }
}

void Resolve(const Farm& farm, Greenhouse& greenhouse, std::int64_t option, std::string_view by, std::int64_t when, Dice& dice) {
    const Event* event = farm.config.FindEvent(greenhouse.NextEventType);
    if (const Answer* answer = event ? AnswerOf(*event, option) : nullptr) {
        if (event->Type != kInteractive)
            greenhouse.Energy.Current = std::max(0.f, greenhouse.Energy.Current - float(answer->EnergyPrice));
        Apply(greenhouse, *answer);
        greenhouse.Logs.push_back({.Type = std::string(by), .Time = when, .EventId = event->Id, .Option = std::int32_t(option)});
    }
    SetNextEvent(farm, greenhouse, when, dice);
}

std::string DrawFood(const Farm& farm, Dice& dice) {
    const auto* foods = Rewards::FindGift(farm, "worker_food");
    const auto food = foods ? Rewards::Draw(farm, dice, Rewards::MadeHere(farm, foods->Gifts, 1)) : std::nullopt;
    return food ? food->Type : "";
}

void Feed(const Farm& farm, Worker& worker, Dice& dice) {
    worker.FeedingTimer = {farm.now, GetConstLong(farm, "vegetablesWorkerFeedDuration")};
    worker.NextFoodType = DrawFood(farm, dice);
}

Consequences ComeBack(const Farm& farm, Greenhouse& greenhouse, std::int64_t left, Dice& dice) {
    const Climate climate(farm);
    Consequences all;
    // Remove a vegetable that is no longer in the configuration, unless its rewards have already been drawn.
    if (greenhouse.Vegetable && !greenhouse.Rewards && !farm.config.FindVegetable(greenhouse.Vegetable->Type))
        Empty(farm, greenhouse);
    Grow(climate, greenhouse, std::min(left, farm.now));
    const float energy = greenhouse.Energy.Current;
    const double weight = greenhouse.Vegetable ? greenhouse.Vegetable->Weight : 0;
    double answers = 0;  // grams from the helper's answers, which have their own log entries
    // Replace an event and a food that are no longer in the configuration.
    if (IsGrowing(greenhouse, farm.now) && !farm.config.FindEvent(greenhouse.NextEventType))
        SetNextEvent(farm, greenhouse, std::min(left, farm.now), dice);
    if (greenhouse.Worker && !farm.config.FindProduct(greenhouse.Worker->NextFoodType))
        greenhouse.Worker->NextFoodType = DrawFood(farm, dice);
    for (std::int64_t when = 0;
         when = std::max(left, greenhouse.NextEventTime), when <= farm.now && IsEventDue(greenhouse, when);) {
        if (!IsHired(greenhouse, when) || !IsFed(greenhouse, when)) break;
        Grow(climate, greenhouse, when, false);
        const Event* event = farm.config.FindEvent(greenhouse.NextEventType);
        const auto option = HelpersAnswer(farm, greenhouse);
        if (!option) break;
        if (const Answer* answer = AnswerOf(*event, *option)) {
            const Consequences more = GoodsOf(*answer);
            for (const auto& goods : more.Gained) Inventory::AddTo(all.Gained, goods);
            all.FinishesProduction |= more.FinishesProduction;
        }
        const double before = greenhouse.Vegetable->Weight;
        Resolve(farm, greenhouse, *option, VegetableLogType::kWorkerEvent, when, dice);
        answers += greenhouse.Vegetable->Weight - before;
        Worker& worker = *greenhouse.Worker;
        const auto since = std::count_if(greenhouse.Logs.begin(), greenhouse.Logs.end(), [&](const auto& entry) {
            return entry.Type == VegetableLogType::kWorkerEvent && entry.Time >= worker.FeedingTimer.StartTime;
        });
        if (since >= worker.Events) worker.FeedingTimer.Duration = when - worker.FeedingTimer.StartTime;  // needs food again
    }
    Grow(climate, greenhouse, farm.now, false);
    greenhouse.Energy.OfflineDelta = std::max(0.f, greenhouse.Energy.Current - energy);
    const double grown = greenhouse.Vegetable ? greenhouse.Vegetable->Weight - weight - answers : 0;
    if (grown < 1) return all;
    auto& logs = greenhouse.Logs;  // merge consecutive entries, for players who log in often
    if (logs.empty() || logs.back().Type != VegetableLogType::kOfflineGrow)
        logs.push_back({.Type = std::string(VegetableLogType::kOfflineGrow)});
    logs.back().Time = farm.now;
    logs.back().WeightDelta += float(grown);
    return all;
}

}  // namespace GreenhouseUtils
