#pragma once

#include <cstdint>
#include <string>

#include "rules/Greenhouse.h"

// Texts of the greenhouse contest.
namespace GreenhouseUtils {

std::string ParseWeight(double grams);  // "1 t 500 kg "
std::string Whole(double number);       // without decimals
// `weather` is "temperature" ("9 °C"), "humidity" or "cloudiness".
std::string WithUnit(std::int32_t value, const std::string& weather);

// Growth in grams per unit of time, in the current weather: while the player is in the game, and while they are away.
std::string GetGrowOnline(const Vegetable& vegetable);
std::string GetGrowOffline(const Vegetable& vegetable);
// The additional growth if a gram takes `after` seconds instead of `before`.
std::string GetGrowGain(double before, double after, bool online);
std::string GetCorruption(const Vegetable& vegetable);
// How long it takes until the value has risen to the next whole number.
std::string GetCorruptionSpeed(const Vegetable& vegetable);
std::string GetEnergyRegen(const Energy& energy);

std::string VegetableName(const Greenhouse& greenhouse);  // with its variety and its stage

// For use within a sentence: with a small first letter, except in German, where most of these texts are nouns.
std::string InSentence(const std::string& text);
// The result of an answer in words, and its strength as signs: "+++".
std::string GetTooltipEvent(const Net::Static::VegetableEventAnswerResult& result);
std::string Signs(int count, bool plus);
std::string GetSigns(const Net::Static::VegetableEventAnswerResult& result);
bool IsGood(const Net::Static::VegetableEventAnswerResult& result);

const Climate& ClimateHere();
std::string SeasonHere();  // the contest's season: "Winter"
// The id of a picture or colour of this season: "Header" gives "greenhouse/Winter/Header".
std::string LookHere(std::string_view part);

}  // namespace GreenhouseUtils
