#include "game/greenhouse/GreenhouseTexts.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/StringUtils.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "records/Player.h"
#include "records/static/Static.h"

namespace GreenhouseUtils {

namespace {

using Result = Net::Static::VegetableEventAnswerResult;

std::string Text(std::string_view key) { return LocalizeManager::Get(key); }

struct Unit {
    double seconds;
    std::string word;
};
// The unit of time that the configuration sets for this value.
Unit UnitOf(const std::string& what) {
    const std::int32_t kind = ProjectUtils::GetConstInt("vegetablesSecPerUnit" + what + "DimensionType");
    Unit unit = kind >= 3   ? Unit{3600, Text("date.h")}
                : kind == 2 ? Unit{60, Text("greenhouse.minute")}
                            : Unit{1, Text("date.s")};
    std::erase(unit.word, '.');
    if (unit.word.starts_with("\u00A0")) unit.word.erase(0, std::string_view("\u00A0").size());
    return unit;
}

std::string GetGrow(const Vegetable& vegetable, bool online) {
    const std::string when = online ? "Online" : "Offline", places = "vegetables" + when + "GrowDecimalPlace";
    const Unit unit = UnitOf(when);
    if (vegetable.IsCorruptionEnabled && vegetable.Corruption >= kMaxCorruption) return "0" + Text("weight.g") + "/" + unit.word;
    const double rate = unit.seconds / SecondsPerGram(ClimateHere(), vegetable, GameClock::Now(), online);
    const bool many = rate >= ProjectUtils::GetConstInt(places + "Limit");
    const std::string value = LocalizeManager::Number(rate, ProjectUtils::GetConstInt(many ? places : places + "BelowLimit"));
    return (rate < 1 ? "1" : value) + Text("weight.g") + "/" + unit.word;
}

// The time until a number that rises by one in `secondsPerUnit` seconds reaches the next whole number.
std::string NextUnit(const std::string& what, const char* key, double value, double secondsPerUnit) {
    const double unit = UnitOf(what).seconds;
    const double seconds = std::ceil(secondsPerUnit * (std::floor(value) - value + 1) / unit) * unit;
    if (!(seconds < 1e9)) return "";  // never
    return LocalizeManager::Get(
        key, {{"value", "1"}, {"time", ProjectUtils::ParseTimeGood(std::max<std::int64_t>(60, std::int64_t(seconds)))}});
}

// How the result of an answer is described: the value to name, and the texts for a rise and a fall.
enum class Value { None, Weight, Strength, Number, Group, Type, Event, Product };
struct Telling {
    std::string_view parameter;
    Value value;
    std::string_view more, less;  // keys below greenhouse.eventParameter
};
constexpr Telling kTellings[] = {
    {"booster.effect", Value::Product, "more1", "less1"},
    {"booster.price", Value::Product, "moreExpensive", "cheaper"},
    {"consumable.add", Value::Product, "", ""},
    {"energy.current", Value::Number, "up", "down"},
    {"energy.max", Value::Number, "up", "down"},
    {"energy.regen", Value::Strength, "speedUp", "slow"},
    {"event.allCurrencyReq", Value::None, "more2", "less2"},
    {"event.groupProb", Value::Group, "moreOften", "lessOften"},
    {"event.setNext", Value::Event, "", ""},
    {"event.specificCurrencyReq", Value::Product, "more2", "less2"},
    {"event.specificProb", Value::Event, "moreOften", "lessOften"},
    {"event.typeProb", Value::Type, "moreOften", "lessOften"},
    {"vegetable.corruption", Value::Number, "up", "down"},
    {"vegetable.corruptionGrowPercent", Value::Strength, "up", "down"},
    {"vegetable.growPercentOffline", Value::Strength, "up", "down"},
    {"vegetable.growPercentOnline", Value::Strength, "up", "down"},
    {"vegetable.weight", Value::Weight, "up", "down"},
    {"vegetable.weightPercent", Value::Strength, "up", "down"},
    {"worker.price", Value::None, "up", "down"},
};

std::string ValueOf(const Result& result, Value value) {
    const double amount = std::fabs(double(result.Amount));
    const int strength = std::abs(result.Rating);
    switch (value) {
        case Value::None: return "";
        case Value::Weight: return ParseWeight(amount);
        case Value::Number: return Whole(amount);
        case Value::Strength:
            return Text(strength >= 3   ? "greenhouse.eventParameter.greatly.hint"
                        : strength == 2 ? "greenhouse.eventParameter.average.hint"
                                        : "greenhouse.eventParameter.slightly.hint");
        case Value::Group: return Text("greenhouse.eventParameter.group." + result.Context);
        case Value::Type: return Text("greenhouse.eventParameter.type." + result.Context);
        case Value::Event: return Text("greenhouse.eventParameter." + result.Context);
        case Value::Product: return Text("products." + result.Context + ".name");
    }
    return "";
}

}  // namespace

const Climate& ClimateHere() {
    static std::shared_ptr<const Net::Static::Static> config;
    static std::shared_ptr<const Net::AuthResponse::Player> player;  // each login brings a new record
    static std::optional<Climate> climate;
    if (!climate || config != Session::Config() || player != Session::Mine()) {
        climate.emplace(MyFarm());
        config = Session::Config();
        player = Session::Mine();
    }
    return *climate;
}

std::string SeasonHere() { return MyFarm().player.Vegetables->Weather.Current.SeasonType; }
std::string LookHere(std::string_view part) { return "greenhouse/" + SeasonHere() + "/" + std::string(part); }

std::string Whole(double number) { return std::to_string(std::int64_t(number)); }

std::string ParseWeight(double grams) {
    constexpr std::int64_t kKilogram = 1000, kTonne = 1'000'000;
    const auto weight = std::int64_t(std::max(1., grams));
    const std::int64_t rest[] = {weight % kKilogram, weight / kKilogram % kKilogram, weight / kTonne};
    std::string text = rest[0] ? std::to_string(rest[0]) + Text("weight.g") : "";
    if (rest[1]) text = std::to_string(rest[1]) + Text("weight.kg") + " " + text;
    if (rest[2]) text = std::to_string(rest[2]) + Text("weight.t") + " " + text;
    return text;
}

std::string WithUnit(std::int32_t value, const std::string& weather) {
    return (value < 0 ? "−" : "") + std::to_string(std::abs(value)) + Text("greenhouse.main.weather." + weather + ".dimension");
}

std::string GetGrowOnline(const Vegetable& vegetable) { return GetGrow(vegetable, true); }
std::string GetGrowOffline(const Vegetable& vegetable) { return GetGrow(vegetable, false); }
std::string GetGrowGain(double before, double after, bool online) {
    const Unit unit = UnitOf(online ? "Online" : "Offline");
    return LocalizeManager::Number(unit.seconds / std::max(1., after) - unit.seconds / std::max(1., before), 1) +
           Text("weight.g") + "/" + unit.word;
}
std::string GetCorruption(const Vegetable& vegetable) {
    return LocalizeManager::Get("number.percent", {{"value", Whole(vegetable.Corruption)}});
}

std::string GetCorruptionSpeed(const Vegetable& vegetable) {
    return NextUnit("Corruption", "greenhouse.corruption.regen", vegetable.Corruption, vegetable.CorruptionSecPerUnit);
}
std::string GetEnergyRegen(const Energy& energy) {
    return NextUnit("Energy", "greenhouse.energy.regen", energy.Current, energy.RegenerationSecPerUnit);
}

std::string VegetableName(const Greenhouse& greenhouse) {
    const auto farm = MyFarm();
    const auto* kind = greenhouse.Vegetable ? farm.config.FindVegetable(greenhouse.Vegetable->Type) : nullptr;
    const Stage* stage = kind ? StageOf(*kind, greenhouse.Vegetable->Weight) : nullptr;
    if (!stage) return "";
    return LocalizeManager::Get("greenhouse.main.vegetable",
                                {{"name", Text(kind->Id)}, {"kind", Text(kind->VegType)}, {"stage", Text(stage->Name)}});
}

std::string InSentence(const std::string& text) {
    return LocalizeManager::Instance().CurrentLanguage() == ELanguage::DE ? text : StringUtils::ToLowerFirst(text);
}

std::string GetTooltipEvent(const Result& result) {
    constexpr Telling kPlain{"", Value::None, "", ""};
    const auto* found = std::find_if(std::begin(kTellings), std::end(kTellings),
                                     [&](const Telling& one) { return one.parameter == result.Parameter; });
    const Telling& telling = found == std::end(kTellings) ? kPlain : *found;
    const std::string compare(result.Rating > 0 ? telling.more : telling.less);
    return StringUtils::ToUpperFirst(
        LocalizeManager::Get("greenhouse.eventParameter." + result.Parameter + ".hint",
                             {{"value", InSentence(ValueOf(result, telling.value))},
                              {"compare", compare.empty() ? "" : Text("greenhouse.eventParameter." + compare + ".hint")}}));
}

std::string Signs(int count, bool plus) {
    std::string text;
    while (count-- > 0) text += plus ? "+" : "−";
    return text;
}
std::string GetSigns(const Result& result) { return Signs(std::min(3, std::abs(result.Rating)), result.Rating >= 0); }
bool IsGood(const Result& result) { return (result.Rating >= 0) != result.RatingInvertColor; }

}  // namespace GreenhouseUtils
