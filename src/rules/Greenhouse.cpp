#include "rules/Greenhouse.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/Dice.h"
#include "base/Lookup.h"
#include "records/Player.h"
#include "records/static/Static.h"
#include "rules/Constants.h"
#include "rules/Days.h"
#include "rules/Inventory.h"
#include "rules/PlayerIds.h"
#include "rules/Rewards.h"
#include "rules/Timers.h"

namespace GreenhouseUtils {

using namespace ProjectUtils;

namespace {

constexpr std::int64_t kHour = 3600;

// Converts to an integer of at least `least`. Also safe for infinity and NaN, which mistakes in the configuration can cause.
std::int64_t AtLeast(std::int64_t least, double amount) {
    if (!(amount > double(least))) return least;
    return amount < 1e15 ? std::int64_t(amount) : std::int64_t(1e15);
}

std::array<bool, 4> Enabled(const Net::Static::GreenhouseData& level) {
    return {level.Booster1Enabled, level.Booster2Enabled, level.Booster3Enabled, level.Booster4Enabled};
}

template <class Map>
auto Or(const Map& map, const std::string& key, typename Map::mapped_type otherwise) {
    const auto found = map.find(key);
    return found == map.end() ? otherwise : found->second;
}

}  // namespace

bool IsUnlocked(const Farm& farm, Feature feature) {
    constexpr std::string_view kNeeded[] = {"vegetablesCorruptionMinPlanting", "vegetablesUpgradeMinPlanting",
                                            "vegetablesWorkerMinPlanting"};
    return farm.player.Vegetables->CollectedVegetablesCount >= GetConstLong(farm, kNeeded[int(feature)]);
}
bool IsWater(std::string_view product) { return Contains(kWaterPacks, product); }
std::int64_t EnergyIn(const Farm& farm, std::string_view water) {
    return GetConstLong(farm, "vegetablesEnergyRefillItem_" + std::string(water));
}

std::shared_ptr<Greenhouse> Find(const Net::AuthResponse::Player& player, std::int64_t bid) {
    for (const auto& greenhouse : player.Vegetables->Greenhouses)
        if (greenhouse->Bid == bid) return greenhouse;
    return nullptr;
}
bool IsGrowing(const Greenhouse& greenhouse, std::int64_t now) {
    return greenhouse.Vegetable && IsInProgress(greenhouse.Vegetable->ExpirationTimer, now);
}
bool IsEventDue(const Greenhouse& greenhouse, std::int64_t now) {
    return IsGrowing(greenhouse, now) && !greenhouse.NextEventType.empty() && now >= greenhouse.NextEventTime;
}
bool IsHired(const Greenhouse& greenhouse, std::int64_t now) {
    return greenhouse.Worker && IsInProgress(greenhouse.Worker->HiringTimer, now);
}
bool IsFed(const Greenhouse& greenhouse, std::int64_t now) {
    return greenhouse.Worker && IsInProgress(greenhouse.Worker->FeedingTimer, now);
}

// ---- changes over time

double SecondsPerGram(const Climate& climate, const Vegetable& vegetable, std::int64_t when, bool online) {
    const float seconds = online ? vegetable.GrowSecPerUnitOnline : vegetable.GrowSecPerUnitOffline;
    return std::max(1., double(seconds) * (1 - double(climate.On(when, online).Sum())));
}

void Grow(const Climate& climate, Greenhouse& greenhouse, std::int64_t until, bool online) {
    Recover(greenhouse.Energy, until);
    if (!greenhouse.Vegetable) return;
    Vegetable& vegetable = *greenhouse.Vegetable;
    until = std::min(until, vegetable.ExpirationTimer.StartTime + vegetable.ExpirationTimer.Duration);
    while (vegetable.LastUpdate < until) {
        const std::int64_t end = std::min(until, GetDayBegin(vegetable.LastUpdate) + kDay);  // the weather changes at midnight
        double seconds = double(end - vegetable.LastUpdate);
        if (vegetable.IsCorruptionEnabled && vegetable.CorruptionSecPerUnit > 0) {
            const double perUnit = vegetable.CorruptionSecPerUnit;
            seconds = std::min(seconds, (kMaxCorruption - vegetable.Corruption) * perUnit);  // growth stops at kMaxCorruption
            vegetable.Corruption = std::min(vegetable.Corruption + seconds / perUnit, kMaxCorruption);
        }
        vegetable.Weight += seconds / SecondsPerGram(climate, vegetable, vegetable.LastUpdate, online);
        vegetable.LastUpdate = end;
    }
}

float Recover(Energy& energy, std::int64_t until) {
    if (energy.LastUpdate >= until || energy.RegenerationSecPerUnit <= 0) return 0;
    const double gain = double(until - energy.LastUpdate) / double(energy.RegenerationSecPerUnit);
    energy.LastUpdate = until;
    if (energy.Current >= energy.Max) return 0;
    const float before = energy.Current;
    energy.Current = std::min(float(double(before) + gain), energy.Max);
    return energy.Current - before;
}

// ---- appearance

const Stage* StageOf(const Net::Static::VegetableData& kind, double weight) {
    const Stage* smallest = nullptr;
    for (const Stage& stage : kind.Stages) {
        if (stage.WeightFrom <= weight && weight < stage.WeightTo) return &stage;
        if (!smallest || stage.WeightTo < smallest->WeightTo) smallest = &stage;
    }
    return smallest;
}
const Stage* StageOf(const Net::Static::Static& config, const Greenhouse& greenhouse) {
    const auto* kind = greenhouse.Vegetable ? config.FindVegetable(greenhouse.Vegetable->Type) : nullptr;
    return kind ? StageOf(*kind, greenhouse.Vegetable->Weight) : nullptr;
}

float GetScaleByWeight(const Stage& stage, double weight) {
    const double range = double(stage.WeightTo) - stage.WeightFrom;
    const double share = range > 0 ? std::clamp((weight - stage.WeightFrom) / range, 0., 1.) : 0;
    return stage.ScaleFrom + (stage.ScaleTo - stage.ScaleFrom) * float(share);
}

// ---- prices

Consums CalculateEventAnswerPrice(const Farm& farm, const Greenhouse& greenhouse, const Answer& answer) {
    const auto& changed = greenhouse.UniqueEffects.ReqCorrections;
    Consums price;
    for (const auto& [type, amount] : answer.Prices) {
        const float factor = Or(changed.Currencies, type, 1.f) * float(changed.AllCurrencies);
        if (type == "coins")
            price.push_back(
                {type,
                 AtLeast(1, RoundToDigits(double(AtLeast(1, GetCoinsMultiplierPerLevel(farm) * double(factor) * double(amount))),
                                          2))});
        else if (type == "ruby")
            price.push_back({type, AtLeast(1, std::ceil(factor * float(amount)))});
        else
            price.push_back(
                {type, std::max<std::int64_t>(1, changed.AllItems + Or(changed.Items, type, std::int64_t(0)) + amount)});
    }
    return price;
}

const Net::Static::GreenhouseData* NextLevel(const Net::Static::Static& config, const Greenhouse& greenhouse) {
    return config.FindGreenhouse(greenhouse.Level + 1);
}

std::int64_t BoosterLevel(const Net::Static::Static& config, std::string_view booster) {
    const auto kind = std::size_t(std::ranges::find(kBoosters, booster) - std::begin(kBoosters));
    if (kind == std::size(kBoosters)) return 0;
    for (std::int64_t level = 1; const auto* data = config.FindGreenhouse(level); ++level)
        if (Enabled(*data)[kind]) return level;
    return 0;
}

bool IsUsable(const Farm& farm, std::string_view booster) {
    const auto hasPlace = [&](const auto& greenhouse) {
        return std::ranges::any_of(greenhouse->Boosters,
                                   [&](const Booster& place) { return place.Type == booster && place.IsAvailable; });
    };
    return IsUnlocked(farm, Feature::Upgrade) && std::ranges::any_of(farm.player.Vegetables->Greenhouses, hasPlace);
}

Offer OfferOf(const Farm& farm, const Greenhouse& greenhouse, std::int64_t number) {
    if (number < 1 || number > kOffers) return {};
    const std::string place = std::to_string(number);
    const std::int64_t rubies = GetConstLong(farm, "vegetablesWorkerHirePrice" + place) +
                                (greenhouse.Worker ? greenhouse.Worker->HirePriceCorrection : 0);
    std::int64_t seconds = GetConstLong(farm, "vegetablesWorkerHireDuration" + place);
    if (number == kOffers && greenhouse.Vegetable)
        seconds = std::max(seconds, GetTimeLeft(greenhouse.Vegetable->ExpirationTimer, farm.now));
    return {seconds, {"ruby", std::max<std::int64_t>(0, rubies)}};
}

// ---- building, planting, harvesting

Greenhouse Build(const Farm& farm, std::int64_t bid) {
    Greenhouse greenhouse{.Bid = bid, .Level = 1};
    ApplyLevel(farm, greenhouse);
    greenhouse.Energy.Current = greenhouse.Energy.Max;
    greenhouse.Energy.LastUpdate = farm.now;
    return greenhouse;
}

void ApplyLevel(const Farm& farm, Greenhouse& greenhouse) {
    const auto* level = farm.config.FindGreenhouse(greenhouse.Level);
    if (!level) return;
    greenhouse.Energy.Max = level->MaxEnergy;
    greenhouse.Energy.RegenerationSecPerUnit = level->RefillEnergy > 0 ? float(kHour) / level->RefillEnergy : 0;
    const auto enabled = Enabled(*level);
    greenhouse.Boosters.clear();
    for (std::size_t i = 0; i < std::size(kBoosters); ++i) {
        const std::string type(kBoosters[i]);
        greenhouse.Boosters.push_back({type, enabled[i], GetConstLong(farm, "vegetablesBoosterEnergy_" + type),
                                       float(GetConstDouble(farm, "vegetablesBoosterEffect_" + type))});
    }
}

void Upgrade(const Farm& farm, Greenhouse& greenhouse) {
    const auto* before = farm.config.FindGreenhouse(greenhouse.Level);
    const auto* next = NextLevel(farm.config, greenhouse);
    if (!next) return;
    ++greenhouse.Level;
    if (!before) return ApplyLevel(farm, greenhouse);
    greenhouse.Energy.Max += next->MaxEnergy - before->MaxEnergy;
    if (next->RefillEnergy > 0) greenhouse.Energy.RegenerationSecPerUnit *= before->RefillEnergy / next->RefillEnergy;
    const auto had = Enabled(*before), has = Enabled(*next);
    for (Booster& booster : greenhouse.Boosters)
        for (std::size_t i = 0; i < std::size(kBoosters); ++i)
            if (booster.Type == kBoosters[i] && has[i] && !had[i]) booster.IsAvailable = true;
}

bool IsSeed(const Net::Static::Static& config, std::string_view product) {
    const auto* data = config.FindProduct(product);
    return data && data->ResourceType == "seeds";
}
const Net::Static::VegetableData* VegetableOf(const Net::Static::Static& config, std::string_view seed) {
    if (!IsSeed(config, seed)) return nullptr;
    const auto& rewards = config.FindProduct(seed)->Rewards;
    return rewards.empty() ? nullptr : config.FindVegetable(rewards.front().Type);
}

void Plant(const Farm& farm, Greenhouse& greenhouse, const Net::Static::VegetableData& kind, Dice& dice) {
    Empty(farm, greenhouse);
    Recover(greenhouse.Energy, farm.now);
    greenhouse.Logs.clear();
    greenhouse.Worker = Worker{.NextFoodType = DrawFood(farm, dice), .Events = GetConstInt(farm, "vegetablesWorkerEvents")};

    const auto* level = farm.config.FindGreenhouse(greenhouse.Level);
    const auto& known = farm.player.Vegetables;
    const auto faster = [](float seconds, float bonus) { return std::max(1.f, seconds - bonus); };
    Vegetable& vegetable = greenhouse.Vegetable.emplace();
    vegetable.Type = kind.Id;
    vegetable.ExpirationTimer = {farm.now, GetConstLong(farm, "vegetablesGrowDuration")};
    vegetable.Weight = kind.StartWeight + (level ? level->StartWeightBonus : 0);
    if (known->PersonalBest.contains(kind.Id)) vegetable.Weight += kind.StartWeightReplantBonus;  // not the first of its kind
    vegetable.GrowSecPerUnitOnline = faster(kind.StartGrowSecPerUnitOnline, level ? level->StartGrowSecPerUnitOnlineBonus : 0);
    vegetable.GrowSecPerUnitOffline = faster(kind.StartGrowSecPerUnitOffline, level ? level->StartGrowSecPerUnitOfflineBonus : 0);
    vegetable.IsCorruptionEnabled = IsUnlocked(farm, Feature::Corruption);
    vegetable.CorruptionSecPerUnit = kind.StartCorruptionSecPerUnit;
    vegetable.LastUpdate = farm.now;
    greenhouse.LocalRatingId = kind.Id + "_" + std::to_string(dice.Between(1, 999'999'999));
    SetNextEvent(farm, greenhouse, farm.now, dice);
}

void UseBooster(Greenhouse& greenhouse, const Booster& booster) {
    Vegetable& vegetable = *greenhouse.Vegetable;
    const auto faster = [&](float& seconds) { seconds = std::max(1.f, seconds / (1 + booster.Effect)); };
    if (booster.Type == kBoosters[0]) vegetable.Weight *= 1 + double(booster.Effect);
    if (booster.Type == kBoosters[1]) faster(vegetable.GrowSecPerUnitOnline);
    if (booster.Type == kBoosters[2]) faster(vegetable.GrowSecPerUnitOffline);
    if (booster.Type == kBoosters[3]) vegetable.Corruption *= std::clamp(1 - double(booster.Effect), 0., 1.);
}

Consums DrawRewards(const Farm& farm, const Greenhouse& greenhouse, Dice& dice) {
    Consums rewards;
    const Stage* stage = StageOf(farm.config, greenhouse);
    if (!stage) return rewards;
    for (const auto& row : stage->Rewards)
        if (dice.Share() < double(row.Prob))
            Inventory::AddTo(rewards, {row.Type, dice.Between(row.Min, std::max(row.Min, row.Max))});
    return rewards;
}

void Empty(const Farm& farm, Greenhouse& greenhouse) {
    greenhouse.Vegetable.reset();
    greenhouse.Rewards.reset();
    greenhouse.Worker.reset();
    greenhouse.LocalRatingId.clear();
    greenhouse.NextEventType.clear();
    greenhouse.NextEventTime = 0;
    greenhouse.UniqueEffects = {};
    ApplyLevel(farm, greenhouse);
}

Net::AuthResponse::VegetablesLog HelpOf(const Farm& farm, std::int64_t visitor, const std::string& name) {
    return {.Type = std::string(VegetableLogType::kFriendHelp),
            .Time = farm.now,
            .Seq = visitor,
            .WeightDelta = float(GetConstInt(farm, "vegetablesFriendHelpEffect")),
            .FriendName = GetUserName(visitor, name)};
}

bool MayHelp(const Greenhouse& greenhouse, std::int64_t visitor, std::int64_t now) {
    // The maximum number of friends. Without this limit, a player could replace friends to get more help in a day.
    constexpr std::int64_t kMostADay = 100;
    std::int64_t helps = 0;
    for (const auto& entry : greenhouse.Logs) {
        if (entry.Type != VegetableLogType::kFriendHelp || entry.Time < GetDayBegin(now)) continue;
        if (entry.Seq == visitor || ++helps == kMostADay) return false;
    }
    return true;
}

bool NoteHelp(Greenhouse& greenhouse, std::int32_t weight, const Net::AuthResponse::VegetablesLog& help) {
    if (!greenhouse.Vegetable || !MayHelp(greenhouse, help.Seq, help.Time)) return false;
    greenhouse.Vegetable->Weight += weight;
    greenhouse.Logs.push_back(help);
    return true;
}

}  // namespace GreenhouseUtils
