#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "records/Greenhouse.h"
#include "records/static/Greenhouse.h"
#include "rules/Farm.h"
#include "rules/Weather.h"

class Dice;

// The greenhouse contest. A vegetable gains weight every second, depending on the day's weather, pests, events and a hired
// helper. Its growth is computed from the record and the time alone, so the game and the server get the same weight.
namespace GreenhouseUtils {

using Greenhouse = Net::AuthResponse::VegetablesGreenhouse;
using Vegetable = Net::AuthResponse::VegetablesVegetable;
using Energy = Net::AuthResponse::VegetablesGreenhouseEnergy;
using Booster = Net::AuthResponse::VegetablesGreenhouseBoosterSlot;
using Worker = Net::AuthResponse::VegetablesWorker;
using Stage = Net::Static::VegetableStage;
using Event = Net::Static::VegetableEventData;
using Answer = Net::Static::VegetableEventAnswer;
using WeatherUtils::Climate;

inline constexpr std::string_view kGroup = "greenhouse";  // the group of its buildings (BuildData::Group)
inline constexpr double kMaxCorruption = 100;
// The type of events in which the player chases insects away. That is free, whatever the answer in the configuration costs.
inline constexpr std::string_view kInteractive = "interactive";
inline constexpr std::string_view kBoosters[] = {"weight_booster", "growPercentOnline_booster", "growPercentOffline_booster",
                                                 "corruption_remover_booster"};
inline constexpr std::string_view kWaterPacks[] = {"water", "bucket_water", "barrel_water"};

// Features that become available after the player has harvested a number of vegetables.
enum class Feature { Corruption, Upgrade, Worker };  // Upgrade also enables boosters
bool IsUnlocked(const Farm& farm, Feature feature);
bool IsWater(std::string_view product);
std::int64_t EnergyIn(const Farm& farm, std::string_view water);
inline constexpr std::string_view kWaterForAdvert = "bucket_water";

// The greenhouse in that building, or null.
std::shared_ptr<Greenhouse> Find(const Net::AuthResponse::Player& player, std::int64_t bid);
bool IsGrowing(const Greenhouse& greenhouse, std::int64_t now);
bool IsEventDue(const Greenhouse& greenhouse, std::int64_t now);  // an event waits for the player's answer
bool IsHired(const Greenhouse& greenhouse, std::int64_t now);
bool IsFed(const Greenhouse& greenhouse, std::int64_t now);

// ---- changes over time
// Seconds that the vegetable needs for one gram, at least 1.
double SecondsPerGram(const Climate& climate, const Vegetable& vegetable, std::int64_t when, bool online);
// Updates weight, pests and energy to the time `until`. `online`: while the player is in the game.
void Grow(const Climate& climate, Greenhouse& greenhouse, std::int64_t until, bool online = true);
float Recover(Energy& energy, std::int64_t until);  // returns the energy gained

// ---- appearance
// The stage for the weight, or the smallest stage when none matches. Null when the kind has no stages.
const Stage* StageOf(const Net::Static::VegetableData& kind, double weight);
const Stage* StageOf(const Net::Static::Static& config, const Greenhouse& greenhouse);  // null without a vegetable
float GetScaleByWeight(const Stage& stage, double weight);

// ---- prices
// The price of an answer, including the corrections by earlier answers. Each amount is at least 1.
Consums CalculateEventAnswerPrice(const Farm& farm, const Greenhouse& greenhouse, const Answer& answer);
// The configuration of the greenhouse's next level, or null.
const Net::Static::GreenhouseData* NextLevel(const Net::Static::Static& config, const Greenhouse& greenhouse);
// The level of the greenhouse that enables the booster; 0 when none does.
std::int64_t BoosterLevel(const Net::Static::Static& config, std::string_view booster);
bool IsUsable(const Farm& farm, std::string_view booster);  // whether any greenhouse of the player has it
struct Offer {
    std::int64_t Seconds = 0;
    Net::AuthResponse::Consum Price;
};
// Offers for hiring the helper, numbered from 1. The last one lasts until the harvest. Prices include the corrections by
// earlier answers.
inline constexpr std::int64_t kOffers = 3;
Offer OfferOf(const Farm& farm, const Greenhouse& greenhouse, std::int64_t number);

// ---- building, planting, harvesting
Greenhouse Build(const Farm& farm, std::int64_t bid);
// Sets the energy and the boosters to those of the greenhouse's level.
void ApplyLevel(const Farm& farm, Greenhouse& greenhouse);
// Raises the level and adds its improvements. Changes by events are kept.
void Upgrade(const Farm& farm, Greenhouse& greenhouse);
bool IsSeed(const Net::Static::Static& config, std::string_view product);
// The vegetable that our own server lets grow from the seed. Null when the configuration names none; other servers may know it.
const Net::Static::VegetableData* VegetableOf(const Net::Static::Static& config, std::string_view seed);
void Plant(const Farm& farm, Greenhouse& greenhouse, const Net::Static::VegetableData& kind, Dice& dice);
void UseBooster(Greenhouse& greenhouse, const Booster& booster);
Consums DrawRewards(const Farm& farm, const Greenhouse& greenhouse, Dice& dice);
void Empty(const Farm& farm, Greenhouse& greenhouse);  // after the harvest; ends all changes by events

// ---- events (GreenhouseEvents.cpp)
void SetNextEvent(const Farm& farm, Greenhouse& greenhouse, std::int64_t from, Dice& dice);
struct Consequences {
    Consums Gained;
    bool FinishesProduction = false;
};
Consequences GoodsOf(const Answer& answer);
// Applies the results of an answer to the greenhouse. Goods are not included: see GoodsOf.
void Apply(Greenhouse& greenhouse, const Answer& answer);
// Takes the answer's energy, applies the answer, logs it as done `by` the player or the helper, and draws the next event.
void Resolve(const Farm& farm, Greenhouse& greenhouse, std::int64_t option, std::string_view by, std::int64_t when, Dice& dice);
const Answer* AnswerOf(const Event& event, std::int64_t option);

void Feed(const Farm& farm, Worker& worker, Dice& dice);
std::string DrawFood(const Farm& farm, Dice& dice);
// At a login: computes what happened since the player left at the time `left`. The vegetable grew at the offline rate, and a
// hired and fed helper answered events. Returns the goods from these answers.
Consequences ComeBack(const Farm& farm, Greenhouse& greenhouse, std::int64_t left, Dice& dice);

// ---- the contest
inline constexpr std::int64_t kPrizes = 5;  // the number of places with a prize

// ---- the log
namespace VegetableLogType {
inline constexpr std::string_view kPlayerEvent = "playerEvent", kWorkerEvent = "workerEvent", kFriendHelp = "friendHelp",
                                  kBooster = "booster", kOfflineGrow = "offlineGrow";
}
// Whether the visitor can help. Each can help once a day, and the number of helps a day is limited.
bool MayHelp(const Greenhouse& greenhouse, std::int64_t visitor, std::int64_t now);
// The log entry for a visitor's help.
Net::AuthResponse::VegetablesLog HelpOf(const Farm& farm, std::int64_t visitor, const std::string& name);
// Adds a visitor's help. Returns false when nothing grows or when the help is already in the log, because the server's message
// can arrive after a login that included it.
bool NoteHelp(Greenhouse& greenhouse, std::int32_t weight, const Net::AuthResponse::VegetablesLog& help);

}  // namespace GreenhouseUtils
