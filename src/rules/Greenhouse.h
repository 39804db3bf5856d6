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

// The greenhouse contest: a vegetable that gains weight by the second, in the weather of each day, with pests, energy, events and
// a helper. What changes by itself follows from the record and the clock, so everybody gets the same grams.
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

inline constexpr std::string_view kGroup = "greenhouse";  // of its buildings
inline constexpr double kMaxCorruption = 100;
inline constexpr std::string_view kInteractive = "interactive";  // events whose answer is to chase insects away
inline constexpr std::string_view kBoosters[] = {"weight_booster", "growPercentOnline_booster", "growPercentOffline_booster",
                                                 "corruption_remover_booster"};
inline constexpr std::string_view kWaterPacks[] = {"water", "bucket_water", "barrel_water"};

// What opens after so many vegetables.
enum class Extra { Corruption, Upgrade, Worker };  // boosters come with the upgrade
bool IsOpen(const Farm& farm, Extra extra);
bool IsWater(std::string_view product);
std::int64_t EnergyIn(const Farm& farm, std::string_view water);
inline constexpr std::string_view kWaterForAdvert = "bucket_water";

// Null without one for the building.
std::shared_ptr<Greenhouse> Find(const Net::AuthResponse::Player& player, std::int64_t bid);
bool IsGrowing(const Greenhouse& greenhouse, std::int64_t now);
bool IsEventDue(const Greenhouse& greenhouse, std::int64_t now);  // it waits for an answer
bool IsHired(const Greenhouse& greenhouse, std::int64_t now);
bool IsFed(const Greenhouse& greenhouse, std::int64_t now);

// ---- what happens by itself
// Seconds for a gram; never less than one.
double SecondsPerGram(const Climate& climate, const Vegetable& vegetable, std::int64_t when, bool online);
// Weight, pests and energy as they are then. `online`: while the player watches.
void Grow(const Climate& climate, Greenhouse& greenhouse, std::int64_t until, bool online = true);
float Recover(Energy& energy, std::int64_t until);  // returns the energy gained

// ---- looks
// By weight; the smallest when it lies outside of all. Null without stages.
const Stage* StageOf(const Net::Static::VegetableData& kind, double weight);
const Stage* StageOf(const Net::Static::Static& config, const Greenhouse& greenhouse);  // null without a vegetable
float ScaleOf(const Stage& stage, double weight);

// ---- prices
// Of an answer, with what earlier answers have changed. Each is at least 1.
Consums PriceOf(const Farm& farm, const Greenhouse& greenhouse, const Answer& answer);
// The next level, or null.
const Net::Static::GreenhouseData* NextLevel(const Net::Static::Static& config, const Greenhouse& greenhouse);
std::int64_t BoosterLevel(const Net::Static::Static& config, std::string_view booster);  // from which it works; 0: from none
bool IsUsable(const Farm& farm, std::string_view booster);                               // in a greenhouse that the player has
struct Offer {
    std::int64_t Seconds = 0;
    Net::AuthResponse::Consum Price;
};
// The helper's offers are numbered from 1; the last lasts until the harvest. What earlier answers have changed is in the price.
inline constexpr std::int64_t kOffers = 3;
Offer OfferOf(const Farm& farm, const Greenhouse& greenhouse, std::int64_t number);

// ---- the life of a greenhouse
Greenhouse Build(const Farm& farm, std::int64_t bid);
// Gives it the energy and the boosters of its level.
void Furnish(const Farm& farm, Greenhouse& greenhouse);
// The next level adds to them; what events have changed stays.
void Upgrade(const Farm& farm, Greenhouse& greenhouse);
const Net::Static::VegetableData* VegetableOf(const Net::Static::Static& config, std::string_view seed);
void Plant(const Farm& farm, Greenhouse& greenhouse, const Net::Static::VegetableData& kind, Dice& dice);
void UseBooster(Greenhouse& greenhouse, const Booster& booster);
Consums DrawRewards(const Farm& farm, const Greenhouse& greenhouse, Dice& dice);
void Empty(Greenhouse& greenhouse);  // after the harvest

// ---- events (GreenhouseEvents.cpp)
void SetNextEvent(const Farm& farm, Greenhouse& greenhouse, std::int64_t from, Dice& dice);
struct Consequences {
    Consums Gained;
    bool FinishesProduction = false;
};
Consequences GoodsOf(const Answer& answer);
// All that an answer changes in the greenhouse.
void Apply(Greenhouse& greenhouse, const Answer& answer);
// Takes the energy, applies the answer and sets the next event. Insects have one answer, or none.
void Resolve(const Farm& farm, Greenhouse& greenhouse, std::int64_t option, std::string_view by, std::int64_t when, Dice& dice);
const Answer* AnswerOf(const Event& event, std::int64_t option);

void Feed(const Farm& farm, Worker& worker, Dice& dice);
std::string DrawFood(const Farm& farm, Dice& dice);
// The player was away since `left`: it grew more slowly, and a fed helper has answered what came up. Returns what she was given.
Consequences ComeBack(const Farm& farm, Greenhouse& greenhouse, std::int64_t left, Dice& dice);

// ---- the contest
inline constexpr std::int64_t kPrizes = 5;  // so many places bring something

// ---- what is told of it
namespace Log {
inline constexpr std::string_view kPlayerEvent = "playerEvent", kWorkerEvent = "workerEvent", kFriendHelp = "friendHelp",
                                  kBooster = "booster", kOfflineGrow = "offlineGrow";
}
// A visitor helps once a day, as long as not too many others have.
bool MayHelp(const Greenhouse& greenhouse, std::int64_t visitor, std::int64_t now);
Net::AuthResponse::VegetablesLog HelpOf(const Farm& farm, std::int64_t visitor, const std::string& name);  // as it is told
// A visitor has helped. False when nothing grows, or when it is known: the news may follow a login that has told of it.
bool NoteHelp(Greenhouse& greenhouse, std::int32_t weight, const Net::AuthResponse::VegetablesLog& help);

}  // namespace GreenhouseUtils
